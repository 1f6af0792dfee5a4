#include "direct3d/VertexInput.h"

#include <algorithm>
#include <atomic>
#include <cstring>

#include "direct3d/ShaderText.h"

namespace direct3d {

namespace {

constexpr std::size_t StreamCapacity = 1 << 20;
constexpr std::uint32_t CoordinateCountShift = 8;

/// Points the attributes into the bound buffer, in the order in which a vertex format lays them out.
class AttributeWriter {
public:
    AttributeWriter(std::uint32_t stride, std::uint32_t offset) : m_stride(stride), m_offset(offset) {}

    void Floats(GLuint attribute, GLint count) { Add(attribute, count, GL_FLOAT, GL_FALSE, std::size_t(count) * 4); }
    void Color(GLuint attribute) { Add(attribute, GL_BGRA, GL_UNSIGNED_BYTE, GL_TRUE, 4); }
    static void Constant(GLuint attribute, float value) {
        glDisableVertexAttribArray(attribute);
        glVertexAttrib4f(attribute, value, value, value, value);
    }

private:
    void Add(GLuint attribute, GLint size, GLenum type, GLboolean isNormalized, std::size_t bytes) {
        glEnableVertexAttribArray(attribute);
        glVertexAttribPointer(attribute, size, type, isNormalized, static_cast<GLsizei>(m_stride),
                              reinterpret_cast<const void*>(m_offset));
        m_offset += bytes;
    }

    std::uint32_t m_stride;
    std::size_t m_offset;
};

void SetAttributes(std::uint32_t fvf, std::uint32_t stride, std::uint32_t offset) {
    AttributeWriter writer(stride, offset);
    writer.Floats(AttributePosition, (fvf & D3DFVF_XYZRHW) != 0 ? 4 : 3);
    (fvf & D3DFVF_NORMAL) != 0 ? writer.Floats(AttributeNormal, 3) : writer.Constant(AttributeNormal, 0);
    (fvf & D3DFVF_DIFFUSE) != 0 ? writer.Color(AttributeDiffuse) : writer.Constant(AttributeDiffuse, 1);
    (fvf & D3DFVF_SPECULAR) != 0 ? writer.Color(AttributeSpecular) : writer.Constant(AttributeSpecular, 0);
    const std::uint32_t sets = (fvf & D3DFVF_TEXCOUNT_MASK) >> CoordinateCountShift;
    for (std::uint32_t set = 0; set < StageCount; ++set) {
        set < sets ? writer.Floats(AttributeCoordinates + set, 2) : writer.Constant(AttributeCoordinates + set, 0);
    }
}

}  // namespace

std::uint64_t KeptData::NextVersion() {
    static std::atomic<std::uint64_t> changes = 0;
    return ++changes;
}

HRESULT KeptData::Lock(std::uint32_t offset, std::uint32_t size, void*& data, std::uint32_t flags) {
    const std::size_t length = size == 0 ? m_memory.size() - std::min<std::size_t>(offset, m_memory.size()) : size;
    if (offset > m_memory.size() || length > m_memory.size() - offset) {
        return D3DERR_INVALIDCALL;
    }
    if ((flags & D3DLOCK_READONLY) == 0) {
        if (m_isAwaited && m_gl->Enter()) {
            m_gl->runPutOff();
        }
        m_isChanged = true;
        m_version = NextVersion();
    }
    data = m_memory.data() + offset;
    ++m_locks;
    return D3D_OK;
}

HRESULT KeptData::Unlock() {
    if (m_locks == 0) {
        return D3DERR_INVALIDCALL;
    }
    --m_locks;
    return D3D_OK;
}

GLuint KeptData::Buffer() {
    if (!m_object) {
        m_object = GlObject(m_gl, GlKind::Buffer);
    }
    if (m_isChanged) {
        // Any target does; this one disturbs neither the vertices nor the indexes in use.
        glBindBuffer(GL_COPY_WRITE_BUFFER, m_object.Name());
        glBufferData(GL_COPY_WRITE_BUFFER, static_cast<GLsizeiptr>(m_memory.size()), m_memory.data(), GL_DYNAMIC_DRAW);
        m_isChanged = false;
    }
    return m_object.Name();
}

std::size_t StreamBuffer::Put(const void* data, std::size_t size, std::size_t alignment) {
    std::size_t offset = (m_position + alignment - 1) / alignment * alignment;
    if (offset + size > m_capacity) {
        m_capacity = std::max({m_capacity, size, StreamCapacity});
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(m_capacity), nullptr, GL_STREAM_DRAW);
        offset = 0;
    }
    constexpr GLbitfield Access = GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_RANGE_BIT | GL_MAP_UNSYNCHRONIZED_BIT;
    void* room =
        glMapBufferRange(GL_ARRAY_BUFFER, static_cast<GLintptr>(offset), static_cast<GLsizeiptr>(size), Access);
    if (room != nullptr) {
        std::memcpy(room, data, size);
        glUnmapBuffer(GL_ARRAY_BUFFER);
    }
    m_position = offset + size;
    return offset;
}

VertexInput::VertexInput(const std::shared_ptr<GlContext>& gl) : m_vertices(gl) {
    GLuint layout = 0;  // The context's only one, deleted with it.
    glGenVertexArrays(1, &layout);
    glBindVertexArray(layout);
}

GLint VertexInput::StreamVertices(const void* vertices, std::uint32_t count, std::uint32_t fvf, std::uint32_t stride) {
    BindArrayBuffer(m_vertices.Name());
    const std::size_t offset = m_vertices.Put(vertices, std::size_t{count} * stride, stride);
    UseVertices(m_vertices.Name(), fvf, stride, 0);
    return static_cast<GLint>(offset / stride);
}

void VertexInput::UseVertices(GLuint buffer, std::uint32_t fvf, std::uint32_t stride, std::uint32_t offset) {
    if (m_layout.IsNews(buffer, fvf, stride, offset)) {
        BindArrayBuffer(buffer);
        SetAttributes(fvf, stride, offset);
    }
}

void VertexInput::UseIndexes(GLuint buffer) {
    if (m_indexBuffer.IsNews(buffer)) {
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    }
}

void VertexInput::Forget() {
    m_layout.Forget();
    m_arrayBuffer.Forget();
    m_indexBuffer.Forget();
}

void VertexInput::BindArrayBuffer(GLuint buffer) {
    if (m_arrayBuffer.IsNews(buffer)) {
        glBindBuffer(GL_ARRAY_BUFFER, buffer);
    }
}

}  // namespace direct3d
