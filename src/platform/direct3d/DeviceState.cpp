#include "direct3d/DeviceState.h"

#include <bit>

#include "direct3d/Direct3DX.h"

namespace direct3d {

namespace {

struct RenderStateInfo {
    D3DRENDERSTATETYPE state;
    std::uint32_t initial;
    std::uint32_t changes;
};

constexpr std::uint32_t One = std::bit_cast<std::uint32_t>(1.0f);

constexpr RenderStateInfo RenderStates[] = {
    {D3DRS_ZENABLE, 1, ChangeRaster},
    {D3DRS_ZWRITEENABLE, 1, ChangeRaster},
    {D3DRS_ZFUNC, D3DCMP_LESSEQUAL, ChangeRaster},
    {D3DRS_ALPHATESTENABLE, 0, ChangeProgram},
    {D3DRS_ALPHAREF, 0, ChangeColors},
    {D3DRS_ALPHAFUNC, D3DCMP_ALWAYS, ChangeProgram},
    {D3DRS_ALPHABLENDENABLE, 0, ChangeRaster},
    {D3DRS_SRCBLEND, D3DBLEND_ONE, ChangeRaster},
    {D3DRS_DESTBLEND, D3DBLEND_ZERO, ChangeRaster},
    {D3DRS_BLENDOP, D3DBLENDOP_ADD, ChangeRaster},
    {D3DRS_CULLMODE, D3DCULL_CCW, ChangeRaster},
    {D3DRS_SHADEMODE, D3DSHADE_GOURAUD, ChangeProgram},
    {D3DRS_FILLMODE, D3DFILL_SOLID, ChangeRaster},
    {D3DRS_CLIPPING, 1, 0},
    {D3DRS_CLIPPLANEENABLE, 0, ChangeProgram | ChangeTransforms},
    {D3DRS_LIGHTING, 1, ChangeProgram},
    {D3DRS_AMBIENT, 0, ChangeLights},
    {D3DRS_SPECULARENABLE, 0, ChangeProgram},
    {D3DRS_COLORVERTEX, 1, ChangeProgram},
    {D3DRS_DIFFUSEMATERIALSOURCE, D3DMCS_COLOR1, ChangeProgram},
    {D3DRS_AMBIENTMATERIALSOURCE, D3DMCS_MATERIAL, ChangeProgram},
    {D3DRS_SPECULARMATERIALSOURCE, D3DMCS_COLOR2, ChangeProgram},
    {D3DRS_EMISSIVEMATERIALSOURCE, D3DMCS_MATERIAL, ChangeProgram},
    {D3DRS_NORMALIZENORMALS, 0, ChangeProgram},
    {D3DRS_FOGENABLE, 0, ChangeProgram},
    {D3DRS_FOGCOLOR, 0, ChangeColors},
    {D3DRS_FOGTABLEMODE, D3DFOG_NONE, ChangeProgram},
    {D3DRS_FOGVERTEXMODE, D3DFOG_NONE, ChangeProgram},
    {D3DRS_FOGSTART, 0, ChangeColors},
    {D3DRS_FOGEND, One, ChangeColors},
    {D3DRS_FOGDENSITY, One, ChangeColors},
    {D3DRS_TEXTUREFACTOR, 0xFFFFFFFF, ChangeColors},
    {D3DRS_COLORWRITEENABLE, 0xF, ChangeRaster},
    {D3DRS_MULTISAMPLEANTIALIAS, 1, ChangeRaster},
    {D3DRS_WRAP0, 0, 0},
    {D3DRS_LASTPIXEL, 1, 0},
};

constexpr bool IsInOrder() {
    for (std::uint32_t state = 0; state < std::size(RenderStates); ++state) {
        if (RenderStates[state].state != state) {
            return false;
        }
    }
    return std::size(RenderStates) == D3DRS_COUNT;
}
static_assert(IsInOrder(), "the table is read by index");

std::array<std::uint32_t, D3DTSS_COUNT> InitialStage(std::uint32_t stage) {
    std::array<std::uint32_t, D3DTSS_COUNT> states{};
    states[D3DTSS_COLOROP] = stage == 0 ? D3DTOP_MODULATE : D3DTOP_DISABLE;
    states[D3DTSS_COLORARG1] = D3DTA_TEXTURE;
    states[D3DTSS_COLORARG2] = D3DTA_CURRENT;
    states[D3DTSS_ALPHAOP] = stage == 0 ? D3DTOP_SELECTARG1 : D3DTOP_DISABLE;
    states[D3DTSS_ALPHAARG1] = D3DTA_TEXTURE;
    states[D3DTSS_ALPHAARG2] = D3DTA_CURRENT;
    states[D3DTSS_TEXCOORDINDEX] = stage;
    states[D3DTSS_TEXTURETRANSFORMFLAGS] = D3DTTFF_DISABLE;
    return states;
}

std::array<std::uint32_t, D3DSAMP_COUNT> InitialSampler() {
    std::array<std::uint32_t, D3DSAMP_COUNT> states{};
    states[D3DSAMP_ADDRESSU] = D3DTADDRESS_WRAP;
    states[D3DSAMP_ADDRESSV] = D3DTADDRESS_WRAP;
    states[D3DSAMP_MAGFILTER] = D3DTEXF_POINT;
    states[D3DSAMP_MINFILTER] = D3DTEXF_POINT;
    states[D3DSAMP_MIPFILTER] = D3DTEXF_NONE;
    states[D3DSAMP_MAXANISOTROPY] = 1;
    return states;
}

}  // namespace

std::uint32_t ChangesOf(D3DRENDERSTATETYPE state) {
    return RenderStates[state].changes;
}

DeviceState DeviceState::Initial(std::uint32_t width, std::uint32_t height) {
    DeviceState state;
    for (const RenderStateInfo& info : RenderStates) {
        state.render[info.state] = info.initial;
    }
    for (std::uint32_t stage = 0; stage < StageCount; ++stage) {
        state.stages[stage] = InitialStage(stage);
    }
    state.samplers.fill(InitialSampler());
    state.transforms.fill(D3DXMatrixIdentity());
    state.viewport = {.Width = width, .Height = height};
    return state;
}

}  // namespace direct3d
