#include "ScenarioDeclarations.h"

#include "text/Text.h"

std::vector<std::string> ReadScenarioParameters(ScenarioTokens& tokens) {
    std::vector<std::string> parameters;
    while (!tokens.AtEnd()) {
        parameters.push_back(tokens.Word());
        if (!tokens.AtEnd()) {
            tokens.Expect(",");
        }
    }
    return parameters;
}

class ScenarioDeclarations::Reader {
public:
    Reader(ScenarioDeclarations& all, const std::string& script) : m_all(all), m_script(all.m_scripts[script]) {}

    void Line(std::string_view line, std::size_t /*number*/) {
        if (line.empty() || !ScenarioTokens::IsLetter(line.front())) {
            return;
        }
        ScenarioTokens tokens(line);
        if (tokens.Take("label")) {
            Add(m_script.labels, "label", ReadName(tokens), m_function);
        } else if (tokens.Take("function")) {
            Finish();
            m_function = ReadName(tokens);
            m_parameters = ReadScenarioParameters(tokens);
            Add(m_script.functions, "function", m_function, std::vector<ScenarioUse>(m_parameters.size()));
        } else if (tokens.Take("end")) {
            if (m_function.empty()) {
                throw std::runtime_error("there is no function to end");
            }
            m_function.clear();
        } else if (tokens.Take("constant")) {
            const std::string name = tokens.Word();
            Add(m_all.m_constants, "constant", name, tokens.Number());
        } else if (!m_function.empty()) {
            AddUses(tokens);
        }
    }
    void Finish() const {
        if (!m_function.empty()) {
            throw std::runtime_error("the function \"" + m_function + "\" lacks its end");
        }
    }

private:
    static std::string ReadName(ScenarioTokens& tokens) {
        constexpr std::size_t limit = 64;  // what saves keep of a label
        std::string name = tokens.Name();
        if (FromUtf8(name).size() > limit) {
            throw std::runtime_error("\"" + name + "\" is too long");
        }
        return name;
    }
    void AddUses(ScenarioTokens& tokens) {
        std::vector<ScenarioUse>& uses = m_script.functions.at(m_function);
        ScenarioUse use{tokens.Next(), 1};
        while (!tokens.AtEnd()) {
            const bool isText = tokens.IsText();
            const std::string word = tokens.Next();
            const auto parameter = std::ranges::find(m_parameters, word);
            if (!isText && word == ",") {
                ++use.argument;
            } else if (!isText && parameter != m_parameters.end()) {
                ScenarioUse& last = uses[static_cast<std::size_t>(parameter - m_parameters.begin())];
                use.isShared = last.isShared || (!last.command.empty() && last.command != use.command);
                last = use;
            }
        }
    }
    template <typename T>
    static void Add(std::map<std::string, T>& names, const std::string& what, const std::string& name, T value) {
        if (!names.emplace(name, value).second) {
            throw std::runtime_error("the " + what + " \"" + name + "\" is there already");
        }
    }

    ScenarioDeclarations& m_all;
    Script& m_script;
    std::string m_function;
    std::vector<std::string> m_parameters;  // its own
};

void ScenarioDeclarations::Declare(const std::string& script, std::string_view source) {
    Reader reader(*this, script);
    ReadScenarioLines(source, reader);
}

const std::int32_t* ScenarioDeclarations::FindConstant(const std::string& name) const {
    const auto found = m_constants.find(name);
    return found == m_constants.end() ? nullptr : &found->second;
}

std::int32_t ScenarioDeclarations::ReadNumber(ScenarioTokens& tokens, const ScenarioUse& use) const {
    if (tokens.IsNumber()) {
        return tokens.Number();
    }
    const std::string name = tokens.Word();
    const std::int32_t* const constant = FindConstant(name);
    if (!constant) {
        throw std::runtime_error("\"" + name + "\" is no constant");
    }
    CheckName(use, name);
    return *constant;
}

const ScenarioDeclarations::Script* ScenarioDeclarations::FindScript(const std::string& name) const {
    const auto found = m_scripts.find(name);
    if (found == m_scripts.end() && !m_allowsUnknown) {
        throw std::runtime_error("there is no script \"" + name + "\"");
    }
    return found == m_scripts.end() ? nullptr : &found->second;
}

void ScenarioDeclarations::CheckLabel(const std::string& script, const std::string& label,
                                      const std::string& function) const {
    const Script* const declared = FindScript(script);
    if (!declared) {
        return;
    }
    const auto found = declared->labels.find(label);
    if (found == declared->labels.end()) {
        throw std::runtime_error("there is no label \"" + label + "\" in " + script);
    }
    if (!found->second.empty() && found->second != function) {
        throw std::runtime_error("the label \"" + label + "\" lies inside of a function");
    }
}

void ScenarioDeclarations::CheckFunction(const std::string& script, const std::string& function,
                                         std::size_t parameters) const {
    const Script* const declared = FindScript(script);
    if (!declared) {
        return;
    }
    const auto found = declared->functions.find(function);
    if (found == declared->functions.end()) {
        throw std::runtime_error("there is no function \"" + function + "\" in " + script);
    }
    if (found->second.size() != parameters) {
        throw std::runtime_error("the function \"" + function + "\" takes " + std::to_string(found->second.size()) +
                                 " arguments, and here stand " + std::to_string(parameters));
    }
}

const ScenarioUse& ScenarioDeclarations::FindUse(const std::string& script, const std::string& function,
                                                 std::size_t parameter) const {
    static const ScenarioUse Unknown;
    const Script* const declared = FindScript(script);
    if (!declared || !declared->functions.contains(function)) {
        return Unknown;
    }
    const std::vector<ScenarioUse>& uses = declared->functions.at(function);
    return parameter < uses.size() ? uses[parameter] : Unknown;
}
