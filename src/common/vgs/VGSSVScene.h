// 3D scenes of the game's data. NAME.vgs is the scene, and NAME.wag beside it holds the pictures of its materials.
//
//     scene.SetBloomTarget(&TheBloomTextures[0], &TheBloomTextures[1]);
//     scene.Load(u"btf.arc", u"meadow.vgs", false);
//     ...
//     HRESULT failure;
//     if (scene.IsTextureLoadFinished(failure)) {
//         scene.CreateTextures();
//     }
#pragma once

#include "VGSTextureList.h"
#include "VGScene.h"

class CVGSSVScene : public CVGScene {
public:
    /// Without an archive the name is a path. The pictures are loaded at once, or on the job thread.
    HRESULT Load(std::u16string_view archive, std::u16string_view fileName, bool loadsNow);
    /// Whoever waits must look at `failure` too: after a failed load this stays false.
    bool IsTextureLoadFinished(HRESULT& failure) { return m_textures.IsLoadFinished(failure); }
    /// Makes the textures, also after they were surrendered, and gives them to the materials; instead of the scene's
    /// own pictures those of another list. What isn't loaded is drawn without.
    HRESULT CreateTextures(CVGSTextureList* list = nullptr);
    /// The textures give their video memory back at once.
    HRESULT SurrenderTextures() { return m_textures.SurrenderAll(); }
    /// The same, once the frame is drawn.
    HRESULT RequestSurrenderTextures() { return m_textures.RequestSurrenderAll(); }
    void Release();

private:
    CVGSTextureList m_textures;
};
