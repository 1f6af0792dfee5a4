#include "ScriptedRun.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <mutex>
#include <optional>
#include <sstream>

#include "MainWindow.h"
#include "app/Log.h"
#include "dialogs/DialogRun.h"
#include "dialogs/MessageBox.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/Surface.h"
#include "pads/GamePad.h"
#include "pictures/PngUtility.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"
#include "threads/Clock.h"
#include "window/GameWindow.h"
#include "window/KeyCodes.h"

namespace {

constexpr std::uint32_t EndTurns = 600;        // a game that was closed has so many turns to end
constexpr std::uint32_t PatienceTurns = 4000;  // for what a script waits for
constexpr std::uint32_t PatienceRounds = 400;  // the same, for what it does again and again

struct Name {
    std::string_view name;
    int value;
};
constexpr Name Answers[] = {{"ok", IDOK}, {"cancel", IDCANCEL}, {"yes", IDYES}, {"no", IDNO}};
constexpr Name Keys[] = {
    {"Enter", VK_RETURN},  {"Escape", VK_ESCAPE}, {"Space", VK_SPACE},   {"Backspace", VK_BACK}, {"Tab", VK_TAB},
    {"Up", VK_UP},         {"Down", VK_DOWN},     {"Left", VK_LEFT},     {"Right", VK_RIGHT},    {"PageUp", VK_PRIOR},
    {"PageDown", VK_NEXT}, {"Home", VK_HOME},     {"End", VK_END},       {"Menu", VK_APPS},      {"Shift", VK_LSHIFT},
    {"Ctrl", VK_LCONTROL}, {"Alt", VK_LMENU},     {"Delete", VK_DELETE},
};
constexpr Name PadButtons[] = {
    {"Up", PadButton::Up},       {"Down", PadButton::Down}, {"Left", PadButton::Left}, {"Right", PadButton::Right},
    {"A", PadButton::A},         {"B", PadButton::B},       {"X", PadButton::X},       {"Y", PadButton::Y},
    {"Start", PadButton::Start}, {"Back", PadButton::Back},
};
constexpr Name Buttons[] = {{"left", VK_LBUTTON}, {"right", VK_RBUTTON}, {"middle", VK_MBUTTON}};

struct PartName {
    std::string_view name;
    GamePart part;
};
constexpr PartName Parts[] = {{"title", GamePart::Title}, {"story", GamePart::Adventure}};

/// Lines of the log that are still to be looked at. Every thread writes some.
std::mutex newLogLinesLock;
std::deque<std::u16string> newLogLines;

int KeepLogLine(LogType /*type*/, const char16_t* text) {
    const std::lock_guard lock(newLogLinesLock);
    newLogLines.emplace_back(text);
    return 0;
}

/// Each line counts once, so that a script can wait for the same words again.
bool TakeLogLine(std::u16string_view words) {
    const std::lock_guard lock(newLogLinesLock);
    while (!newLogLines.empty()) {
        const bool found = newLogLines.front().find(words) != std::u16string::npos;
        newLogLines.pop_front();
        if (found) {
            return true;
        }
    }
    return false;
}

std::string Join(std::span<const std::string> words) {
    std::string text;
    for (const std::string& word : words) {
        text += (text.empty() ? "" : " ") + word;
    }
    return text;
}

std::optional<int> Find(std::span<const Name> names, std::string_view name) {
    const auto found = std::ranges::find(names, name, &Name::name);
    return found != names.end() ? std::optional(found->value) : std::nullopt;
}

/// Names above, F1 to F12, letters and digits.
std::optional<std::uint8_t> KeyNamed(std::string_view name) {
    if (const std::optional<int> key = Find(Keys, name)) {
        return static_cast<std::uint8_t>(*key);
    }
    if (name.size() == 1 && std::isalnum(static_cast<unsigned char>(name[0])) != 0) {
        return static_cast<std::uint8_t>(std::toupper(static_cast<unsigned char>(name[0])));
    }
    if (name.size() > 1 && name[0] == 'F') {
        const int number = ReadScriptNumber(name.substr(1)).value_or(0);
        return number >= 1 && number <= 12 ? std::optional<std::uint8_t>(VK_F1 + number - 1) : std::nullopt;
    }
    return std::nullopt;
}

/// The picture on the screen, as a PNG file.
void SaveScreenshot(const std::string& path) {
    CSSurface surface;
    HRESULT hr =
        surface.CreateSystemMemory(TheGraphics, TheGraphics.GetWidth(), TheGraphics.GetHeight(), D3DFMT_A8R8G8B8);
    if (Succeeded(hr)) {
        hr = TheGraphics.CopyBackBufferToSurface(surface.GetSurface().get());
    }
    File file;
    if (Succeeded(hr)) {
        hr = file.Open(FromUtf8(path), FileMode::Create);
    }
    if (Succeeded(hr)) {
        hr = SurfaceWritePng(file, surface);
    }
    if (Failed(hr)) {
        LogHrError(Here(), hr);
        std::fprintf(stderr, "No screenshot %s: 0x%08X\n", path.c_str(), static_cast<unsigned>(hr));
    }
}

}  // namespace

std::unique_ptr<CScriptedRun> CScriptedRun::FromEnvironment() {
    const char* const path = std::getenv("KESTROVA_SCRIPT");
    if (path == nullptr) {
        return nullptr;
    }
    auto run = std::make_unique<CScriptedRun>();
    std::ifstream script(path);
    if (!script) {
        std::fprintf(stderr, "%s: can't be read\n", path);
        std::exit(2);
    }
    if (!run->Parse(script)) {
        std::exit(2);
    }
    LogSetHandler(KeepLogLine);
    Clock::StartStepping();
    TheAppState.drawsOnlyWhatIsRead = !run->m_drawsEverything;
    ScriptMessageBoxAnswers(run->m_answers);
    ScriptDialogs([dialogs = run->m_dialogs](Dialog& dialog) { dialogs->Play(dialog); });
    return run;
}

bool CScriptedRun::Parse(std::istream& script) {
    m_stretches.emplace_back();
    std::string line;
    for (int number = 1; std::getline(script, line); ++number) {
        std::istringstream text(line.substr(0, line.find('#')));
        const Words words{std::istream_iterator<std::string>(text), {}};
        if (!words.empty() && !ParseLine(words)) {
            std::fprintf(stderr, "script, line %d: %s\n", number, line.c_str());
            return false;
        }
    }
    AddEnd();
    return true;
}

/// "answer yes", "draw everything", "dialog 163 click 1", "until title", "<turn> command ..." or "+<turns> command ..."
bool CScriptedRun::ParseLine(const Words& words) {
    if (words.size() < 2) {
        return false;
    }
    if (words[0] == "answer") {
        const std::optional<int> answer = Find(Answers, words[1]);
        m_answers.push_back(answer.value_or(IDCANCEL));
        return answer.has_value();
    }
    if (words[0] == "draw") {
        m_drawsEverything = true;
        return words[1] == "everything";
    }
    if (words[0] == "dialog") {
        return m_dialogs->Parse(Words(words.begin() + 1, words.end()));
    }
    if (words[0] == "until") {
        return ParseUntil(words);
    }
    const bool relative = words[0][0] == '+';
    const std::optional<int> turn = ReadScriptNumber(std::string_view(words[0]).substr(relative ? 1 : 0));
    if (!turn || *turn < 0) {
        return false;
    }
    m_lastLineTurn = static_cast<std::uint32_t>(*turn) + (relative ? m_lastLineTurn : 0);
    return ParseCommand(m_lastLineTurn, Words(words.begin() + 1, words.end()));
}

/// Turns count anew from there.
bool CScriptedRun::ParseUntil(const Words& words) {
    Stretch stretch{.awaited = Join(std::span(words).subspan(1))};
    if (words[1] == "log" && words.size() > 2) {
        stretch.hasCome = [text = FromUtf8(Join(std::span(words).subspan(2)))] { return TakeLogLine(text); };
    } else {
        const auto found = std::ranges::find(Parts, std::string_view(stretch.awaited), &PartName::name);
        if (found == std::end(Parts)) {
            return false;
        }
        stretch.hasCome = [part = found->part] { return TaskGetCurrentPart() == part; };
    }
    m_stretches.push_back(std::move(stretch));
    m_lastLineTurn = 0;
    return true;
}

bool CScriptedRun::ParseCommand(std::uint32_t turn, const Words& words) {
    const std::string& command = words[0];
    m_ends = command == "close" || command == "quit";
    if (command == "close" || command == "wake") {
        WindowEvent event;
        event.type = command == "close" ? WindowEvent::Type::CloseRequested : WindowEvent::Type::Resume;
        Add(turn, [event](SProgram&) { InjectEvent(event); });
    } else if (command == "quit") {
        Add(turn, [](SProgram&) { PostToMainWindow(MainWindowMessage::Quit); });
    } else if (command == "kill") {
        Add(turn, [](SProgram&) { std::_Exit(0); });
    } else if (command == "fullscreen") {
        Add(turn, [](SProgram&) { PostToMainWindow(MainWindowMessage::ToggleScreenMode); });
    } else if (command == "again") {
        m_stretches.back().round = turn;
        m_stretches.back().again = m_stretches.back().actions;
    } else if (command == "say") {
        Add(turn, [text = Join(std::span(words).subspan(1))](SProgram&) {
            std::puts(text.c_str());
            std::fflush(stdout);
        });
    } else if (command == "minimise") {
        Add(turn, [](SProgram& program) { program.window->Minimise(); });
    } else if (command == "restore") {
        Add(turn, [](SProgram& program) { program.window->Restore(); });
    } else if (command == "screenshot" && words.size() == 2) {
        Add(turn, [path = words[1]](SProgram&) { SaveScreenshot(path); });
    } else {
        return ParseKey(turn, words) || ParseMouse(turn, words) || ParsePad(turn, words);
    }
    return true;
}

bool CScriptedRun::ParseKey(std::uint32_t turn, const Words& words) {
    const std::optional<std::uint8_t> key = words.size() == 2 ? KeyNamed(words[1]) : std::nullopt;
    const bool press = words[0] == "press";
    const bool down = press || words[0] == "hold";
    const bool up = press || words[0] == "release";
    if (!key || (!down && !up)) {
        return false;
    }
    if (down) {
        Add(turn, [key = *key](SProgram&) { InjectKey(key, true); });
    }
    if (up) {
        Add(press ? turn + 1 : turn, [key = *key](SProgram&) { InjectKey(key, false); });
    }
    return true;
}

bool CScriptedRun::ParseMouse(std::uint32_t turn, const Words& words) {
    const std::optional<int> x = words.size() >= 2 ? ReadScriptNumber(words[1]) : std::nullopt;
    if (words[0] == "wheel" && x) {
        WindowEvent wheel;
        wheel.type = WindowEvent::Type::MouseWheel;
        wheel.wheel = *x * 120;
        Add(turn, [wheel](SProgram&) { InjectEvent(wheel); });
        return true;
    }
    const std::optional<int> y = words.size() >= 3 ? ReadScriptNumber(words[2]) : std::nullopt;
    if (!x || !y || (words[0] != "move" && words[0] != "click")) {
        return false;
    }
    Add(turn, [at = POINT{*x, *y}](SProgram&) { InjectMouseMove(at); });
    if (words[0] == "click") {
        const std::optional<int> button = Find(Buttons, words.size() >= 4 ? words[3] : "left");
        if (!button) {
            return false;
        }
        const auto key = static_cast<std::uint8_t>(*button);
        Add(turn + 1, [key](SProgram&) { InjectKey(key, true); });  // what lies there has noticed the mouse by then
        Add(turn + 2, [key](SProgram&) { InjectKey(key, false); });
    }
    return true;
}

/// Held long enough for the thread that watches the pad.
bool CScriptedRun::ParsePad(std::uint32_t turn, const Words& words) {
    constexpr std::uint32_t HeldTurns = 4;
    const std::optional<int> button =
        words[0] == "pad" && words.size() == 2 ? Find(PadButtons, words[1]) : std::nullopt;
    if (!button) {
        return false;
    }
    Add(turn, [mask = static_cast<std::uint32_t>(*button)](SProgram&) { InjectPadButtons(mask); });
    Add(turn + HeldTurns, [](SProgram&) { InjectPadButtons(0); });
    return true;
}

/// A script that doesn't close the game ends after its last action; a game that doesn't end when closed has failed.
void CScriptedRun::AddEnd() {
    const auto& actions = m_stretches.back().actions;
    const std::uint32_t last = actions.empty() ? 0 : actions.rbegin()->first;
    if (!m_ends) {
        Add(last + 1, [](SProgram&) { PostToMainWindow(MainWindowMessage::Quit); });
    }
    Add(last + EndTurns, [](SProgram& program) {
        std::fputs("The game did not end when the script closed it.\n", stderr);
        program.failed = true;
        PostToMainWindow(MainWindowMessage::Quit);
    });
}

bool CScriptedRun::Act(SProgram& program) {
    if (m_stretches.empty()) {
        return false;
    }
    auto& actions = m_stretches.front().actions;
    if (const auto due = actions.begin(); due != actions.end() && due->first <= m_turn) {
        const Action action = std::move(due->second);
        actions.erase(due);
        m_lastActionTurn = m_turn;
        action(program);
        return true;
    }
    if (!actions.empty() || m_stretches.size() == 1) {
        return false;
    }
    if (m_stretches[1].hasCome()) {
        m_stretches.pop_front();
        m_turn = m_lastActionTurn = m_rounds = 0;
        return true;
    }
    if (Stretch& now = m_stretches.front(); now.round > 0 && m_rounds < PatienceRounds) {
        if (m_turn >= now.round) {
            now.actions = now.again;
            m_turn = m_lastActionTurn = 0;
            ++m_rounds;
        }
    } else if (m_turn - m_lastActionTurn >= PatienceTurns) {
        GiveUpWaiting(program);
    }
    return false;
}

void CScriptedRun::GiveUpWaiting(SProgram& program) {
    std::fprintf(stderr, "The script waited in vain: until %s\n", m_stretches[1].awaited.c_str());
    program.failed = true;
    m_stretches.clear();
    PostToMainWindow(MainWindowMessage::Quit);
}
