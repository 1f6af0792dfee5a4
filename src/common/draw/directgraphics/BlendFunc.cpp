#include "directgraphics/BlendFunc.h"

#include <algorithm>
#include <array>

#include "app/Log.h"

namespace {

constexpr D3DCOLOR GsPackColorArgb(COLORREF color, std::uint8_t alpha) {
    return D3DCOLOR::From(color, alpha);
}

/// Leaves the quad's alpha out, so that the alpha test sees the texture's own.
constexpr D3DCOLOR GsPackColorOpaque(COLORREF color, std::uint8_t) {
    return D3DCOLOR::From(color, 255);
}

/// The less alpha, the whiter: a transparent quad leaves the screen as it was.
constexpr D3DCOLOR GsPackColorMulti(COLORREF color, std::uint8_t alpha) {
    const auto whiten = [rest = 255u - alpha](std::uint8_t value) {
        return static_cast<std::uint8_t>(value + (255u - value) * rest / 255);
    };
    return D3DCOLOR::Argb(255, whiten(color.Red()), whiten(color.Green()), whiten(color.Blue()));
}

constexpr GsBlendFunc Normal{true, D3DBLEND_SRCALPHA, D3DBLEND_INVSRCALPHA, D3DBLENDOP_ADD, &GsPackColorArgb};
constexpr GsBlendFunc Add{true, D3DBLEND_SRCALPHA, D3DBLEND_ONE, D3DBLENDOP_ADD, &GsPackColorArgb};
constexpr GsBlendFunc Sub{true, D3DBLEND_SRCALPHA, D3DBLEND_ONE, D3DBLENDOP_REVSUBTRACT, &GsPackColorArgb};
constexpr GsBlendFunc Multi{true, D3DBLEND_DESTCOLOR, D3DBLEND_ZERO, D3DBLENDOP_ADD, &GsPackColorMulti};
constexpr GsBlendFunc AlphaKey{false, D3DBLEND_SRCALPHA, D3DBLEND_INVSRCALPHA, D3DBLENDOP_ADD, &GsPackColorOpaque};

constexpr std::array<const GsBlendFunc*, GsBlendCount> BlendFuncs{&Normal, &Add,    &Sub,     &Multi,
                                                                  nullptr, nullptr, &AlphaKey};

HRESULT SetStage(IDirect3DDevice9* device, std::uint32_t stage, D3DTEXTUREOP operation, std::uint32_t argument1,
                 std::uint32_t argument2) {
    if (!device) {
        return LogFail(E_INVALIDARG);
    }
    device->SetTextureStageState(stage, D3DTSS_COLOROP, operation);
    device->SetTextureStageState(stage, D3DTSS_COLORARG1, argument1);
    device->SetTextureStageState(stage, D3DTSS_COLORARG2, argument2);
    device->SetTextureStageState(stage, D3DTSS_ALPHAOP, operation);
    device->SetTextureStageState(stage, D3DTSS_ALPHAARG1, argument1);
    device->SetTextureStageState(stage, D3DTSS_ALPHAARG2, argument2);
    return S_OK;
}

}  // namespace

HRESULT GsBlendFunc::SetRenderStates(IDirect3DDevice9* device, std::uint32_t alphaReference) const {
    if (!device) {
        return LogFail(E_INVALIDARG);
    }
    device->SetRenderState(D3DRS_ALPHABLENDENABLE, m_blending);
    device->SetRenderState(D3DRS_SRCBLEND, m_source);
    device->SetRenderState(D3DRS_DESTBLEND, m_destination);
    device->SetRenderState(D3DRS_BLENDOP, m_operation);
    device->SetRenderState(D3DRS_ALPHATESTENABLE, true);
    device->SetRenderState(D3DRS_ALPHAREF, m_blending ? 1 : alphaReference & 0xFF);
    device->SetRenderState(D3DRS_ALPHAFUNC, D3DCMP_GREATEREQUAL);
    return S_OK;
}

HRESULT GsBlendFunc::SetStageStates(IDirect3DDevice9* device, std::uint32_t stage) {
    return SetStage(device, stage, D3DTOP_MODULATE, D3DTA_TEXTURE, D3DTA_DIFFUSE);
}

HRESULT GsBlendFunc::SetStageStatesNoTexture(IDirect3DDevice9* device, std::uint32_t stage) {
    return SetStage(device, stage, D3DTOP_SELECTARG1, D3DTA_DIFFUSE, D3DTA_CURRENT);
}

D3DCOLOR GsBlendFunc::PackColor(COLORREF color, std::uint16_t alpha) const {
    return m_pack(color, static_cast<std::uint8_t>(std::min<std::uint16_t>(alpha, 255)));
}

const GsBlendFunc* GsGetBlendFunc(std::uint32_t index) {
    if (index >= BlendFuncs.size()) {
        LogFail(E_INVALIDARG);
        return nullptr;
    }
    return BlendFuncs[index];
}

HRESULT GsFindBlendFunc(std::uint32_t index, const GsBlendFunc*& blend) {
    if (index >= BlendFuncs.size()) {
        return LogFail(E_INVALIDARG);
    }
    if (!BlendFuncs[index]) {
        return LogFail(E_NOTIMPL);
    }
    blend = BlendFuncs[index];
    return S_OK;
}
