// What was asked to be drawn into a target, kept so that it can be compared with what the target already shows.
#pragma once

#include <epoxy/gl.h>

#include <cstddef>
#include <span>
#include <vector>

#include "direct3d/DeviceState.h"
#include "direct3d/Pipeline.h"

namespace direct3d {

/// The common part; empty rectangles have no width or no height.
RECT Intersect(const RECT& a, const RECT& b);
bool IsEmpty(const RECT& area);
RECT ViewportArea(const D3DVIEWPORT9& viewport);

class DrawList {
public:
    struct Clearing {
        std::uint32_t flags = 0;  ///< 0: the step draws.
        D3DCOLOR color{};
        float z = 0;
        bool operator==(const Clearing&) const = default;
    };
    /// What a step draws from buffers, if it has no vertices of its own.
    struct Kept {
        std::uint64_t vertexVersion = 0, indexVersion = 0;
        std::uint32_t offset = 0, first = 0, count = 0;
        std::int32_t baseVertex = 0;
        bool operator==(const Kept&) const = default;
    };
    struct Step {
        Clearing clearing{};
        GLenum mode = GL_TRIANGLES;
        std::uint32_t vertexCount = 0, stride = 0;
        Kept kept{};
        // Held until the step has run.
        std::array<std::shared_ptr<IDirect3DTexture9>, StageCount> textures{};
        std::shared_ptr<IDirect3DVertexBuffer9> vertexBuffer{};
        std::shared_ptr<IDirect3DIndexBuffer9> indexBuffer{};
        TextureNames names{};
        std::array<std::uint64_t, StageCount> versions{};
        std::size_t firstByte = 0;  ///< Of its vertices.
        std::size_t state = 0;
        std::uint32_t changes = 0;  ///< What differs from the state of the step before.
    };

    /// The step's places in the list are filled in here; its changes say whether the state is news.
    void Add(Step step, const DeviceState& state, const void* vertices);
    /// After a draw that isn't in the list: the state may have changed since the last step.
    void ForgetState() { m_isStateKnown = false; }
    /// Keeps the memory for the next frame.
    void Clear();
    /// After all steps have run.
    void ReleaseObjects();

    std::span<const Step> Steps() const { return m_steps; }
    const DeviceState& StateOf(const Step& step) const { return m_states[step.state]; }
    const void* VerticesOf(const Step& step) const { return m_vertices.data() + step.firstByte; }
    /// Where the step can change pixels.
    RECT AreaOf(const Step& step) const;

    /// Nothing of what the target held before shows through.
    bool CoversAll(const RECT& target) const;
    /// The area outside which both lists give the same picture.
    RECT Difference(const DrawList& other) const;

private:
    bool IsSame(const Step& own, const DrawList& other, const Step& step) const;

    std::vector<Step> m_steps;
    std::vector<DeviceState> m_states;
    bool m_isStateKnown = false;  ///< The last one holds unless a step says otherwise.
    std::vector<std::byte> m_vertices;
};

}  // namespace direct3d
