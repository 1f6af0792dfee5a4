// Writes compiled scripts: records, labels and texts go in, the bytes of the file come out. ScenarioAssembler makes
// them from a readable source.
#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/ByteWriter.h"
#include "scenariocontrol/CdReader3Factor.h"
#include "scenariocontrol/ParamAccess3.h"
#include "scenariocontrol/ScenarioLines.h"
#include "text/Text.h"

/// Throws std::runtime_error when the code page lacks a character.
std::string EncodeGameText(std::u16string_view text, CodePage page = CodePage::Chinese);
/// How much room such a text takes on the screen, in Chinese characters.
constexpr std::size_t CountTextRoom(std::string_view encoded) {
    return (encoded.size() + 1) / 2;
}

class ScenarioWriter {
public:
    /// The offset at which the next record will stand.
    std::uint32_t Offset() const { return static_cast<std::uint32_t>(m_records.size() * sizeof(SScenarioRecord)); }

    /// The commands that follow stand in this line of the source.
    void BeginLine(std::size_t line) { m_line = static_cast<std::uint32_t>(line); }
    /// A command; its arguments follow.
    void Command(std::uint16_t id, std::size_t count = 0, std::uint32_t value = 0);
    /// Where the latest command stands, and how many arguments it has so far.
    std::uint32_t CommandOffset() const { return static_cast<std::uint32_t>(m_command * sizeof(SScenarioRecord)); }
    std::size_t ArgumentCount() const { return m_records.size() - m_command - 1; }
    /// For commands that aren't known as a whole when they begin.
    void CompleteCommand(std::size_t count, std::uint32_t value);
    void Argument(ParamKind kind, std::int32_t value, std::uint16_t count = 0);
    void Number(std::int32_t value) { Argument(ParamKind::Integer, value); }
    /// A number that the called function may change.
    void Storage(std::int32_t value) { Argument(ParamKind::Storage, value); }
    void Variable(std::uint16_t id) { Argument(ParamKind::Variable, 0, id); }
    void Parameter(std::int32_t index, bool copy = false) {
        Argument(copy ? ParamKind::ParameterCopy : ParamKind::Parameter, index);
    }
    void Text(std::string_view encoded);
    void Pool(std::uint32_t offset, std::uint16_t count = 0) {
        Argument(ParamKind::Pool, static_cast<std::int32_t>(offset), count);
    }

    /// The label stands at the offset; false when its kind has the name already.
    bool Label(ScenarioLabelKind kind, std::u16string_view name, std::uint32_t offset);
    bool HasLabel(ScenarioLabelKind kind, std::u16string_view name) const;

    /// Puts bytes into the pool as they are and returns their offset; texts there are scrambled.
    std::uint32_t AddToPool(std::span<const std::byte> bytes);
    static std::string Scramble(std::string_view text);

    std::vector<std::byte> File() const;
    /// Where the commands stand in the source, for ScenarioLines.h.
    std::vector<std::byte> Lines() const;

private:
    std::vector<SScenarioRecord> m_records;
    std::size_t m_command = 0;
    std::vector<SScenarioLine> m_lines;
    std::uint32_t m_line = 0;
    std::map<std::string, std::uint32_t> m_labels[3];  // sorted by the names' bytes, as the file wants them
    std::map<std::string, std::uint32_t, std::less<>> m_texts;
    ByteWriter m_pool;
};
