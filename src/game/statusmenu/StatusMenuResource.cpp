#include "StatusMenuResource.h"

#include <algorithm>
#include <optional>

#include "DataFile.h"
#include "app/Log.h"
#include "charinfo/CharInfo.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/LockedPixels.h"
#include "directgraphics/PixelFormat.h"
#include "pictures/WagUtility.h"

namespace {

namespace Art = StatusMenuArt;

constexpr std::u16string_view Archive = u"gd.arc";
constexpr std::u16string_view CommonFile = u"StatusMenuCommon.wag", NameFile = u"StatusCharaName.wag",
                              PictureFile = u"StatusCharaMini.wag";

void Empty(CSTexture& sheet, const RECT& place) {
    const LockedPixels pixels(sheet, &place);
    const std::optional<SGsPixelFormatInfo> format = GetFormatPixelInfo(sheet.GetFormat());
    for (std::int32_t y = 0; Succeeded(pixels.Result()) && format && y < place.Height(); ++y) {
        std::fill_n(pixels.Row(y), static_cast<std::size_t>(place.Width()) * format->bytesPerPixel, std::byte{0});
    }
}

class CThreadJob_StatusMenuResLoad final : public IThreadJob {
public:
    CThreadJob_StatusMenuResLoad(CStatusMenuResource::SSheets& sheets, const CStatusMenuResource::Members& members)
        : m_sheets(sheets) {
        for (std::size_t place = 0; place < members.size(); ++place) {
            if (members[place] && members[place]->define && !members[place]->define->pictureName.empty()) {
                m_members.push_back({place, members[place]->define->imageIndex,
                                     std::u16string(members[place]->define->pictureName) + u".png"});
            }
        }
    }

    HRESULT Run(IThreadJobHandlerInterface& handler) override {
        TRY(LoadSheet(m_sheets.common, 0));
        TRY(LoadSheet(m_sheets.members, 1));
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

    static HRESULT LoadSheet(CSTexture& sheet, std::uint32_t number) {
        CPartialFile file;
        TRY(OpenDataFile(file, Archive, CommonFile));
        WagFrame frame;
        frame.fileName = CommonFile;
        frame.entry = number;
        return LogHr(WagLoadFrameToTexture(sheet, nullptr, file.GetHandle(), frame));
    }

    HRESULT LoadName(const SMember& member) {
        CPictureContainer names;
        TRY(names.Open(NameFile));
        return names.Paste(m_sheets.members, RectAt(Art::Members::Names[member.place], Art::Members::NameLimit),
                           member.number, &m_sheets.nameSizes[member.place]);
    }
    HRESULT LoadPicture(const SMember& member) {
        CPictureContainer pictures;
        TRY(pictures.Open(PictureFile));
        return pictures.Paste(m_sheets.members, RectAt(Art::Members::Pictures[member.place], Art::Members::Picture),
                              pictures.Find(member.picture));
    }

    CStatusMenuResource::SSheets& m_sheets;
    std::vector<SMember> m_members;
};

}  // namespace

CStatusMenuResource::~CStatusMenuResource() {
    MayFail(JobRemove(m_job));  // it writes into the sheets
}

HRESULT CStatusMenuResource::StartLoad(const Members& members) {
    constexpr std::uint32_t AtOnce = 0;  // the player waits for it
    return JobAdd(&m_job, std::make_unique<CThreadJob_StatusMenuResLoad>(m_sheets, members), AtOnce);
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

CPictureContainer* CStatusMenuResource::GetContainer(std::u16string_view name) {
    const auto known = m_containers.find(name);
    if (known != m_containers.end()) {
        return known->second.get();
    }
    auto container = std::make_unique<CPictureContainer>();
    if (Failed(container->Open(name))) {
        container.reset();
    }
    return m_containers.emplace(name, std::move(container)).first->second.get();
}

void CStatusMenuResource::PastePicture(const SPicturePlace& place, std::int32_t number) {
    Empty(m_sheets.common, place.place);
    if (CPictureContainer* const pictures = GetContainer(place.container)) {
        MayFail(pictures->Paste(m_sheets.common, place.place, number));
    }
    MayFail(m_common->Update());
}

void CStatusMenuResource::PastePicture(const SPicturePlace& place, std::u16string_view name) {
    const SNamedPicture picture{std::u16string(name), place.place};
    PastePictures(place.container, {&picture, 1});
}

void CStatusMenuResource::PastePictures(std::u16string_view container, std::span<const SNamedPicture> pictures) {
    CPictureContainer* const source = GetContainer(container);
    for (const auto& [name, place] : pictures) {
        Empty(m_sheets.common, place);
        if (source) {
            MayFail(source->Paste(m_sheets.common, place, source->Find(name)));
        }
    }
    MayFail(m_common->Update());
}
