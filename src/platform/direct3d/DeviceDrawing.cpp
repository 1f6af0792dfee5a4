// Scenes and draws, which are put off and then run together.
#include <cstring>
#include <span>

#include "direct3d/Device.h"
#include "direct3d/Opacity.h"

namespace direct3d {

namespace {

struct Primitives {
    GLenum mode = GL_TRIANGLES;
    std::uint32_t vertices = 0;
};

Primitives Count(D3DPRIMITIVETYPE type, std::uint32_t primitives) {
    switch (type) {
        case D3DPT_POINTLIST:
            return {GL_POINTS, primitives};
        case D3DPT_LINELIST:
            return {GL_LINES, primitives * 2};
        case D3DPT_LINESTRIP:
            return {GL_LINE_STRIP, primitives + 1};
        case D3DPT_TRIANGLELIST:
            return {GL_TRIANGLES, primitives * 3};
        case D3DPT_TRIANGLESTRIP:
            return {GL_TRIANGLE_STRIP, primitives + 2};
        case D3DPT_TRIANGLEFAN:
            return {GL_TRIANGLE_FAN, primitives + 2};
    }
    return {};
}

const void* IndexOffset(std::size_t firstIndex) {
    return reinterpret_cast<const void*>(firstIndex * sizeof(std::uint16_t));
}

Image& ImageOf(const IDirect3DTexture9& texture) {
    return static_cast<const Texture&>(texture).GetImage();
}

}  // namespace

HRESULT Device::BeginScene() {
    if (m_isInScene || !m_gl->Enter()) {
        return D3DERR_INVALIDCALL;
    }
    m_isInScene = true;
    return D3D_OK;
}

HRESULT Device::EndScene() {
    if (!m_isInScene) {
        return D3DERR_INVALIDCALL;
    }
    m_isInScene = false;
    return D3D_OK;
}

void Device::PutOff(DrawList::Step step, const void* vertices) {
    step.textures = m_state.textures;
    for (std::size_t stage = 0; stage < StageCount; ++stage) {
        if (step.textures[stage] != nullptr) {
            // Texture() takes over what changed in memory. From now on, whoever changes the image runs the step first.
            Image& image = ImageOf(*step.textures[stage]);
            step.names[stage] = image.Texture();
            step.versions[stage] = m_frame.VersionOf(image);
            image.SetAwaited(true);
        }
    }
    step.changes = std::exchange(m_changes, 0);
    if (!step.copying) {
        step.target = m_frame.NumberOf(m_target);
    }
    m_frame.Target(step.target)->GetImage().ExpectDrawing();
    m_frame.Add(std::move(step), m_state, vertices);
}

/// Draws from the vertex and index buffers that are set.
void Device::PutOffKept(DrawList::Step step) {
    KeptData& vertices = static_cast<VertexBuffer&>(*m_state.vertexBuffer).data;
    vertices.SetAwaited(true);
    step.vertexBuffer = m_state.vertexBuffer;
    step.stride = m_state.vertexStride;
    step.kept.offset = m_state.vertexOffset;
    step.kept.vertexVersion = vertices.Version();
    if (step.indexBuffer != nullptr) {
        KeptData& indexes = static_cast<IndexBuffer&>(*step.indexBuffer).data;
        indexes.SetAwaited(true);
        step.kept.indexVersion = indexes.Version();
    }
    PutOff(std::move(step), nullptr);
}

/// Draws what was put off, as far as the targets don't show it yet. When nobody needs it, it is only dropped.
void Device::RunPutOff(bool isNeeded) {
    if (m_stepsRun == m_frame.Steps().size()) {
        return;
    }
    m_frame.StopAwaiting();
    const bool begins = m_stepsRun == 0;
    m_isFrameComplete = begins || (m_isFrameComplete && m_frame.HasOneTarget() && m_frame.IsUntouched());
    RECT area = isNeeded ? m_frame.Target(0)->Area() : RECT{};
    if (isNeeded && begins && !m_lastFrame.Steps().empty() && m_lastFrame.IsUntouched() && m_frame.CoversAll()) {
        area = m_frame.Difference(m_lastFrame);
    }
    const std::shared_ptr<Surface> target = m_target;
    RunSteps(area);
    if (m_target != target) {
        m_target = target;
        m_isTargetBound = false;
    }
    m_frame.MarkRun();
}

/// No step reaches beyond the first target, so that one area serves for all.
void Device::RunSteps(const RECT& area) {
    const std::span<const DrawList::Step> steps = m_frame.Steps().subspan(m_stepsRun);
    m_stepsRun += steps.size();  // now, since copies call Settle, which runs what was put off
    const bool isWhole = area == m_frame.Target(0)->Area();
    const Surface* bound = nullptr;
    for (const DrawList::Step& step : steps) {
        m_unsent |= step.changes;
        const bool takesViewport = isWhole && !step.copying;
        const RECT touched =
            RectIntersection(area, takesViewport ? ViewportArea(m_frame.StateOf(step).viewport) : m_frame.AreaOf(step));
        if (!touched.IsEmpty() && step.copying) {
            RunCopy(step);
            bound = nullptr;
        } else if (!touched.IsEmpty()) {
            if (const auto& target = m_frame.Target(step.target); bound != target.get()) {
                m_isTargetBound = m_isTargetBound && m_target == target;
                m_target = target;
                BindTarget();
                bound = target.get();
            }
            RunStep(step, touched);
        }
        for (const auto& texture : step.textures) {
            if (texture != nullptr) {
                ImageOf(*texture).SetAwaited(false);
            }
        }
        if (step.vertexBuffer != nullptr) {
            static_cast<VertexBuffer&>(*step.vertexBuffer).data.SetAwaited(false);
        }
        if (step.indexBuffer != nullptr) {
            static_cast<IndexBuffer&>(*step.indexBuffer).data.SetAwaited(false);
        }
    }
}

void Device::RunCopy(const DrawList::Step& step) {
    const Surface& from = *m_frame.Target(step.copying->source);
    const Surface& to = *m_frame.Target(step.target);
    CopyOnDevice(*m_gl, {from.GetImage(), from.GetLevel(), step.copying->from},
                 {to.GetImage(), to.GetLevel(), step.copying->to}, step.copying->isLinear);
}

void Device::RunStep(const DrawList::Step& step, const RECT& area) {
    const auto& [flags, color, z] = step.clearing;
    GlStates& gl = m_gl->states;
    if (flags != 0) {
        gl.Scissor(area);
    }
    if ((flags & D3DCLEAR_TARGET) != 0) {
        gl.ColorMask(true, true, true, true);
        ClearBoundColor(color);
    }
    if ((flags & D3DCLEAR_ZBUFFER) != 0) {
        gl.DepthWrite(true);
        glClearBufferfv(GL_DEPTH, 0, &z);
    }
    const DeviceState& state = m_frame.StateOf(step);
    if (flags != 0 || !m_pipeline.Prepare(state, step.names, Target(), area, m_unsent)) {
        return;
    }
    m_unsent = 0;
    if (step.vertexBuffer != nullptr) {
        DrawKept(step);
        return;
    }
    const GLint first = m_input.StreamVertices(m_frame.VerticesOf(step), step.vertexCount, state.fvf, step.stride);
    glDrawArrays(step.mode, first, static_cast<GLsizei>(step.vertexCount));
}

void Device::DrawKept(const DrawList::Step& step) {
    const auto count = static_cast<GLsizei>(step.kept.count);
    m_input.UseVertices(static_cast<VertexBuffer&>(*step.vertexBuffer).data.Buffer(), m_frame.StateOf(step).fvf,
                        step.stride, step.kept.offset);
    if (step.indexBuffer == nullptr) {
        glDrawArrays(step.mode, static_cast<GLint>(step.kept.first), count);
        return;
    }
    m_input.UseIndexes(static_cast<IndexBuffer&>(*step.indexBuffer).data.Buffer());
    glDrawElementsBaseVertex(step.mode, count, GL_UNSIGNED_SHORT, IndexOffset(step.kept.first), step.kept.baseVertex);
}

/// A frame that began by clearing everything can be compared with the next one.
void Device::BeginNextFrame() {
    if (!std::exchange(m_excerpt.isOfThisFrame, false)) {
        m_excerpt = {};
    }
    if (m_frame.Steps().empty()) {
        return;
    }
    if (m_isFrameComplete && m_frame.IsUntouched() && m_frame.CoversAll()) {
        std::swap(m_frame, m_lastFrame);
    } else {
        m_lastFrame.Clear();
    }
    m_frame.Clear();
    m_stepsRun = 0;
}

HRESULT Device::DrawPrimitiveUP(D3DPRIMITIVETYPE type, std::uint32_t primitives, const void* vertices,
                                std::uint32_t stride) {
    const Primitives drawn = Count(type, primitives);
    if (primitives == 0 || drawn.vertices == 0 || vertices == nullptr || stride == 0 || !m_gl->Enter()) {
        return D3DERR_INVALIDCALL;
    }
    const VertexView view{static_cast<const std::byte*>(vertices), drawn.vertices, stride};
    if (IsInvisible(m_state, view)) {
        return D3D_OK;
    }
    const bool blends = m_state.IsOn(D3DRS_ALPHABLENDENABLE), tests = m_state.IsOn(D3DRS_ALPHATESTENABLE);
    if (blends && m_state.textures[0] != nullptr && ReplacesMuch(m_state, view, ImageOf(*m_state.textures[0]))) {
        SetRenderState(D3DRS_ALPHABLENDENABLE, false);
        SetRenderState(D3DRS_ALPHATESTENABLE, false);
    }
    PutOff({.mode = drawn.mode, .vertexCount = drawn.vertices, .stride = stride}, vertices);
    SetRenderState(D3DRS_ALPHABLENDENABLE, blends);
    SetRenderState(D3DRS_ALPHATESTENABLE, tests);
    return D3D_OK;
}

/// Few vertices come this way, so that repeating those that are used again is cheaper than keeping indexes.
HRESULT Device::DrawIndexedPrimitiveUP(D3DPRIMITIVETYPE type, std::uint32_t vertexCount, std::uint32_t primitives,
                                       const std::uint16_t* indexes, const void* vertices, std::uint32_t stride) {
    const Primitives drawn = Count(type, primitives);
    if (primitives == 0 || drawn.vertices == 0 || indexes == nullptr || vertices == nullptr || stride == 0) {
        return D3DERR_INVALIDCALL;
    }
    m_unfolded.resize(std::size_t{drawn.vertices} * stride);
    std::byte* to = m_unfolded.data();
    for (const std::uint16_t index : std::span(indexes, drawn.vertices)) {
        if (index >= vertexCount) {
            return D3DERR_INVALIDCALL;
        }
        std::memcpy(to, static_cast<const std::byte*>(vertices) + std::size_t{index} * stride, stride);
        to += stride;
    }
    return DrawPrimitiveUP(type, primitives, m_unfolded.data(), stride);
}

HRESULT Device::DrawPrimitive(D3DPRIMITIVETYPE type, std::uint32_t firstVertex, std::uint32_t primitives) {
    const Primitives drawn = Count(type, primitives);
    if (primitives == 0 || drawn.vertices == 0 || m_state.vertexBuffer == nullptr || !m_gl->Enter()) {
        return D3DERR_INVALIDCALL;
    }
    PutOffKept({.mode = drawn.mode, .kept = {.first = firstVertex, .count = drawn.vertices}});
    return D3D_OK;
}

HRESULT Device::DrawIndexedPrimitive(D3DPRIMITIVETYPE type, std::int32_t baseVertex, std::uint32_t firstIndex,
                                     std::uint32_t primitives) {
    const Primitives drawn = Count(type, primitives);
    if (primitives == 0 || drawn.vertices == 0 || m_state.vertexBuffer == nullptr || m_state.indexBuffer == nullptr ||
        !m_gl->Enter()) {
        return D3DERR_INVALIDCALL;
    }
    PutOffKept({.mode = drawn.mode,
                .kept = {.first = firstIndex, .count = drawn.vertices, .baseVertex = baseVertex},
                .indexBuffer = m_state.indexBuffer});
    return D3D_OK;
}

}  // namespace direct3d
