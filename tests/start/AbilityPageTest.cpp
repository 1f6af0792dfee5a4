// How heroines learn on the ability page, with the sample's trees.
#include "AbilityNodes.h"
#include "AbilityTreeUI.h"
#include "SampleData.h"
#include "charinfo/AbilityLearning.h"

namespace {

class AbilityPage : public SampleData {
protected:
    void SetUp() override {
        SampleData::SetUp();
        for (std::uint32_t number = 1; number <= m_heroines.size(); ++number) {
            CCharInfo*& heroine = m_heroines[number - 1];
            ASSERT_EQ(CreateCharFromSetting(number, true, heroine), S_OK);
            ASSERT_EQ(LearnInitialAbilities(*heroine), S_OK);
        }
    }

    std::array<CCharInfo*, 4> m_heroines{};
    CAbilityNodes m_nodes;
};

}  // namespace

TEST_F(AbilityPage, TheLastPointsRaiseAnAbilityAndUnlockWhatNeedsIt) {
    CCharInfo& alicia = *m_heroines[0];
    m_nodes.Build(&alicia, {u"CH001:sa002"});
    const std::size_t first = m_nodes.Find(u"CH001:ma001"), second = m_nodes.Find(u"CH001:sa002");
    EXPECT_EQ(m_nodes.Get()[first].name, u"穩健的手");
    EXPECT_TRUE(m_nodes.Get()[second].isMarked);
    const std::int32_t cost = m_nodes.Get()[first].cost;
    alicia.SetAbilityPoints(cost - 1);
    EXPECT_FALSE(m_nodes.CanPay(first));
    alicia.SetAbilityPoints(cost);
    ASSERT_TRUE(m_nodes.CanPay(first));
    const std::int32_t strength = alicia.status.attack1;

    const std::vector<std::size_t> unlocked = m_nodes.Raise(first);
    EXPECT_EQ(alicia.abilityPoints, 0);
    EXPECT_EQ(m_nodes.Get()[first].level, 2);
    EXPECT_GT(alicia.status.attack1, strength);
    EXPECT_EQ(unlocked.size(), 4u);
    EXPECT_TRUE(std::ranges::is_sorted(unlocked));
    EXPECT_TRUE(m_nodes.Get()[second].CanRise());
    EXPECT_EQ(m_nodes.Get()[second].level, 0);

    EXPECT_TRUE(TakeNewWeaponName(alicia));
    EXPECT_EQ(alicia.weaponAbKey, u"taught");
    EXPECT_FALSE(TakeNewWeaponName(alicia)) << "she has it already";
}

TEST_F(AbilityPage, WhatCantRiseStaysAsItIs) {
    CCharInfo& alicia = *m_heroines[0];
    alicia.SetAbilityPoints(100);
    m_nodes.Build(&alicia, {});
    const std::size_t first = m_nodes.Find(u"CH001:ma001"), locked = m_nodes.Find(u"CH001:sa003");
    while (m_nodes.Get()[first].CanRise()) {
        m_nodes.Raise(first);
    }
    const std::int32_t points = alicia.abilityPoints;
    for (const std::size_t node : {first, locked}) {
        const std::int32_t level = m_nodes.Get()[node].level;
        EXPECT_TRUE(m_nodes.Raise(node).empty());
        EXPECT_EQ(m_nodes.Get()[node].level, level);
    }
    EXPECT_EQ(alicia.abilityPoints, points);
}

TEST_F(AbilityPage, OnlyHeroinesHaveATree) {
    CCharInfo* rat = nullptr;
    ASSERT_EQ(CreateCharInfo(u"EN001", 1, rat), S_OK);
    EXPECT_TRUE(HasAbilityTree(m_heroines[2]));
    for (CCharInfo* const other : {rat, static_cast<CCharInfo*>(nullptr)}) {
        EXPECT_FALSE(HasAbilityTree(other));
        m_nodes.Build(other, {});
        EXPECT_TRUE(m_nodes.Get().empty());
    }
}

TEST_F(AbilityPage, DirectionKeysReachEveryAbility) {
    using GsUIF::Direction;
    GsUIF::TheUIControl.ResetRoot();
    for (CCharInfo* const heroine : m_heroines) {
        m_nodes.Build(heroine, {});
        EXPECT_TRUE(m_nodes.Get().size() >= 10 && m_nodes.Get().size() <= 33);
        std::vector<CAbilityTreeUI::SNode> cells;
        for (const SAbilityNode& node : m_nodes.Get()) {
            cells.push_back({.cell = {node.ability->column, node.ability->row}});
        }
        CAbilityTreeUI tree;
        ASSERT_EQ(tree.Build(nullptr, 1, m_nodes.GetCells(), std::move(cells)), S_OK);
        std::set<std::size_t> reached{0};
        for (std::size_t before = 0; before != reached.size();) {
            before = reached.size();
            for (const std::size_t node : std::set(reached)) {
                for (const Direction way : {Direction::Up, Direction::Down, Direction::Left, Direction::Right}) {
                    reached.insert(tree.FindNext(node, way));
                }
            }
        }
        EXPECT_EQ(reached.size(), m_nodes.Get().size()) << "of " << ToUtf8(heroine->define->name);
    }
    GsUIF::TheUIControl.Clear();
}
