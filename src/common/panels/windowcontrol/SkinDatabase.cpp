#include "windowcontrol/SkinDatabase.h"

#include <algorithm>
#include <atomic>

#include "AppFolders.h"
#include "DataFile.h"
#include "ExitErrorReport.h"
#include "app/File.h"
#include "app/Log.h"
#include "files/File.h"
#include "text/Text.h"
#include "windowcontrol/SkinDefinition.h"

namespace AdvWindow {

HRESULT CSkinDatabase::ParseDefinition(const File& file, std::uint32_t size, bool binary) {
    Clear();
    return ReadSkinDefinition(*this, file, size, binary);
}

HRESULT CSkinDatabase::LoadImages(const CancelPoll& cancelled) {
    constexpr std::u16string_view Archive = u"wnd.arc";
    if (m_imageSets.empty()) {
        return LogFail(E_FILE_CORRUPT);
    }
    for (CSkinImageSet& set : m_imageSets) {
        CPartialFile window;
        TRY(LogHr(OpenDataFile(window, Archive, set.name)));
        HRESULT hr = set.images.LoadFromOpenFile(window, set.name, cancelled);
        if (Succeeded(hr) && set.images.GetCount() == 0) {
            hr = LogFail(E_FILE_CORRUPT);
        }
        if (Failed(hr)) {
            return hr == E_CANCELLED ? hr : NameDataFile(hr, Archive, set.name);
        }
    }
    return S_OK;
}

void CSkinDatabase::Clear() {
    m_skins.clear();
    m_imageSets.clear();
}

const CSkinData* CSkinDatabase::FindSkin(std::u16string_view name) const {
    const auto found = std::ranges::find(m_skins, name, &CSkinData::name);
    return found == m_skins.end() ? nullptr : &*found;
}

CSkinData* CSkinDatabase::AddSkin(std::u16string_view name) {
    if (name.size() > MaxSkinName || FindSkin(name)) {
        LogPrint(Here(), LogType::Error, u"error");
        return nullptr;
    }
    CSkinData& skin = m_skins.emplace_back();
    skin.name = name;
    return &skin;
}

void CSkinDatabase::RegisterImageSet(std::u16string_view name) {
    if (!FindImageSet(name)) {
        m_imageSets.emplace_back().name = name;
    }
}

const CSkinImageSet* CSkinDatabase::FindImageSet(std::u16string_view name) const {
    const auto found = std::ranges::find_if(
        m_imageSets, [name](const CSkinImageSet& set) { return CompareNoCase(set.name, name) == 0; });
    return found == m_imageSets.end() ? nullptr : &*found;
}

}  // namespace AdvWindow

namespace {

AdvWindow::CSkinDatabase database;
std::atomic<bool> isLoaded = false;

constexpr std::uint32_t JobBudget = 1000;  // ms

class CThreadJob_WindowSkinInit : public IThreadJob {
public:
    HRESULT Run(IThreadJobHandlerInterface& handler) override {
        const CancelPoll isCancelled = [this, &handler] { return m_cancelled || handler.IsCancelRequested(); };
        HRESULT hr = isCancelled() ? E_CANCELLED : ReadDefinition();
        if (Succeeded(hr)) {
            hr = isCancelled() ? E_CANCELLED : database.LoadImages(isCancelled);
        }
        isLoaded = Succeeded(hr);
        return hr == E_CANCELLED ? hr : LogHr(hr);
    }
    void Cancel() override { m_cancelled = true; }
    std::u16string GetInfo() const override { return u"window skins"; }

private:
    static HRESULT ReadDefinition() {
        Path path = AppFolders().data + u"skin";
        bool isBinary = false;
        HRESULT hr = ResolveDataExt(path, Path(path), isBinary);
        CPartialFile file;
        std::uint32_t size = 0;
        hr = Failed(hr) ? hr : OpenLooseFile(path, file);
        hr = Failed(hr) ? hr : file.GetSize32(size);
        hr = Failed(hr) ? hr : database.ParseDefinition(file.GetHandle(), size, isBinary);
        return ExitErrorNameFile(hr, path);
    }

    std::atomic<bool> m_cancelled = false;
};

}  // namespace

HRESULT WindowSkinInitStart(JobId& job) {
    return isLoaded ? S_FALSE : JobAdd(&job, std::make_unique<CThreadJob_WindowSkinInit>(), JobBudget);
}

const AdvWindow::CSkinData* WindowSkinFindData(std::u16string_view skin) {
    const AdvWindow::CSkinData* const found = database.FindSkin(skin);
    if (!found) {
        LogPrint(Here(), LogType::Error, u"error");
    }
    return found;
}

const CSTextureArray* WindowSkinGetImageList(std::u16string_view imageSet) {
    const AdvWindow::CSkinImageSet* const found = database.FindImageSet(imageSet);
    if (!found || found->images.GetCount() == 0) {
        LogPrint(Here(), LogType::Error, u"error");
        return nullptr;
    }
    return &found->images;
}

void WindowSkinRelease() {
    database.Clear();
    isLoaded = false;
}
