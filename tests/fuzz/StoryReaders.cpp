// The whole program runs a script: its own data lies around it, so that every command finds what it works on.
#include <unistd.h>

#include <cstdlib>
#include <filesystem>

#include "AdvPart.h"
#include "AdvWork.h"
#include "AppFolders.h"
#include "BootSettingDialog.h"
#include "Devices.h"
#include "ExitErrorReport.h"
#include "Frame.h"
#include "FuzzReader.h"
#include "GameParts.h"
#include "Initial.h"
#include "Initialize.h"
#include "Installation.h"
#include "MainWindow.h"
#include "ScenarioWriter.h"
#include "ScriptCommands.h"
#include "StaffRole.h"
#include "TestFiles.h"
#include "ThisGame.h"
#include "TitlePart.h"
#include "app/CrtRand.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "scenariocontrol/ScenarioTask.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "threads/Clock.h"
#include "userinterface/UIFControl.h"
#include "window/GameWindow.h"

namespace fs = std::filesystem;

namespace {

[[noreturn]] void GiveUp() {
    ExitErrorReportShow();
    std::fputs("KESTROVA_STORE must name the store.ini of this build's sample game.\n", stderr);
    std::exit(2);
}

class Program {
public:
    Program() {
        constexpr int FramesToTitle = 4000;
        TheGame = &m_game;
        TheGameParts = {.newGame = InitialRestartProc, .title = TitlePartEntry, .staffRoll = StaffRoleStart};
        Clock::StartStepping();
        LogInitialize();
        MarkMainThread();
        if (!AppStartup() || Failed(AppInitialize(m_program))) {
            GiveUp();
        }
        SBootMode setting;
        setting.device = TheSystemInf.GetBootSettings();
        POINT center;
        if (!BootSettingDialogRun(*m_program.direct3D, setting, TheDeviceInfoList, center) ||
            Failed(AppStartDevices(m_program, setting, false))) {
            GiveUp();
        }
        TheTaskController->GetFirstRoot()->SetStep(InitialFirstProc);
        for (int frame = 0; frame < FramesToTitle && TaskGetCurrentPart() != GamePart::Title; ++frame) {
            if (!AppFrame(*m_program.window)) {
                GiveUp();
            }
        }
        LinkData();
        std::atexit([] { _exit(0); });  // other threads still use what would go now
    }

    /// Plays the script as a story for a moment. Each script gets new tasks, since a failure ends all of them, and a
    /// new game: the way back that one script has saved leads to labels that the next one doesn't have.
    void Run(std::span<const std::byte> script) {
        constexpr int Frames = 60;
        m_data.Put("tev/fuzz.bin", script);
        TheTaskController = std::make_unique<CTaskController>(GsUIF::TheUIControl, TheGraphics);
        CTaskInfo& root = *TheTaskController->GetFirstRoot();
        if (InitialRestartProc(root) != TaskResult_Yield) {
            std::abort();
        }
        root.SetStep(TaskIdleProc);
        TaskSlot adventure;
        if (Failed(AdvPartStartAdventureTask(adventure, root, MovePriority::Scripts))) {
            std::abort();
        }
        const auto& work = *FindWork<CTWork_Adventure>(adventure);
        if (Succeeded(ScenarioStartFileAtOffset(work.GetScenarioTask(), u"fuzz", 0))) {
            for (int frame = 0; frame < Frames && AppFrame(*m_program.window); ++frame) {
            }
        }
        TheTaskController.reset();
        ExitErrorReportShow();
    }

private:
    /// A folder with the sample's data in which a loose script can lie.
    void LinkData() {
        for (const fs::directory_entry& entry : fs::directory_iterator(fs::path(AppFolders().data))) {
            fs::create_symlink(fs::absolute(entry.path()), fs::path(m_data.Root()) / entry.path().filename());
        }
        AppFolders().data = m_data.Root();
    }

    CThisGame m_game;
    SProgram m_program;
    const TempFolder m_data;
};

void WriteArgument(ScenarioWriter& script, ScriptArgument argument, std::int32_t number) {
    constexpr std::uint16_t FirstLocal = FirstLocalVariableId;
    switch (argument) {
        case ScriptArgument::Variable:
            return script.Variable(FirstLocal);
        case ScriptArgument::Text:
        case ScriptArgument::JapaneseText:
        case ScriptArgument::OptionalText:
            return script.Text("main");
        case ScriptArgument::Place:
            script.Text("start");
            return script.Text("main");
        case ScriptArgument::Form:
        case ScriptArgument::RecordValue:
        case ScriptArgument::Groups:
            return;
        default:
            return script.Number(number);
    }
}

void WriteCommand(ScenarioWriter& script, const ScriptWord& word, std::int32_t number) {
    script.Command(word.id, word.arguments.size(), 1);
    for (const ScriptArgument argument : word.arguments) {
        WriteArgument(script, argument, number);
    }
    script.CompleteCommand(script.ArgumentCount(), 1);
}

/// A script for each command, with the same number wherever it takes one, and some that do many things.
FuzzSeeds MakeCommands() {
    constexpr std::size_t Mixed = 500, Length = 12;
    constexpr std::int32_t Numbers[] = {0, 1, 2, 3, 100, -1, 5000, INT32_MAX, INT32_MIN};
    CScriptCommandTable commands;
    FillScriptCommandTable(commands);
    std::vector<ScriptWord> words(commands.Words().begin(), commands.Words().end());
    std::erase_if(words, [](const ScriptWord& word) { return word.name.empty(); });
    FuzzSeeds seeds;
    for (const ScriptWord& word : words) {
        for (const std::int32_t number : {0, 1, 100}) {
            ScenarioWriter script;
            WriteCommand(script, word, number);
            seeds.push_back(script.File());
        }
    }
    CrtRandom random(1);
    const auto draw = [&random](const auto& from) { return from[random.Next() % std::size(from)]; };
    for (std::size_t n = 0; n < Mixed; ++n) {
        ScenarioWriter script;
        for (std::size_t i = 0; i < Length; ++i) {
            WriteCommand(script, draw(words), draw(Numbers));
        }
        seeds.push_back(script.File());
    }
    return seeds;
}

const FuzzReader commands(
    "story",
    [](const MemoryFile& input) {
        static Program& program = *new Program;  // ends with the process
        program.Run(input.Bytes());
    },
    MakeCommands);

}  // namespace
