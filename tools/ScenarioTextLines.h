// The text that the player reads, in a script's source: gathers the lines that belong together into one command.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ScenarioDeclarations.h"
#include "ScenarioWriter.h"

class ScenarioTextLines {
public:
    /// `command` shows the text; without it there can be none.
    ScenarioTextLines(ScenarioWriter& writer, std::optional<std::uint16_t> command,
                      const ScenarioDeclarations& declarations)
        : m_writer(writer), m_command(command), m_declarations(declarations) {}

    void Line(std::string_view line, std::size_t number);
    /// Writes what has been gathered.
    void End();

private:
    struct Ruby {
        std::uint16_t line, column, length;  // from 1
        std::string text;
    };
    void Heading(std::string_view heading);
    void AddText(std::string_view line);
    std::uint32_t WriteRuby(const Ruby& ruby);

    ScenarioWriter& m_writer;
    std::optional<std::uint16_t> m_command;
    const ScenarioDeclarations& m_declarations;
    std::int32_t m_number = 0;  // of the text in its script, by which it counts as read
    bool m_open = false;
    std::string m_speaker;
    std::int32_t m_voice = 0;
    std::vector<std::string> m_lines;
    std::size_t m_rows = 0;  // that they take on the screen: long lines break
    std::vector<Ruby> m_rubies;
};
