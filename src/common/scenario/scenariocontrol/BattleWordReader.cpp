#include "scenariocontrol/BattleWordReader.h"

#include <algorithm>

#include "DataFile.h"
#include "app/CrtRand.h"
#include "app/DataKeys.h"
#include "app/Log.h"

namespace {

constexpr std::u16string_view Archive = u"bw.bin";

using Record = CCdReader1CRC::Record;
using Line = CBattleWordReader::Line;

/// What a record's `word` holds depends on its opcode: for a message the number of its variants, for a shared line the
/// index entry of the line that it stands for.
enum Opcode : std::uint16_t { End = 0, Text = 1, OtherText = 2, Message = 3, Shared = 4, Empty = 5 };

/// The messages come first, and an end behind them.
HRESULT FindVariant(const CCdReader1CRC& data, std::size_t message, std::uint32_t variant, std::size_t& first) {
    const std::span<const Record> records = data.GetRecords();
    const auto end = std::ranges::find_if(records, [](const Record& r) { return r.opcode != Message; });
    if (end == records.end() || end->opcode != End) {
        return LogFail(E_INVALID_DATA);
    }
    if (message >= static_cast<std::size_t>(end - records.begin())) {
        return LogFail(E_INVALIDARG);
    }
    const std::uint32_t variants = records[message].word;
    if (variants == 0) {
        return LogFail(E_INVALID_DATA);
    }
    const std::uint32_t chosen =
        variant >= 1 && variant <= variants ? variant - 1 : static_cast<std::uint32_t>(CrtRand()) % variants;
    ByteReader values = data.GetValues(records[message]);
    values.ReadBytes(std::uint64_t{chosen} * sizeof(std::uint32_t));
    const std::optional<std::size_t> found = data.FindRecord(values.Read<std::uint32_t>());
    if (!values.Ok() || !found) {
        return LogFail(E_INVALID_DATA);
    }
    first = *found;
    return S_OK;
}

HRESULT ReadText(const CCdReader1CRC& data, const Record& record, Line& line) {
    ByteReader values = data.GetValues(record);
    line.value = values.Read<std::uint32_t>();
    values.Read<std::uint32_t>();
    const auto count = values.Read<std::uint32_t>();
    if (!values.Ok() || count > CBattleWordReader::MaxTexts) {
        return LogFail(E_INVALID_DATA);
    }
    while (line.texts.size() < count) {
        std::u16string text = CCdReader1CRC::ReadString(values, DataKeys::BattleWordText);
        line.texts.push_back(text.size() <= CBattleWordReader::MaxLength ? std::move(text) : std::u16string());
    }
    return values.Ok() ? S_OK : LogFail(E_INVALID_DATA);
}

/// The line that a shared one stands for, which may be shared itself. Null when that leads nowhere.
const Record* FindLine(const CCdReader1CRC& data, const Record& record) {
    const Record* line = &record;
    for (std::size_t steps = 0; line->opcode == Shared; ++steps) {
        const std::optional<std::size_t> found = data.FindRecord(line->word);
        if (!found || steps == data.GetRecords().size()) {
            return nullptr;
        }
        line = &data.GetRecords()[*found];
    }
    return line;
}

HRESULT ReadLine(const CCdReader1CRC& data, const Record& record, Line& line) {
    const Record* const source = FindLine(data, record);
    if (!source) {
        return LogFail(E_INVALID_DATA);
    }
    switch (source->opcode) {
        case Text:
        case OtherText:
            return ReadText(data, *source, line);
        case Message:
        case Empty:
            return S_OK;
        default:
            return LogFail(E_INVALID_DATA);
    }
}

/// An empty file holds no data, and that is no mistake.
HRESULT Open(const CBattleWordReader::Entry& entry, CCdReader1CRC& data) {
    CPartialFile file;
    const auto* const name = std::get_if<std::u16string_view>(&entry);
    std::uint64_t size = 0;
    TRY(LogHr(name ? OpenDataFile(file, Archive, *name)
                   : OpenDataFileByIndex(file, Archive, std::get<std::uint32_t>(entry) - 1)));
    TRY(LogHr(file.GetSize64(size)));
    return size > 0 ? data.Load(file) : S_OK;
}

}  // namespace

HRESULT CBattleWordReader::LoadMessage(const Entry& entry, std::size_t message, std::uint32_t variant) {
    Clear();
    CCdReader1CRC data;
    if (const HRESULT hr = Open(entry, data); Failed(hr) || data.GetRecords().empty()) {
        return hr;
    }
    std::size_t first = 0;
    TRY(FindVariant(data, message, variant, first));
    return LoadLines(data, first);
}

HRESULT CBattleWordReader::LoadEntry(const Entry& entry, std::uint32_t offset) {
    Clear();
    CCdReader1CRC data;
    if (const HRESULT hr = Open(entry, data); Failed(hr) || data.GetRecords().empty()) {
        return hr;
    }
    const std::optional<std::size_t> first = data.FindRecordAt(offset);
    return first ? LoadLines(data, *first) : LogFail(E_INVALID_DATA);
}

HRESULT CBattleWordReader::LoadLines(const CCdReader1CRC& data, std::size_t first) {
    const std::span<const Record> records = data.GetRecords().subspan(first);
    const auto end = std::ranges::find(records, End, &Record::opcode);
    if (end == records.end() || end - records.begin() > static_cast<std::ptrdiff_t>(MaxLines)) {
        return LogFail(E_INVALID_DATA);
    }
    std::vector<Line> lines;
    for (const Record& record : std::span(records.begin(), end)) {
        TRY(ReadLine(data, record, lines.emplace_back()));
    }
    m_lines = std::move(lines);
    return S_OK;
}
