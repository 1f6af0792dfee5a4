#include "ScenarioAssembler.h"

#include <algorithm>
#include <cstring>
#include <iterator>
#include <map>
#include <optional>
#include <stdexcept>
#include <utility>

#include "ScenarioDeclarations.h"
#include "ScenarioTextLines.h"
#include "ScenarioTokens.h"
#include "ScenarioWriter.h"
#include "SourceText.h"
#include "app/Md5.h"

namespace {

constexpr std::int32_t FirstParameter = 2;  // behind the function's label and file

constexpr std::uint32_t MostChoices = 6;
constexpr std::size_t ChoiceRoom = 18;  ///< What a button holds, in Chinese characters; letters count half.

struct Place {
    std::string label;
    std::optional<std::string> script;
};

std::optional<std::uint16_t> FindTextCommand(std::span<const ScriptWord> words) {
    const auto found = std::ranges::find(words, ScriptTextWord, &ScriptWord::name);
    return found == words.end() ? std::nullopt : std::optional(found->id);
}

/// Short, and always the same for the same text.
std::string HashName(std::string_view text) {
    CMD5 md5;
    md5.Update(text.data(), text.size());
    std::uint64_t number = 0;
    std::memcpy(&number, md5.GetDigest().data(), sizeof number);
    return std::to_string(number);
}

class Assembler {
public:
    Assembler(const std::string& script, std::span<const ScriptWord> words, const CTevVariableDataBase& variables,
              const ScenarioDeclarations& declarations)
        : m_script(script),
          m_words(words),
          m_variables(variables),
          m_declarations(declarations),
          m_text(m_writer, FindTextCommand(words), declarations) {}

    void Line(std::string_view line, std::size_t number);
    void Finish();
    /// What others expect of the script: the labels, and that it leads somewhere.
    void CheckWhole(std::span<const std::string_view> neededLabels) const;
    std::vector<std::byte> File() const { return m_writer.File(); }
    std::vector<std::byte> Lines() const { return m_writer.Lines(); }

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

    /// `first` is the number of the first one.
    void WriteArguments(std::span<const ScriptArgument> shapes, std::size_t first);
    void WriteArgument(ScriptArgument shape);
    Place WritePlace();
    /// "jump" or "call"; it goes into the record.
    void ReadForm();
    /// Marks the command as a call; the label goes into its arguments.
    void WriteReturnLabel(const Place& target);
    void WriteValue(ScriptArgument shape);
    void WriteNumber(ScriptArgument shape, std::int32_t number);
    void WriteName(ScriptArgument shape, const std::string& name, bool copy);
    void WriteText(ScriptArgument shape, const std::string& text);
    /// How the command reads the text, which a function may hand on to it. For several commands it is Chinese: the player
    /// may see it.
    CodePage FindCodePage(ScriptArgument shape) const;

    static Place ReadPlace(ScenarioTokens& tokens);
    std::int32_t ReadNumber();
    /// Goes to the command's next argument.
    void Separate();

    const std::string& m_script;
    std::span<const ScriptWord> m_words;
    const CTevVariableDataBase& m_variables;
    const ScenarioDeclarations& m_declarations;
    ScenarioWriter m_writer;
    ScenarioTextLines m_text;
    std::string m_label;                   // or function, the last one so far
    std::map<std::string, int> m_returns;  // how often each place has been called

    std::string m_function;                 // being defined
    std::vector<std::string> m_parameters;  // its own
    bool m_runsOn = false;                  // what comes next is reached from the line above
    bool m_hasCases = false;                // it stands in a block of them

    ScenarioTokens m_tokens;
    std::uint32_t m_value = 0;    // of the command's record
    std::size_t m_uncounted = 0;  // arguments that the record doesn't count
    bool m_needsComma = false;
    bool m_isChoice = false;  // its texts stand on buttons
    ScenarioUse m_use;        // of what is being written
};

void Assembler::Finish() {
    m_text.End();
    if (m_hasCases) {
        throw std::runtime_error("a \"select\" lacks its end");
    }
}

void Assembler::CheckWhole(std::span<const std::string_view> neededLabels) const {
    for (const std::string_view label : neededLabels) {
        m_declarations.CheckLabel(m_script, std::string(label), "");
    }
    // Scripts of battles and of the theater, which have no functions, may run out.
    const bool beginsAgain = std::ranges::find(m_words, "do", &ScriptWord::name) != m_words.end();
    if (m_runsOn && beginsAgain) {
        throw std::runtime_error("the script has no end and would begin again: a command like \"jump\" leads away");
    }
}

void Assembler::Line(std::string_view line, std::size_t number) {
    if (line.starts_with('#')) {
        return;
    }
    if (!line.empty() && !ScenarioTokens::IsLetter(line.front())) {
        m_text.Line(line, number);
        m_runsOn = true;
        return;
    }
    m_text.End();
    m_writer.BeginLine(number);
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
        throw std::runtime_error("there is no command \"" + std::string(name) +
                                 "\"; text that begins with a letter gets a \">\" in front");
    }
    return *found;
}

void Assembler::Begin(const ScriptWord& word) {
    m_writer.Command(word.id);
    m_runsOn = !word.leadsAway;
    m_value = 0;
    m_uncounted = 0;
    m_needsComma = false;
    m_use = {std::string(word.name), 1};
    m_isChoice = word.name == "choose" || word.name == "choose-if";
}

void Assembler::DefineLabel() {
    Find("jump");  // scripts that can't jump have no labels
    m_label = m_tokens.Name();
    m_writer.Label(ScenarioLabelKind::Entry, FromUtf8(m_label), m_writer.Offset());
    m_runsOn = true;
}

void Assembler::DefineFunction() {
    Find("do");
    m_label = m_function = m_tokens.Name();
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

Place Assembler::ReadPlace(ScenarioTokens& tokens) {
    Place place{tokens.Name(), {}};
    if (tokens.Take("in")) {
        place.script = tokens.Name();
    }
    return place;
}

Place Assembler::WritePlace() {
    Place place = ReadPlace(m_tokens);
    m_declarations.CheckLabel(place.script.value_or(m_script), place.label, place.script ? "" : m_function);
    m_writer.Text(EncodeGameText(FromUtf8(place.label)));
    place.script ? m_writer.Text(EncodeGameText(FromUtf8(*place.script))) : m_writer.Number(0);
    return place;
}

void Assembler::ReadForm() {
    const bool jumps = m_tokens.Take("jump");
    if (!jumps && !m_tokens.Take("call")) {
        throw std::runtime_error("\"jump\" or \"call\" expected" +
                                 (m_tokens.AtEnd() ? "" : " before \"" + m_tokens.Next() + "\""));
    }
    m_value = static_cast<std::uint32_t>(jumps ? ScriptBranch::Jump : ScriptBranch::Call);
}

/// Players who save in what is called come back here, also when calls elsewhere in the script have come or gone: so the
/// name follows from the label above, the target, and how often it was called since. Saves have no room for long names.
void Assembler::WriteReturnLabel(const Place& target) {
    const std::string call = m_label + '\n' + target.label + '\n' + target.script.value_or("");
    const std::string name = HashName(call) + "." + std::to_string(++m_returns[call]);
    m_writer.Label(ScenarioLabelKind::Return, FromUtf8(name), m_writer.CommandOffset());
    m_writer.Text(name);
}

void Assembler::Call() {
    Begin(Find("call"));
    ScenarioTokens ahead = m_tokens;
    WriteReturnLabel(ReadPlace(ahead));
    WritePlace();
    m_writer.CompleteCommand(m_writer.ArgumentCount(), static_cast<std::uint32_t>(ScriptBranch::Call));
}

void Assembler::Do() {
    Begin(Find("do"));
    const Place function = ReadPlace(m_tokens);
    m_writer.Text(EncodeGameText(FromUtf8(function.label)));
    function.script ? m_writer.Text(EncodeGameText(FromUtf8(*function.script))) : m_writer.Number(0);
    if (!m_tokens.AtEnd()) {
        m_tokens.Expect("with");
        for (std::size_t i = 0; !m_tokens.AtEnd(); ++i) {
            m_use = m_declarations.FindUse(function.script.value_or(m_script), function.label, i);
            m_use.script = function.script;
            Separate();
            WriteValue(ScriptArgument::Any);
        }
    }
    m_declarations.CheckFunction(function.script.value_or(m_script), function.label,
                                 m_writer.ArgumentCount() - FirstParameter);
    WriteReturnLabel(function);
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
    const Place target = WritePlace();
    if (m_value == static_cast<std::uint32_t>(ScriptBranch::Call)) {
        WriteReturnLabel(target);
    }
    m_writer.CompleteCommand(m_writer.ArgumentCount(), m_value);
}

void Assembler::Switch() {
    Begin(Find("switch"));
    WriteValue(ScriptArgument::Number);
    ReadForm();
    const Place other = WritePlace();
    while (!m_tokens.AtEnd()) {
        m_tokens.Expect(",");
        WriteValue(ScriptArgument::Number);
        m_tokens.Expect(":");
        WritePlace();
    }
    m_runsOn = m_value == static_cast<std::uint32_t>(ScriptBranch::Call);
    if (m_runsOn) {
        WriteReturnLabel(other);
    }
    m_writer.CompleteCommand(m_writer.ArgumentCount(), m_value);
}

void Assembler::Plain(const ScriptWord& word) {
    Begin(word);
    const auto groups = std::ranges::find(word.arguments, ScriptArgument::Groups);
    WriteArguments({word.arguments.begin(), groups}, 1);
    if (groups != word.arguments.end()) {
        std::uint32_t count = 0;
        for (; !m_tokens.AtEnd() || (m_isChoice && count == 0); ++count) {
            WriteArguments({groups + 1, word.arguments.end()},
                           static_cast<std::size_t>(groups - word.arguments.begin()) + 1);
        }
        if (m_isChoice && count > MostChoices) {
            throw std::runtime_error("there is room for " + std::to_string(MostChoices) + " choices");
        }
        m_value = m_value != 0 ? m_value : count;  // a branch keeps its form there
    }
    m_writer.CompleteCommand(m_writer.ArgumentCount() - m_uncounted, m_value);
}

void Assembler::WriteArguments(std::span<const ScriptArgument> shapes, std::size_t first) {
    m_use.argument = first;
    for (const ScriptArgument shape : shapes) {
        WriteArgument(shape);
        ++m_use.argument;
    }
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
            WritePlace();
            return;
        case ScriptArgument::RecordValue:
            m_value = static_cast<std::uint32_t>(ReadNumber());
            return;
        case ScriptArgument::Form:
            ReadForm();
            if (m_value == static_cast<std::uint32_t>(ScriptBranch::Call)) {
                WriteReturnLabel({});
            }
            m_needsComma = false;
            return;
        default:
            return WriteValue(shape);
    }
}

std::int32_t Assembler::ReadNumber() {
    return m_declarations.ReadNumber(m_tokens, m_use);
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
        m_declarations.CheckName(m_use, name);
        return WriteNumber(shape, *constant);
    }
    const auto variable = m_variables.find(FromUtf8(name));
    if (variable == m_variables.end() || copy || wantsText) {
        throw std::runtime_error(copy || wantsText ? "\"" + name + "\" is no " + (copy ? "parameter" : "text")
                                                   : "nothing is called \"" + name + "\"");
    }
    m_writer.Variable(variable->second);
}

CodePage Assembler::FindCodePage(ScriptArgument shape) const {
    const auto command = std::ranges::find(m_words, m_use.command, &ScriptWord::name);
    if (shape == ScriptArgument::Any && !m_use.isShared && command != m_words.end() &&
        m_use.argument - 1 < command->arguments.size()) {
        shape = command->arguments[m_use.argument - 1];
    }
    return shape == ScriptArgument::JapaneseText ? CodePage::Japanese : CodePage::Chinese;
}

void Assembler::WriteText(ScriptArgument shape, const std::string& text) {
    if (shape == ScriptArgument::Number || shape == ScriptArgument::Variable || shape == ScriptArgument::NumberList) {
        throw std::runtime_error("a text can't stand here");
    }
    const std::string encoded = EncodeGameText(FromUtf8(text), FindCodePage(shape));
    if (m_isChoice && CountTextRoom(encoded) > ChoiceRoom) {
        throw std::runtime_error("the choice \"" + text + "\" is too long: there is room for " +
                                 std::to_string(ChoiceRoom) + " characters");
    }
    if (m_declarations.CheckName(m_use, text)) {  // the game looks for the label where the command stands
        m_declarations.CheckLabel(m_use.script.value_or(m_script), text, m_use.script ? "" : m_function);
    }
    m_writer.Text(encoded);
}

}  // namespace

std::vector<std::byte> AssembleScenario(std::string_view source, std::span<const ScriptWord> words,
                                        const CTevVariableDataBase& variables) {
    const std::string script = "the script";
    ScenarioDeclarations declarations;
    declarations.AllowUnknownScripts();
    declarations.Declare(script, source);
    Assembler assembler(script, words, variables, declarations);
    ReadScenarioLines(source, assembler);
    return assembler.File();
}

std::vector<ArchiveEntry> AssembleScenarioFolder(const std::filesystem::path& folder, std::span<const ScriptWord> words,
                                                 const CTevVariableDataBase& variables, std::string_view constants,
                                                 NeededScriptLabels neededLabels, const CheckScriptName& checkName) {
    const std::vector<std::filesystem::path> files = ListSources(folder);
    ScenarioDeclarations declarations(checkName);
    declarations.Declare("", constants);
    for (const std::filesystem::path& file : files) {
        MakeFromSource(file, [&](std::string_view source) { declarations.Declare(file.stem().string(), source); });
    }
    std::vector<ArchiveEntry> entries;
    for (const std::filesystem::path& file : files) {
        const std::string script = file.stem().string();
        Assembler assembler(script, words, variables, declarations);
        MakeFromSource(file, [&](std::string_view source) {
            const std::size_t last = ReadScenarioLines(source, assembler);
            AtSourceLine(last, [&] {
                assembler.CheckWhole(neededLabels ? neededLabels(script) : std::span<const std::string_view>());
            });
        });
        entries.push_back({FromUtf8(script) + u".bin", assembler.File()});
        entries.push_back({FromUtf8(script) + u".lines", assembler.Lines()});
    }
    return entries;
}
