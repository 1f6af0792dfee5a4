// Frames of ours against the same frames in bare OpenGL.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "direct3d/Direct3D.h"

class GameWindow;
struct SDL_Window;

/// Something that draws a frame, and then shows it.
class IBenchFrame {
public:
    virtual ~IBenchFrame() = default;
    virtual void Draw() = 0;
    virtual void Present() = 0;
};

/// The device draws when the picture is needed: one pixel of it is enough.
class PictureNeeded {
public:
    explicit PictureNeeded(IDirect3DDevice9& device) : m_device(device) {
        device.GetBackBuffer(0, 0, D3DBACKBUFFER_TYPE_MONO, m_picture);
        device.CreateRenderTarget(1, 1, D3DFMT_X8R8G8B8, D3DMULTISAMPLE_NONE, 0, false, m_pixel);
    }
    void Draw() {
        constexpr RECT Pixel{0, 0, 1, 1};
        m_device.StretchRect(m_picture.get(), &Pixel, m_pixel.get(), &Pixel, D3DTEXF_NONE);
    }

private:
    IDirect3DDevice9& m_device;
    std::shared_ptr<IDirect3DSurface9> m_picture, m_pixel;
};

/// For a frame that differs from the last one everywhere.
std::uint8_t NextBlue();

/// The CPU time of drawing against bare OpenGL's, and what a steady frame allocates. The bare frame gets a context of
/// its own.
std::string CompareWithOpenGl(const std::function<std::unique_ptr<IBenchFrame>(GameWindow&)>& makeOurs,
                              const std::function<std::unique_ptr<IBenchFrame>(SDL_Window*)>& makeBare);
