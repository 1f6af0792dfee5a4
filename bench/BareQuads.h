// The frame of DeviceBench, drawn with OpenGL alone: what our drawing device is compared with.
#pragma once

#include <epoxy/gl.h>

#include <cstddef>
#include <vector>

#include "FrameCost.h"

struct QuadVertex {
    float x, y, z, rhw;
    unsigned color;
    float u, v;
};

class BareQuads final : public IBenchFrame {
public:
    BareQuads(SDL_Window* window, const std::vector<std::vector<QuadVertex>>& batches);

    void Draw() override;
    void Present() override;

private:
    static constexpr std::size_t Capacity = 1 << 20;

    SDL_Window* m_window;
    const std::vector<std::vector<QuadVertex>>& m_batches;
    GLuint m_framebuffer = 0;
    std::vector<GLuint> m_textures;
    std::size_t m_position = 0;
};
