#include "VGSMesh.h"

#include <algorithm>
#include <cstring>

#include "VGSMaterialKeys.h"
#include "app/Log.h"

namespace {

constexpr HRESULT NoMaterial = MakeResult(0xFFFFFFFF);

/// Each vertex that the triangles use, in the order in which they first do.
std::vector<std::uint16_t> ListVertices(const std::vector<SVGSSubset::Triangle>& triangles, std::size_t count) {
    std::vector<std::uint16_t> vertices;
    std::vector<bool> isListed(count);
    for (const SVGSSubset::Triangle& triangle : triangles) {
        for (const std::uint16_t vertex : triangle) {
            if (!isListed[vertex]) {
                isListed[vertex] = true;
                vertices.push_back(vertex);
            }
        }
    }
    return vertices;
}

template <typename Buffer>
HRESULT Fill(Buffer& buffer, const void* from, std::size_t size) {
    void* to = nullptr;
    TRY(LogHr(buffer.Lock(0, static_cast<std::uint32_t>(size), to, 0)));
    std::memcpy(to, from, size);
    return LogHr(buffer.Unlock());
}

}  // namespace

void SVGSBox::Grow(const D3DVECTOR& point) {
    min = {std::min(min.x, point.x), std::min(min.y, point.y), std::min(min.z, point.z)};
    max = {std::max(max.x, point.x), std::max(max.y, point.y), std::max(max.z, point.z)};
}

void CVGSMesh::ExchangeOwn(IVGSFields& fields) {
    constexpr std::size_t SmallestSubset = 8;  // two counts of nothing

    fields.Size(vertices);
    if (vertices.empty()) {
        return;
    }
    // The file has the positions of all vertices, then their normals, and so on.
    const auto exchange = [&](auto part) {
        for (SVGSVertex& vertex : vertices) {
            fields.Value(vertex.*part);
        }
    };
    exchange(&SVGSVertex::position);
    exchange(&SVGSVertex::normal);
    exchange(&SVGSVertex::color);
    for (std::size_t set = 0; set < CVGSMaterial::TextureCount; ++set) {
        for (SVGSVertex& vertex : vertices) {
            fields.Value(vertex.coordinates[set]);
        }
    }
    fields.Size(subsets, SmallestSubset);
    for (SVGSSubset& subset : subsets) {
        fields.List(subset.triangles);
        fields.Text(subset.materialName);
    }
}

bool CVGSMesh::IsValid() const {
    return std::all_of(subsets.begin(), subsets.end(), [this](const SVGSSubset& subset) {
        return std::all_of(subset.triangles.begin(), subset.triangles.end(), [this](const auto& triangle) {
            return *std::max_element(triangle.begin(), triangle.end()) < vertices.size();
        });
    });
}

void CVGSMesh::Link(const TVGSNameList<CVGSMaterial*>& materials) {
    m_originals = vertices;
    for (SVGSSubset& subset : subsets) {
        subset.material = materials.Find(subset.materialName);
        subset.vertices = ListVertices(subset.triangles, vertices.size());
    }
}

void CVGSMesh::UpdateAnimation(std::int64_t elapsed) {
    for (SVGSSubset& subset : subsets) {
        for (std::size_t set = 0; subset.material && set < subset.tracks.size(); ++set) {
            const std::vector<SVGSKey>& keys = subset.material->keys[set];
            if (!keys.empty()) {
                SVGSSubset::Track& track = subset.tracks[set];
                CVGSMaterialPlayer player(vertices, m_originals, subset.vertices, set, track.motion);
                track.track.Update(keys, player, elapsed);
                m_isChanged |= player.HasChangedVertices();
            }
        }
    }
}

SVGSBox CVGSMesh::MeasureBox() const {
    SVGSBox box;
    for (const SVGSVertex& vertex : vertices) {
        box.Grow(vertex.position);
    }
    return box;
}

HRESULT CVGSMesh::PrepareBuffers(IDirect3DDevice9& device) {
    const std::size_t size = vertices.size() * sizeof(SVGSVertex);
    if (!m_vertexBuffer) {
        TRY(LogHr(device.CreateVertexBuffer(static_cast<std::uint32_t>(size), 0, SVGSVertex::Format, D3DPOOL_SYSTEMMEM,
                                            m_vertexBuffer)));
        m_isChanged = true;
    }
    if (m_isChanged) {
        TRY(Fill(*m_vertexBuffer, vertices.data(), size));
        m_isChanged = false;
    }
    return m_indexBuffer ? S_OK : CreateIndexBuffer(device);
}

/// One for all subsets, one behind the other.
HRESULT CVGSMesh::CreateIndexBuffer(IDirect3DDevice9& device) {
    std::vector<SVGSSubset::Triangle> triangles;
    for (const SVGSSubset& subset : subsets) {
        triangles.insert(triangles.end(), subset.triangles.begin(), subset.triangles.end());
    }
    const std::size_t size = triangles.size() * sizeof(SVGSSubset::Triangle);
    if (size == 0) {
        return S_OK;
    }
    std::shared_ptr<IDirect3DIndexBuffer9> buffer;
    TRY(LogHr(device.CreateIndexBuffer(static_cast<std::uint32_t>(size), 0, D3DPOOL_SYSTEMMEM, buffer)));
    TRY(Fill(*buffer, triangles.data(), size));
    m_indexBuffer = std::move(buffer);
    return S_OK;
}

HRESULT CVGSMesh::Render(IDirect3DDevice9& device, std::uint32_t suppressed, const SVGSFilters& filters) {
    if (!IsOn() || vertices.empty()) {
        return S_OK;
    }
    TRY(PrepareBuffers(device));
    device.SetFVF(SVGSVertex::Format);
    device.SetStreamSource(m_vertexBuffer, 0, sizeof(SVGSVertex));
    device.SetIndices(m_indexBuffer);
    std::uint32_t firstIndex = 0;
    for (const SVGSSubset& subset : subsets) {
        const auto count = static_cast<std::uint32_t>(subset.triangles.size());
        if (!subset.material) {
            return LogFail(NoMaterial);
        }
        if (subset.material->IsOn() && count != 0) {
            subset.material->Apply(device, suppressed, filters);
            TRY(LogHr(device.DrawIndexedPrimitive(D3DPT_TRIANGLELIST, 0, firstIndex, count)));
        }
        firstIndex += count * 3;
    }
    return S_OK;
}
