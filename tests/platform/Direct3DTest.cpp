// Small pictures, drawn by the device and checked by their pixels.
#include <thread>

#include "TestDevice.h"
#include "direct3d/Direct3DX.h"

namespace {

constexpr D3DCOLOR Red = D3DCOLOR::Argb(255, 255, 0, 0);
constexpr D3DCOLOR Green = D3DCOLOR::Argb(255, 0, 255, 0);
constexpr D3DCOLOR Blue = D3DCOLOR::Argb(255, 0, 0, 255);
constexpr D3DCOLOR OpaqueWhite = D3DCOLOR::Argb(255, 255, 255, 255);
constexpr D3DCOLOR OpaqueBlack = D3DCOLOR::Argb(255, 0, 0, 0);

struct Vertex {
    static constexpr std::uint32_t Format = D3DFVF_XYZRHW | D3DFVF_DIFFUSE | D3DFVF_TEX1;
    float x, y, z, rhw;
    D3DCOLOR color;
    float u, v;
};

class Direct3D : public DeviceFixture {
protected:
    void SetUp() override {
        DeviceFixture::SetUp();
        m_device->SetRenderState(D3DRS_LIGHTING, 0);
        m_device->SetRenderState(D3DRS_ZENABLE, 0);
        m_device->SetRenderState(D3DRS_CULLMODE, D3DCULL_NONE);
        m_device->Clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, OpaqueBlack, 1, 0);
        m_device->SetFVF(Vertex::Format);
    }

    /// As the drawing code does it: half a pixel off the corners.
    void DrawQuad(const RECT& area, D3DCOLOR color = OpaqueWhite) {
        const float left = float(area.left) - 0.5f, top = float(area.top) - 0.5f;
        const float right = float(area.right) - 0.5f, bottom = float(area.bottom) - 0.5f;
        const Vertex vertices[] = {{left, top, 0, 1, color, 0, 0},     {right, top, 0, 1, color, 1, 0},
                                   {left, bottom, 0, 1, color, 0, 1},  {right, top, 0, 1, color, 1, 0},
                                   {right, bottom, 0, 1, color, 1, 1}, {left, bottom, 0, 1, color, 0, 1}};
        EXPECT_EQ(m_device->DrawPrimitiveUP(D3DPT_TRIANGLELIST, 2, vertices, sizeof(Vertex)), D3D_OK);
    }

    std::shared_ptr<IDirect3DTexture9> MakeTexture(std::uint32_t edge, D3DPOOL pool, std::uint32_t usage = 0,
                                                   D3DFORMAT format = D3DFMT_A8R8G8B8) {
        std::shared_ptr<IDirect3DTexture9> texture;
        EXPECT_EQ(m_device->CreateTexture(edge, edge, 1, usage, format, pool, texture), D3D_OK);
        return texture;
    }
};

D3DCOLOR TexelColor(std::uint32_t x, std::uint32_t y) {
    return D3DCOLOR::Argb(255, std::uint8_t(x * 16), std::uint8_t(y * 16), std::uint8_t((x ^ y) * 16));
}

/// Every texel of a 16 x 16 texture gets a colour of its own.
void FillTexels(IDirect3DTexture9& texture) {
    D3DLOCKED_RECT locked;
    ASSERT_EQ(texture.LockRect(0, locked, nullptr, 0), D3D_OK);
    for (std::uint32_t y = 0; y < 16; ++y) {
        auto* row =
            reinterpret_cast<D3DCOLOR*>(static_cast<std::byte*>(locked.pBits) + y * std::uint32_t(locked.Pitch));
        for (std::uint32_t x = 0; x < 16; ++x) {
            row[x] = TexelColor(x, y);
        }
    }
    ASSERT_EQ(texture.UnlockRect(0), D3D_OK);
}

TEST_F(Direct3D, ShowsEachTexelOfAQuadAtWholeCoordinates) {
    const auto source = MakeTexture(16, D3DPOOL_SYSTEMMEM);
    const auto texture = MakeTexture(16, D3DPOOL_DEFAULT);
    std::thread([&] { FillTexels(*source); }).join();
    ASSERT_EQ(m_device->UpdateTexture(source.get(), texture.get()), D3D_OK);
    ASSERT_EQ(m_device->SetTexture(0, texture), D3D_OK);
    DrawQuad({100, 50, 116, 66});

    const Pixels screen = Screen();
    for (std::int32_t y = -1; y <= 16; ++y) {
        for (std::int32_t x = -1; x <= 16; ++x) {
            const bool isInside = x >= 0 && y >= 0 && x < 16 && y < 16;
            const D3DCOLOR expected = isInside ? TexelColor(std::uint32_t(x), std::uint32_t(y)) : OpaqueBlack;
            ASSERT_EQ(screen.At(100 + x, 50 + y), expected) << x << ", " << y;
        }
    }
    EXPECT_EQ(m_device->Present(nullptr, nullptr), D3D_OK);
    EXPECT_TRUE(SavePng(*m_device, testing::TempDir() + "direct3d.png"));
}

}  // namespace
