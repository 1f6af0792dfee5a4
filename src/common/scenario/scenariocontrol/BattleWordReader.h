#pragma once

#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "scenariocontrol/CdReader1Crc.h"

/// What is said in battles, from "bw.bin": a message has variants, and a variant is up to three lines of up to three
/// texts.
class CBattleWordReader {
public:
    static constexpr std::size_t MaxLines = 3;
    static constexpr std::size_t MaxTexts = 3;
    static constexpr std::size_t MaxLength = 44;  ///< Longer texts are left out.

    struct Line {
        std::uint32_t value = 0;
        std::vector<std::u16string> texts;
    };

    /// A file of the archive, by its number from 1 on or by its name.
    using Entry = std::variant<std::uint32_t, std::u16string_view>;

    /// Variants count from 1; any other number takes one at random. E_INVALID_DATA when the file makes no sense.
    HRESULT LoadMessage(const Entry& entry, std::size_t message, std::uint32_t variant);
    /// The lines from a byte offset among the records on.
    HRESULT LoadEntry(const Entry& entry, std::uint32_t offset);
    void Clear() { m_lines.clear(); }

    const std::vector<Line>& GetLines() const { return m_lines; }

private:
    HRESULT LoadLines(const CCdReader1CRC& data, std::size_t first);

    std::vector<Line> m_lines;
};
