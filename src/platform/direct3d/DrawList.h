// What was asked to be drawn in a frame, kept so that it can be compared with what the targets already show. Mostly
// there is one target; scenes with glow draw into textures in between, and then from these.
#pragma once

#include <epoxy/gl.h>

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

#include "direct3d/DeviceState.h"
#include "direct3d/Image.h"
#include "direct3d/Pipeline.h"

namespace direct3d {

RECT ViewportArea(const D3DVIEWPORT9& viewport);

class DrawList {
public:
    struct Clearing {
        std::uint32_t flags = 0;  ///< 0: the step clears nothing.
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
    /// A copy from another target.
    struct Copying {
        std::size_t source = 0;
        RECT from, to;
        bool isLinear = false;
        bool operator==(const Copying&) const = default;
    };
    struct Step {
        Clearing clearing{};
        std::optional<Copying> copying{};
        std::size_t target = 0;  ///< By its number.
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

    /// Numbers count from 0 in the order of first use.
    std::size_t NumberOf(const std::shared_ptr<Surface>& target);
    const std::shared_ptr<Surface>& Target(std::size_t number) const { return m_targets[number].surface; }
    bool HasOneTarget() const { return m_targets.size() == 1; }
    /// Stands for the image's content when draws are compared: its version, or for one of the targets only which one it
    /// is, since its content follows from the steps before.
    std::uint64_t VersionOf(const Image& image) const;

    /// Fills in `state` and `firstByte`. A step without changes has the state of the one before it.
    void Add(Step step, const DeviceState& state, const void* vertices);
    /// Keeps the memory for the next frame.
    void Clear();
    /// Call it when the steps are about to run. Before that, whoever uses the image of a target has them run first.
    void StopAwaiting();
    /// After all steps have run: they need their objects no more.
    void MarkRun();
    /// Nothing else has come into the targets since MarkRun.
    bool IsUntouched() const;

    std::span<const Step> Steps() const { return m_steps; }
    const DeviceState& StateOf(const Step& step) const { return m_states[step.state]; }
    const void* VerticesOf(const Step& step) const { return m_vertices.data() + step.firstByte; }
    /// Where the step can change pixels.
    RECT AreaOf(const Step& step) const;

    /// Nothing of what the targets held before shows through. A copy into a target counts as covering it, since a frame
    /// only uses the part that it has copied there.
    bool CoversAll() const;
    /// The other list begins with all steps of this one, so that both give the same picture up to here. False with
    /// several targets.
    bool BeginsLike(const DrawList& other) const;
    /// The area outside which both lists give the same picture. With several targets it is all or nothing.
    RECT Difference(const DrawList& other) const;

private:
    struct DrawnTarget {
        std::shared_ptr<Surface> surface;
        std::uint64_t version = 0;  ///< After the steps ran.
    };

    bool IsSame(const Step& own, const DrawList& other, const Step& step) const;

    std::vector<DrawnTarget> m_targets;
    std::vector<Step> m_steps;
    std::vector<DeviceState> m_states;
    bool m_isStateKnown = false;  ///< The last of m_states holds until a step has changes.
    std::vector<std::byte> m_vertices;
};

}  // namespace direct3d
