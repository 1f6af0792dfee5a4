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

/// Makes the device draw what it has put off so far: a point is drawn, and its buffer is locked right afterwards.
/// Reading the picture would do it, too, but then a software driver would also fill the pixels.
class DrawsNeeded {
public:
    explicit DrawsNeeded(IDirect3DDevice9& device);
    void Draw();

private:
    IDirect3DDevice9& m_device;
    std::shared_ptr<IDirect3DVertexBuffer9> m_point;
};

/// A blue that differs each time, for the background: the device doesn't draw a frame that equals the last one.
std::uint8_t NextBlue();

/// The CPU time of drawing against bare OpenGL's, and what a steady frame allocates. The bare frame gets a context of
/// its own.
std::string CompareWithOpenGl(const std::function<std::unique_ptr<IBenchFrame>(GameWindow&)>& makeOurs,
                              const std::function<std::unique_ptr<IBenchFrame>(SDL_Window*)>& makeBare);
