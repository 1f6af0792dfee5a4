#include "skillinfo/AbilityTree.h"

#include <map>

#include "DataCharFixture.h"
#include "skillinfo/AbilityTables.h"
#include "skillinfo/AbilityTreeLines.h"

namespace {

using Row = SAbilityTreeDataElement;
using enum AbilityRowKind;

Row MakeRow(std::u16string_view ability, AbilityRowKind kind, std::int32_t value = 0,
            std::vector<SAbilityPrerequisite> needs = {}) {
    Row row{.abilityName = ability, .kind = static_cast<std::uint8_t>(kind), .value = value};
    std::ranges::copy(needs, row.prerequisites.begin());
    return row;
}

/// A, B and C have three levels; S is a sub ability with one.
class AbilityTreeTest : public DataCharFixture {
protected:
    void SetUp() override {
        DataCharFixture::SetUp();
        std::vector<SAbility_MainData> main;
        for (const char16_t* const name : {u"A", u"B", u"C"}) {
            for (std::int16_t level = 1; level <= 3; ++level) {
                main.emplace_back().abilityName = name;
                main.back().level = level;
            }
        }
        std::vector<SAbility_SubData> sub(1);
        sub[0].abilityName = u"S";
        sub[0].level = 1;
        Put("main.bin", main);
        Put("sub.bin", sub);
        ASSERT_EQ(m_abilities.main.Load({u"main.bin"}), S_OK);
        ASSERT_EQ(m_abilities.sub.Load({u"sub.bin"}), S_OK);
    }

    CAbilityTables m_abilities;
};

}  // namespace

TEST_F(AbilityTreeTest, NodesAreUnlockedByWhatIsLearned) {
    struct Case {
        std::vector<Row> needs;
        std::map<std::u16string, std::uint32_t, std::less<>> learned;
        bool unlocked;
    };
    const std::vector<SAbilityPrerequisite> both{{u"B", 1}, {u"C", 2}};
    const Case cases[] = {
        {{MakeRow(u"A", AtLeast, 0, both)}, {{u"B", 1}}, false},
        {{MakeRow(u"A", AtLeast, 0, both)}, {{u"B", 1}, {u"C", 2}}, true},
        {{MakeRow(u"A", AtLeast, 1, both)}, {{u"C", 1}}, false},
        {{MakeRow(u"A", AtLeast, 1, both)}, {{u"C", 2}}, true},
        {{MakeRow(u"A", Sum, 5, both)}, {{u"B", 2}, {u"C", 3}}, true},
        {{MakeRow(u"A", Sum, 6, both)}, {{u"B", 2}, {u"C", 3}}, false},
        {{MakeRow(u"A", Sum, 1, both)}, {{u"C", 3}}, false},
        {{MakeRow(u"A", GroupCount, 1), MakeRow(u"", AtLeast, 1, {{u"B", 1}}), MakeRow(u"", AtLeast, 1, {{u"C", 1}})},
         {{u"B", 1}},
         true},
        {{MakeRow(u"A", GroupCount, -1), MakeRow(u"", AtLeast, 1, {{u"B", 1}}), MakeRow(u"", AtLeast, 1, {{u"C", 1}})},
         {{u"B", 1}},
         false},
        {{MakeRow(u"A", Fixed, 1)}, {}, false},
        {{MakeRow(u"A", Fixed, 1)}, {{u"A", 0}}, true},
        {{MakeRow(u"A", Fixed, 1), MakeRow(u"", AtLeast, 1, {{u"B", 1}})}, {{u"B", 1}}, false},
        {{MakeRow(u"A", Free)}, {}, false},
    };
    for (const Case& row : cases) {
        CAbilityTree tree;
        ASSERT_EQ(tree.Build(row.needs, u"test", m_abilities), S_OK) << &row - cases;
        const LearnedLevels learned = [&row](std::u16string_view ability) -> std::optional<std::uint32_t> {
            const auto found = row.learned.find(ability);
            return found == row.learned.end() ? std::nullopt : std::optional(found->second);
        };
        EXPECT_EQ(IsAbilityAcquirable(*tree.Find(u"A"), learned), row.unlocked) << &row - cases;
    }
}

TEST_F(AbilityTreeTest, MistakesInItsTableAreRefused) {
    const Row a = MakeRow(u"A", Free);
    const std::vector<Row> mistakes[] = {
        {MakeRow(u"", Free), a},                              // no node yet
        {a, MakeRow(u"", Free)},                              // only on a first row
        {MakeRow(u"X", Free)},                                // unknown ability
        {a, MakeRow(u"B", Free), a},                          // twice
        {MakeRow(u"A", GroupCount, 1), MakeRow(u"B", Free)},  // a count without groups
        {MakeRow(u"A", GroupCount, 1)},                       // the same at the end
        {MakeRow(u"A", AtLeast, 1)},                          // needs nothing
        {MakeRow(u"A", AtLeast, 2, {{u"B", 1}})},             // can't be met
        {MakeRow(u"A", AtLeast, 1, {{u"B", 1}, {u"B", 2}})},  // one ability twice
        {MakeRow(u"A", AtLeast, 1, {{u"B", 4}})},             // no such level
        {MakeRow(u"A", Sum, 9, {{u"B", 1}, {u"C", 1}})},      // can't be met
        {MakeRow(u"A", Free, -1)},                            // below 0
        {MakeRow(u"A", static_cast<AbilityRowKind>(5))},      // unknown kind
    };
    CAbilityTree tree;
    for (const std::vector<Row>& rows : mistakes) {
        EXPECT_EQ(tree.Build(rows, u"test", m_abilities), E_FILE_CORRUPT) << &rows - mistakes;
    }
    const Row sound[] = {MakeRow(u"A", Free), MakeRow(u"", Sum, 8, {{u"B", 1}, {u"C", 1}}), MakeRow(u"S", Fixed, 1)};
    EXPECT_EQ(tree.Build(sound, u"test", m_abilities), S_OK);
    EXPECT_EQ(tree.GetCount(), 2u);
    EXPECT_EQ(tree.Find(u"S")->order, 1u);
}

TEST_F(AbilityTreeTest, LinesBelongToTheNodeThatWasNamedLast) {
    using StatusMenu::SAbilityTreeLineElement;
    StatusMenu::CAbilityTreeEdgeSetList lines;
    const SAbilityTreeLineElement sound[] = {
        {u"A", u"B", 3, 43, 23, 11, 22}, {u"", u"", 4, 33, 33, 1, 1}, {u"A", u"down", 5}, {u"B", u"down", 6}};
    ASSERT_EQ(lines.Build(sound, u"test"), S_OK);
    const StatusMenu::CAbilityTreeEdgeSet& set = *lines.Find(u"A");
    ASSERT_EQ(set.size(), 2u);
    EXPECT_FALSE(set.at(u"B").down);
    EXPECT_TRUE(set.at(u"down").down);
    EXPECT_EQ(set.at(u"B").points,
              (std::vector<StatusMenu::SAbilityTreeLinePoint>{{3, 10, -10, 11, 22}, {4, 0, 0, 1, 1}}));

    const std::vector<SAbilityTreeLineElement> mistakes[] = {
        {{u"", u"B"}, {u"A", u"B"}},                 // no node yet
        {{u"A", u""}, {u"A", u"B"}},                 // no line yet
        {{u"A", u"B"}, {u"B", u"A"}, {u"A", u"C"}},  // a node twice
        {{u"A", u"B"}, {u"", u"C"}, {u"", u"B"}},    // a line twice
    };
    for (const auto& rows : mistakes) {
        EXPECT_EQ(lines.Build(rows, u"test"), E_FILE_CORRUPT) << &rows - mistakes;
        EXPECT_NE(lines.Find(u"A"), nullptr) << "what is right stays";
    }
    EXPECT_EQ(StatusMenu::GetAbilityLinePiece(11), nullptr);
}
