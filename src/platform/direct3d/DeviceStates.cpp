// The states that callers set: kept, and compared, so that the next draw looks only at what changed.
#include "direct3d/Device.h"

namespace direct3d {

template <typename Value>
void Device::Store(Value& stored, const Value& value, std::uint32_t changes) {
    if (stored != value) {
        stored = value;
        m_changes |= changes;
    }
}

void Device::SetState(const FullDeviceState& state) {
    m_state = state;
    m_changes = ChangeAll;
}

void Device::SetRenderState(D3DRENDERSTATETYPE state, std::uint32_t value) {
    if (state < D3DRS_COUNT) {
        Store(m_state.render[state], value, ChangesOf(state));
    }
}

HRESULT Device::GetRenderState(D3DRENDERSTATETYPE state, std::uint32_t& value) const {
    if (state >= D3DRS_COUNT) {
        return D3DERR_INVALIDCALL;
    }
    value = m_state.render[state];
    return D3D_OK;
}

void Device::SetTextureStageState(std::uint32_t stage, D3DTEXTURESTAGESTATETYPE state, std::uint32_t value) {
    if (stage >= StageCount || state >= D3DTSS_COUNT) {
        return;
    }
    Store(m_state.stages[stage][state], value, ChangeProgram);
}

void Device::SetSamplerState(std::uint32_t sampler, D3DSAMPLERSTATETYPE state, std::uint32_t value) {
    if (sampler >= StageCount || state >= D3DSAMP_COUNT) {
        return;
    }
    Store(m_state.samplers[sampler][state], value, ChangeSamplers);
}

void Device::SetTransform(D3DTRANSFORMSTATETYPE state, const D3DMATRIX& matrix) {
    if (state < D3DTS_COUNT) {
        Store(m_state.transforms[state], matrix, ChangeTransforms);
    }
}

HRESULT Device::GetTransform(D3DTRANSFORMSTATETYPE state, D3DMATRIX& matrix) const {
    if (state >= D3DTS_COUNT) {
        return D3DERR_INVALIDCALL;
    }
    matrix = m_state.transforms[state];
    return D3D_OK;
}

HRESULT Device::SetViewport(const D3DVIEWPORT9& viewport) {
    const TargetSize target = Target();
    const auto fits = [](std::uint32_t start, std::uint32_t length, std::uint32_t all) {
        return start <= all && length <= all - start;
    };
    if (!fits(viewport.X, viewport.Width, target.width) || !fits(viewport.Y, viewport.Height, target.height)) {
        return D3DERR_INVALIDCALL;
    }
    Store(m_state.viewport, viewport, ChangeTransforms);
    return D3D_OK;
}

HRESULT Device::GetViewport(D3DVIEWPORT9& viewport) const {
    viewport = m_state.viewport;
    return D3D_OK;
}

void Device::SetMaterial(const D3DMATERIAL9& material) {
    m_state.material = material;
    m_changes |= ChangeLights;
}

void Device::SetLight(std::uint32_t index, const D3DLIGHT9& light) {
    if (index >= LightCount) {
        return;
    }
    m_state.lights[index] = light;
    m_changes |= ChangeLights;
}

void Device::LightEnable(std::uint32_t index, bool enable) {
    if (index < LightCount) {
        Store(m_state.isLightOn[index], enable, ChangeLights);
    }
}

void Device::SetClipPlane(std::uint32_t index, const float (&plane)[4]) {
    if (index >= ClipPlaneCount) {
        return;
    }
    Store(m_state.clipPlanes[index], std::to_array(plane), ChangeTransforms);
}

void Device::SetTexture(std::uint32_t stage, const std::shared_ptr<IDirect3DTexture9>& texture) {
    if (stage >= StageCount) {
        return;
    }
    if (texture != nullptr) {
        const D3DPOOL pool = static_cast<const Texture&>(*texture).GetImage().Describe(0).Pool;
        if (pool == D3DPOOL_SYSTEMMEM || pool == D3DPOOL_SCRATCH) {
            return;
        }
    }
    m_state.textures[stage] = texture;
}

void Device::SetFVF(std::uint32_t fvf) {
    Store(m_state.fvf, fvf, ChangeProgram);
}

void Device::SetStreamSource(const std::shared_ptr<IDirect3DVertexBuffer9>& buffer, std::uint32_t offset,
                             std::uint32_t stride) {
    m_state.vertexBuffer = buffer;
    m_state.vertexOffset = offset;
    m_state.vertexStride = stride;
}

void Device::SetIndices(const std::shared_ptr<IDirect3DIndexBuffer9>& buffer) {
    m_state.indexBuffer = buffer;
}

}  // namespace direct3d
