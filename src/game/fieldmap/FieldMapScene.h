#pragma once

#include "FieldMapDefData.h"
#include "FieldMapSaveData.h"
#include "VGSSVScene.h"
#include "pictures/ScreenPicture.h"

/// What lies behind the markers: a picture, a scene in space, or both. What can't be loaded is left out.
class CFieldMapScene {
public:
    void Load(const CFieldMapDefData& definition, const CFieldMapSaveData& choice);
    /// Its pictures are loaded in the background.
    bool IsReady();
    void Update(std::uint32_t elapsed) { m_scene.UpdateAnimation(elapsed); }
    HRESULT Draw();

    // A negative index means the one in use. E_NOT_FOUND for one that the scene doesn't have.
    HRESULT SelectCamera(std::int32_t index);
    HRESULT SelectLight(std::int32_t index);
    HRESULT SelectFog(std::int32_t index);
    HRESULT SelectBloom(std::int32_t index);

private:
    enum class State : std::uint8_t { None, Loading, Ready };

    HRESULT LoadScene(std::u16string_view name, const CFieldMapSaveData& choice);
    HRESULT DrawScene();

    CScreenPicture m_background;
    CVGSSVScene m_scene;
    State m_state = State::None;
    std::optional<SFieldMapCamera> m_camera;
};
