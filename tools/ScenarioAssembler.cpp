#include "ScenarioAssembler.h"

#include <algorithm>
#include <fstream>
#include <iterator>
#include <optional>
#include <stdexcept>
#include <utility>

#include "ScenarioDeclarations.h"
#include "ScenarioTextLines.h"
#include "ScenarioTokens.h"
#include "ScenarioWriter.h"

namespace {

constexpr std::int32_t FirstParameter = 2;  // behind the function's label and file

struct Place {
    std::string label;
    std::optional<std::string> script;
};

std::optional<std::uint16_t> FindTextCommand(std::span<const ScriptWord> words) {
    const auto found = std::ranges::find(words, ScriptTextWord, &ScriptWord::name);
    return found == words.end() ? std::nullopt : std::optional(found->id);
}

class Assembler {
public:
    Assembler(const std::string& script, std::span<const ScriptWord> words, const CTevVariableDataBase& variables,
              const ScenarioDeclarations& declarations, std::span<const std::string_view> neededLabels = {})
        : m_script(script),
          m_words(words),
          m_variables(variables),
          m_declarations(declarations),
          m_neededLabels(neededLabels),
          m_text(m_writer, FindTextCommand(words), declarations) {}

    void Line(std::string_view line);
    void Finish();
    std::vector<std::byte> File() const { return m_writer.File(); }

private:
    void Statement();
    void DefineLabel();
    void DefineFunction();
    void EndFunction();
    void DefineConstant();
    void BeginCases();
    void EndCases();
    void Call();
    void Do();
    void If();
    void Switch();
    void Plain(const ScriptWord& word);

    const ScriptWord& Find(std::string_view name) const;
    void Begin(const ScriptWord& word);

    void WriteArgument(ScriptArgument shape);
    void WritePlace();
    /// "jump" or "call"; it goes into the record.
    void ReadForm();
    /// Marks the command as a call; the label goes into its arguments.
    void WriteReturnLabel();
    void WriteValue(ScriptArgument shape);
    void WriteNumber(ScriptArgument shape, std::int32_t number);
    void WriteName(ScriptArgument shape, const std::string& name, bool copy);
    void WriteText(ScriptArgument shape, const std::string& text);

    Place ReadPlace();
    std::int32_t ReadNumber();
    /// Goes to the command's next argument.
    void Separate();

    const std::string& m_script;
    std::span<const ScriptWord> m_words;
    const CTevVariableDataBase& m_variables;
    const ScenarioDeclarations& m_declarations;
    std::span<const std::string_view> m_neededLabels;
    ScenarioWriter m_writer;
    ScenarioTextLines m_text;
    int m_returns = 0;

    std::string m_function;                 // being defined
    std::vector<std::string> m_parameters;  // its own
    bool m_runsOn = false;                  // what comes next is reached from the line above
    bool m_hasCases = false;                // it stands in a block of them

    ScenarioTokens m_tokens;
    std::uint32_t m_value = 0;    // of the command's record
    std::size_t m_uncounted = 0;  // arguments that the record doesn't count
    bool m_needsComma = false;
};

void Assembler::Finish() {
    m_text.End();
    if (m_hasCases) {
        throw std::runtime_error("a \"select\" lacks its end");
    }
    for (const std::string_view label : m_neededLabels) {
        m_declarations.CheckLabel(m_script, std::string(label), "");
    }
}

void Assembler::Line(std::string_view line) {
    if (line.starts_with('#')) {
        return;
    }
    if (!line.empty() && !ScenarioTokens::IsLetter(line.front())) {
        m_text.Line(line);
        m_runsOn = true;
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
        {"end", &Assembler::EndFunction},
        {"constant", &Assembler::DefineConstant},
        {"select", &Assembler::BeginCases},
        {"select-end", &Assembler::EndCases},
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

const ScriptWord& Assembler::Find(std::string_view name) const {
    const auto found = std::ranges::find(m_words, name, &ScriptWord::name);
    if (found == m_words.end()) {
        throw std::runtime_error("there is no command \"" + std::string(name) + "\"");
    }
    return *found;
}

void Assembler::Begin(const ScriptWord& word) {
    m_writer.Command(word.id);
    m_runsOn = !word.isLast;
    m_value = 0;
    m_uncounted = 0;
    m_needsComma = false;
}

void Assembler::DefineLabel() {
    Find("jump");  // scripts that can't jump have no labels
    m_writer.Label(ScenarioLabelKind::Entry, FromUtf8(m_tokens.Name()), m_writer.Offset());
    m_runsOn = true;
}

void Assembler::DefineFunction() {
    Find("do");
    m_function = m_tokens.Name();
    if (m_runsOn) {
        throw std::runtime_error("the script runs into the function \"" + m_function + "\"");
    }
    m_writer.Label(ScenarioLabelKind::Function, FromUtf8(m_function), m_writer.Offset());
    m_parameters = ReadScenarioParameters(m_tokens);
    m_runsOn = true;
}

void Assembler::EndFunction() {
    m_writer.Command(Find("return").id);
    m_runsOn = false;
    m_function.clear();
    m_parameters.clear();
}

void Assembler::DefineConstant() {
    const std::string name = m_tokens.Word();
    if (m_variables.contains(FromUtf8(name))) {
        throw std::runtime_error("\"" + name + "\" is a variable");
    }
    m_tokens.Number();
}

void Assembler::BeginCases() {
    if (std::exchange(m_hasCases, true)) {
        throw std::runtime_error("a case can't hold another \"select\"");
    }
    Plain(Find("select"));
}

void Assembler::EndCases() {
    if (!std::exchange(m_hasCases, false)) {
        throw std::runtime_error("there is no \"select\" to end");
    }
    Plain(Find("select-end"));
}

Place Assembler::ReadPlace() {
    Place place{m_tokens.Name(), {}};
    if (m_tokens.Take("in")) {
        place.script = m_tokens.Name();
    }
    return place;
}

void Assembler::WritePlace() {
    const Place place = ReadPlace();
    m_declarations.CheckLabel(place.script.value_or(m_script), place.label, place.script ? "" : m_function);
    m_writer.Text(EncodeGameText(FromUtf8(place.label)));
    place.script ? m_writer.Text(EncodeGameText(FromUtf8(*place.script))) : m_writer.Number(0);
}

void Assembler::ReadForm() {
    const bool jumps = m_tokens.Take("jump");
    if (!jumps) {
        m_tokens.Expect("call");
    }
    m_value = static_cast<std::uint32_t>(jumps ? ScriptBranch::Jump : ScriptBranch::Call);
}

void Assembler::WriteReturnLabel() {
    const std::string name = "r" + std::to_string(++m_returns);
    m_writer.Label(ScenarioLabelKind::Return, FromUtf8(name), m_writer.CommandOffset());
    m_writer.Text(name);
}

void Assembler::Call() {
    Begin(Find("call"));
    WriteReturnLabel();
    WritePlace();
    m_writer.CompleteCommand(m_writer.ArgumentCount(), static_cast<std::uint32_t>(ScriptBranch::Call));
}

void Assembler::Do() {
    Begin(Find("do"));
    const Place function = ReadPlace();
    m_writer.Text(EncodeGameText(FromUtf8(function.label)));
    function.script ? m_writer.Text(EncodeGameText(FromUtf8(*function.script))) : m_writer.Number(0);
    if (m_tokens.Take("with")) {
        WriteArgument(ScriptArgument::Any);
    }
    m_declarations.CheckFunction(function.script.value_or(m_script), function.label,
                                 m_writer.ArgumentCount() - FirstParameter);
    WriteReturnLabel();
    m_writer.CompleteCommand(m_writer.ArgumentCount(), 0);
}

void Assembler::If() {
    ScenarioTokens ahead = m_tokens;
    const std::string left = ahead.Next();
    const std::string comparison = ahead.Next();
    const bool testsResult = left == "rv" && comparison == "==";
    Begin(Find(testsResult ? "if rv" : "if " + comparison));
    if (testsResult) {
        m_tokens.Next();
    } else {
        WriteValue(ScriptArgument::Number);
    }
    m_tokens.Next();
    WriteValue(ScriptArgument::Number);
    ReadForm();
    WritePlace();
    if (m_value == static_cast<std::uint32_t>(ScriptBranch::Call)) {
        WriteReturnLabel();
    }
    m_writer.CompleteCommand(m_writer.ArgumentCount(), m_value);
}

void Assembler::Switch() {
    Begin(Find("switch"));
    WriteValue(ScriptArgument::Number);
    ReadForm();
    WritePlace();
    while (!m_tokens.AtEnd()) {
        m_tokens.Expect(",");
        WriteValue(ScriptArgument::Number);
        m_tokens.Expect(":");
        WritePlace();
    }
    m_runsOn = m_value == static_cast<std::uint32_t>(ScriptBranch::Call);
    if (m_runsOn) {
        WriteReturnLabel();
    }
    m_writer.CompleteCommand(m_writer.ArgumentCount(), m_value);
}

void Assembler::Plain(const ScriptWord& word) {
    Begin(word);
    const auto groups = std::ranges::find(word.arguments, ScriptArgument::Groups);
    std::for_each(word.arguments.begin(), groups, [this](ScriptArgument shape) { WriteArgument(shape); });
    if (groups != word.arguments.end()) {
        std::uint32_t count = 0;
        for (; !m_tokens.AtEnd(); ++count) {
            std::for_each(groups + 1, word.arguments.end(), [this](ScriptArgument shape) { WriteArgument(shape); });
        }
        m_value = m_value != 0 ? m_value : count;  // a branch keeps its form there
    }
    m_writer.CompleteCommand(m_writer.ArgumentCount() - m_uncounted, m_value);
}

void Assembler::Separate() {
    if (m_tokens.AtEnd()) {
        throw std::runtime_error("argument " + std::to_string(m_writer.ArgumentCount() + 1) + " is missing");
    }
    if (m_needsComma) {
        m_tokens.Expect(",");
    }
    m_needsComma = true;
}

void Assembler::WriteArgument(ScriptArgument shape) {
    switch (shape) {
        case ScriptArgument::NumberList:
            m_uncounted = m_writer.ArgumentCount();
            [[fallthrough]];
        case ScriptArgument::Any:
            while (!m_tokens.AtEnd()) {
                Separate();
                WriteValue(shape);
            }
            return;
        case ScriptArgument::OptionalText:
            if (m_tokens.AtEnd()) {
                m_writer.Number(0);
                return;
            }
            break;
        default:
            break;
    }
    Separate();
    switch (shape) {
        case ScriptArgument::Place:
            return WritePlace();
        case ScriptArgument::RecordValue:
            m_value = static_cast<std::uint32_t>(ReadNumber());
            return;
        case ScriptArgument::Form:
            ReadForm();
            if (m_value == static_cast<std::uint32_t>(ScriptBranch::Call)) {
                WriteReturnLabel();
            }
            m_needsComma = false;
            return;
        default:
            return WriteValue(shape);
    }
}

std::int32_t Assembler::ReadNumber() {
    return m_declarations.ReadNumber(m_tokens);
}

void Assembler::WriteValue(ScriptArgument shape) {
    if (m_tokens.IsText()) {
        return WriteText(shape, m_tokens.Next());
    }
    if (m_tokens.IsNumber()) {
        return WriteNumber(shape, m_tokens.Number());
    }
    const bool copy = m_tokens.Take("copy");
    WriteName(shape, m_tokens.Word(), copy);
}

void Assembler::WriteNumber(ScriptArgument shape, std::int32_t number) {
    if (shape == ScriptArgument::Variable || shape == ScriptArgument::Text || shape == ScriptArgument::JapaneseText) {
        throw std::runtime_error("a number can't stand here");
    }
    shape == ScriptArgument::Any ? m_writer.Storage(number) : m_writer.Number(number);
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
    const std::int32_t* const constant = copy ? nullptr : m_declarations.FindConstant(name);
    if (constant) {
        return WriteNumber(shape, *constant);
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

std::vector<std::byte> Assemble(const std::string& script, std::string_view source, std::span<const ScriptWord> words,
                                const CTevVariableDataBase& variables, const ScenarioDeclarations& declarations,
                                std::span<const std::string_view> neededLabels = {}) {
    Assembler assembler(script, words, variables, declarations, neededLabels);
    ReadScenarioLines(source, assembler);
    return assembler.File();
}

std::string ReadText(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::string text((std::istreambuf_iterator<char>(file)), {});
    if (!file) {
        throw std::runtime_error("it can't be read");
    }
    return text;
}

}  // namespace

std::vector<std::byte> AssembleScenario(std::string_view source, std::span<const ScriptWord> words,
                                        const CTevVariableDataBase& variables) {
    const std::string script = "the script";
    ScenarioDeclarations declarations;
    declarations.AllowUnknownScripts();
    declarations.Declare(script, source);
    return Assemble(script, source, words, variables, declarations);
}

std::vector<ArchiveEntry> AssembleScenarioFolder(const std::filesystem::path& folder, std::span<const ScriptWord> words,
                                                 const CTevVariableDataBase& variables, std::string_view constants,
                                                 NeededScriptLabels neededLabels) {
    std::map<std::filesystem::path, std::string> sources;
    ScenarioDeclarations declarations;
    std::vector<ArchiveEntry> scripts;
    std::filesystem::path current = folder;
    try {
        declarations.Declare("", constants);
        for (const std::filesystem::directory_entry& file : std::filesystem::directory_iterator(folder)) {
            current = file.path();
            const std::string& source = sources.emplace(current, ReadText(current)).first->second;
            declarations.Declare(current.stem().string(), source);
        }
        for (const auto& [path, source] : sources) {
            current = path;
            const std::string script = path.stem().string();
            scripts.push_back({FromUtf8(script) + u".bin",
                               Assemble(script, source, words, variables, declarations,
                                        neededLabels ? neededLabels(script) : std::span<const std::string_view>())});
        }
    } catch (const std::runtime_error& mistake) {
        throw std::runtime_error(current.string() + ", " + mistake.what());
    }
    return scripts;
}
