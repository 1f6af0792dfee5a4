#include "BattleCharScript.h"
#include "Growth.h"
#include "PanelTest.h"
#include "ScenarioAssembler.h"
#include "VariableWriter.h"
#include "battlecommon/BattleObjects.h"
#include "battlescript/BattleCall.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "windowcontrol/AdvWindow.h"

namespace {

/// A battle with nothing but a message window, and one who speaks.
class BattleText : public PanelTest {
protected:
    void SetUp() override {
        PanelTest::SetUp();
        LoadSkins();
        PutPicture("Dest.wag", {128, 128});
        m_folder.Put("tev/sarvel.var", WriteVariableFile(m_variables));
        ASSERT_EQ(ScenarioVariablesInit(), S_OK);
        TheLocalSaveData().Initialize();
        CreateBattleObjects();
        m_battle = TaskCreate(nullptr);
        m_work = TaskAttachWork<CWork_Battle>(m_battle);
        m_battle->SetStep(TaskIdleProc);
        TaskAttach(nullptr, m_battle);
        ASSERT_EQ(AdvWindowCreate(BattleTaskSlot(BattleSlot::MessageWindow), m_battle,
                                  {.drawPriority = 10, .pack = &TheBattleText(), .faceEdge = 64}),
                  S_OK);
        ASSERT_EQ(AdvWindowSetSkinByName(Window(), u"Normal"), S_OK);

        Put("Speaker",
            "label long\nset a, 1\n[誰] 一\nset a, 2\n二\nset a, 3\nfinish\n"
            "label short\n短\nadd b, 1\nfinish\n"
            "label ask\nchoose-answer \"一\", \"二\"\nset a, 4\nfinish\n"
            "label broken\nreturn\n");
        ASSERT_EQ(m_character.Init(m_define, m_growth, 1), S_OK);
        ASSERT_EQ(m_speaker.Setup({0, 0}, m_character, false, BattleScripts::Load), S_OK);
        Value(u"a") = Value(u"b") = 0;
    }
    void TearDown() override {
        m_speaker.Release();
        TheTaskController.reset();
        ReleaseBattleObjects();
        ScenarioVariablesRelease();
        AppFolders() = {};
        PanelTest::TearDown();
    }

    void Put(const std::string& name, std::string_view source) {
        m_folder.Put("bscp/" + name + ".bin", AssembleScenario(source, GetBattleCommandTable().Words(), m_variables));
    }
    static std::int32_t& Value(std::u16string_view name) { return *ScenarioFindVariable(name); }
    static CTaskInfo* Window() { return BattleGetTaskSlot(BattleSlot::MessageWindow); }
    static std::string Shown() {
        const std::vector<std::string>& records = TheBattleText().text.GetRecords();
        return records.empty() ? "" : ToUtf8(MbToWide(records.back()));
    }

    HRESULT Run(std::u16string_view label) { return m_speaker.RunScriptLabel(*m_battle, *m_work, label); }
    /// How long the script waits, if nobody hurries it; at most five seconds.
    std::uint32_t MeasureWait() {
        std::uint32_t waited = 0;
        for (const std::int32_t line = Value(u"a"); Value(u"a") == line && waited < 5000; waited += 100) {
            Frame(100);
            Run({});
        }
        return waited;
    }

    const CTevVariableDataBase m_variables = ParseVariableSource("local rv\nlocal a\nlocal b\n");
    const SCharDefineData m_define{.name = u"Alicia", .scriptLabel = u"Speaker"};
    const CCharGrowthTable m_growth = MakeGrowth({100});
    CCharInfo m_character;
    CBattleChar m_speaker;
    CTaskInfo* m_battle = nullptr;
    CWork_Battle* m_work = nullptr;
};

}  // namespace

TEST_F(BattleText, WaitsAsTheScriptHasAsked) {
    const struct {
        std::uint32_t flags;
        std::uint32_t least, most;
    } cases[] = {
        {BattleFlag::TextWaitsForClick, 5000, 5000},
        {BattleFlag::TextWaitsTimed, 250, 1000},
        {BattleFlag::TextWaitsTimed | BattleFlag::TextWaitsForVoice, 2750, 3500},
    };
    for (const auto& c : cases) {
        TheBattleCtrl().flags = c.flags;
        ASSERT_EQ(Run(u"long"), S_FALSE);
        EXPECT_EQ(TheBattleText().text.GetRecords().front(), "Alicia");
        const std::uint32_t waited = MeasureWait();
        EXPECT_GE(waited, c.least);
        EXPECT_LE(waited, c.most);
    }
    TheBattleCtrl().flags = 0;
    EXPECT_EQ(Run(u"long"), S_OK);
    EXPECT_EQ(Value(u"a"), 3);
}

TEST_F(BattleText, AClickTurnsThePageOnceItIsThere) {
    TheBattleCtrl().Set(BattleFlag::TextWaitsForClick);
    ASSERT_EQ(Run(u"long"), S_FALSE);
    for (int clicks = 0; clicks < 2; ++clicks) {
        EXPECT_EQ(Shown(), "一");
        Press(Button::Confirm);
        Frame();
        Run({});
        Frame();
        Run({});
    }
    EXPECT_EQ(Shown(), "二");
    EXPECT_EQ(Value(u"a"), 2);
}

TEST_F(BattleText, GoesOnAfterAnotherLabelHasRunInItsMidst) {
    TheBattleCtrl().Set(BattleFlag::TextWaitsTimed);
    ASSERT_EQ(Run(u"long"), S_FALSE);
    for (const char16_t* const label : {u"short", u"broken", u"ask", u"missing"}) {
        m_speaker.RunLabelToEnd(*m_battle, *m_work, label);
        EXPECT_EQ(Value(u"a"), 1);
        EXPECT_TRUE(TheBattleCtrl().Has(BattleFlag::TextWaitsTimed));
    }
    EXPECT_EQ(Value(u"b"), 1);
    EXPECT_EQ(BattleGetTaskSlot(BattleSlot::Choice), nullptr) << "nobody waits for an answer";
    MeasureWait();
    EXPECT_EQ(Value(u"a"), 2);
    EXPECT_EQ(Shown(), "二");
    MeasureWait();
    EXPECT_EQ(Value(u"a"), 3);
    EXPECT_EQ(Run({}), S_OK);
}

TEST_F(BattleText, AnAnswerCountsFromOne) {
    ASSERT_EQ(Run(u"ask"), S_FALSE);
    for (int i = 0; i < 100 && Value(u"a") == 0; ++i) {
        if (i % 10 == 5) {
            Press(i < 20 ? Button::Down : Button::Confirm);
        }
        Frame(50);
        Run({});
    }
    EXPECT_EQ(Value(u"a"), 4);
    EXPECT_EQ(Value(u"rv"), 2);
}

TEST_F(BattleText, RunsBesideTheFightWithoutAClick) {
    ASSERT_EQ(TMake_CharScript(*m_battle, m_speaker, u"long"), S_OK);
    int frames = 0;
    for (; frames < 100 && !TCtrlChild_CharScript_IsDone(); ++frames) {
        Frame(100);
    }
    EXPECT_GT(frames, 2 * 2750 / 100);
    EXPECT_EQ(Value(u"a"), 3);
    EXPECT_EQ(TheBattleCtrl().flags, 0u);
    EXPECT_EQ(Shown(), "");

    ASSERT_EQ(TMake_CharScript(*m_battle, m_speaker, u"ask"), S_OK);
    Frame();
    EXPECT_NE(BattleGetTaskSlot(BattleSlot::Choice), nullptr);
    ASSERT_EQ(TMake_CharScript(*m_battle, m_speaker, u"missing"), S_OK);
    EXPECT_NE(BattleGetTaskSlot(BattleSlot::Choice), nullptr) << "whoever has nothing to say interrupts nobody";
    ASSERT_EQ(TMake_CharScript(*m_battle, m_speaker, u"broken"), S_OK);
    EXPECT_EQ(BattleGetTaskSlot(BattleSlot::Choice), nullptr) << "the label before it is gone, with all it asked";
    EXPECT_FALSE(TCtrlChild_CharScript_IsDone());
    Frame();
    EXPECT_TRUE(TCtrlChild_CharScript_IsDone());
    EXPECT_EQ(TheBattleCtrl().flags, 0u);
}
