#include "BattleMenu.h"

#include "BattlePlaneFilter.h"
#include "BattleScreen.h"
#include "Growth.h"
#include "battlecommon/BattleMenuLayout.h"
#include "battlecommon/BattleObstacle.h"

namespace {

constexpr std::array<std::uint8_t, 256> NoKeys{};

/// Two against one. Each of the two has a skill for its place, which costs two points, and a guard.
class BattleMenu : public BattleScreen {
protected:
    void SetUp() override {
        BattleScreen::SetUp();
        m_skill.data.name = u"Cut";
        m_skill.data.level = 1;
        m_skill.data.charges = 9;
        m_skill.data.flags = SkillFlag::Active;
        m_skill.data.targetType = static_cast<std::int32_t>(SkillTarget::Enemy);
        m_skill.data.activePoints = 2;
        SetBattleParam(&m_param);
        m_param.sides[1].aiScript = 1;
        ASSERT_EQ(TheBattleCtrl().Begin(BattleScripts::Leave), S_OK);
        for (const SBattlePlace& place : {SBattlePlace{0, 0}, SBattlePlace{0, 1}, SBattlePlace{1, 0}}) {
            CCharInfo& character = m_characters.emplace_back();
            ASSERT_EQ(character.Init(m_define, m_growth, 1), S_OK);
            character.HealByPercent(100);
            ASSERT_EQ(character.SetSkill(0, &m_skill, true), S_OK);
            ASSERT_EQ(character.SetSpecialSkill(0, &m_skill, true), S_OK);
            ASSERT_EQ(character.SetBattleItem(0, &m_skill, true), S_OK);
            ASSERT_EQ(TheBattleCtrl().SetupMembers(place.side, place.slot, &character, false), S_OK);
        }
        TheBattleCtrl().StartTurnAp(0);
        m_battle->SetMessageHandler(Listen);
        for (const BattleSlot plane : {BattleSlot::PlaneFront, BattleSlot::PlaneMiddle, BattleSlot::PlaneBehind}) {
            ASSERT_EQ(TMake_BattlePlaneFilter(*m_battle, plane), S_OK);
        }
        ASSERT_EQ(TMake_BattleMenuTask(*m_battle), S_OK);
        Wait();
        ASSERT_EQ(Heard(), BattleEvent::MenuOpened);
        ASSERT_EQ(TCtrlChild_BattleMenu_NextProcess(false), S_OK);
    }
    void TearDown() override {
        m_battle->SetMessageHandler(nullptr);
        TheBattleCtrl().End();
        SetBattleParam(nullptr);
        BattleScreen::TearDown();
        events.clear();
    }

    static int Listen(CTaskInfo& /*task*/, int message, std::intptr_t param) {
        if (message == TaskMsg_ChildEvent) {
            events.push_back(TaskMsgRecord<const SBattleEvent>(param)->Event());
        }
        return 0;
    }
    /// The last thing that the menu told.
    static BattleEvent Heard() { return events.empty() ? BattleEvent::Nothing : events.back(); }

    void BeginFrame(std::uint64_t pushed = 0, std::uint64_t released = 0) {
        TheInput.UpdateIdleTime();
        TheInput.Update({.keys = NoKeys});
        TheInput.AddButtons(pushed, pushed, pushed, released);
    }
    void Wait() {
        for (int i = 0; i < 12; ++i) {
            BeginFrame();
            Frame(100);
        }
    }
    void Press(std::uint64_t key) {
        BeginFrame(key);
        Frame(20);
        BeginFrame(0, key);
        Frame(20);
        Wait();
    }
    void Click(POINT at) {
        BeginFrame();
        TheInput.SetMousePos(at);
        Frame(20);
        Press(Button::MouseLeft);
    }
    void OpenCommands(const std::function<void()>& start) {
        start();
        ASSERT_EQ(Heard(), BattleEvent::CommandOpened);
        ASSERT_EQ(TCtrlChild_BattleMenu_CommandNextProcess(false), S_OK);
        Wait();
    }
    CBattleChar& Fighter(std::int32_t slot) { return *TheBattleCtrl().GetChar(0, slot); }
    void ExpectCommands() {
        EXPECT_EQ(Heard(), BattleEvent::CommandClosed);
        EXPECT_EQ(Fighter(0).chosen.skill, 0);
        EXPECT_EQ(Fighter(0).target, (SBattlePlace{1, 0}));
        EXPECT_EQ(TheBattleCtrl().Ap(0).GetFree(), 2);
        EXPECT_FALSE(Fighter(0).Has(BattleCharFlag::NoAction));
        EXPECT_TRUE(Fighter(1).Has(BattleCharFlag::NoAction));
    }

    static inline std::vector<BattleEvent> events;
    const SCharDefineData m_define{.name = u"Anybody"};
    const CCharGrowthTable m_growth = MakeGrowth({100});
    CSkillInfo m_skill;
    std::deque<CCharInfo> m_characters;
    CBattleParam m_param;
};

}  // namespace

TEST_F(BattleMenu, KeysAloneCommandAFight) {
    OpenCommands([&] { Press(Button::Confirm); });
    Press(Button::Confirm);  // the skills open
    Press(Button::Down);     // from no skill to the first one
    Press(Button::Confirm);
    Press(Button::Confirm);  // the only foe
    for (int i = 0; i < 3; ++i) {
        Press(Button::Down);
    }
    Press(Button::Confirm);  // the second one stands by
    ExpectCommands();
}

TEST_F(BattleMenu, TheMouseAloneCommandsAFight) {
    OpenCommands([&] { Click({700, 570}); });
    Click({300, 460});
    Click({60, 500});
    Click({400, 470});
    Click({300, 545});
    ExpectCommands();
}

TEST_F(BattleMenu, EveryListLeadsBack) {
    OpenCommands([&] { Click({700, 570}); });
    Click({300, 460});
    Click({60, 500});
    Press(Button::Cancel);  // out of the targets
    Press(Button::Cancel);  // out of the skills
    EXPECT_EQ(Fighter(0).chosen.skill, -1);
    EXPECT_EQ(Heard(), BattleEvent::CommandOpened);
    Press(Button::Cancel);  // to the menu
    EXPECT_EQ(Heard(), BattleEvent::ActPointLayout);
    EXPECT_TRUE(BattleGetTaskSlot(BattleSlot::Menu)->Has(TaskFlag::Visible));
    OpenCommands([&] { Click({700, 572}); });
}

TEST_F(BattleMenu, TwoNameBarsChangePlaces) {
    const CBattleChar* const front = TheBattleCtrl().GetChar(0, 0);
    Click({600, 95});
    Click({600, 220});
    EXPECT_EQ(TheBattleCtrl().GetChar(0, 1), front);
    Click({100, 570});  // the old line-up
    EXPECT_EQ(TheBattleCtrl().GetChar(0, 0), front);
}

TEST_F(BattleMenu, TellsWhatIsMostInTheWayOfASkill) {
    CCharSkillData& slot = *Fighter(0).data->GetSkillSlot(0);
    SSkillData& skill = slot.skill.data;
    EXPECT_EQ(BattleFindObstacle(Fighter(0), slot), u"");
    // Each is added to those before it.
    const std::pair<std::function<void()>, std::u16string_view> obstacles[] = {
        {[&] { slot.charges = 0; }, u"已經沒有剩餘的使用次數"},
        {[&] { skill.requiredApproval = 60; }, u"支持率不足"},
        {[&] { skill.requiredShares[0] = 500; }, u"聽眾值不足"},
        {[&] { skill.activePoints = 9; }, u"Active Point 不足"},
        {[&] { skill.level = 0; }, u"受到行動限制而無法使用"},
    };
    for (const auto& [add, told] : obstacles) {
        add();
        EXPECT_EQ(BattleFindObstacle(Fighter(0), slot), told);
    }
}

TEST_F(BattleMenu, TheLastItemIsForOneCharacterAlone) {
    const auto item = std::make_shared<CItemInfo>();
    item->data.usableIn = 1;  // for battles
    item->skill = &m_skill;
    item->count = 1;
    EXPECT_TRUE(BattleCanUseItem(Fighter(0), *item));
    item->SubCount(1);
    Fighter(0).SetActionRecord(item.get());
    EXPECT_TRUE(BattleCanUseItem(Fighter(0), *item)) << "it holds it already";
    EXPECT_FALSE(BattleCanUseItem(Fighter(1), *item));
}

TEST_F(BattleMenu, ARightButtonThatClosedAnotherScreenIsOnlyLetGo) {
    Press(Button::Left);  // from "fight" to a tab
    BeginFrame(0, Button::MouseRight);
    Frame(20);
    Press(Button::Confirm);
    EXPECT_EQ(Heard(), BattleEvent::MenuOpened);
}
