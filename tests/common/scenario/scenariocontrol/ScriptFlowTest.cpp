#include <gtest/gtest.h>

#include "RoomSaveParts.h"
#include "ScenarioWriter.h"
#include "ScriptTest.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "scenariocontrol/ScenarioFlow.h"
#include "scenariocontrol/ScenarioLines.h"
#include "text/Text.h"
#include "threads/Clock.h"

using ScriptFlow = ScriptTest;

TEST_F(ScriptFlow, CallsAcrossFilesPassValuesAndVariablesDownAndComeBack) {
    Script("shop", R"(
        function buy count, price, money
        do pay with price, money
        do pay with price, money
        set count, 9
        end
        function pay amount, purse
        subtract purse, amount
        end
        label open
        add b, 100
        return
    )");
    Run(R"(
        set a, 50
        do buy in shop with 2, 7, a     # the function may change the 2
        add b, 1
        call open in shop
        add b, 10
        yield
    )");
    EXPECT_EQ(Value(u"a"), 36);
    EXPECT_EQ(Value(u"b"), 111);
    EXPECT_EQ(Work().GetFileName(), u"test1");
    EXPECT_TRUE(Work().access.stack.empty());
    EXPECT_EQ(CurrentGameState().GetSceneParam().GetSceneCount(), 0u);
    EXPECT_EQ(CurrentGameState().GetSceneParam().GetFileDigest(), Work().GetFileDigest());
}

TEST_F(ScriptFlow, CallsThatAreForgottenLeaveThoseBeforeThem) {
    Run(R"(
        do visit with a
        add b, 1
        yield
        return
        function visit who
        do talk with 7
        end
        function talk what
        yield
        end
    )");
    EXPECT_EQ(ScenarioForgetCalls(task, 1), S_OK);
    EXPECT_EQ(ScenarioReturn(task), S_OK);
    Frame();
    EXPECT_EQ(Value(u"b"), 1);
    EXPECT_TRUE(Work().access.stack.empty());
}

TEST_F(ScriptFlow, ACallerThatHasChangedCantBeReturnedTo) {
    Script("tea", "label start\nyield\nreturn\n");
    Run("call start in tea\nyield\n");
    EXPECT_TRUE(ScenarioReturnLabelsExist());
    Script("test1", "add a, 1\nyield\n");
    EXPECT_FALSE(ScenarioReturnLabelsExist());
}

TEST_F(ScriptFlow, PlacesAreToldByTheirLinesInTheSource) {
    folder.Put("story/garden.txt", "# A comment.\nset a, 1\n\nset b, 2\nyield\nreturn\n");
    for (const ArchiveEntry& entry :
         AssembleScenarioFolder(ToUtf8(folder.Root()) + "story", commands.Words(), variables)) {
        folder.Put("data/tev/" + ToUtf8(entry.name), entry.data);
    }
    constexpr std::uint32_t Record = sizeof(SScenarioRecord);
    EXPECT_EQ(DescribeScenarioPlace(u"garden", 0), u"garden.txt:2");
    EXPECT_EQ(DescribeScenarioPlace(u"garden", 3 * Record), u"garden.txt:4");
    EXPECT_EQ(DescribeScenarioPlace(u"garden", 4 * Record), u"garden.txt:4");
    EXPECT_EQ(DescribeScenarioPlace(u"garden", 6 * Record), u"garden.txt:5");
    EXPECT_EQ(DescribeScenarioPlace(u"nowhere", 264), u"nowhere, 0x00000108");
}

TEST_F(ScriptFlow, TextParametersReachTheFunctionBehind) {
    Script("早上", "label 起床\nset a, 7\nyield\n");
    Run(R"(
        do go with "起床"
        return
        function go where
        do on with copy where
        end
        function on where
        yield
        end
    )");
    const SParamStackFactor& parameters = Work().access.stack.front();
    ASSERT_EQ(parameters.size(), 4u);
    EXPECT_EQ(MbToWide(parameters[2].text), u"起床");
    EXPECT_EQ(ScenarioJump(task, u"早上", u"起床"), S_OK);
    EXPECT_EQ(ScenarioDispatchCurrent(task), S_OK);
    Frame();
    EXPECT_EQ(Value(u"a"), 7);
    EXPECT_EQ(ScenarioLabelExists(u"早上", u"起床"), S_OK);
    EXPECT_EQ(ScenarioLabelExists(u"早上", u"睡覺"), E_NOT_FOUND);
    EXPECT_EQ(ScenarioLabelExists(u"test1", u"go"), E_NOT_FOUND);  // a function
    EXPECT_EQ(ScenarioLabelExists(u"nowhere", u"x"), E_FILE_NOT_FOUND);
}

TEST_F(ScriptFlow, BranchesCompareSignedValues) {
    const struct {
        const char* condition;
        bool holds;
    } cases[] = {
        {"a == -1", true},  {"a == 1", false}, {"a != 1", true},  {"a < 0", true},
        {"a > 0", false},   {"a <= -1", true}, {"a >= 0", false}, {"rv == 3", true},
        {"rv == 2", false}, {"3 == rv", true}, {"a < rv", true},
    };
    for (const auto& row : cases) {
        for (const std::string form : {"jump", "call"}) {
            Run("set a, -1\nset rv, 3\nset b, 0\nif " + std::string(row.condition) + " " + form +
                " target\nadd b, 1\nyield\nlabel target\nadd b, 10\n" + (form == "call" ? "return\n" : "yield\n"));
            EXPECT_EQ(Value(u"b"), !row.holds ? 1 : form == "call" ? 11 : 10) << row.condition << " " << form;
        }
    }
}

TEST_F(ScriptFlow, SwitchTakesTheFirstEqualCaseElseTheDefault) {
    const struct {
        int value;
        int result;
    } cases[] = {{1, 10}, {2, 20}, {3, 99}};
    for (const std::string form : {"jump", "call"}) {
        for (const auto& row : cases) {
            Run("set a, " + std::to_string(row.value) + "\nswitch a " + form + R"( other, 1: one, 2: two, 1: other
                yield
                label one
                set b, 10
                yield
                label two
                set b, 20
                yield
                label other
                set b, 99
                yield
            )");
            EXPECT_EQ(Value(u"b"), row.result);
        }
    }
}

TEST_F(ScriptFlow, AWaitLastsItsTimeUnlessItMayBeSkipped) {
    Clock::StartStepping();
    const auto frame = [&](std::uint32_t milliseconds) {
        Clock::Advance(milliseconds);
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        Frame();
    };
    TheFrameTimer.Update();
    for (const bool skippable : {false, true}) {
        SetSkipState(false);
        Run("set a, 0\nwait 250, " + std::to_string(skippable) + "\nset a, 1\nlabel end\nyield\njump end\n");
        frame(100);
        frame(100);
        EXPECT_EQ(Value(u"a"), 0);
        TheInput.AddButtons(0, Button::Confirm, 0, 0);
        frame(10);
        EXPECT_EQ(Value(u"a"), skippable ? 1 : 0);
        TheInput.ClearState();
        frame(40);
        EXPECT_EQ(Value(u"a"), 1);
    }
    Clock::StopStepping();
}

TEST_F(ScriptFlow, ALoopThatYieldsRunsOnceEachFrame) {
    Run("label loop\nadd a, 1\nyield\njump loop\n");
    for (int i = 1; i < 1000; ++i) {
        ASSERT_EQ(Frame(), TaskResult_Yield);
    }
    EXPECT_EQ(Value(u"a"), 1000);
}

TEST_F(ScriptFlow, CallsThatWereLeftWithAJumpMakeRoomForOthers) {
    Run(R"(
        label loop
        yield
        add a, 1
        if a == 1200 jump full
        call aside
        label aside
        do leave with a
        label full
        do greet with b, 5
        add b, 1
        jump loop
        function leave who
        jump loop
        end
        function greet who, times
        add who, times
        end
    )");
    while (Value(u"a") < 1200) {
        ASSERT_EQ(Frame(), TaskResult_Yield);
    }
    EXPECT_EQ(Value(u"b"), 6);
    const auto& calls = CurrentGameState().GetSceneParam().GetScenes();
    EXPECT_LT(calls.size(), 1000u);
    EXPECT_EQ(Work().access.stack.size(), std::ranges::count(calls, 1, &SSceneRecord::withParameters));
}

TEST_F(ScriptFlow, RunningOffTheEndStartsAgain) {
    Run("add a, 1\nyield\nadd b, 1\njump end\nlabel end\n");
    Frame();
    EXPECT_EQ(Value(u"a"), 2);  // the label stands behind the last command
    EXPECT_EQ(Value(u"b"), 1);
}

TEST_F(ScriptFlow, AFunctionThatWasSavedReturnsAfterLoading) {
    JoinParamStackSavePart();
    Run(R"(
        label start
        do greet with a, 5
        add b, 1
        yield
        jump start
        function greet who, times
        yield
        jump behind
        label behind
        add who, times
        end
    )");
    JoinRoomSaveParts();
    CLocalSavePrivateData& state = CurrentGameState();
    ASSERT_EQ(CParamAccess3::CopyParamStackSafe(*state.Find(ParamStackSavePart), Work().access.stack), S_OK);
    File file;
    ASSERT_EQ(file.Open(folder.Root() + u"save", FileMode::Create), S_OK);
    ASSERT_EQ(state.Write(file), S_OK);

    TaskKill(task);
    state.Clear();
    file.Seek(0, SeekFrom::Start);
    ASSERT_EQ(state.Read(file), S_OK);
    CreateInterpreter();
    ASSERT_EQ(CParamAccess3::CopyParamStackSafe(Work().access.stack, *state.Find(ParamStackSavePart)), S_OK);
    ASSERT_EQ(
        ScenarioStartFileAtOffset(task, state.GetSceneParam().GetScenarioName(), state.GetSceneParam().GetCursor()),
        S_OK);
    EXPECT_FALSE(ScenarioCompareFileDigest(task, Work().GetFileDigest()));
    EXPECT_EQ(Frame(), TaskResult_Yield);
    EXPECT_EQ(Frame(), TaskResult_Yield);
    EXPECT_EQ(Value(u"a"), 5);
    EXPECT_EQ(Value(u"b"), 1);
}

TEST_F(ScriptFlow, WhatACommandCantDoIsPassedOver) {
    Script("other", "label there\nset b, 99\nyield\n");
    const char* const mistakes[] = {
        "return",
        "jump start in nowhere",
        "jump nowhere in other",
        "call nowhere in other",
        "do greet in other with 1",
        "set-bits 3, bits, 64\nset-bits 2, bits, 64",
        "set-bits 500, bits, 1",
        "test-any-bit 0, 1, bits",
    };
    for (const std::string mistake : mistakes) {
        testing::internal::CaptureStderr();
        EXPECT_EQ(Run("set a, 1\nset b, 0\n" + mistake + "\nadd a, 1\nyield\n"), TaskResult_Yield);
        EXPECT_TRUE(testing::internal::GetCapturedStderr().starts_with(ToUtf8(Work().GetFileName()) + ", 0x"));
        EXPECT_EQ(Value(u"a"), 2) << mistake;
        EXPECT_EQ(Value(u"b"), 0) << mistake;
        EXPECT_EQ(CurrentGameState().GetSceneParam().GetSceneCount(), 0u) << mistake;
        EXPECT_TRUE(Work().access.stack.empty()) << mistake;
    }
}

namespace {
int mistakes = 0;

HRESULT MakeMistake(ScriptCall& call) {
    ++mistakes;
    call.ReportMistake(Here(), u"wrong");
    return call.Next();
}
constexpr ScriptCommand Mistakes[] = {Command<MakeMistake>(1, "mistake")};
}  // namespace

TEST_F(ScriptFlow, AScriptThatNeverWaitsIsGivenUp) {
    ASSERT_TRUE(commands.Add(Mistakes));
    CTaskInfo& parent = *TheTaskController->GetFirstRoot();
    static std::u16string place;
    parent.SetMessageHandler([](CTaskInfo&, int message, std::intptr_t param) {
        if (message == TaskMsg_ChildEvent) {
            place = static_cast<SScriptNeverWaits*>(TaskMsgRecord<STaskEvent>(param))->place;
        }
        return 0;
    });
    const char* const loops[] = {
        "label loop\nadd a, 1\njump loop\n",
        "label down\ncall down\n",
        "label start\ndo down\njump start\nfunction down\ndo down\nend\n",
        "label start\nmistake\njump start\n",
    };
    for (const char* const script : loops) {
        TaskKill(task);
        CreateInterpreter(&parent);
        place.clear();
        EXPECT_EQ(Run(script), TaskResult_Yield) << script;
        EXPECT_TRUE(place.starts_with(Work().GetFileName())) << script;
        EXPECT_EQ(Frame(), TaskResult_Yield);  // nothing more runs
    }
    EXPECT_LT(mistakes, 2000);  // each is a line in the log: a million of them would hold the game up for minutes
}

TEST_F(ScriptFlow, AFileThatCantBeLoadedLeavesTheRunningOne) {
    Run("add a, 1\nyield\nadd a, 10\nyield\n");
    folder.Put("data/tev/empty.bin", ScenarioWriter().File());
    folder.Put("data/tev/broken.bin", "VELM");
    EXPECT_EQ(ScenarioStartFileAtOffset(task, u"empty", 0), E_FILE_CORRUPT);
    EXPECT_EQ(ScenarioStartFileAtOffset(task, u"broken", 0), E_END_OF_FILE);
    EXPECT_EQ(ScenarioStartFileAtOffset(task, std::u16string(129, u'x'), 0), E_INVALIDARG);
    Frame();
    EXPECT_EQ(Value(u"a"), 11);
}

TEST_F(ScriptFlow, AnInterruptedHandlerComesBack) {
    Run("add a, 1\nyield\nadd a, 10\nyield\n");
    const ScriptHandler interrupted = Work().GetHandler();
    ScenarioSetHandler(task, [](ScriptCall&) -> HRESULT { return S_OK; });
    Frame();
    EXPECT_EQ(Value(u"a"), 1);
    ScenarioSetHandler(task, ScenarioResumeHandler, interrupted);
    Frame();
    Frame();
    EXPECT_EQ(Value(u"a"), 11);
    ScriptCall call{*task, Work()};
    EXPECT_EQ(ScenarioResumeHandler(call), E_NO_MORE_ITEMS);
}

TEST_F(ScriptFlow, IdsWithoutACommand) {
    const struct {
        std::uint16_t id;
        std::size_t boxes;
    } cases[] = {{200, 0}, {60, 1}, {147, 0}, {static_cast<std::uint16_t>(commands.Size()), 0}, {0xFFFF, 0}};
    for (const auto& row : cases) {
        ScenarioWriter script;
        script.Command(row.id, 2);
        script.Number(446);
        script.Text("x");
        script.Command(34, 2);
        script.Variable(variables.at(u"a"));
        script.Number(1);
        script.Command(103, 0);
        const std::string name = std::to_string(row.id);
        folder.Put("data/tev/" + name + ".bin", script.File());
        ASSERT_EQ(ScenarioStartFileAtOffset(task, FromUtf8(name), 0), S_OK);
        ScriptMessageBoxAnswers({});
        Value(u"a") = 0;
        EXPECT_EQ(Frame(), TaskResult_Yield);
        Frame();  // a command that no family has takes a frame
        EXPECT_GE(Value(u"a"), 1) << row.id;
        EXPECT_EQ(ShownMessageBoxes().empty(), row.boxes == 0) << row.id;
    }
}
