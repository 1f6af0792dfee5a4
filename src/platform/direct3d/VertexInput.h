// Brings vertices and indexes to OpenGL: one streaming buffer for vertices that callers hand over with a draw, and
// buffers of their own for what they keep.
#pragma once

#include "direct3d/Direct3D.h"
#include "direct3d/GlContext.h"

namespace direct3d {

/// Memory that callers lock, copied to the device when it changed since the last draw.
class KeptData {
public:
    KeptData(std::shared_ptr<GlContext> gl, std::uint32_t size)
        : m_gl(std::move(gl)), m_memory(size), m_version(NextVersion()) {}

    /// Size 0 means up to the end.
    HRESULT Lock(std::uint32_t offset, std::uint32_t size, void*& data, std::uint32_t flags);
    HRESULT Unlock();

    GLuint Buffer();  ///< On the device's thread.

    /// A number that this data has with this content only, and no other data ever.
    std::uint64_t Version() const { return m_version; }
    /// Draws that were put off need the data as it is.
    void SetAwaited(bool isAwaited) { m_isAwaited = isAwaited; }

private:
    static std::uint64_t NextVersion();

    std::shared_ptr<GlContext> m_gl;
    std::vector<std::byte> m_memory;
    std::uint32_t m_locks = 0;
    bool m_isChanged = true;
    bool m_isAwaited = false;
    std::uint64_t m_version;
    GlObject m_object;
};

/// The two kinds of buffer differ in name only.
template <typename Interface>
class KeptBuffer final : public Interface {
public:
    KeptBuffer(std::shared_ptr<GlContext> gl, std::uint32_t size) : data(std::move(gl), size) {}

    HRESULT Lock(std::uint32_t offset, std::uint32_t size, void*& bits, std::uint32_t flags) override {
        return data.Lock(offset, size, bits, flags);
    }
    HRESULT Unlock() override { return data.Unlock(); }

    KeptData data;
};
using VertexBuffer = KeptBuffer<IDirect3DVertexBuffer9>;
using IndexBuffer = KeptBuffer<IDirect3DIndexBuffer9>;

/// A buffer that is filled from start to end and then replaced, so that no draw waits for an earlier one.
class StreamBuffer {
public:
    explicit StreamBuffer(const std::shared_ptr<GlContext>& gl) : m_object(gl, GlKind::Buffer) {}

    /// Into the bound vertex buffer. Returns the offset, a multiple of the alignment.
    std::size_t Put(const void* data, std::size_t size, std::size_t alignment);
    GLuint Name() const { return m_object.Name(); }

private:
    GlObject m_object;
    std::size_t m_capacity = 0;
    std::size_t m_position = 0;
};

class VertexInput {
public:
    explicit VertexInput(const std::shared_ptr<GlContext>& gl);

    /// Returns the number of the first vertex.
    GLint StreamVertices(const void* vertices, std::uint32_t count, std::uint32_t fvf, std::uint32_t stride);

    void UseVertices(GLuint buffer, std::uint32_t fvf, std::uint32_t stride, std::uint32_t offset);
    void UseIndexes(GLuint buffer);
    /// After buffers were deleted.
    void Forget();

private:
    void BindArrayBuffer(GLuint buffer);

    Sent<GLuint, std::uint32_t, std::uint32_t, std::uint32_t> m_layout;
    Sent<GLuint> m_arrayBuffer, m_indexBuffer;
    StreamBuffer m_vertices;
};

}  // namespace direct3d
