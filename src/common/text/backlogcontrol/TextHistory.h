// The text that the player has seen, line by line, for the backlog. A page is added when it is shown and committed once
// it has been read; saves keep what is committed.
#pragma once

#include <cstdint>
#include <deque>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "files/File.h"
#include "savecontrol/SavePart.h"
#include "textcontrol/ScenarioUtility.h"
#include "textcontrol/TextRuby.h"

/// A page as it is shown.
struct STextHistoryPage {
    std::span<const std::string> records;  ///< Code page 950 with control codes, as CTbtsStream holds them.
    std::span<const std::uint32_t> voices{};
    std::int32_t textFont = -1;  ///< -1: the standard font.
    std::int32_t nameFont = -1;
    bool startsWithName = false;
    const CTextRubyInfoBuffer* ruby = nullptr;
    std::uint16_t rubyLine = 0;  ///< Where the text starts, as `ruby` counts. The name's line isn't counted.
    std::uint16_t rubyColumn = 0;
};

enum class TextLineKind : std::uint16_t { Further = 0, First = 1, Separator = 2 };

class CTextLine {
public:
    static constexpr std::size_t MaxVoices = 7;

    TextLineKind kind = TextLineKind::Further;
    std::uint16_t pageNumber = 0;  ///< 0 for separators.
    std::int32_t font = 0;
    std::vector<std::uint32_t> voices;  ///< Speaker * 100000 + number of the voice.
    CTevString text;
    CTextRubyInfoBuffer ruby;  ///< All on line 0.

    HRESULT Write(const File& file) const;
    HRESULT Read(const File& file);
    bool operator==(const CTextLine&) const = default;

private:
    HRESULT ReadFields(const File& file, std::uint32_t& textSize);

    std::int32_t m_reserved = -1;  ///< Only kept in saves.
};

class CTextRecord {
public:
    static constexpr std::uint32_t MinCapacity = 4;

    HRESULT AddText(const STextHistoryPage& page);
    /// Adds a separator for 0, else as many as fill the last page up to this number of lines.
    void AddBlankLines(std::uint32_t count);
    /// What was added up to now will be saved.
    void SetMark();
    void Clear();
    /// Drops lines until the history begins with the first line of a page.
    void TrimFront();

    std::size_t GetLineCount() const { return m_lines.size(); }
    /// From the oldest on; null behind the last.
    const CTextLine* GetLine(std::size_t index) const { return index < m_lines.size() ? &m_lines[index] : nullptr; }

    void SetCapacity(std::uint32_t lines);
    /// Longer texts are broken between characters. -1: never.
    HRESULT SetMaxLineBytes(std::int32_t bytes);

    HRESULT CopyFrom(const CTextRecord& other);
    HRESULT Write(File& file) const;
    HRESULT Read(File& file);  ///< What was read before a failure stays.

private:
    struct SCounters {
        std::uint16_t page = 1;  ///< Of the last page. Never 0.
        std::uint32_t lastPageRecords = 0;
        std::uint32_t pendingLines = 0;  ///< At the end, not committed yet.
        std::uint16_t committedPage = 1;
        std::uint32_t committedLastPageRecords = 0;
    };

    void Append(CTextLine line);
    HRESULT AddRecord(const STextHistoryPage& page, std::size_t index, std::uint32_t& added);

    std::deque<CTextLine> m_lines;
    std::uint32_t m_capacity = MinCapacity;
    std::int32_t m_maxLineBytes = -1;
    SCounters m_counters;
};

inline constexpr SavePartKey<CTextRecord> TextRecordSavePart{SavePart::TextRecord};

/// That of the running game.
CTextRecord& TextHistory();
HRESULT TextHistoryAddText(const STextHistoryPage& page);  ///< Behind a separator.
void TextHistoryClear();
/// At start-up.
void JoinTextRecordSavePart();
