// The picture sheets of the status menu. They load in the background, together with the members' pictures, so that the
// menu appears complete.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <span>
#include <string>

#include "PictureContainer.h"
#include "PicturePlaces.h"
#include "app/ThreadWorker.h"
#include "directgraphics/Texture.h"

class CCharInfo;

class CStatusMenuResource {
public:
    struct SNamedPicture {
        std::u16string name;
        RECT place;
    };

    /// Places of the party, null where nobody stands.
    using Members = std::array<CCharInfo*, 4>;
    /// What the job writes.
    struct SSheets {
        CSTexture common, members;
        std::array<SIZE, 4> nameSizes{};  ///< Nothing without a name picture.
    };

    CStatusMenuResource() = default;
    ~CStatusMenuResource();
    CStatusMenuResource(const CStatusMenuResource&) = delete;
    CStatusMenuResource& operator=(const CStatusMenuResource&) = delete;

    HRESULT StartLoad(const Members& members);
    /// S_FALSE while it loads. There are no textures before it has answered S_OK.
    HRESULT PollLoad();

    // Into the common sheet, in place of what was there. A picture that is missing leaves its place empty, with a line
    // in the log.
    void PastePicture(const SPicturePlace& place, std::int32_t number);
    void PastePicture(const SPicturePlace& place, std::u16string_view name);
    void PastePictures(std::u16string_view container, std::span<const SNamedPicture> pictures);

    const CVTexture& GetCommon() const { return *m_common; }
    const CSTexture& GetCommonSheet() const { return m_sheets.common; }
    const CVTexture& GetMemberPictures() const { return *m_members; }
    /// By the place that the member had when the menu opened.
    SIZE GetNameSize(std::size_t place) const { return m_sheets.nameSizes[place]; }

private:
    /// They stay open. Null for one that can't be read.
    CPictureContainer* GetContainer(std::u16string_view name);

    SSheets m_sheets;
    std::map<std::u16string, std::unique_ptr<CPictureContainer>, std::less<>> m_containers;
    std::unique_ptr<CVTexture> m_common, m_members;
    JobId m_job = 0;
};
