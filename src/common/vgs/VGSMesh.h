#pragma once

#include <array>
#include <limits>
#include <memory>
#include <vector>

#include "VGSIO.h"
#include "VGSKeyTrack.h"
#include "VGSMaterial.h"
#include "VGSNameList.h"

struct SVGSBox {
    static constexpr float Limit = std::numeric_limits<float>::max();

    D3DVECTOR min{Limit, Limit, Limit};
    D3DVECTOR max{-Limit, -Limit, -Limit};

    void Grow(const D3DVECTOR& point);
    bool IsEmpty() const { return min.x > max.x; }
};

/// As the device takes it.
struct SVGSVertex {
    static constexpr std::uint32_t Format = D3DFVF_XYZ | D3DFVF_NORMAL | D3DFVF_DIFFUSE | D3DFVF_TEX2;
    struct Coordinates {
        float u = 0, v = 0;
    };

    D3DVECTOR position, normal;
    D3DCOLOR color;
    std::array<Coordinates, CVGSMaterial::TextureCount> coordinates;
};
static_assert(sizeof(SVGSVertex) == 44);

/// The triangles of a mesh that share a material.
struct SVGSSubset {
    using Triangle = std::array<std::uint16_t, 3>;
    struct Track {
        CVGSKeyTrack track;
        SVGSMotion motion;
    };

    std::vector<Triangle> triangles;
    std::u16string materialName;
    CVGSMaterial* material = nullptr;
    std::vector<std::uint16_t> vertices;                   ///< Each that the triangles use, once.
    std::array<Track, CVGSMaterial::TextureCount> tracks;  ///< Each moves its set of coordinates.
};

class CVGSMesh final : public CVGSIO {
public:
    static constexpr std::uint32_t Kind = MakeTag("MSH ");

    /// Finds the subsets' materials. Call it after loading.
    void Link(const TVGSNameList<CVGSMaterial*>& materials);
    void UpdateAnimation(std::int64_t elapsed);
    SVGSBox MeasureBox() const;

    /// Draws with the device's transforms. A visible mesh needs a material for each subset.
    HRESULT Render(IDirect3DDevice9& device, std::uint32_t suppressed, const SVGSFilters& filters);

    std::vector<SVGSVertex> vertices;
    std::vector<SVGSSubset> subsets;

private:
    void ExchangeOwn(IVGSFields& fields) override;
    bool IsValid() const override;
    HRESULT PrepareBuffers(IDirect3DDevice9& device);
    HRESULT CreateIndexBuffer(IDirect3DDevice9& device);

    std::vector<SVGSVertex> m_originals;  ///< What the recovering keys bring back.
    std::shared_ptr<IDirect3DVertexBuffer9> m_vertexBuffer;
    std::shared_ptr<IDirect3DIndexBuffer9> m_indexBuffer;
    bool m_isChanged = false;  ///< The vertex buffer holds older vertices.
};
