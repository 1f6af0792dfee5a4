// The status menu over the sample's tables, with more than the party can keep.
#include <chrono>
#include <thread>

#include "DataChar.h"
#include "DialogFixture.h"
#include "GameTables.h"
#include "InventoryRules.h"
#include "SaveParts.h"
#include "StatusMenuPage.h"
#include "app/ThreadWorker.h"
#include "partylist/StdPartyInfo.h"
#include "savecontrol/LocalSaveData.h"
#include "windowcontrol/ControlGuide.h"

namespace {

class StatusMenuLimits : public DialogFixture {
protected:
    static void SetUpTestSuite() { JoinSaveParts(); }
    void SetUp() override {
        DialogFixture::SetUp();
        AppFolders().data = FromUtf8(KESTROVA_SAMPLE_GAME) + u"/data/";
        ASSERT_EQ(LoadDataChar(), S_OK);
        CCharInfo* heroine = nullptr;
        ASSERT_EQ(CreateCharFromSetting(1, true, heroine), S_OK);
        ASSERT_EQ(TheStdParty.SetMember(2, heroine), S_OK);
        ASSERT_EQ(TheControlGuide.Load(), S_OK);
        TheThreadWorker.Start();
    }
    void TearDown() override {
        TaskKill(m_menu);
        TheStdParty.Clear();
        TheLocalSaveData().Reset();
        TheControlGuide.Release();
        DialogFixture::TearDown();
        TheThreadWorker.Stop();
        ReleaseDataChar();
    }

    /// Runs frames until then: the menu's pictures load in the background.
    template <typename Condition>
    void WaitUntil(Condition isReady) {
        constexpr int Frames = 20000;
        for (int frame = 0; frame < Frames && !isReady(); ++frame) {
            TheThreadWorker.AccountFrameTime(FrameTime);
            Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        ASSERT_TRUE(isReady());
        Wait();
    }
    void WaitForPage() {
        WaitUntil([] { return GsUIF::TheUIControl.GetFocusItem() != nullptr; });
    }
    /// With time for a dialog to open or to close.
    void PressEach(std::initializer_list<std::uint64_t> buttons) {
        for (const std::uint64_t button : buttons) {
            Press(button);
            Wait(2 * LongEnough);
        }
    }

    TaskSlot m_menu;
};

}  // namespace

TEST_F(StatusMenuLimits, TheSkillPageLetsGoWhenEverythingFits) {
    CSkillInfo* skill = nullptr;
    for (int n = 0; n < SkillStoreCapacity; ++n) {
        skill = GetSkillInfoCtrl().CreateSkill(u"FoundAlicia", 0);
        skill->flags &= ~CSkillInfo::Unidentified;
    }
    EXPECT_EQ(OpenStatusMenuForNewSkills(&m_menu, nullptr, {skill}), S_FALSE);
    skill = GetSkillInfoCtrl().CreateSkill(u"FoundAlicia", 0);
    skill->flags &= ~CSkillInfo::Unidentified;
    EXPECT_EQ(OpenStatusMenuForNewSkills(&m_menu, nullptr, {}), S_FALSE);
    ASSERT_EQ(OpenStatusMenuForNewSkills(&m_menu, nullptr, {skill}), S_OK);
    WaitForPage();

    PressEach({Button::Cancel, Button::Cancel});  // from the store to the places, and out
    EXPECT_NE(m_menu.Get(), nullptr);
    PressEach({Button::Confirm});  // it has said why
    // A place, the new skill for it, what to do with that, and whether it really shall go.
    PressEach({Button::Confirm, Button::Confirm, Button::Confirm, Button::Left, Button::Confirm});
    EXPECT_EQ(CountStoredSkills(GetSkillInfoCtrl()), SkillStoreCapacity);
    EXPECT_TRUE(skill->IsReleased()) << "the new one came first";
    PressEach({Button::Cancel, Button::Cancel});
    Wait();
    EXPECT_EQ(m_menu.Get(), nullptr);
}

TEST_F(StatusMenuLimits, TheItemPageLetsGoWhenEverythingFits) {
    const auto add = [] {
        CItemInfo* item = nullptr;
        EXPECT_EQ(GetItemInfoCtrl().AddUniqueItemByName(u"帆布斗篷", true, &item, BagContainer), S_OK);
        return item;
    };
    const int capacity = GetContainerCapacity(GetItemInfoCtrl(), BagContainer);
    CItemInfo* item = nullptr;
    for (int n = 0; n < capacity; ++n) {
        item = add();
    }
    EXPECT_EQ(OpenStatusMenuForNewItems(&m_menu, nullptr, {item}), S_FALSE);
    ASSERT_EQ(OpenStatusMenuForNewItems(&m_menu, nullptr, {add()}), S_OK);
    WaitUntil([] { return GsUIF::TheUIControl.GetRootItem()->FindChild(SStatusMenuContext::PageItemId) != nullptr; });
    constexpr std::uint64_t Decide = Button::Confirm, Back = Button::Cancel, Right = Button::Right;
    PressEach({Decide, Back, Back});  // it has said why; from the list to the tabs, and out
    EXPECT_NE(m_menu.Get(), nullptr) << "the bag is still too full";
    // The newest piece, what to do with it, and whether it really shall go.
    PressEach({Decide, Decide, Decide, Right, Decide, Right, Decide});
    EXPECT_EQ(CountContainerStacks(GetItemInfoCtrl(), BagContainer), capacity);
    PressEach({Back, Back});
    Wait();
    EXPECT_EQ(m_menu.Get(), nullptr);
}
