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
            Add(m_script.functions, "function", m_function, ReadScenarioParameters(tokens).size());
        } else if (tokens.Take("end")) {
            if (m_function.empty()) {
                throw std::runtime_error("there is no function to end");
            }
            m_function.clear();
        } else if (tokens.Take("constant")) {
            const std::string name = tokens.Word();
            Add(m_all.m_constants, "constant", name, tokens.Number());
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
    template <typename T>
    static void Add(std::map<std::string, T>& names, const std::string& what, const std::string& name, T value) {
        if (!names.emplace(name, value).second) {
            throw std::runtime_error("the " + what + " \"" + name + "\" is there already");
        }
    }

    ScenarioDeclarations& m_all;
    Script& m_script;
    std::string m_function;
};

void ScenarioDeclarations::Declare(const std::string& script, std::string_view source) {
    Reader reader(*this, script);
    ReadScenarioLines(source, reader);
}

const std::int32_t* ScenarioDeclarations::FindConstant(const std::string& name) const {
    const auto found = m_constants.find(name);
    return found == m_constants.end() ? nullptr : &found->second;
}

std::int32_t ScenarioDeclarations::ReadNumber(ScenarioTokens& tokens) const {
    if (tokens.IsNumber()) {
        return tokens.Number();
    }
    const std::string name = tokens.Word();
    const std::int32_t* const constant = FindConstant(name);
    if (!constant) {
        throw std::runtime_error("\"" + name + "\" is no constant");
    }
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
    if (found->second != parameters) {
        throw std::runtime_error("the function \"" + function + "\" takes " + std::to_string(found->second) +
                                 " arguments, and here stand " + std::to_string(parameters));
    }
}
