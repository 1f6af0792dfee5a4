#include "user/wag/4agContentsInfo.h"

#include "app/Log.h"
#include "app/StringUtility.h"
#include "text/Text.h"

HRESULT C4agContentsInfo::Load(File& file, std::u16string_view fileName, const WagKey& key) {
    m_entries.clear();
    CGaf004Loader reader;
    TRY(WagOpen(reader, file, fileName, key));
    if (reader.GetEntryCount() == 0) {
        return LogFail(E_FILE_CORRUPT);
    }
    std::vector<Entry> entries;
    for (std::uint32_t i = 0; i < reader.GetEntryCount(); ++i) {
        SGaf004EntryInfo info;
        if (const ImageResult result = reader.GetEntryInfo(i, info); result != ImageResult::Ok) {
            return LogHr(WagErrorToHr(result));
        }
        Entry entry{.index = i, .width = info.picture.width, .height = info.picture.height};
        TRY(WagReadName(reader, info, entry.name));
        entries.push_back(std::move(entry));
    }
    m_entries = std::move(entries);
    return S_OK;
}

std::int32_t C4agContentsInfo::FindByName(std::u16string_view name, bool fullPath) const {
    for (const Entry& entry : m_entries) {
        if (CompareNoCase(fullPath ? entry.name : PathFileName(entry.name), name) == 0) {
            return static_cast<std::int32_t>(entry.index);
        }
    }
    return -1;
}
