#include "ScenarioBench.h"

#include <unistd.h>

#include <cstdio>
#include <filesystem>

#include "AppFolders.h"
#include "Bench.h"
#include "DataFileWriter.h"
#include "ScenarioAssembler.h"
#include "ScriptCommands.h"
#include "VariableWriter.h"
#include "directgraphics/Graphics.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "tasksystem/TaskControler.h"
#include "text/Text.h"
#include "userinterface/UIFControl.h"

namespace {

constexpr int CommandCount = 500'000;

/// One frame runs them all.
std::string MakeSource() {
    std::string source;
    for (int i = 0; i < CommandCount; i += 2) {
        source += "add a, 1\nset b, a\n";
    }
    return source + "yield\n";
}

}  // namespace

std::string MeasureScriptCommands() {
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("kestrova_bench" + std::to_string(getpid()));
    const CTevVariableDataBase variables = ParseVariableSource("local rv\nlocal a\nlocal b\n");
    CScriptCommandTable commands;
    FillScriptCommandTable(commands);
    WriteDataFile(folder / "tev" / "sarvel.var", WriteVariableFile(variables));
    WriteDataFile(folder / "tev" / "bench.bin", AssembleScenario(MakeSource(), commands.Words(), variables));
    AppFolders().data = FromUtf8(folder.string() + "/");
    ScenarioVariablesInit();
    TheLocalSaveData().Initialize();

    GsUIF::CControl control;
    CGraphics graphics;
    TheTaskController = std::make_unique<CTaskController>(control, graphics);
    TaskSlot task;
    ScenarioTaskCreate({.slot = &task,
                        .globalVariables = &GlobalVariables(),
                        .localVariables = &CurrentGameState().GetVariables(),
                        .commands = &commands});
    const double seconds = BestOf(5, [&] {
        ScenarioStartFileAtOffset(task, u"bench", 0);
        task->RunStep();
    });
    TheTaskController.reset();
    std::filesystem::remove_all(folder);

    std::array<char, 32> text{};
    std::snprintf(text.data(), text.size(), "%.1f million", CommandCount / seconds / 1e6);
    return text.data();
}
