#include "FieldMapScene.h"

#include <algorithm>

#include "BloomTexture.h"
#include "app/Log.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"
#include "window/GameWindow.h"

namespace {

constexpr std::u16string_view Archive = u"fm.arc";

/// Reports a number that the scene doesn't have. The scene then keeps what it had.
template <typename Record>
HRESULT CheckFound(HRESULT selected, const Record* record, std::u16string_view kind, std::int32_t index) {
    return record || index < 0
               ? selected
               : LogPrintHr(E_NOT_FOUND, Here(), LogType::Error, u"the map's scene has no %s %d", kind, index);
}

}  // namespace

void CFieldMapScene::Load(const CFieldMapDefData& definition, const CFieldMapSaveData& choice) {
    m_camera = definition.GetCamera();
    if (!definition.GetBackground().empty()) {
        MayFail(m_background.LoadFromContainer(Archive, definition.GetBackground()));
    }
    if (!definition.GetScene().empty() && Succeeded(LoadScene(definition.GetScene(), choice))) {
        m_state = State::Loading;
    }
}

HRESULT CFieldMapScene::LoadScene(std::u16string_view name, const CFieldMapSaveData& choice) {
    const D3DTEXTUREFILTERTYPE filter = TheGraphics.GetMinFilter();
    m_scene.SetTextureFilter({.mag = std::min(filter, D3DTEXF_LINEAR), .min = filter});
    TRY(LogHr(m_scene.Load(Archive, name, false)));
    m_scene.SetBloomTarget(&TheBloomTextures[0], &TheBloomTextures[1]);
    // A number that the scene doesn't have leaves it as it is.
    MayFail(SelectCamera(choice.cameraIndex));
    MayFail(SelectBloom(choice.bloomIndex));
    MayFail(SelectLight(choice.lightIndex));
    MayFail(SelectFog(choice.fogIndex));
    return S_OK;
}

bool CFieldMapScene::IsReady() {
    if (m_state != State::Loading) {
        return true;
    }
    HRESULT failure = S_OK;
    if (m_scene.IsTextureLoadFinished(failure)) {
        m_state = Succeeded(LogHr(m_scene.CreateTextures())) ? State::Ready : State::None;
    } else if (Failed(failure)) {
        LogHr(failure);
        m_state = State::None;
    }
    return m_state != State::Loading;
}

/// The scene's file holds the camera's lens, the map's definition where it stands and looks. Without a direction it
/// looks straight ahead.
HRESULT CFieldMapScene::SelectCamera(std::int32_t index) {
    constexpr D3DVECTOR Ahead{0, 0, 1};
    const HRESULT hr = CheckFound(m_scene.SelectCamera(index), m_scene.GetCamera(index), u"camera", index);
    CVGSCamera* const camera = m_scene.GetCamera(-1);
    if (!camera) {
        return hr;
    }
    if (m_camera && m_camera->position != m_camera->look) {
        camera->SetEye(m_camera->position);
        camera->SetAt(m_camera->look);
    } else if (camera->GetEye() == camera->GetAt()) {
        camera->SetAt(camera->GetEye() + Ahead);
    }
    return hr;
}
HRESULT CFieldMapScene::SelectLight(std::int32_t index) {
    return CheckFound(m_scene.SelectLight(index), m_scene.GetLight(index), u"light", index);
}
HRESULT CFieldMapScene::SelectFog(std::int32_t index) {
    return CheckFound(m_scene.SelectFog(index), m_scene.GetFog(index), u"fog", index);
}
HRESULT CFieldMapScene::SelectBloom(std::int32_t index) {
    return CheckFound(m_scene.SelectBloom(false, index), m_scene.GetBloom(index), u"bloom", index);
}

HRESULT CFieldMapScene::Draw() {
    m_background.Draw({}, GameWindow::ClientRect);
    return m_state == State::Ready ? LogHr(DrawScene()) : S_OK;
}

HRESULT CFieldMapScene::DrawScene() {
    TheGraphics.SetFullViewport();
    TheGraphics.SetDefaultTransforms();
    TheGraphics.ApplyDefaultStates();
    TheGraphics.EnableMultiSampleAntialias(true);
    if (const CVGSCamera* const camera = m_scene.GetCamera(-1)) {
        camera->Apply(*TheGraphics.GetDevice());
    }
    const bool isAlone = m_background.GetTexture() == nullptr;
    TRY(m_scene.Render(isAlone));
    TheGraphics.SetFullViewport();
    TheGraphics.SetDefaultTransforms();
    TheGraphics.ApplyDefaultStates();
    return S_OK;
}
