// What the scripts of a game declare: labels, functions and constants, so that each of them can be checked against all.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "ScenarioTokens.h"
#include "SourceText.h"

/// The names behind a function's own.
std::vector<std::string> ReadScenarioParameters(ScenarioTokens& tokens);

/// Hands over all lines without their indentation, and returns how many there are.
template <typename Reader>
std::size_t ReadScenarioLines(std::string_view source, Reader& reader) {
    const std::size_t last = ReadSourceLines(source, [&reader](std::string_view line, std::size_t number) {
        line.remove_prefix(std::min(line.find_first_not_of(" \t"), line.size()));
        reader.Line(line, number);
    });
    ReadSourceLine(last, [&reader] { reader.Finish(); });
    return last;
}

/// Throws std::runtime_error for what is declared twice or isn't there.
class ScenarioDeclarations {
public:
    /// Adds what stands in a script's source.
    void Declare(const std::string& script, std::string_view source);
    /// Null for a name that is none.
    const std::int32_t* FindConstant(const std::string& name) const;
    /// A number or the name of one.
    std::int32_t ReadNumber(ScenarioTokens& tokens) const;

    /// Lets scripts name others that nobody has declared.
    void AllowUnknownScripts() { m_allowsUnknown = true; }
    /// `function` is the one from which the label is reached, if any: only it can reach its own labels.
    void CheckLabel(const std::string& script, const std::string& label, const std::string& function) const;
    void CheckFunction(const std::string& script, const std::string& function, std::size_t parameters) const;

private:
    struct Script {
        std::map<std::string, std::string> labels;     // with the function that they lie in, if any
        std::map<std::string, std::size_t> functions;  // with the number of their parameters
    };
    class Reader;

    const Script* FindScript(const std::string& name) const;

    std::map<std::string, Script> m_scripts;
    std::map<std::string, std::int32_t> m_constants;
    bool m_allowsUnknown = false;
};
