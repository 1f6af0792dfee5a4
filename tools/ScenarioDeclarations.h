// What the scripts of a game declare: labels, functions and constants, so that each of them can be checked against all.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "ScenarioTokens.h"
#include "SourceText.h"

/// The names of a function's parameters, which stand behind its own.
std::vector<std::string> ReadScenarioParameters(ScenarioTokens& tokens);

/// Hands over all lines without their indentation, and returns how many there are.
template <typename Reader>
std::size_t ReadScenarioLines(std::string_view source, Reader& reader) {
    const std::size_t last = ReadSourceLines(source, [&reader](std::string_view line, std::size_t number) {
        line.remove_prefix(std::min(line.find_first_not_of(" \t"), line.size()));
        reader.Line(line, number);
    });
    AtSourceLine(last, [&reader] { reader.Finish(); });
    return last;
}

/// Asked about each text and each constant among a command's arguments, which count from 1; where they repeat, all
/// groups count alike. Throws std::runtime_error for a name that nothing has. True for a name that one of the script's
/// labels must have.
using CheckScriptName = std::function<bool(std::string_view command, std::size_t argument, const std::string& name)>;

/// An argument of a command, where a function's parameter ends up.
struct ScenarioUse {
    std::string command;
    std::size_t argument = 0;
    std::optional<std::string> script{};  ///< Where the command stands, when that is another one.
    bool isShared = false;                ///< Another command gets the parameter, too.
};

/// Throws std::runtime_error for what is declared twice or isn't there.
class ScenarioDeclarations {
public:
    explicit ScenarioDeclarations(CheckScriptName checkName = nullptr) : m_checkName(std::move(checkName)) {}

    /// Adds what stands in a script's source.
    void Declare(const std::string& script, std::string_view source);
    /// Null for a name that is none.
    const std::int32_t* FindConstant(const std::string& name) const;
    /// A number or the name of one, for an argument.
    std::int32_t ReadNumber(ScenarioTokens& tokens, const ScenarioUse& use) const;

    /// Lets scripts name others that nobody has declared.
    void AllowUnknownScripts() { m_allowsUnknown = true; }
    /// `function` is the one from which the label is reached, if any: only it can reach its own labels.
    void CheckLabel(const std::string& script, const std::string& label, const std::string& function) const;
    void CheckFunction(const std::string& script, const std::string& function, std::size_t parameters) const;
    const ScenarioUse& FindUse(const std::string& script, const std::string& function, std::size_t parameter) const;
    bool CheckName(const ScenarioUse& use, const std::string& name) const {
        return m_checkName && m_checkName(use.command, use.argument, name);
    }

private:
    struct Script {
        std::map<std::string, std::string> labels;                  // with the function that they lie in, if any
        std::map<std::string, std::vector<ScenarioUse>> functions;  // with what becomes of their parameters
    };
    class Reader;

    const Script* FindScript(const std::string& name) const;

    CheckScriptName m_checkName;
    std::map<std::string, Script> m_scripts;
    std::map<std::string, std::int32_t> m_constants;
    bool m_allowsUnknown = false;
};
