// The blend modes of 2D drawing. A mode also says how a quad's colour and alpha go into its vertices (PackColor).
#pragma once

#include <cstdint>

#include "direct3d/Direct3D.h"

/// Chosen by number everywhere; 4 and 5 are unassigned.
enum GsBlendIndex : std::uint32_t {
    GsBlendNormal = 0,    ///< Ordinary transparency.
    GsBlendAdd = 1,       ///< Adds the source, weighted by its alpha.
    GsBlendSub = 2,       ///< Subtracts it.
    GsBlendMulti = 3,     ///< Multiplies by the source's colour.
    GsBlendAlphaKey = 6,  ///< No blending: pixels whose alpha reaches a reference are drawn, others are not.
    GsBlendCount = 7,
};

class GsBlendFunc {
public:
    using PackFunction = D3DCOLOR (*)(COLORREF color, std::uint8_t alpha);

    constexpr GsBlendFunc(bool blending, D3DBLEND source, D3DBLEND destination, D3DBLENDOP operation, PackFunction pack)
        : m_blending(blending), m_source(source), m_destination(destination), m_operation(operation), m_pack(pack) {}

    /// Only AlphaKey looks at the reference.
    HRESULT SetRenderStates(IDirect3DDevice9* device, std::uint32_t alphaReference) const;
    /// Texture times vertex colour.
    static HRESULT SetStageStates(IDirect3DDevice9* device, std::uint32_t stage);
    /// The vertex colour alone.
    static HRESULT SetStageStatesNoTexture(IDirect3DDevice9* device, std::uint32_t stage);

    /// Alpha above 255 counts as 255.
    D3DCOLOR PackColor(COLORREF color, std::uint16_t alpha) const;

private:
    bool m_blending;
    D3DBLEND m_source;
    D3DBLEND m_destination;
    D3DBLENDOP m_operation;
    PackFunction m_pack;
};

/// Null for 4 and 5, and, with a log line, above 6.
const GsBlendFunc* GsGetBlendFunc(std::uint32_t index);
/// The same for callers that have to answer with a result: E_NOTIMPL for 4 and 5, E_INVALIDARG above 6, both logged.
HRESULT GsFindBlendFunc(std::uint32_t index, const GsBlendFunc*& blend);
