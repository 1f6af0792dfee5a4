#pragma once

#include <array>
#include <vector>

#include "VGSIO.h"
#include "VGSKeyTrack.h"
#include "VGSMesh.h"

struct SVGSTransform {
    D3DVECTOR position;
    D3DVECTOR rotation;  ///< Degrees about x, y and z.
    D3DVECTOR scale;
};

/// A mesh at its place.
class CVGSObject final : public CVGSIO {
public:
    static constexpr std::uint32_t Kind = MakeTag("STRC");
    static constexpr std::size_t TrackCount = 3;

    /// What is left out, whatever the materials say. Also for `Render`, beside the object's own.
    enum Flag : std::uint32_t {
        NoTextures = 0x200,
        NoSecondTexture = 0x400,
        Wireframe = 0x800,
        Flat = 0x1000,
        NoCulling = 0x2000,
        Unlit = 0x10000,
        NoFog = 0x20000,
        Unfiltered = 0x80000,
    };

    void SetTextureFilter(const SVGSFilters& filters) { m_filters = filters; }
    void UpdateAnimation(std::int64_t elapsed);
    D3DMATRIX GetWorldMatrix() const;
    /// The matrix is applied after the object's own place.
    HRESULT Render(IDirect3DDevice9& device, const D3DMATRIX& matrix, std::uint32_t renderFlags) const;

    std::u16string meshName;
    CVGSMesh* mesh = nullptr;
    std::uint32_t drawOrder = 0;
    SVGSTransform transform{{}, {}, {1, 1, 1}};
    SVGSTransform offset;  ///< The animation's, added to the transform.
    std::array<std::vector<SVGSKey>, TrackCount> keys;

private:
    void ExchangeOwn(IVGSFields& fields) override;

    SVGSTransform m_original;  ///< What the recovering keys bring back.
    SVGSFilters m_filters;
    std::array<CVGSKeyTrack, TrackCount> m_tracks{CVGSKeyTrack(true), CVGSKeyTrack(true), CVGSKeyTrack(true)};
    std::array<SVGSMotion, TrackCount> m_motions;
};
