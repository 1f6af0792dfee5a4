#include "VGScene.h"

#include <algorithm>

#include "app/Log.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"

namespace {

template <typename Record>
HRESULT ApplySelected(TVGSRecords<Record>& records, std::int32_t n) {
    IDirect3DDevice9* device = TheGraphics.GetDevice();
    const Record* record = device ? records.Select(n) : nullptr;
    if (!record) {
        return S_FALSE;
    }
    record->Apply(*device);
    return S_OK;
}

}  // namespace

HRESULT CVGScene::Load(std::span<const std::byte> file) {
    Clear();
    const HRESULT hr = LoadRecords(ListVGSChunks(file));
    if (Failed(hr)) {
        Clear();
        return hr;
    }
    Link();
    return S_OK;
}

HRESULT CVGScene::LoadRecords(std::span<const SVGSChunk> chunks) {
    TRY(m_backGrounds.Load(chunks));
    TRY(m_blooms.Load(chunks));
    TRY(m_lights.Load(chunks));
    TRY(m_fogs.Load(chunks));
    TRY(m_cameras.Load(chunks));
    TRY(m_materials.Load(chunks));
    TRY(m_meshes.Load(chunks));
    return m_objects.Load(chunks);
}

void CVGScene::Link() {
    for (CVGSMesh& mesh : m_meshes.all) {
        mesh.Link(m_materials.byName);
    }
    for (const auto& [name, object] : m_objects.byName) {
        object->mesh = m_meshes.byName.Find(object->meshName);
        m_drawOrder.push_back(object);
    }
    std::stable_sort(m_drawOrder.begin(), m_drawOrder.end(),
                     [](const CVGSObject* a, const CVGSObject* b) { return a->drawOrder < b->drawOrder; });
    SetTextureFilter(m_filters);
}

void CVGScene::Clear() {
    m_drawOrder.clear();
    m_objects = {};
    m_meshes = {};
    m_materials = {};
    m_cameras = {};
    m_fogs = {};
    m_lights = {};
    m_blooms = {};
    m_backGrounds = {};
    m_box = {};
    m_repeat = {1, 1, 1};
}

HRESULT CVGScene::SelectLight(std::int32_t n) {
    return ApplySelected(m_lights, n);
}

HRESULT CVGScene::SelectFog(std::int32_t n) {
    return ApplySelected(m_fogs, n);
}

HRESULT CVGScene::SelectCamera(std::int32_t n) {
    return ApplySelected(m_cameras, n);
}

HRESULT CVGScene::SelectBloom(bool render, std::int32_t n) {
    IDirect3DDevice9* device = TheGraphics.GetDevice();
    const CVGSBloom* bloom = device ? m_blooms.Select(n) : nullptr;
    if (!bloom) {
        return S_FALSE;
    }
    const auto& [first, second] = m_bloomTargets;  // without them there is no glow
    const bool hasTargets = first && second && first->GetTexture() && second->GetTexture();
    return render && hasTargets ? bloom->Render(*device, *first, *second) : S_OK;
}

CVGSObject* CVGScene::FindObjectByMesh(std::u16string_view text) const {
    for (const auto& [name, object] : m_objects.byName) {
        if (object->meshName.find(text) != text.npos) {
            return object;
        }
    }
    return nullptr;
}

void CVGScene::SetTextureFilter(const SVGSFilters& filters) {
    m_filters = filters;
    for (CVGSObject& object : m_objects.all) {
        object.SetTextureFilter(filters);
    }
}

void CVGScene::UpdateAnimation(std::int64_t elapsed) {
    for (CVGSObject& object : m_objects.all) {
        object.UpdateAnimation(elapsed);
    }
    for (CVGSMesh& mesh : m_meshes.all) {
        mesh.UpdateAnimation(elapsed);
    }
}

void CVGScene::UpdateMeshes() {
    m_box = {};
    for (const CVGSObject& object : m_objects.all) {
        const SVGSBox box = object.mesh ? object.mesh->MeasureBox() : SVGSBox();
        const D3DMATRIX world = object.GetWorldMatrix();
        for (int corner = 0; corner < 8 && !box.IsEmpty(); ++corner) {
            const D3DVECTOR point{(corner & 1) != 0 ? box.max.x : box.min.x, (corner & 2) != 0 ? box.max.y : box.min.y,
                                  (corner & 4) != 0 ? box.max.z : box.min.z};
            m_box.Grow(D3DXVec3TransformCoord(point, world));
        }
    }
}

void CVGScene::SetRepeat(std::int32_t x, std::int32_t y, std::int32_t z) {
    m_repeat = {1, 1, 1};
    if (!m_box.IsEmpty()) {
        m_repeat = {std::max(x, 1), std::max(y, 1), std::max(z, 1)};
    }
}

void CVGScene::GetBoundsX(float& min, float& max) const {
    min = m_box.IsEmpty() ? 0 : m_box.min.x;
    max = m_box.IsEmpty() ? 0 : m_box.max.x;
}

HRESULT CVGScene::PrepareSampling() {
    for (std::uint32_t stage = 0; stage < CVGSMaterial::TextureCount; ++stage) {
        TRY(TheGraphics.SetMipFilter(stage, true));
        TRY(TheGraphics.SetConfiguredSampling(stage));
    }
    return S_OK;
}

HRESULT CVGScene::Render(bool clear, const D3DMATRIX* parent) {
    IDirect3DDevice9* device = TheGraphics.GetDevice();
    if (!device) {
        return S_OK;
    }
    TRY(PrepareSampling());
    std::uint32_t renderFlags = 0;
    if (SelectLight(-1) == S_FALSE) {
        renderFlags |= CVGSObject::Unlit;
    }
    if (SelectFog(-1) == S_FALSE) {
        renderFlags |= CVGSObject::NoFog;
    }
    if (const CVGSBackGround* ground = clear ? m_backGrounds.Select(-1) : nullptr) {
        const SVGSColor color = ground->color;
        TRY(LogHr(device->Clear(D3DCLEAR_TARGET, D3DCOLOR::Argb(255, color.r, color.g, color.b), 1, 0)));
    }
    TRY(RenderRepeated(*device, parent, renderFlags));
    TRY(SelectBloom(true, -1));
    return S_OK;
}

/// The copies on both sides of each axis, from outside inwards, and then the scene itself.
HRESULT CVGScene::RenderRepeated(IDirect3DDevice9& device, const D3DMATRIX* parent, std::uint32_t renderFlags) {
    constexpr float D3DVECTOR::*Axes[] = {&D3DVECTOR::x, &D3DVECTOR::y, &D3DVECTOR::z};
    for (std::size_t axis = 0; axis < m_repeat.size(); ++axis) {
        for (std::int32_t n = m_repeat[axis] - 1; n > 0; --n) {
            for (const float side : {1.0f, -1.0f}) {
                D3DVECTOR place;
                place.*Axes[axis] = side * static_cast<float>(n);
                TRY(RenderAt(device, place, parent, renderFlags));
            }
        }
    }
    return RenderAt(device, {}, parent, renderFlags);
}

/// The place is counted in sizes of the scene.
HRESULT CVGScene::RenderAt(IDirect3DDevice9& device, const D3DVECTOR& place, const D3DMATRIX* parent,
                           std::uint32_t renderFlags) {
    D3DMATRIX matrix = D3DXMatrixIdentity();
    if (!m_box.IsEmpty()) {
        const auto& [min, max] = m_box;
        matrix = D3DXMatrixTranslation(place.x * (max.x - min.x), place.y * (max.y - min.y), place.z * (max.z - min.z));
        matrix = parent ? D3DXMatrixMultiply(matrix, *parent) : matrix;
    }
    for (const CVGSObject* object : m_drawOrder) {
        TRY(object->Render(device, matrix, renderFlags));
    }
    return S_OK;
}

std::vector<std::u16string> CVGScene::CollectTextureNames() const {
    constexpr std::uint32_t Used[] = {CVGSMaterial::Texture1, CVGSMaterial::Texture2};
    std::vector<std::u16string> names;
    for (const CVGSMaterial& material : m_materials.all) {
        for (std::size_t n = 0; n < material.textureNames.size(); ++n) {
            if ((material.flags & Used[n]) != 0 && !material.textureNames[n].empty()) {
                names.push_back(material.textureNames[n]);
            }
        }
    }
    return names;
}
