#include "ScenarioTextLines.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "app/DataKeys.h"

namespace {

constexpr std::size_t TextLimit = 1024;

// What the message window has room for, in Chinese characters; others take half of it.
constexpr std::size_t SpeakerRoom = 7, LineRoom = 30, PageRoom = 4;

std::string EncodeLine(const std::string& text) {
    std::string encoded = EncodeGameText(FromUtf8(text));
    if (encoded.size() > TextLimit) {
        throw std::runtime_error("a line of text is too long");
    }
    return encoded;
}

/// Letters can leave half a place at a row's end, where no Chinese character fits.
std::size_t CountRows(std::string_view encoded) {
    std::size_t rows = 1, left = 2 * LineRoom;
    for (std::size_t size = 0; !encoded.empty(); encoded.remove_prefix(size)) {
        size = IsLeadByte(static_cast<std::uint8_t>(encoded.front())) ? 2 : 1;
        if (size > left) {
            ++rows;
            left = 2 * LineRoom;
        }
        left -= size;
    }
    return rows;
}

}  // namespace

void ScenarioTextLines::Line(std::string_view line, std::size_t number) {
    if (!m_command) {
        throw std::runtime_error("these scripts have no command for text");
    }
    if (line.starts_with('[')) {
        End();
        const std::size_t end = line.find(']');
        if (end == std::string_view::npos) {
            throw std::runtime_error("\"]\" is missing");
        }
        Heading(line.substr(1, end - 1));
        line.remove_prefix(end + 1);
        line.remove_prefix(std::min(line.find_first_not_of(" \t"), line.size()));
    } else if (line.starts_with('>')) {
        line.remove_prefix(1);
    }
    if (!std::exchange(m_open, true)) {
        m_writer.BeginLine(number);
    }
    if (!line.empty()) {
        AddText(line);
    }
}

void ScenarioTextLines::Heading(std::string_view heading) {
    std::u16string speaker = FromUtf8(heading), words = u' ' + speaker;
    std::ranges::replace_if(
        words, [](char16_t letter) { return letter == u'\t' || letter == u'\u3000'; }, u' ');
    const std::size_t voice = words.rfind(u" voice ");
    if (voice != words.npos) {  // else the word belongs to the name: [A voice]
        ScenarioTokens tokens(ToUtf8(words.substr(voice)));
        tokens.Expect("voice");
        m_voice = m_declarations.ReadNumber(tokens, {"voice", 1});
        tokens.ExpectEnd();
        speaker.resize(voice);
    }
    m_speaker = Trim(ToUtf8(speaker));
    if (CountTextRoom(EncodeLine(m_speaker)) > SpeakerRoom) {
        throw std::runtime_error("the name \"" + m_speaker + "\" is too long: there is room for " +
                                 std::to_string(SpeakerRoom) + " characters");
    }
}

void ScenarioTextLines::AddText(std::string_view line) {
    std::string plain;
    while (!line.empty()) {
        const std::size_t open = line.find_first_of("{}");
        plain += line.substr(0, open);
        if (open == std::string_view::npos) {
            break;
        }
        const std::size_t middle = line.find('|', open);
        const std::size_t close = line.find('}', open + 1);
        if (line[open] == '}' || close == std::string_view::npos || middle == open + 1 || middle >= close - 1) {
            throw std::runtime_error("braces stand around a word and the small text over it: {word|small text}");
        }
        const std::string_view base = line.substr(open + 1, middle - open - 1);
        m_rubies.push_back({static_cast<std::uint16_t>(m_lines.size() + 1),
                            static_cast<std::uint16_t>(FromUtf8(plain).size() + 1),
                            static_cast<std::uint16_t>(FromUtf8(base).size()),
                            EncodeLine(std::string(line.substr(middle + 1, close - middle - 1)))});
        plain += base;
        line.remove_prefix(close + 1);
    }
    m_lines.push_back(EncodeLine(plain));
    m_rows += CountRows(m_lines.back());
    if (m_rows > PageRoom) {
        throw std::runtime_error("the page is too long: there is room for " + std::to_string(PageRoom) + " lines of " +
                                 std::to_string(LineRoom) + " characters, and an empty line begins the next page");
    }
}

std::uint32_t ScenarioTextLines::WriteRuby(const Ruby& ruby) {
    constexpr std::uint16_t Spread = 3;  // over its characters, or centred where it is wider
    ByteWriter record;
    record.Write(ruby.line);
    record.Write(ruby.column);
    record.Write(ruby.length);
    record.Write(Spread);
    record.Write(static_cast<std::uint32_t>(ruby.text.size()) ^ DataKeys::ScenarioTextLength);
    record.WriteText(ScenarioWriter::Scramble(ruby.text));
    return m_writer.AddToPool(record.Data());
}

void ScenarioTextLines::End() {
    if (!m_open) {
        return;
    }
    if (m_lines.empty()) {
        throw std::runtime_error("a speaker has nothing to say");
    }
    if (!m_speaker.empty()) {
        m_lines.insert(m_lines.begin(), EncodeLine(m_speaker));
    }
    const std::size_t rubies = m_rubies.size();
    m_writer.Command(*m_command, 1 + m_lines.size() + rubies,
                     static_cast<std::uint32_t>(m_lines.size() | rubies << 16));
    const std::int32_t numbers[] = {m_number++, m_voice};
    m_writer.Pool(m_writer.AddToPool(std::as_bytes(std::span(numbers))), m_speaker.empty() ? 0 : 1);
    for (const std::string& line : m_lines) {
        m_writer.Text(line);
    }
    for (const Ruby& ruby : m_rubies) {
        m_writer.Pool(WriteRuby(ruby));
    }
    m_open = false;
    m_speaker.clear();
    m_voice = 0;
    m_lines.clear();
    m_rows = 0;
    m_rubies.clear();
}
