#include "backlogcontrol/TextHistory.h"

#include <algorithm>

#include "app/DataChunk.h"
#include "savecontrol/LocalSaveData.h"
#include "user/TevBinaryTextScript.h"

namespace {

constexpr std::string_view RecordTag = "TREC";
constexpr std::size_t RecordHeadSize = 14;
constexpr std::string_view LineTag = "TLIN";
constexpr std::size_t LineHeadSize = 8;
constexpr std::size_t LineFieldsSize = 16;  ///< Behind the voices.
constexpr std::int32_t StandardFont = 2;

/// Part of a record that makes a line.
struct SPiece {
    std::string_view text;
    std::size_t column = 0;  ///< Of its first character in the record.
    std::size_t count = 0;   ///< Characters.
};

/// As much as fits, but one character at least.
SPiece CutPiece(std::string_view text, std::size_t column, std::size_t maxBytes) {
    std::size_t size = 0;
    while (size < text.size()) {
        const std::size_t next = std::max<std::size_t>(TbtsCharSize(text.substr(size)), 1);
        if (size > 0 && size + next > maxBytes) {
            break;
        }
        size += next;
    }
    const std::string_view piece = text.substr(0, size);
    return {piece, column, static_cast<std::size_t>(std::max(TbtsCountChars(piece), 0))};
}

/// The ruby over the piece, with columns that count from its start. A ruby whose base was cut in two is left out.
HRESULT CopyRuby(const STextHistoryPage& page, std::size_t textLine, const SPiece& piece, CTextRubyInfoBuffer& out) {
    const std::size_t line = page.rubyLine + textLine;
    const std::size_t start = piece.column + (textLine == 0 ? page.rubyColumn : 0);
    for (const CTextRubyInfoBuffer::SEntry& entry : page.ruby->GetEntries()) {
        STextRubyInfo ruby = entry.info;
        if (ruby.IsRemoval() || ruby.line != line || ruby.column < start ||
            ruby.column + ruby.baseLength > start + piece.count) {
            continue;
        }
        ruby.line = 0;
        ruby.column = static_cast<std::uint16_t>(ruby.column - start);
        // Committed at once: it is saved with its line, or not at all.
        TRY(LogHr(out.AddRecord(ruby, true)));
    }
    return S_OK;
}

}  // namespace

HRESULT CTextLine::Write(const File& file) const {
    ByteWriter fields;
    fields.WriteText(LineTag);
    fields.Write(static_cast<std::uint32_t>(voices.size()));
    fields.WriteBytes(std::as_bytes(std::span(voices)));
    fields.Write(m_reserved);
    fields.Write(kind);
    fields.Write(pageNumber);
    fields.Write(font);
    fields.Write(static_cast<std::uint32_t>(text.Get().size()));
    ByteWriter textBytes;
    textBytes.WriteText(text.Get());

    CDataChunk chunk;
    TRY(LogHr(chunk.Begin(file)));
    TRY(LogHr(WriteCheckedBlock(file, fields)));
    TRY(LogHr(WriteCheckedBlock(file, textBytes)));
    TRY(LogHr(ruby.Write(file)));
    TRY(LogHr(chunk.End()));
    return S_OK;
}

HRESULT CTextLine::Read(const File& file) {
    std::uint32_t size = 0;
    std::uint32_t textSize = 0;
    TRY(LogHr(CDataChunk::ReadHeader(file, size)));
    TRY(LogHr(ReadFields(file, textSize)));
    std::string bytes(textSize, '\0');
    TRY(LogHr(ReadCheckedBlock(file, std::as_writable_bytes(std::span(bytes)))));
    if (!text.Assign(bytes)) {
        return LogHr(E_FAIL);
    }
    TRY(LogHr(ruby.Read(file)));
    return S_OK;
}

HRESULT CTextLine::ReadFields(const File& file, std::uint32_t& textSize) {
    std::array<std::byte, LineHeadSize> head;
    TRY(LogHr(file.Read(head.data(), head.size())));
    TRY(LogHr(file.Seek(-static_cast<std::int64_t>(head.size()), SeekFrom::Current)));
    ByteReader start(head);
    const bool isLine = start.ReadText(LineTag.size()) == LineTag;
    const auto voiceCount = start.Read<std::uint32_t>();
    if (!isLine || voiceCount > MaxVoices) {
        return LogFail(E_FILE_CORRUPT);
    }
    std::vector<std::byte> block(LineHeadSize + voiceCount * sizeof(std::uint32_t) + LineFieldsSize);
    TRY(ReadCheckedBlock(file, block));
    ByteReader fields(block);
    fields.ReadBytes(LineHeadSize);
    voices.resize(voiceCount);
    for (std::uint32_t& voice : voices) {
        voice = fields.Read<std::uint32_t>();
    }
    m_reserved = fields.Read<std::int32_t>();
    kind = fields.Read<TextLineKind>();
    pageNumber = fields.Read<std::uint16_t>();
    font = fields.Read<std::int32_t>();
    const auto storedSize = fields.Read<std::uint32_t>();
    if (storedSize > CTevString::MaxLength) {
        return LogFail(E_FILE_CORRUPT);
    }
    textSize = storedSize;
    return S_OK;
}

HRESULT CTextRecord::AddText(const STextHistoryPage& page) {
    if (page.voices.size() > CTextLine::MaxVoices) {
        LogFail(E_INVALIDARG);  // the first ones are kept
    }
    m_counters.page = static_cast<std::uint16_t>(m_counters.page + 1);
    m_counters.page = std::max<std::uint16_t>(m_counters.page, 1);
    std::uint32_t added = 0;
    HRESULT hr = S_OK;
    for (std::size_t index = 0; index < page.records.size() && Succeeded(hr); ++index) {
        hr = AddRecord(page, index, added);
    }
    TrimFront();
    m_counters.pendingLines += added;
    m_counters.lastPageRecords = static_cast<std::uint32_t>(page.records.size());
    m_counters.pendingLines = std::min(m_counters.pendingLines, static_cast<std::uint32_t>(m_lines.size()));
    return Failed(hr) ? LogHr(hr) : S_OK;
}

HRESULT CTextRecord::AddRecord(const STextHistoryPage& page, std::size_t index, std::uint32_t& added) {
    const bool isName = page.startsWithName && index == 0;
    const std::int32_t font = isName ? page.nameFont : page.textFont;
    std::string_view rest = page.records[index];
    rest = rest.substr(0, rest.find('\0'));
    std::size_t column = 0;
    do {
        const SPiece piece = CutPiece(rest, column, static_cast<std::uint32_t>(m_maxLineBytes));
        CTextLine line;
        line.kind = added == 0 ? TextLineKind::First : TextLineKind::Further;
        line.pageNumber = m_counters.page;
        line.font = font == -1 ? StandardFont : font;
        line.voices.assign(page.voices.begin(),
                           page.voices.begin() + std::min(page.voices.size(), CTextLine::MaxVoices));
        if (!line.text.Assign(piece.text)) {
            return E_INVALIDARG;
        }
        if (page.ruby && !isName) {
            TRY(CopyRuby(page, index - (page.startsWithName ? 1 : 0), piece, line.ruby));
        }
        Append(std::move(line));
        ++added;
        column += piece.count;
        rest.remove_prefix(piece.text.size());
    } while (!rest.empty());
    return S_OK;
}

void CTextRecord::Append(CTextLine line) {
    m_lines.push_back(std::move(line));
    if (m_lines.size() >= m_capacity) {
        m_lines.pop_front();
    }
}

void CTextRecord::AddBlankLines(std::uint32_t count) {
    const std::uint32_t missing = count == 0 ? 1 : count - std::min(count, m_counters.lastPageRecords);
    const std::uint32_t added = std::min(missing, m_capacity);
    for (std::uint32_t line = 0; line < added; ++line) {
        CTextLine separator;
        separator.kind = TextLineKind::Separator;
        Append(std::move(separator));
    }
    m_counters.pendingLines += added;
    TrimFront();
}

void CTextRecord::SetMark() {
    m_counters.committedPage = m_counters.page;
    m_counters.committedLastPageRecords = m_counters.lastPageRecords;
    m_counters.pendingLines = 0;
}

void CTextRecord::Clear() {
    m_lines.clear();
    m_counters = {};
}

void CTextRecord::TrimFront() {
    while (!m_lines.empty() && m_lines.front().kind != TextLineKind::First) {
        m_lines.pop_front();
    }
    m_counters.pendingLines = std::min(m_counters.pendingLines, static_cast<std::uint32_t>(m_lines.size()));
}

void CTextRecord::SetCapacity(std::uint32_t lines) {
    m_capacity = std::max(lines, MinCapacity);
    while (m_lines.size() > m_capacity) {
        m_lines.pop_front();
    }
}

HRESULT CTextRecord::SetMaxLineBytes(std::int32_t bytes) {
    if (bytes == 0) {
        return LogFail(E_INVALIDARG);
    }
    m_maxLineBytes = bytes;
    return S_OK;
}

HRESULT CTextRecord::CopyFrom(const CTextRecord& other) {
    if (&other == this) {
        return LogFail(E_INVALIDARG);
    }
    m_lines.clear();
    for (const CTextLine& line : other.m_lines) {
        Append(line);
    }
    m_counters = other.m_counters;
    TrimFront();
    return S_OK;
}

HRESULT CTextRecord::Write(File& file) const {
    const std::size_t count = m_lines.size() - std::min<std::size_t>(m_counters.pendingLines, m_lines.size());
    ByteWriter head;
    head.WriteText(RecordTag);
    head.Write(m_counters.committedPage);
    head.Write(m_counters.committedLastPageRecords);
    head.Write(static_cast<std::uint32_t>(count));
    TRY(WriteCheckedBlock(file, head));
    for (std::size_t index = 0; index < count; ++index) {
        TRY(m_lines[index].Write(file));
    }
    return S_OK;
}

HRESULT CTextRecord::Read(File& file) {
    Clear();
    std::array<std::byte, RecordHeadSize> head;
    TRY(ReadCheckedBlock(file, head));
    ByteReader reader(head);
    if (reader.ReadText(RecordTag.size()) != RecordTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    m_counters.page = reader.Read<std::uint16_t>();
    m_counters.lastPageRecords = reader.Read<std::uint32_t>();
    for (auto count = reader.Read<std::uint32_t>(); count > 0; --count) {
        CTextLine line;
        TRY(LogHr(line.Read(file)));
        Append(std::move(line));
    }
    TrimFront();
    SetMark();
    return S_OK;
}

CTextRecord& TextHistory() {
    return *CurrentGameState().Find(TextRecordSavePart);
}

HRESULT TextHistoryAddText(const STextHistoryPage& page) {
    TextHistory().AddBlankLines(0);
    return TextHistory().AddText(page);
}

void TextHistoryClear() {
    TextHistory().Clear();
}

namespace {

constexpr std::uint32_t HistoryLines = 500;
constexpr std::int32_t HistoryLineBytes = 60;  // what fits into a row of the backlog

HRESULT SetUpHistory(CTextRecord& history) {
    history.SetCapacity(HistoryLines);
    return history.SetMaxLineBytes(HistoryLineBytes);
}

}  // namespace

void JoinTextRecordSavePart() {
    SavePartJoin(TextRecordSavePart, {.write = &CTextRecord::Write,
                                      .read = &CTextRecord::Read,
                                      .clear = &CTextRecord::Clear,
                                      .copy = &CTextRecord::CopyFrom,
                                      .initialise = &SetUpHistory});
}
