#include "PictureContainer.h"

#include "DataFile.h"
#include "app/Log.h"
#include "pictures/WagFrameLoad.h"

namespace {

constexpr std::u16string_view Archive = u"gd.arc";

}  // namespace

HRESULT CPictureContainer::Open(std::u16string_view name) {
    m_name = name;
    TRY(OpenDataFile(m_file, Archive, name));
    TRY(LogHr(m_contents.Load(m_file.GetHandle(), name)));
    TRY(m_file.Seek64(0, SeekFrom::Start));
    return LogHr(WagOpen(m_reader, m_file.GetHandle(), name));
}

HRESULT CPictureContainer::Paste(CSTexture& sheet, const RECT& place, std::int32_t picture, SIZE* size) {
    const auto& entries = m_contents.Entries();
    if (picture < 0 || static_cast<std::size_t>(picture) >= entries.size()) {
        return LogFail(E_NOT_FOUND);
    }
    const auto& entry = entries[static_cast<std::size_t>(picture)];
    if (entry.width > static_cast<std::uint32_t>(place.Width()) ||
        entry.height > static_cast<std::uint32_t>(place.Height())) {
        return LogFail(NameDataFile(E_FILE_CORRUPT, Archive, m_name));
    }
    WagFrame frame;
    frame.fileName = m_name;
    frame.entry = entry.index;
    frame.create = false;
    frame.at = {place.left, place.top};
    return LogHr(WagLoadFrame(m_reader, sheet, size, frame, {}));
}
