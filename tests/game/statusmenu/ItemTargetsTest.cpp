// An item that recharges a skill, used piece by piece.
#include "ItemTargetSelect.h"
#include "PanelTest.h"
#include "StatusMenuArt.h"
#include "StatusMenuWindow.h"
#include "charinfo/CharInfo.h"
#include "skillinfo/ItemInfo.h"

TEST_F(PanelTest, SkillsAreRechargedUntilTheItemIsUsedUp) {
    constexpr auto Edge = static_cast<std::uint32_t>(StatusMenuArt::Edge);
    const WagEntry sheet{.picture = EncodePng({Edge, Edge, [](int, int) { return Plate; }})};
    const WagEntry sheets[] = {sheet, sheet};
    m_folder.Put("gd/StatusMenuCommon.wag", MakeWag(u"StatusMenuCommon.wag", sheets));

    CSkillInfo skill;
    skill.data.charges = 5;
    CCharInfo hero;
    CCharSkillData& slot = hero.Slots()[2];
    slot.SetSkill(&skill);
    slot.charges = 1;
    const auto item = std::make_shared<CItemInfo>();
    item->data.kind = 2;
    item->data.chargePercent = 50;
    item->data.bagStackLimit = 20;
    item->container = BagContainer;
    item->count = 2;

    CStatusMenuResource resource;
    ASSERT_EQ(resource.StartLoad({}), S_OK);
    Wait(200);  // until then the mouse counts as used
    while (resource.PollLoad() == S_FALSE) {
        Frame();
    }
    CBgRenderer background;
    ASSERT_EQ(background.Create(resource.GetCommon(), false), S_OK);
    StatusMenuMembers members{};
    members[1].character = &hero;
    bool byMouse = false;
    CNewAcquisitionItemList newItems;
    CNewAcquisitionSkillList newSkills;
    SStatusMenuContext menu{.resource = resource,
                            .background = background,
                            .members = members,
                            .byMouse = byMouse,
                            .newItems = newItems,
                            .newSkills = newSkills};
    TaskSlot selection;
    ASSERT_EQ(OpenTargetCharaSelect(selection, TheTaskController->GetFirstRoot(), menu, item, 1), S_OK);
    Frame();
    const auto decide = [this] {
        Press(Button::Confirm);
        Frame();
        Frame();
    };
    decide();
    EXPECT_EQ(slot.charges, 4);
    EXPECT_EQ(item->count, 1);
    decide();
    EXPECT_EQ(slot.charges, 5);
    EXPECT_EQ(item->count, 0);
    EXPECT_NE(selection.Get(), nullptr) << "the player has time to see it";
    decide();
    EXPECT_EQ(selection.Get(), nullptr);
}
