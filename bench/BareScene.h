// The frame of SceneBench, drawn with OpenGL alone: what our scenes are compared with.
#pragma once

#include <epoxy/gl.h>

#include <vector>

#include "FrameCost.h"
#include "VGSMesh.h"

class BareScene final : public IBenchFrame {
public:
    /// Each subset gets a texture of its own.
    BareScene(SDL_Window* window, const CVGSMesh& mesh, const D3DMATRIX& view, const D3DMATRIX& projection);

    void Draw() override;
    void Present() override;

private:
    SDL_Window* m_window;
    GLuint m_framebuffer = 0;
    std::vector<GLuint> m_textures;
    std::vector<GLsizei> m_counts;  // of indexes
};
