// Runs small scripts in an interpreter of their own.
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string_view>

#include "AppFolders.h"
#include "ExitErrorReport.h"
#include "ScenarioAssembler.h"
#include "TestFiles.h"
#include "VariableWriter.h"
#include "dialogs/MessageBox.h"
#include "directgraphics/Graphics.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "scenariocontrol/ScriptMath.h"
#include "scenariocontrol/ScriptStd.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"
#include "userinterface/UIFControl.h"

class ScriptTest : public testing::Test {
protected:
    void SetUp() override {
        ScriptMessageBoxAnswers({});
        commands.Add(ScriptStdCommands());
        commands.Add(ScriptUnusedCommands());
        commands.Add(ScriptMathCommands());
        control.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(control, graphics);

        AppFolders().data = folder.Root() + u"data/";
        folder.Put("data/tev/sarvel.var", WriteVariableFile(variables));
        ASSERT_EQ(ScenarioVariablesInit(), S_OK);
        TheLocalSaveData().Initialize();
        CurrentGameState().GetSceneParam().Reset();
        SetSkipState(false);
        ClearSkipAuto();
        CreateInterpreter();
    }
    void TearDown() override {
        TheTaskController.reset();
        ScenarioVariablesRelease();
        ExitErrorReportShow();
        AppFolders() = {};
    }

    void CreateInterpreter(CTaskInfo* parent = nullptr) {
        ASSERT_EQ(ScenarioTaskCreate({.slot = &task,
                                      .parent = parent,
                                      .globalVariables = &GlobalVariables(),
                                      .localVariables = &CurrentGameState().GetVariables(),
                                      .commands = &commands}),
                  S_OK);
    }

    void Script(std::string_view name, std::string_view source) {
        folder.Put("data/tev/" + std::string(name) + ".bin", AssembleScenario(source, commands.Words(), variables));
    }
    /// Runs one frame of the script from its beginning.
    STaskResult Run(std::string_view source) {
        const std::string name = "test" + std::to_string(++scripts);  // the last file stays loaded under its name
        Script(name, source);
        EXPECT_EQ(ScenarioStartFileAtOffset(task, FromUtf8(name), 0), S_OK);
        return Frame();
    }
    STaskResult Frame() { return task->RunStep(); }

    std::int32_t& Value(std::u16string_view name) { return *ScenarioFindVariable(name); }
    CTWork_Scenario& Work() { return *FindWork<CTWork_Scenario>(task); }

    TempFolder folder;
    const CTevVariableDataBase variables = ParseVariableSource(
        "global shared\n"
        "local rv\nlocal a\nlocal b\nlocal c\nlocal bits\nlocal bits2\n");
    CScriptCommandTable commands;
    GsUIF::CControl control;
    CGraphics graphics;
    TaskSlot task;
    int scripts = 0;
};
