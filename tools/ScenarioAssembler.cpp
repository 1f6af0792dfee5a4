#include "ScenarioAssembler.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "ScenarioTextLines.h"
#include "ScenarioTokens.h"
#include "ScenarioWriter.h"

namespace {

constexpr std::uint32_t JumpForm = 1;
constexpr std::uint32_t CallForm = 2;
constexpr std::int32_t FirstParameter = 2;  // behind the function's label and file

struct Place {
    std::string label;
    std::optional<std::string> script;
};

class Assembler {
public:
    Assembler(std::span<const ScriptCommand> commands, const CTevVariableDataBase& variables)
        : m_commands(commands), m_variables(variables), m_text(m_writer) {}

    void Line(std::string_view line);
    std::vector<std::byte> Finish();

private:
    void Statement();
    void DefineLabel();
    void DefineFunction();
    void Jump();
    void Call();
    void Do();
    void If();
    void Switch();
    void Plain(const ScriptCommand& command);

    const ScriptCommand& Find(std::string_view name) const;
    void Write(const ScriptCommand& command, std::size_t count, std::uint32_t value = 0) {
        m_writer.Command(command.id, count, value);
    }

    Place ReadPlace();
    std::uint32_t ReadForm();  // "jump" or "call"
    void WritePlace(const Place& place);
    /// Marks the record that comes next as a call; the label goes into its arguments.
    std::string MarkReturn();

    void WriteValue(ScriptArgument shape);
    void WriteName(ScriptArgument shape, const std::string& name, bool copy);
    void WriteText(ScriptArgument shape, const std::string& text);

    std::span<const ScriptCommand> m_commands;
    const CTevVariableDataBase& m_variables;
    ScenarioWriter m_writer;
    ScenarioTextLines m_text;
    ScenarioTokens m_tokens;
    std::vector<std::string> m_parameters;  // of the function being defined
    std::vector<std::string> m_targets;     // labels that this script must have
    std::vector<std::string> m_functions;
    int m_returns = 0;
};

void Assembler::Line(std::string_view line) {
    const std::size_t start = line.find_first_not_of(" \t\r");
    line = start == std::string_view::npos ? std::string_view() : line.substr(start);
    if (line.starts_with('#')) {
        return;
    }
    if (!line.empty() && !ScenarioTokens::IsLetter(line.front())) {
        m_text.Line(line);
        return;
    }
    m_text.End();
    m_tokens = ScenarioTokens(line);
    if (!m_tokens.AtEnd()) {
        Statement();
        m_tokens.ExpectEnd();
    }
}

void Assembler::Statement() {
    using Parser = void (Assembler::*)();
    static constexpr std::pair<std::string_view, Parser> Parsers[] = {
        {"label", &Assembler::DefineLabel},
        {"function", &Assembler::DefineFunction},
        {"jump", &Assembler::Jump},
        {"call", &Assembler::Call},
        {"do", &Assembler::Do},
        {"if", &Assembler::If},
        {"switch", &Assembler::Switch},
    };
    const std::string word = m_tokens.Word();
    const auto parser = std::ranges::find(Parsers, word, &std::pair<std::string_view, Parser>::first);
    if (parser != std::end(Parsers)) {
        (this->*parser->second)();
        return;
    }
    Plain(Find(word));
}

const ScriptCommand& Assembler::Find(std::string_view name) const {
    const auto found = std::ranges::find(m_commands, name, &ScriptCommand::name);
    if (found == m_commands.end()) {
        throw std::runtime_error("there is no command \"" + std::string(name) + "\"");
    }
    return *found;
}

void Assembler::DefineLabel() {
    const std::string name = m_tokens.Name();
    m_parameters.clear();
    if (!m_writer.Label(ScenarioLabelKind::Entry, FromUtf8(name), m_writer.Offset())) {
        throw std::runtime_error("the label \"" + name + "\" is there already");
    }
}

void Assembler::DefineFunction() {
    const std::string name = m_tokens.Name();
    if (!m_writer.Label(ScenarioLabelKind::Function, FromUtf8(name), m_writer.Offset())) {
        throw std::runtime_error("the function \"" + name + "\" is there already");
    }
    m_parameters.clear();
    while (!m_tokens.AtEnd()) {
        m_parameters.push_back(m_tokens.Word());
        if (!m_tokens.AtEnd()) {
            m_tokens.Expect(",");
        }
    }
}

Place Assembler::ReadPlace() {
    Place place{m_tokens.Name(), {}};
    if (m_tokens.Take("in")) {
        place.script = m_tokens.Name();
    }
    return place;
}

void Assembler::WritePlace(const Place& place) {
    m_writer.Text(EncodeGameText(FromUtf8(place.label)));
    if (place.script) {
        m_writer.Text(EncodeGameText(FromUtf8(*place.script)));
    } else {
        m_writer.Number(0);
        m_targets.push_back(place.label);
    }
}

std::string Assembler::MarkReturn() {
    std::string name = "r" + std::to_string(++m_returns);
    m_writer.Label(ScenarioLabelKind::Return, FromUtf8(name), m_writer.Offset());
    return name;
}

std::uint32_t Assembler::ReadForm() {
    if (m_tokens.Take("jump")) {
        return JumpForm;
    }
    m_tokens.Expect("call");
    return CallForm;
}

void Assembler::Jump() {
    Write(Find("jump"), 2);
    WritePlace(ReadPlace());
}

void Assembler::Call() {
    const std::string returnLabel = MarkReturn();
    Write(Find("call"), 3, CallForm);
    m_writer.Text(returnLabel);
    WritePlace(ReadPlace());
}

void Assembler::Do() {
    const Place function = ReadPlace();
    const std::size_t parameters = m_tokens.Take("with") ? m_tokens.CountList() : 0;
    const std::string returnLabel = MarkReturn();
    Write(Find("do"), 3 + parameters);
    m_writer.Text(EncodeGameText(FromUtf8(function.label)));
    if (function.script) {
        m_writer.Text(EncodeGameText(FromUtf8(*function.script)));
    } else {
        m_writer.Number(0);
        m_functions.push_back(function.label);
    }
    for (std::size_t i = 0; i < parameters; ++i) {
        if (i > 0) {
            m_tokens.Expect(",");
        }
        WriteValue(ScriptArgument::Any);
    }
    m_writer.Text(returnLabel);
}

void Assembler::If() {
    // The form stands behind the values, but in the record before them.
    ScenarioTokens ahead = m_tokens;
    const std::string left = ahead.Next();
    const std::string comparison = ahead.Next();
    ahead.Next();
    const std::uint32_t form = ahead.Take("jump") ? JumpForm : CallForm;

    const std::string returnLabel = form == CallForm ? MarkReturn() : std::string();
    const bool testsResult = left == "rv" && comparison == "==";
    Write(Find(testsResult ? "if rv" : "if " + comparison), (testsResult ? 3 : 4) + (form == CallForm ? 1 : 0), form);
    if (testsResult) {
        m_tokens.Next();
    } else {
        WriteValue(ScriptArgument::Number);
    }
    m_tokens.Next();
    WriteValue(ScriptArgument::Number);
    ReadForm();
    WritePlace(ReadPlace());
    if (form == CallForm) {
        m_writer.Text(returnLabel);
    }
}

void Assembler::Switch() {
    ScenarioTokens ahead = m_tokens;
    ahead.Next();
    const std::uint32_t form = ahead.Take("jump") ? JumpForm : CallForm;
    const std::size_t places = ahead.CountList();

    const std::string returnLabel = form == CallForm ? MarkReturn() : std::string();
    Write(Find("switch"), 3 * places + (form == CallForm ? 1 : 0), form);
    WriteValue(ScriptArgument::Number);
    ReadForm();
    WritePlace(ReadPlace());
    while (!m_tokens.AtEnd()) {
        m_tokens.Expect(",");
        WriteValue(ScriptArgument::Number);
        m_tokens.Expect(":");
        WritePlace(ReadPlace());
    }
    if (form == CallForm) {
        m_writer.Text(returnLabel);
    }
}

void Assembler::Plain(const ScriptCommand& command) {
    std::size_t given = m_tokens.AtEnd() ? 0 : m_tokens.CountList();
    std::uint32_t value = 0;
    std::size_t fixed = 0;
    for (const ScriptArgument shape : command.arguments) {
        if (shape == ScriptArgument::RecordValue) {
            value = static_cast<std::uint32_t>(m_tokens.Number());
            m_tokens.Take(",");
            --given;
        } else if (shape != ScriptArgument::NumberList && shape != ScriptArgument::Any) {
            ++fixed;
        }
    }
    const ScriptArgument last = command.arguments.empty() ? ScriptArgument::None : command.arguments.back();
    const bool isOpen = last == ScriptArgument::NumberList || last == ScriptArgument::Any;
    const bool lacksOptional = last == ScriptArgument::OptionalText && given + 1 == fixed;
    if (given < fixed - (lacksOptional ? 1 : 0) || (given > fixed && !isOpen)) {
        throw std::runtime_error("the command takes " + std::to_string(fixed) + " arguments");
    }

    const std::size_t all = std::max(given, fixed);
    Write(command, last == ScriptArgument::NumberList ? all - fixed : all, value);
    std::size_t shape = 0;
    for (std::size_t i = 0; i < given; ++i) {
        while (command.arguments[shape] == ScriptArgument::RecordValue) {
            ++shape;
        }
        if (i > 0) {
            m_tokens.Expect(",");
        }
        WriteValue(command.arguments[shape]);
        shape = std::min(shape + 1, command.arguments.size() - 1);
    }
    if (lacksOptional) {
        m_writer.Number(0);
    }
}

void Assembler::WriteValue(ScriptArgument shape) {
    if (m_tokens.IsText()) {
        WriteText(shape, m_tokens.Next());
        return;
    }
    if (m_tokens.IsNumber()) {
        if (shape == ScriptArgument::Variable || shape == ScriptArgument::Text ||
            shape == ScriptArgument::JapaneseText) {
            throw std::runtime_error("a number can't stand here");
        }
        const std::int32_t number = m_tokens.Number();
        shape == ScriptArgument::Any ? m_writer.Storage(number) : m_writer.Number(number);
        return;
    }
    const bool copy = m_tokens.Take("copy");
    WriteName(shape, m_tokens.Word(), copy);
}

void Assembler::WriteName(ScriptArgument shape, const std::string& name, bool copy) {
    const bool wantsText =
        shape == ScriptArgument::Text || shape == ScriptArgument::JapaneseText || shape == ScriptArgument::OptionalText;
    const auto parameter = std::ranges::find(m_parameters, name);
    if (parameter != m_parameters.end()) {
        m_writer.Parameter(FirstParameter + static_cast<std::int32_t>(parameter - m_parameters.begin()),
                           copy || wantsText);
        return;
    }
    const auto variable = m_variables.find(FromUtf8(name));
    if (variable == m_variables.end() || copy || wantsText) {
        throw std::runtime_error("\"" + name + "\" is no " + (copy ? "parameter" : wantsText ? "text" : "variable"));
    }
    m_writer.Variable(variable->second);
}

void Assembler::WriteText(ScriptArgument shape, const std::string& text) {
    if (shape == ScriptArgument::Number || shape == ScriptArgument::Variable || shape == ScriptArgument::NumberList) {
        throw std::runtime_error("a text can't stand here");
    }
    const CodePage page = shape == ScriptArgument::JapaneseText ? CodePage::Japanese : CodePage::Chinese;
    m_writer.Text(EncodeGameText(FromUtf8(text), page));
}

std::vector<std::byte> Assembler::Finish() {
    m_text.End();
    const auto check = [this](ScenarioLabelKind kind, const std::vector<std::string>& names) {
        for (const std::string& name : names) {
            if (!m_writer.HasLabel(kind, FromUtf8(name))) {
                throw std::runtime_error("\"" + name + "\" is nowhere in the script");
            }
        }
    };
    check(ScenarioLabelKind::Entry, m_targets);
    check(ScenarioLabelKind::Function, m_functions);
    return m_writer.File();
}

}  // namespace

std::vector<std::byte> AssembleScenario(std::string_view source, std::span<const ScriptCommand> commands,
                                        const CTevVariableDataBase& variables) {
    Assembler assembler(commands, variables);
    std::size_t line = 0;
    try {
        while (!source.empty()) {
            ++line;
            const std::size_t end = std::min(source.find('\n'), source.size());
            assembler.Line(source.substr(0, end));
            source.remove_prefix(std::min(end + 1, source.size()));
        }
        return assembler.Finish();
    } catch (const std::runtime_error& error) {
        throw std::runtime_error("line " + std::to_string(line) + ": " + error.what());
    }
}
