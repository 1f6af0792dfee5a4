#include "VGSObject.h"

#include "VGSObjectKeys.h"
#include "app/Log.h"
#include "direct3d/Direct3DX.h"

namespace {

/// What an object's flag switches off in materials.
struct Suppression {
    std::uint32_t flag, materialFlags;
};
constexpr Suppression Suppressions[] = {
    {CVGSObject::NoTextures, CVGSMaterial::Texture1},
    {CVGSObject::NoSecondTexture, CVGSMaterial::Texture2},
    {CVGSObject::Wireframe, CVGSMaterial::Solid},
    {CVGSObject::Flat, CVGSMaterial::Smooth},
    {CVGSObject::NoCulling, CVGSMaterial::HideClockwise | CVGSMaterial::HideCounterClockwise},
    {CVGSObject::Unlit, CVGSMaterial::Lit},
    {CVGSObject::NoFog, CVGSMaterial::Fogged},
    {CVGSObject::Unfiltered, CVGSMaterial::Filtered},
};

std::uint32_t FindSuppressed(std::uint32_t flags) {
    std::uint32_t suppressed = 0;
    for (const Suppression& suppression : Suppressions) {
        suppressed |= (flags & suppression.flag) != 0 ? suppression.materialFlags : 0;
    }
    return suppressed;
}

}  // namespace

void CVGSObject::UpdateAnimation(std::int64_t elapsed) {
    for (std::size_t track = 0; track < TrackCount; ++track) {
        if (!keys[track].empty()) {
            CVGSObjectPlayer player(transform, offset, m_original, m_motions[track]);
            m_tracks[track].Update(keys[track], player, elapsed);
        }
    }
}

D3DMATRIX CVGSObject::GetWorldMatrix() const {
    const D3DVECTOR position = transform.position + offset.position;
    const D3DVECTOR rotation = transform.rotation + offset.rotation;
    const D3DVECTOR scale = transform.scale + offset.scale;
    const D3DMATRIX turn =
        D3DXMatrixRotationYawPitchRoll(D3DXToRadian(rotation.y), D3DXToRadian(rotation.x), D3DXToRadian(rotation.z));
    return D3DXMatrixMultiply(D3DXMatrixMultiply(D3DXMatrixScaling(scale.x, scale.y, scale.z), turn),
                              D3DXMatrixTranslation(position.x, position.y, position.z));
}

HRESULT CVGSObject::Render(IDirect3DDevice9& device, const D3DMATRIX& matrix, std::uint32_t renderFlags) const {
    if (!mesh) {
        return LogFail(E_FAIL);
    }
    if (!IsOn()) {
        return S_OK;
    }
    device.SetTransform(D3DTS_WORLD, D3DXMatrixMultiply(GetWorldMatrix(), matrix));
    return mesh->Render(device, FindSuppressed(flags | renderFlags), m_filters);
}

void CVGSObject::ExchangeOwn(IVGSFields& fields) {
    fields.Text(meshName);
    fields.Value(drawOrder);
    fields.Value(transform);
    m_original = transform;
    for (std::vector<SVGSKey>& track : keys) {
        fields.List(track);
    }
}
