// Scenes and draws.
#include "direct3d/Device.h"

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

bool Device::PrepareDraw() {
    if (!m_gl->Enter()) {
        return false;
    }
    BindTarget();
    if (!m_pipeline.Prepare(m_state, Target(), m_changes)) {
        return false;
    }
    m_changes = 0;
    return true;
}

HRESULT Device::DrawPrimitiveUP(D3DPRIMITIVETYPE type, std::uint32_t primitives, const void* vertices,
                                std::uint32_t stride) {
    const Primitives drawn = Count(type, primitives);
    if (primitives == 0 || drawn.vertices == 0 || vertices == nullptr || stride == 0 || !PrepareDraw()) {
        return D3DERR_INVALIDCALL;
    }
    const GLint first = m_input.StreamVertices(vertices, drawn.vertices, m_state.fvf, stride);
    glDrawArrays(drawn.mode, first, static_cast<GLsizei>(drawn.vertices));
    return D3D_OK;
}

HRESULT Device::DrawIndexedPrimitiveUP(D3DPRIMITIVETYPE type, std::uint32_t vertexCount, std::uint32_t primitives,
                                       const std::uint16_t* indexes, const void* vertices, std::uint32_t stride) {
    const Primitives drawn = Count(type, primitives);
    if (primitives == 0 || drawn.vertices == 0 || vertexCount == 0 || indexes == nullptr || vertices == nullptr ||
        stride == 0 || !PrepareDraw()) {
        return D3DERR_INVALIDCALL;
    }
    const GLint baseVertex = m_input.StreamVertices(vertices, vertexCount, m_state.fvf, stride);
    const std::size_t firstIndex = m_input.StreamIndexes(indexes, drawn.vertices);
    glDrawElementsBaseVertex(drawn.mode, static_cast<GLsizei>(drawn.vertices), GL_UNSIGNED_SHORT,
                             IndexOffset(firstIndex), baseVertex);
    return D3D_OK;
}

HRESULT Device::DrawPrimitive(D3DPRIMITIVETYPE type, std::uint32_t firstVertex, std::uint32_t primitives) {
    const Primitives drawn = Count(type, primitives);
    if (primitives == 0 || drawn.vertices == 0 || m_state.vertexBuffer == nullptr || !PrepareDraw()) {
        return D3DERR_INVALIDCALL;
    }
    UseKeptVertices();
    glDrawArrays(drawn.mode, static_cast<GLint>(firstVertex), static_cast<GLsizei>(drawn.vertices));
    return D3D_OK;
}

HRESULT Device::DrawIndexedPrimitive(D3DPRIMITIVETYPE type, std::int32_t baseVertex, std::uint32_t firstIndex,
                                     std::uint32_t primitives) {
    const Primitives drawn = Count(type, primitives);
    if (primitives == 0 || drawn.vertices == 0 || m_state.vertexBuffer == nullptr || m_state.indexBuffer == nullptr ||
        !PrepareDraw()) {
        return D3DERR_INVALIDCALL;
    }
    UseKeptVertices();
    m_input.UseIndexes(static_cast<IndexBuffer&>(*m_state.indexBuffer).data.Buffer());
    glDrawElementsBaseVertex(drawn.mode, static_cast<GLsizei>(drawn.vertices), GL_UNSIGNED_SHORT,
                             IndexOffset(firstIndex), baseVertex);
    return D3D_OK;
}

void Device::UseKeptVertices() {
    m_input.UseVertices(static_cast<VertexBuffer&>(*m_state.vertexBuffer).data.Buffer(), m_state.fvf,
                        m_state.vertexStride, m_state.vertexOffset);
}

}  // namespace direct3d
