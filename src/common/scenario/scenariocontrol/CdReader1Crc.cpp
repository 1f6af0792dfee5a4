#include "scenariocontrol/CdReader1Crc.h"

#include "app/CheckedBlock.h"
#include "app/DataKeys.h"
#include "app/Log.h"
#include "text/Text.h"

namespace {

struct Header {
    std::uint32_t indexSize = 0;
    std::uint32_t recordSize = 0;
    std::uint32_t poolSize = 0;
};
static_assert(sizeof(Header) == 12);

HRESULT CheckSizes(const IRFile& file, const Header& header) {
    std::uint64_t size = 0;
    std::int64_t position = 0;
    TRY(LogHr(file.GetSize64(size)));
    TRY(LogHr(file.Tell64(position)));
    const std::uint64_t needed = std::uint64_t{header.indexSize} + header.recordSize + header.poolSize;
    const bool isValid = header.indexSize % sizeof(std::uint32_t) == 0 &&
                         header.recordSize % sizeof(CCdReader1CRC::Record) == 0 &&
                         needed + static_cast<std::uint64_t>(position) <= size;
    return isValid ? S_OK : LogFail(E_FILE_CORRUPT);
}

/// An empty section has no CRC either.
template <typename T>
HRESULT ReadSection(IRFile& file, std::uint32_t size, std::vector<T>& section) {
    section.resize(size / sizeof(T));
    return section.empty() ? S_OK : ReadCheckedBlock(file, std::as_writable_bytes(std::span(section)));
}

}  // namespace

HRESULT CCdReader1CRC::Load(IRFile& file) {
    Release();
    Header header;
    TRY(ReadCheckedBlock(file, std::as_writable_bytes(std::span(&header, 1))));
    TRY(CheckSizes(file, header));
    CCdReader1CRC loaded;
    TRY(ReadSection(file, header.indexSize, loaded.m_index));
    TRY(ReadSection(file, header.recordSize, loaded.m_records));
    TRY(ReadSection(file, header.poolSize, loaded.m_pool));
    *this = std::move(loaded);
    return S_OK;
}

std::optional<std::size_t> CCdReader1CRC::FindRecord(std::size_t entry) const {
    return entry < m_index.size() ? FindRecordAt(m_index[entry]) : std::nullopt;
}

std::optional<std::size_t> CCdReader1CRC::FindRecordAt(std::uint32_t offset) const {
    const std::size_t number = offset / sizeof(Record);
    const bool isRecord = offset % sizeof(Record) == 0 && number < m_records.size();
    return isRecord ? std::optional(number) : std::nullopt;
}

ByteReader CCdReader1CRC::GetValues(const Record& record) const {
    ByteReader values(m_pool);
    values.Seek(record.values);  // fails for NoValues too: no pool is that large
    return values;
}

std::u16string CCdReader1CRC::ReadString(ByteReader& values, std::uint8_t key) {
    const auto length = static_cast<std::int32_t>(values.Read<std::uint32_t>() ^ DataKeys::BattleWordLength);
    if (!values.Ok() || length <= 0) {
        return {};
    }
    std::string text(values.ReadText(static_cast<std::uint32_t>(length)));
    for (char& character : text) {
        character = static_cast<char>(character ^ key);
    }
    return MbToWide(text);
}
