#include "VGSMaterial.h"

namespace {

struct StageRow {
    D3DTEXTUREOP colorOperation;
    std::uint32_t colorFirst, colorSecond;
    D3DTEXTUREOP alphaOperation;
    std::uint32_t alphaFirst, alphaSecond;
};

struct BlendRow {
    std::uint32_t blend;
    bool writesDepth;
    D3DBLEND source, destination;
    bool isTransparent;
    StageRow stage;
};

constexpr StageRow TextureTimesColor{D3DTOP_MODULATE, D3DTA_TEXTURE, D3DTA_DIFFUSE,
                                     D3DTOP_MODULATE, D3DTA_TEXTURE, D3DTA_DIFFUSE};
constexpr StageRow ColorInShape{D3DTOP_SELECTARG1, D3DTA_DIFFUSE, D3DTA_CURRENT,
                                D3DTOP_MODULATE,   D3DTA_TEXTURE, D3DTA_DIFFUSE};

/// The last one is for everything else.
constexpr BlendRow FirstStage[] = {
    {CVGSMaterial::Transparent, true, D3DBLEND_SRCALPHA, D3DBLEND_INVSRCALPHA, true, TextureTimesColor},
    {CVGSMaterial::Add, false, D3DBLEND_SRCALPHA, D3DBLEND_ONE, true, TextureTimesColor},
    {CVGSMaterial::Multiply, false, D3DBLEND_ZERO, D3DBLEND_SRCCOLOR, true, TextureTimesColor},
    {CVGSMaterial::AddColor, false, D3DBLEND_SRCALPHA, D3DBLEND_ONE, true, ColorInShape},
    {CVGSMaterial::MultiplyColor, false, D3DBLEND_ZERO, D3DBLEND_SRCCOLOR, true, ColorInShape},
    {~0u,
     true,
     D3DBLEND_SRCALPHA,
     D3DBLEND_INVSRCALPHA,
     false,
     {D3DTOP_MODULATE, D3DTA_TEXTURE, D3DTA_CURRENT, D3DTOP_DISABLE, D3DTA_TEXTURE, D3DTA_CURRENT}},
};

struct SecondRow {
    std::uint32_t blend;
    D3DTEXTUREOP operation;
    std::uint32_t first;
};
constexpr SecondRow SecondStage[] = {
    {CVGSMaterial::Blend2, D3DTOP_BLENDTEXTUREALPHA, D3DTA_TEXTURE},
    {CVGSMaterial::Add2, D3DTOP_ADD, D3DTA_TEXTURE},
    {CVGSMaterial::Multiply2, D3DTOP_MODULATE, D3DTA_TEXTURE},
    {CVGSMaterial::AddColor2, D3DTOP_ADD, D3DTA_DIFFUSE},
    {CVGSMaterial::MultiplyColor2, D3DTOP_MODULATE, D3DTA_DIFFUSE},
    {~0u, D3DTOP_SELECTARG1, D3DTA_TEXTURE},
};

template <typename Row, std::size_t Count>
const Row& FindRow(const Row (&rows)[Count], std::uint32_t blend) {
    std::size_t found = 0;
    while (found + 1 < Count && (rows[found].blend & blend) == 0) {
        ++found;
    }
    return rows[found];
}

D3DCULL CullModeOf(std::uint32_t active) {
    if ((active & CVGSMaterial::TwoSided) != 0) {
        return D3DCULL_NONE;
    }
    return (active & CVGSMaterial::HideCounterClockwise) != 0 ? D3DCULL_CCW
           : (active & CVGSMaterial::HideClockwise) != 0      ? D3DCULL_CW
                                                              : D3DCULL_NONE;
}

void SetFilters(IDirect3DDevice9& device, std::uint32_t stage, const SVGSFilters& filters) {
    device.SetSamplerState(stage, D3DSAMP_MAGFILTER, filters.mag);
    device.SetSamplerState(stage, D3DSAMP_MINFILTER, filters.min);
}

void SetStage(IDirect3DDevice9& device, std::uint32_t stage, const StageRow& row) {
    device.SetTextureStageState(stage, D3DTSS_COLOROP, row.colorOperation);
    device.SetTextureStageState(stage, D3DTSS_COLORARG1, row.colorFirst);
    device.SetTextureStageState(stage, D3DTSS_COLORARG2, row.colorSecond);
    device.SetTextureStageState(stage, D3DTSS_ALPHAOP, row.alphaOperation);
    device.SetTextureStageState(stage, D3DTSS_ALPHAARG1, row.alphaFirst);
    device.SetTextureStageState(stage, D3DTSS_ALPHAARG2, row.alphaSecond);
}

}  // namespace

void CVGSMaterial::Apply(IDirect3DDevice9& device, std::uint32_t suppressed, const SVGSFilters& filters) const {
    const std::uint32_t active = flags & ~suppressed;
    ApplyColors(device, active);
    const SVGSFilters chosen = (active & Filtered) != 0 ? filters : SVGSFilters();
    SetFilters(device, 0, (blend & Point1) != 0 ? SVGSFilters() : chosen);
    SetFilters(device, 1, (blend & Point2) != 0 ? SVGSFilters() : chosen);
    ApplyFirstStage(device, FindTexture(0, Solid | Texture1, active));
    ApplySecondStage(device, FindTexture(1, Solid | Texture1 | Texture2, active));
}

void CVGSMaterial::ApplyColors(IDirect3DDevice9& device, std::uint32_t active) const {
    const bool isLit = (active & Lit) != 0;
    device.SetRenderState(D3DRS_CULLMODE, CullModeOf(active));
    device.SetRenderState(D3DRS_FILLMODE, (active & Solid) != 0 ? D3DFILL_SOLID : D3DFILL_WIREFRAME);
    device.SetRenderState(D3DRS_SHADEMODE, (active & Smooth) != 0 ? D3DSHADE_GOURAUD : D3DSHADE_FLAT);
    device.SetRenderState(D3DRS_LIGHTING, isLit);
    device.LightEnable(0, isLit);
    device.SetRenderState(D3DRS_FOGENABLE, (active & Fogged) != 0);
    device.SetMaterial({.Diffuse = VGSColorToColorValue(diffuse),
                        .Ambient = VGSColorToColorValue(ambient),
                        .Specular = VGSColorToColorValue(specular),
                        .Emissive = VGSColorToColorValue(emissive),
                        .Power = power});
}

void CVGSMaterial::ApplyFirstStage(IDirect3DDevice9& device, const std::shared_ptr<IDirect3DTexture9>& texture) const {
    const BlendRow& row = FindRow(FirstStage, blend);
    device.SetRenderState(D3DRS_ZENABLE, true);
    device.SetRenderState(D3DRS_ZFUNC, D3DCMP_LESSEQUAL);
    device.SetRenderState(D3DRS_ZWRITEENABLE, row.writesDepth && (flags & WritesDepth) != 0);
    device.SetRenderState(D3DRS_SRCBLEND, row.source);
    device.SetRenderState(D3DRS_DESTBLEND, row.destination);
    device.SetRenderState(D3DRS_ALPHABLENDENABLE, row.isTransparent);
    device.SetRenderState(D3DRS_ALPHATESTENABLE, row.isTransparent);
    device.SetRenderState(D3DRS_ALPHAFUNC, row.isTransparent ? D3DCMP_GREATEREQUAL : D3DCMP_ALWAYS);
    device.SetRenderState(D3DRS_ALPHAREF, alphaReference);
    SetStage(device, 0, row.stage);
    device.SetTexture(0, texture);
}

void CVGSMaterial::ApplySecondStage(IDirect3DDevice9& device, const std::shared_ptr<IDirect3DTexture9>& texture) const {
    const SecondRow& row = FindRow(SecondStage, blend);
    const D3DTEXTUREOP operation = texture ? row.operation : D3DTOP_DISABLE;
    SetStage(device, 1, {operation, row.first, D3DTA_CURRENT, D3DTOP_DISABLE, D3DTA_CURRENT, D3DTA_TEXTURE});
    device.SetTexture(1, texture);
}

std::shared_ptr<IDirect3DTexture9> CVGSMaterial::FindTexture(std::size_t n, std::uint32_t needed,
                                                             std::uint32_t active) const {
    return textures[n] && (active & needed) == needed ? textures[n]->GetTexture() : nullptr;
}

void CVGSMaterial::ExchangeOwn(IVGSFields& fields) {
    fields.Value(blend);
    fields.Value(diffuse);
    fields.Value(specular);
    fields.Value(ambient);
    fields.Value(emissive);
    fields.Value(power);
    fields.Value(alphaReference);
    for (std::u16string& texture : textureNames) {
        fields.Text(texture);
    }
    for (std::vector<SVGSKey>& track : keys) {
        fields.List(track);
    }
}
