#include "user/TevBinaryTextScript.h"

#include <algorithm>
#include <array>

#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"
#include "text/Text.h"

namespace {

constexpr std::string_view Tag = "TBTS";
constexpr std::size_t HeadSize = 16;
constexpr std::uint32_t CountMask = 0xFF;  // the count's other bytes mean nothing

constexpr std::uint8_t FirstCharacter = 0x20;
constexpr std::uint8_t InsertedTextCode = 3;  // one of three texts, which this game leaves empty
constexpr std::uint8_t InsertedTextCount = 3;

struct ControlCode {
    std::size_t parameters = 0;  // bytes that follow the code
    int shown = 0;               // characters that it shows
};
constexpr std::array<ControlCode, FirstCharacter> ControlCodes{{{}, {2, 1}, {3, 1}, {1, 0}}};

int CountShown(std::string_view character) {
    const auto code = static_cast<std::uint8_t>(character[0]);
    if (code >= FirstCharacter) {
        return 1;
    }
    if (code == InsertedTextCode && static_cast<std::uint8_t>(character[1]) >= InsertedTextCount) {
        LogFail(E_INVALIDARG);
    }
    return ControlCodes[code].shown;
}

HRESULT GetBytesLeft(const File& file, std::uint64_t& left) {
    std::int64_t position = 0;
    std::uint64_t size = 0;
    HRESULT hr = file.Tell(position);
    hr = Failed(hr) ? hr : file.GetSize(size);
    left = size - std::min(size, static_cast<std::uint64_t>(position));
    return hr;
}

/// False when a record does not lie within the bytes.
bool TakeRecords(std::span<const std::byte> bytes, std::vector<std::string>& records) {
    ByteReader reader(bytes);
    records.resize(reader.Read<std::uint32_t>() & CountMask);
    for (std::string& record : records) {
        record = reader.ReadText(reader.Read<std::uint32_t>());
    }
    return reader.Ok();
}

}  // namespace

std::size_t TbtsCharSize(std::string_view text) {
    if (text.empty()) {
        return 0;
    }
    const auto first = static_cast<std::uint8_t>(text[0]);
    const std::size_t more = first < FirstCharacter ? ControlCodes[first].parameters : IsLeadByte(first) ? 1 : 0;
    return 1 + more <= text.size() ? 1 + more : 0;
}

int TbtsCountChars(std::string_view text) {
    int count = 0;
    while (!text.empty()) {
        const std::size_t size = TbtsCharSize(text);
        if (size == 0) {
            return -1;
        }
        count += CountShown(text);
        text.remove_prefix(size);
    }
    return count;
}

void CTbtsStream::Clear() {
    m_records.clear();
    SetMark();
}

HRESULT CTbtsStream::AppendRecord(std::string_view text, bool newRecord) {
    if (newRecord || m_records.empty()) {
        if (m_records.size() == MaxRecords) {
            return LogFail(E_INVALIDARG);
        }
        m_records.emplace_back(text);
    } else {
        m_records.back() += text;
    }
    return m_records.back().size() > m_maxRecordLength ? LogFail(E_INVALIDARG) : S_OK;
}

void CTbtsStream::SetMark() {
    m_markCount = m_records.size();
    m_markLength = m_records.empty() ? 0 : m_records.back().size();
}

void CTbtsStream::RevertToMark() {
    m_records.resize(m_markCount);
    if (!m_records.empty()) {
        m_records.back().resize(m_markLength);
    }
}

bool CTbtsStream::IsMarkValid() const {
    if (m_markCount == 0) {
        return m_markLength == 0;
    }
    return m_markCount <= m_records.size() && m_markLength <= m_records[m_markCount - 1].size();
}

HRESULT CTbtsStream::SetPendingString(std::string_view text) {
    text = text.substr(0, text.find('\0'));
    if (text.size() > MaxPendingString) {
        return LogFail(E_INVALIDARG);
    }
    RevertToMark();
    std::string line;
    HRESULT hr = S_OK;
    while (!text.empty() && Succeeded(hr)) {
        const std::size_t size = IsLeadByte(static_cast<std::uint8_t>(text[0])) ? 2 : 1;
        if (size > text.size()) {
            break;  // half a character
        }
        if (text[0] == '\n') {
            hr = AppendRecord(line, false);
            hr = Failed(hr) ? hr : AppendLineBreak();
            line.clear();
        } else {
            line += text.substr(0, size);
        }
        text.remove_prefix(size);
    }
    if (Succeeded(hr) && !line.empty()) {
        hr = AppendRecord(line, false);
    }
    return Failed(hr) ? LogHr(hr) : S_OK;
}

HRESULT CTbtsStream::SetPendingRecords(std::span<const std::string> records) {
    RevertToMark();
    bool newRecord = false;
    for (const std::string& record : records) {
        TRY(LogHr(AppendRecord(record, newRecord)));
        newRecord = true;
    }
    return S_OK;
}

std::size_t CTbtsStream::GetPendingCount() const {
    return m_records.size() - (m_markCount == 0 ? 0 : m_markCount - 1);
}

std::string_view CTbtsStream::GetRecord(From from, std::size_t index) const {
    if (m_records.empty()) {
        return {};
    }
    const std::size_t first = from == From::Start ? 0 : m_records.size() - GetPendingCount();
    if (index >= m_records.size() - first) {
        LogFail(E_INVALIDARG);
        return {};
    }
    const std::string_view record = m_records[first + index];
    return from == From::Mark && index == 0 ? record.substr(m_markLength) : record;
}

HRESULT CTbtsStream::CopyFrom(const CTbtsStream& other) {
    if (&other == this) {
        return LogFail(E_INVALIDARG);
    }
    *this = other;
    return S_OK;
}

HRESULT CTbtsStream::Write(const File& file) const {
    ByteWriter data;
    data.Write(static_cast<std::uint32_t>(m_records.size()));
    for (const std::string& record : m_records) {
        data.Write(static_cast<std::uint32_t>(record.size()));
        data.WriteText(record);
    }
    ByteWriter head;
    head.WriteText(Tag);
    head.Write(m_records.empty() ? 0 : static_cast<std::uint32_t>(data.Size()));
    head.Write(static_cast<std::uint32_t>(m_markCount));
    head.Write(static_cast<std::uint32_t>(m_markLength));
    const HRESULT hr = WriteCheckedBlock(file, head);
    return Failed(hr) || m_records.empty() ? hr : WriteCheckedBlock(file, data);
}

HRESULT CTbtsStream::Read(const File& file) {
    std::array<std::byte, HeadSize> head;
    TRY(ReadCheckedBlock(file, head));
    ByteReader reader(head);
    const bool known = reader.ReadText(Tag.size()) == Tag;
    const auto size = reader.Read<std::uint32_t>();
    CTbtsStream stream(m_maxRecordLength);
    stream.m_markCount = reader.Read<std::uint32_t>();
    stream.m_markLength = reader.Read<std::uint32_t>();

    std::uint64_t left = 0;
    TRY(LogHr(GetBytesLeft(file, left)));
    if (!known || size > left) {
        return LogFail(E_FILE_CORRUPT);
    }
    if (size > 0) {
        std::vector<std::byte> data(size);
        TRY(ReadCheckedBlock(file, data));
        if (!TakeRecords(data, stream.m_records)) {
            return LogFail(E_FILE_CORRUPT);
        }
    }
    if (!stream.IsMarkValid()) {
        return LogFail(E_FILE_CORRUPT);
    }
    stream.RevertToMark();
    *this = std::move(stream);
    return S_OK;
}
