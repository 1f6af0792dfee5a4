#include "StatusMenuResource.h"

#include <string>

#include "DataFile.h"
#include "StatusMenuArt.h"
#include "app/Log.h"
#include "charinfo/CharInfo.h"
#include "directgraphics/Graphics.h"
#include "pictures/WagUtility.h"
#include "user/wag/4agContentsInfo.h"

namespace {

namespace Art = StatusMenuArt;

constexpr std::u16string_view Archive = u"gd.arc";
constexpr std::u16string_view CommonFile = u"StatusMenuCommon.wag", NameFile = u"StatusCharaName.wag",
                              PictureFile = u"StatusCharaMini.wag";

class CThreadJob_StatusMenuResLoad final : public IThreadJob {
public:
    CThreadJob_StatusMenuResLoad(CStatusMenuResource::SSheets& sheets, const CStatusMenuResource::Members& members)
        : m_sheets(sheets) {
        for (std::size_t place = 0; place < members.size(); ++place) {
            if (members[place] && members[place]->define) {
                m_members.push_back({place, members[place]->define->imageIndex,
                                     std::u16string(members[place]->define->pictureName) + u".png"});
            }
        }
    }

    HRESULT Run(IThreadJobHandlerInterface& handler) override {
        WagFrame sheet;
        sheet.fileName = CommonFile;
        TRY(LoadFrame(m_sheets.common, nullptr, sheet));
        sheet.entry = 1;
        TRY(LoadFrame(m_sheets.members, nullptr, sheet));
        for (const SMember& member : m_members) {
            if (handler.IsCancelRequested()) {
                return E_CANCELLED;
            }
            // A picture that is missing leaves its place empty.
            MayFail(LoadName(member));
            MayFail(LoadPicture(member));
        }
        return S_OK;
    }
    std::u16string GetInfo() const override { return u"status menu"; }

private:
    struct SMember {
        std::size_t place;
        std::int32_t number;
        std::u16string picture;
    };

    static HRESULT LoadFrame(CSTexture& sheet, SIZE* size, const WagFrame& frame) {
        CPartialFile file;
        TRY(OpenDataFile(file, Archive, frame.fileName));
        return LogHr(WagLoadFrameToTexture(sheet, size, file.GetHandle(), frame));
    }

    /// Only a picture that fits its place.
    HRESULT Paste(const C4agContentsInfo& contents, std::int32_t index, std::u16string_view container, POINT at,
                  SIZE limit, SIZE* size) {
        const auto& entries = contents.Entries();
        if (index < 0 || static_cast<std::size_t>(index) >= entries.size()) {
            return LogFail(E_NOT_FOUND);
        }
        const auto& entry = entries[static_cast<std::size_t>(index)];
        if (entry.width > static_cast<std::uint32_t>(limit.cx) || entry.height > static_cast<std::uint32_t>(limit.cy)) {
            return LogFail(NameDataFile(E_FILE_CORRUPT, Archive, container));
        }
        WagFrame frame;
        frame.fileName = container;
        frame.entry = entry.index;
        frame.create = false;
        frame.at = at;
        return LoadFrame(m_sheets.members, size, frame);
    }
    static HRESULT LoadContents(C4agContentsInfo& contents, std::u16string_view container) {
        CPartialFile file;
        TRY(OpenDataFile(file, Archive, container));
        return LogHr(contents.Load(file.GetHandle(), container));
    }

    HRESULT LoadName(const SMember& member) {
        C4agContentsInfo contents;
        TRY(LoadContents(contents, NameFile));
        SIZE size;
        TRY(Paste(contents, member.number, NameFile, Art::Members::Names[member.place], Art::Members::NameLimit,
                  &size));
        m_sheets.nameSizes[member.place] = size;
        return S_OK;
    }
    HRESULT LoadPicture(const SMember& member) {
        C4agContentsInfo contents;
        TRY(LoadContents(contents, PictureFile));
        return Paste(contents, contents.FindByName(member.picture, false), PictureFile,
                     Art::Members::Pictures[member.place], Art::Members::Picture, nullptr);
    }

    CStatusMenuResource::SSheets& m_sheets;
    std::vector<SMember> m_members;
};

}  // namespace

CStatusMenuResource::~CStatusMenuResource() {
    MayFail(JobRemove(m_job));  // it writes into the sheets
}

HRESULT CStatusMenuResource::StartLoad(const Members& members) {
    return JobAdd(&m_job, std::make_unique<CThreadJob_StatusMenuResLoad>(m_sheets, members), WagJobBudget);
}

HRESULT CStatusMenuResource::PollLoad() {
    const HRESULT hr = JobPoll(m_job);
    if (hr == S_FALSE) {
        return hr;
    }
    m_job = 0;
    TRY(LogHr(hr));
    if (m_sheets.common.GetEdge() != Art::Edge || m_sheets.members.GetEdge() != Art::Edge) {
        return LogFail(NameDataFile(E_FILE_CORRUPT, Archive, CommonFile));
    }
    TRY(TheGraphics.CreateVTextureFromImage(m_common, m_sheets.common, 1, false, CommonFile));
    return TheGraphics.CreateVTextureFromImage(m_members, m_sheets.members, 1, false, CommonFile);
}
