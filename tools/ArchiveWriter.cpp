#include "ArchiveWriter.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <stdexcept>

#include "DataFileWriter.h"
#include "ScenarioWriter.h"
#include "app/ArcFormat.h"
#include "app/ByteWriter.h"
#include "app/DataKeys.h"
#include "text/Text.h"

namespace {

using namespace ArcFormat;

constexpr std::size_t EntryLimit = 0xFFFF;  // rows have 16-bit numbers

/// What all records share: they start with tag or version and end with the CRC.
template <typename... Fields>
void WriteRecord(ByteWriter& out, std::string_view start, const Fields&... fields) {
    const std::size_t position = out.Size();
    out.WriteText(start);
    (out.Write(fields), ...);
    out.WriteCrc(position);
}

std::string ScrambledName(const std::u16string& name) {
    std::string narrow = EncodeGameText(name, CodePage::Japanese);
    if (narrow.empty() || narrow.size() > NameLimit) {
        throw std::invalid_argument("no name for an archive's entry: " + ToUtf8(name));
    }
    for (char& c : narrow) {
        c = static_cast<char>(c ^ DataKeys::ArchiveName);
    }
    return narrow;
}

std::vector<std::size_t> SortedByName(const std::vector<ArchiveEntry>& entries) {
    std::vector<std::size_t> order(entries.size());
    std::iota(order.begin(), order.end(), 0u);
    const auto compare = [&](std::size_t a, std::size_t b) { return CompareNoCase(entries[a].name, entries[b].name); };
    std::sort(order.begin(), order.end(), [&](std::size_t a, std::size_t b) { return compare(a, b) < 0; });
    const auto twice = std::adjacent_find(order.begin(), order.end(),
                                          [&](std::size_t a, std::size_t b) { return compare(a, b) == 0; });
    if (twice != order.end()) {
        throw std::invalid_argument("a name twice in an archive: " + ToUtf8(entries[*twice].name));
    }
    return order;
}

}  // namespace

std::vector<std::byte> MakeArchive(const std::vector<ArchiveEntry>& entries) {
    if (entries.empty() || entries.size() > EntryLimit) {
        throw std::invalid_argument("an archive holds 1 to 65535 entries");
    }
    const std::size_t count = entries.size();
    const std::size_t recordsStart = NameIndexPosition + 2 * (TagSize + count * IndexRecordSize);
    std::vector<std::string> names;
    std::vector<std::uint32_t> records;
    std::size_t position = recordsStart;
    for (const ArchiveEntry& entry : entries) {
        names.push_back(ScrambledName(entry.name));
        records.push_back(static_cast<std::uint32_t>(position));
        position += EntryRecordSize + names.back().size() + CrcSize;
    }
    const auto addresses = static_cast<std::int64_t>(position);

    ByteWriter out;
    WriteRecord(out, FileTag, FileVersion);
    WriteRecord(out, RecordVersion, KindSingleFile, static_cast<std::uint32_t>(count));
    WriteRecord(out, NameBlockTag, addresses);
    out.WriteText(NameIndexTag);
    for (const std::size_t number : SortedByName(entries)) {
        WriteRecord(out, RecordVersion, records[number]);
    }
    out.WriteText(NumberIndexTag);
    for (const std::uint32_t record : records) {
        WriteRecord(out, RecordVersion, record);
    }
    for (std::size_t i = 0; i < count; ++i) {
        WriteRecord(out, RecordVersion, std::uint16_t{0}, static_cast<std::uint16_t>(i),
                    static_cast<std::uint16_t>(names[i].size()));
        WriteRecord(out, names[i]);
    }
    out.WriteText(AddressTag);
    std::int64_t data = addresses + TagSize + static_cast<std::int64_t>(count) * AddressRowSize;
    for (const ArchiveEntry& entry : entries) {
        WriteRecord(out, RecordVersion, data);
        data += DataHeaderSize + static_cast<std::int64_t>(entry.data.size());
    }
    for (const ArchiveEntry& entry : entries) {
        WriteRecord(out, DataTag, std::int32_t{0}, std::array<std::uint16_t, 8>{},
                    static_cast<std::uint32_t>(entry.data.size()));
        out.WriteBytes(entry.data);
    }
    return out.Take();
}

void WriteArchive(const std::filesystem::path& archive, const std::vector<ArchiveEntry>& entries) {
    std::filesystem::remove(archive);
    if (!entries.empty()) {
        WriteDataFile(archive, MakeArchive(entries));
    }
}
