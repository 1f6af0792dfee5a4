#include "direct3d/ProgramKey.h"

namespace direct3d {

namespace {

struct Arguments {
    std::uint8_t first, second;
};

Arguments UsedArguments(std::uint32_t operation, std::uint32_t first, std::uint32_t second) {
    return {static_cast<std::uint8_t>(operation == D3DTOP_SELECTARG2 || operation == D3DTOP_DISABLE ? 0 : first),
            static_cast<std::uint8_t>(operation == D3DTOP_SELECTARG1 || operation == D3DTOP_DISABLE ? 0 : second)};
}

StageKey MakeStageKey(const std::array<std::uint32_t, D3DTSS_COUNT>& states) {
    const Arguments color = UsedArguments(states[D3DTSS_COLOROP], states[D3DTSS_COLORARG1], states[D3DTSS_COLORARG2]);
    const Arguments alpha = UsedArguments(states[D3DTSS_ALPHAOP], states[D3DTSS_ALPHAARG1], states[D3DTSS_ALPHAARG2]);
    return {
        .colorOp = static_cast<std::uint8_t>(states[D3DTSS_COLOROP]),
        .colorArg1 = color.first,
        .colorArg2 = color.second,
        .alphaOp = static_cast<std::uint8_t>(states[D3DTSS_ALPHAOP]),
        .alphaArg1 = alpha.first,
        .alphaArg2 = alpha.second,
        .coordinates = static_cast<std::uint8_t>(states[D3DTSS_TEXCOORDINDEX] % StageCount),
        .isTransformed = states[D3DTSS_TEXTURETRANSFORMFLAGS] != D3DTTFF_DISABLE,
    };
}

/// A colour that the vertex doesn't have comes from the material.
std::uint8_t MaterialSource(const DeviceState& state, D3DRENDERSTATETYPE source) {
    const std::uint32_t wanted = state.Render(source);
    const bool isThere = (wanted == D3DMCS_COLOR1 && (state.fvf & D3DFVF_DIFFUSE) != 0) ||
                         (wanted == D3DMCS_COLOR2 && (state.fvf & D3DFVF_SPECULAR) != 0);
    return static_cast<std::uint8_t>(state.IsOn(D3DRS_COLORVERTEX) && isThere ? wanted : D3DMCS_MATERIAL);
}

void AddLighting(const DeviceState& state, ProgramKey& key) {
    key.isLit = state.IsOn(D3DRS_LIGHTING);
    if (!key.isLit) {
        return;
    }
    key.normalizes = state.IsOn(D3DRS_NORMALIZENORMALS);
    key.diffuseSource = MaterialSource(state, D3DRS_DIFFUSEMATERIALSOURCE);
    key.ambientSource = MaterialSource(state, D3DRS_AMBIENTMATERIALSOURCE);
    key.specularSource = MaterialSource(state, D3DRS_SPECULARMATERIALSOURCE);
    key.emissiveSource = MaterialSource(state, D3DRS_EMISSIVEMATERIALSOURCE);
}

}  // namespace

ProgramKey MakeProgramKey(const DeviceState& state) {
    ProgramKey key;
    key.isScreen = (state.fvf & D3DFVF_XYZRHW) != 0;
    key.isFlat = state.Render(D3DRS_SHADEMODE) == D3DSHADE_FLAT;
    key.addsSpecular = state.IsOn(D3DRS_SPECULARENABLE);
    if (state.IsOn(D3DRS_ALPHATESTENABLE) && state.Render(D3DRS_ALPHAFUNC) != D3DCMP_ALWAYS) {
        key.alphaFunction = static_cast<std::uint8_t>(state.Render(D3DRS_ALPHAFUNC));
    }
    if (!key.isScreen) {
        AddLighting(state, key);
        key.clipPlanes = static_cast<std::uint8_t>(state.Render(D3DRS_CLIPPLANEENABLE));
        if (state.IsOn(D3DRS_FOGENABLE)) {
            // Both kinds are worked out for each vertex.
            const std::uint32_t table = state.Render(D3DRS_FOGTABLEMODE);
            key.fogMode = static_cast<std::uint8_t>(table != D3DFOG_NONE ? table : state.Render(D3DRS_FOGVERTEXMODE));
        }
    }
    while (key.stageCount < StageCount && state.stages[key.stageCount][D3DTSS_COLOROP] != D3DTOP_DISABLE) {
        key.stages[key.stageCount] = MakeStageKey(state.stages[key.stageCount]);
        ++key.stageCount;
    }
    return key;
}

}  // namespace direct3d
