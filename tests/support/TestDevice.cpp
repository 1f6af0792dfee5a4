#include "TestDevice.h"

#include <epoxy/gl.h>
#include <png.h>

#include <cstring>

#include "direct3d/Direct3DX.h"

void PrintTo(const D3DCOLOR& color, std::ostream* stream) {
    *stream << "0x" << std::hex << color.value << std::dec;
}

D3DCOLOR Pixels::At(std::int32_t x, std::int32_t y) const {
    const bool isInside = x >= 0 && y >= 0 && x < std::int32_t(width) && y < std::int32_t(height);
    return isInside ? colors[std::size_t(y) * width + std::size_t(x)] : D3DCOLOR::Argb(255, 0, 0, 0);
}

bool Pixels::Has(D3DCOLOR color, const RECT& area) const {
    for (std::int32_t y = area.top; y < area.bottom; ++y) {
        for (std::int32_t x = area.left; x < area.right; ++x) {
            if (At(x, y) == color) {
                return true;
            }
        }
    }
    return false;
}

Pixels ReadPixels(const std::shared_ptr<IDirect3DSurface9>& surface) {
    D3DSURFACE_DESC desc;
    std::shared_ptr<IDirect3DSurface9> copy;
    const std::shared_ptr<IDirect3DDevice9> device = surface->GetDevice();
    EXPECT_EQ(surface->GetDesc(desc), D3D_OK);
    EXPECT_EQ(device->CreateOffscreenPlainSurface(desc.Width, desc.Height, D3DFMT_A8R8G8B8, D3DPOOL_SYSTEMMEM, copy),
              D3D_OK);
    EXPECT_EQ(D3DXLoadSurfaceFromSurface(copy.get(), surface.get(), D3DX_FILTER_NONE), D3D_OK);

    Pixels pixels{desc.Width, desc.Height, std::vector<D3DCOLOR>(std::size_t{desc.Width} * desc.Height)};
    D3DLOCKED_RECT locked;
    EXPECT_EQ(copy->LockRect(locked, nullptr, D3DLOCK_READONLY), D3D_OK);
    for (std::size_t y = 0; y < desc.Height; ++y) {
        std::memcpy(&pixels.colors[y * desc.Width],
                    static_cast<const std::byte*>(locked.pBits) + y * std::size_t(locked.Pitch),
                    desc.Width * sizeof(D3DCOLOR));
    }
    EXPECT_EQ(copy->UnlockRect(), D3D_OK);
    return pixels;
}

Pixels ReadScreen(IDirect3DDevice9& device) {
    std::shared_ptr<IDirect3DSurface9> target;
    EXPECT_EQ(device.GetRenderTarget(0, target), D3D_OK);
    return ReadPixels(target);
}

bool SavePng(IDirect3DDevice9& device, const std::string& path) {
    return SavePng(ReadScreen(device), path);
}

bool SavePng(const Pixels& pixels, const std::string& path) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = pixels.width;
    image.height = pixels.height;
    image.format = PNG_FORMAT_BGRA;
    return png_image_write_to_file(&image, path.c_str(), 0, pixels.colors.data(), 0, nullptr) != 0;
}

D3DPRESENT_PARAMETERS TestPresentParameters(GameWindow& window) {
    return {.BackBufferWidth = GameWindow::ClientWidth,
            .BackBufferHeight = GameWindow::ClientHeight,
            .hDeviceWindow = &window,
            .EnableAutoDepthStencil = true,
            .AutoDepthStencilFormat = D3DFMT_D16,
            .Flags = D3DPRESENTFLAG_LOCKABLE_BACKBUFFER,
            .PresentationInterval = D3DPRESENT_INTERVAL_IMMEDIATE};
}

void DeviceFixture::SetUp() {
    m_window = GameWindow::Create(u"Test", {0, 0});
    ASSERT_NE(m_window, nullptr);
    m_direct3d = Direct3DCreate9();
    ASSERT_NE(m_direct3d, nullptr);
    D3DPRESENT_PARAMETERS parameters = TestPresentParameters(*m_window);
    ASSERT_EQ(m_direct3d->CreateDevice(0, D3DDEVTYPE_HAL, *m_window, D3DCREATE_MULTITHREADED, parameters, m_device),
              D3D_OK);
}

void DeviceFixture::TearDown() {
    EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR});
    m_device.reset();
    m_direct3d.reset();
    m_window.reset();
}
