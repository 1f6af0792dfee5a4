// 3D scenes: what a scene file holds, animated and drawn.
//
// Each frame, inside a scene of the device:
//
//     scene.UpdateAnimation(elapsed);
//     camera->SetEye(...);
//     camera->Apply(device);
//     scene.Render(true);
#pragma once

#include <span>
#include <vector>

#include "VGSBackGround.h"
#include "VGSBloom.h"
#include "VGSCamera.h"
#include "VGSFog.h"
#include "VGSLight.h"
#include "VGSMaterial.h"
#include "VGSMesh.h"
#include "VGSObject.h"
#include "VGSRecords.h"

class CVGScene {
public:
    CVGScene() = default;
    CVGScene(const CVGScene&) = delete;
    CVGScene& operator=(const CVGScene&) = delete;

    /// A whole scene file. After a failure the scene is empty.
    HRESULT Load(std::span<const std::byte> file);
    void Clear();

    // Each puts the n-th record by name in use, or keeps the current one (-1). S_FALSE: there is none.
    HRESULT SelectLight(std::int32_t n);
    HRESULT SelectFog(std::int32_t n);
    HRESULT SelectCamera(std::int32_t n);
    /// With `render` the glow is laid over what is drawn so far.
    HRESULT SelectBloom(bool render, std::int32_t n);

    // The n-th by name, -1 for the current one. Null when there is none: check that before you use a camera.
    CVGSBackGround* GetBackGround(std::int32_t n) const { return m_backGrounds.Get(n); }
    CVGSBloom* GetBloom(std::int32_t n) const { return m_blooms.Get(n); }
    CVGSLight* GetLight(std::int32_t n) const { return m_lights.Get(n); }
    CVGSFog* GetFog(std::int32_t n) const { return m_fogs.Get(n); }
    CVGSCamera* GetCamera(std::int32_t n) const { return m_cameras.Get(n); }

    /// The first mesh whose name contains the text.
    CVGSMesh* FindMesh(std::u16string_view text) const { return m_meshes.byName.FindPartial(text); }
    /// The first object whose mesh's name contains the text.
    CVGSObject* FindObjectByMesh(std::u16string_view text) const;
    /// In the file's order.
    std::span<CVGSObject> GetObjects() { return m_objects.all; }

    void SetTextureFilter(const SVGSFilters& filters);
    /// Textures that the glow is worked out in; without both there is none.
    void SetBloomTarget(const CVGSTexture* first, const CVGSTexture* second) { m_bloomTargets = {first, second}; }

    void UpdateAnimation(std::int64_t elapsed);
    /// Measures the scene. Call it before SetRepeat, which does nothing without it.
    void UpdateMeshes();
    /// Copies side by side along each axis: the scene itself and, for each further one, a copy on both sides.
    void SetRepeat(std::int32_t x, std::int32_t y, std::int32_t z);
    /// Both 0 before UpdateMeshes.
    void GetBoundsX(float& min, float& max) const;

    /// Inside a scene of the device; the camera is the caller's matter. With `clear` the background's colour goes over
    /// everything, but depths stay: scenes of one frame share them. The parent matrix counts only after UpdateMeshes.
    HRESULT Render(bool clear, const D3DMATRIX* parent = nullptr);
    /// For those who draw objects without Render: mipmaps and anisotropy, which materials don't set.
    static HRESULT PrepareSampling();

    /// The names of the pictures that the materials ask for.
    std::vector<std::u16string> CollectTextureNames() const;

protected:
    template <typename Find>
    void LinkTextures(Find&& find) {
        for (CVGSMaterial& material : m_materials.all) {
            for (std::size_t n = 0; n < material.textures.size(); ++n) {
                material.textures[n] = find(material.textureNames[n]);
            }
        }
    }

private:
    HRESULT LoadRecords(std::span<const SVGSChunk> chunks);
    void Link();
    HRESULT RenderRepeated(IDirect3DDevice9& device, const D3DMATRIX* parent, std::uint32_t renderFlags);
    HRESULT RenderAt(IDirect3DDevice9& device, const D3DVECTOR& place, const D3DMATRIX* parent,
                     std::uint32_t renderFlags);

    TVGSRecords<CVGSBackGround> m_backGrounds;
    TVGSRecords<CVGSBloom> m_blooms;
    TVGSRecords<CVGSLight> m_lights;
    TVGSRecords<CVGSFog> m_fogs;
    TVGSRecords<CVGSCamera> m_cameras;
    TVGSRecords<CVGSMaterial> m_materials;
    TVGSRecords<CVGSMesh> m_meshes;
    TVGSRecords<CVGSObject> m_objects;
    std::vector<const CVGSObject*> m_drawOrder;

    SVGSFilters m_filters;
    std::array<const CVGSTexture*, 2> m_bloomTargets{};
    SVGSBox m_box;
    std::array<std::int32_t, 3> m_repeat{1, 1, 1};
};
