// All window skins, read at start-up from the definition file "skin" and kept for the whole run. Message windows point
// into them.
//
//     WindowSkinInitStart(job);  // and then JobPoll, as for every job
//     ...
//     const AdvWindow::CSkinData* const skin = WindowSkinFindData(u"Normal");
#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <string_view>

#include "app/ThreadWorker.h"
#include "pictures/STextureArray.h"
#include "windowcontrol/SkinInfo.h"

class File;

namespace AdvWindow {

struct CSkinData : CSkinInfo {
    std::u16string name;
};

/// The pictures that skins are cut from.
struct CSkinImageSet {
    std::u16string name;
    CSTextureArray images;
};

class CSkinDatabase {
public:
    static constexpr std::size_t MaxSkinName = 260;

    /// Replaces all skins. A refused statement ends the reading and is told to the log.
    HRESULT ParseDefinition(const File& file, std::uint32_t size, bool binary);
    HRESULT LoadImages(const CancelPoll& cancelled);
    void Clear();

    const std::deque<CSkinData>& GetSkins() const { return m_skins; }
    /// Exactly this name; null without such a skin.
    const CSkinData* FindSkin(std::u16string_view name) const;
    /// Null for a name that is too long or taken.
    CSkinData* AddSkin(std::u16string_view name);
    /// Sets are told apart without regard to case.
    void RegisterImageSet(std::u16string_view name);
    const CSkinImageSet* FindImageSet(std::u16string_view name) const;

private:
    // Whoever shows a skin points into these: they never move.
    std::deque<CSkinData> m_skins;
    std::deque<CSkinImageSet> m_imageSets;
};

}  // namespace AdvWindow

/// Reads skins and pictures in the background. S_FALSE, and no job, when they are there already.
HRESULT WindowSkinInitStart(JobId& job);
// Null, and a log line, for what isn't there.
const AdvWindow::CSkinData* WindowSkinFindData(std::u16string_view skin);
const CSTextureArray* WindowSkinGetImageList(std::u16string_view imageSet);
/// At shutdown, when no message window is left.
void WindowSkinRelease();
