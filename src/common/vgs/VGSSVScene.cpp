#include "VGSSVScene.h"

#include "DataFile.h"
#include "ExitErrorReport.h"
#include "app/Log.h"
#include "app/StringUtility.h"

namespace {

HRESULT ReadSceneFile(std::u16string_view archive, std::u16string_view fileName, std::vector<std::byte>& content) {
    CPartialFile window;
    if (archive.empty()) {
        return Failed(OpenLooseFile(Path(fileName), window)) ? LogFail(E_FAIL) : LogHr(window.ReadAll(content));
    }
    if (const HRESULT hr = OpenDataFile(window, archive, fileName); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"%s - File Open Error. (%s - %s)", u"", archive, fileName);
    }
    return LogHr(window.ReadAll(content));
}

/// In an archive all names stand side by side.
std::u16string PictureFileOf(std::u16string_view archive, std::u16string_view sceneFile) {
    const std::u16string_view name = archive.empty() ? sceneFile : PathFileName(sceneFile);
    return std::u16string(name.substr(0, name.size() - PathExtension(name).size())) + u".wag";
}

}  // namespace

HRESULT CVGSSVScene::Load(std::u16string_view archive, std::u16string_view fileName, bool loadsNow) {
    Release();
    std::vector<std::byte> content;
    TRY(ReadSceneFile(archive, fileName, content));
    TRY(ExitErrorNameFile(CVGScene::Load(content), fileName));
    m_textures.CreateFromNames(CollectTextureNames());
    const std::u16string pictures = PictureFileOf(archive, fileName);
    return loadsNow ? m_textures.LoadAll(archive, pictures) : m_textures.LoadAllAsync(archive, pictures);
}

HRESULT CVGSSVScene::CreateTextures(CVGSTextureList* list) {
    CVGSTextureList& textures = list ? *list : m_textures;
    TRY(textures.UpdateAll());
    LinkTextures([&textures](const std::u16string& name) { return textures.Find(name); });
    return S_OK;
}

void CVGSSVScene::Release() {
    m_textures.ReleaseAll();
    Clear();
}
