#include "Direct3DPictures.h"

#include <cstdlib>

testing::AssertionResult IsClose(D3DCOLOR color, D3DCOLOR expected, int tolerance) {
    for (int shift = 0; shift < 32; shift += 8) {
        const int difference = int(color.value >> shift & 0xFF) - int(expected.value >> shift & 0xFF);
        if (std::abs(difference) > tolerance) {
            return testing::AssertionFailure()
                   << testing::PrintToString(color) << " is not " << testing::PrintToString(expected);
        }
    }
    return testing::AssertionSuccess();
}

void Direct3DPictures::SetUp() {
    DeviceFixture::SetUp();
    m_device->SetRenderState(D3DRS_LIGHTING, 0);
    m_device->SetRenderState(D3DRS_ZENABLE, 0);
    m_device->SetRenderState(D3DRS_CULLMODE, D3DCULL_NONE);
    m_device->Clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, OpaqueBlack, 1, 0);
    m_device->SetFVF(ScreenVertex::Format);
}

void Direct3DPictures::DrawQuad(const RECT& area, D3DCOLOR color) {
    const float left = float(area.left) - 0.5f, top = float(area.top) - 0.5f;
    const float right = float(area.right) - 0.5f, bottom = float(area.bottom) - 0.5f;
    const ScreenVertex vertices[] = {
        {left, top, 0, 1, color, 0, 0, 0, 0},     {right, top, 0, 1, color, 1, 0, 1, 0},
        {left, bottom, 0, 1, color, 0, 1, 0, 1},  {right, top, 0, 1, color, 1, 0, 1, 0},
        {right, bottom, 0, 1, color, 1, 1, 1, 1}, {left, bottom, 0, 1, color, 0, 1, 0, 1},
    };
    EXPECT_EQ(m_device->DrawPrimitiveUP(D3DPT_TRIANGLELIST, 2, vertices, sizeof(ScreenVertex)), D3D_OK);
}

std::shared_ptr<IDirect3DTexture9> Direct3DPictures::MakeTexture(std::uint32_t edge, D3DPOOL pool, std::uint32_t usage,
                                                                 D3DFORMAT format, std::uint32_t levels) {
    std::shared_ptr<IDirect3DTexture9> texture;
    EXPECT_EQ(m_device->CreateTexture(edge, edge, levels, usage, format, pool, texture), D3D_OK);
    return texture;
}

std::shared_ptr<IDirect3DTexture9> Direct3DPictures::MakeFilled(D3DCOLOR color, std::uint32_t edge) {
    const auto texture = MakeTexture(edge, D3DPOOL_DEFAULT);
    EXPECT_EQ(m_device->ColorFill(Level(texture).get(), nullptr, color), D3D_OK);
    return texture;
}

std::shared_ptr<IDirect3DSurface9> Direct3DPictures::Level(const std::shared_ptr<IDirect3DTexture9>& texture) {
    std::shared_ptr<IDirect3DSurface9> surface;
    EXPECT_EQ(texture->GetSurfaceLevel(0, surface), D3D_OK);
    return surface;
}
