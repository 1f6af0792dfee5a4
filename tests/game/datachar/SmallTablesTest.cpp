// Tables with a rule of their own.
#include "DataCharFixture.h"
#include "GameTables.h"

namespace {

class SmallTables : public DataCharFixture {
protected:
    void TearDown() override {
        ReleaseDataChar();
        DataCharFixture::TearDown();
    }
};

}  // namespace

TEST_F(SmallTables, GrowthCountsItsLevelsItself) {
    std::vector<SCharGrowth> rows(2);
    rows[0].level = 7;
    Put("Hero.bin", rows);
    CCharGrowthList growths;
    const CCharGrowthTable* table = nullptr;
    ASSERT_EQ(growths.Load(u"Hero", table), S_OK);
    EXPECT_EQ((*table)[0].level, 1);
    EXPECT_EQ((*table)[1].level, 2);
    const CCharGrowthTable* again = nullptr;
    ASSERT_EQ(growths.Load(u"Hero", again), S_OK);
    EXPECT_EQ(again, table);
    EXPECT_EQ(growths.Load(u"Nobody", table), E_FILE_NOT_FOUND);
}

TEST_F(SmallTables, PresetsAreCountedFromOne) {
    std::vector<SCharSettingData> rows(3);
    rows[0].id = 1;
    rows[1].id = 1;
    rows[2].id = 3;
    Put("CharSetting.bin", rows);
    CCharSettingDataList presets;
    ASSERT_EQ(presets.Load(u"CharSetting.bin"), S_OK);
    EXPECT_EQ(presets.GetAt(0), nullptr);
    EXPECT_NE(presets.GetAt(1), nullptr);
    EXPECT_EQ(presets.GetAt(2), nullptr) << "it counts from 0";
    EXPECT_EQ(presets.GetAt(3)->id, 3);
    EXPECT_EQ(presets.GetAt(4), nullptr);
}

TEST_F(SmallTables, ExperienceDependsOnTheLevelDifference) {
    CExpMagnification table;
    EXPECT_EQ(table.GetRate(3).expRate, 100);
    Put("m.bin", std::vector<SExpMagnification>{{10, 150}, {-5, 20, 1}, {0, 80}});
    ASSERT_EQ(table.Load(u"m.bin"), S_OK);
    const std::pair<int, int> cases[] = {{-10, 20}, {-5, 20}, {-4, 80}, {3, 150}, {11, 150}};
    for (const auto& [difference, rate] : cases) {
        EXPECT_EQ(table.GetRate(difference).expRate, rate) << difference;
    }
}

TEST_F(SmallTables, ExplanationsAreFoundByTwelveCharacters) {
    SSkillExplanation explanation{.skillKey = u"123456789012", .pageCount = 5};
    explanation.pages[0] = std::u16string(300, u'x');
    Put("e.bin", std::vector{explanation});
    CSkillExplanationList list;
    ASSERT_EQ(list.LoadSkills({u"e.bin"}), S_OK);
    const SSkillExplanation* const found = list.FindSkill(u"12345678901234");
    ASSERT_NE(found, nullptr);
    EXPECT_EQ(found->pageCount, 4);
    EXPECT_EQ(found->pages[0].View().size(), 295u);
}

TEST_F(SmallTables, UnidentifiedNamesStartAtRowOne) {
    Put("s.bin", std::vector<SUnjudgeName>{{u"never"}, {u"Page"}});
    CUnjudgeNameCtrl names;
    EXPECT_EQ(names.Load(u"s.bin", u"missing.bin"), E_FILE_NOT_FOUND);
    EXPECT_EQ(names.FindSkill(1), nullptr) << "after a failure both are empty";
    ASSERT_EQ(names.Load(u"s.bin", u"s.bin"), S_OK);
    EXPECT_EQ(names.FindSkill(0), nullptr);
    EXPECT_EQ(names.FindItem(1)->name, u"Page");
    EXPECT_EQ(names.FindItem(2), nullptr);
}

TEST_F(SmallTables, PartiesAreFourRowsLong) {
    std::vector<SPartyElement> rows(10);
    rows[0].partyName = u"Rats";
    rows[1].partyName = u"Crabs";
    rows[4].partyName = u"Wisps";
    rows[8].partyName = u"Rest";
    Put("ADVPList001.bin", rows);
    Put("ADVApp001.bin", std::vector<SPartyAppearance>{{.groupName = u"Wisps", .levelKey = u"?"},
                                                       {.groupName = u"Rats", .levelKey = u"L"}});
    Put("ADVAppLV001.bin", std::vector<SPartyAppearanceLV>{{u"L", {{{2, 5}}}}});
    ASSERT_EQ(LoadAdvPartyTables(0), S_OK);
    const CPartySet& set = TheGameTables().parties.Set(0);
    EXPECT_NE(set.FindParty(u"Wisps"), nullptr);
    EXPECT_EQ(set.FindParty(u"Crabs"), nullptr);
    EXPECT_EQ(set.FindParty(u"Rest"), nullptr);
    ASSERT_EQ(set.GetAppearances().size(), 2u);
    EXPECT_EQ(set.GetAppearances()[0]->groupName, u"Wisps");
    EXPECT_EQ(set.FindAppearance(u"Rats")->levels.members[0], (SLevelRange{2, 5}));
    EXPECT_EQ(set.FindAppearance(u"Wisps")->levels.members[3], (SLevelRange{1, 1}));

    EXPECT_EQ(LoadAdvPartyTables(1), E_FILE_NOT_FOUND);
    EXPECT_EQ(set.FindAppearance(u"Rats"), nullptr);
    EXPECT_EQ(LoadAdvPartyTables(3), E_INVALIDARG);
}

TEST_F(SmallTables, WeaponsAreNamedByLevelAndByWhatIsLearned) {
    Put("i.bin", std::vector<SItemData>{{.name = u"Sword"}});
    CItemDefineList items;
    ASSERT_EQ(items.Load({u"i.bin"}), S_OK);
    const auto byLevel = [](std::u16string_view id, std::uint8_t level) {
        return SWeaponNameLvDataElement{{id, u"Sword"}, id, level};
    };
    CWeaponNameLvSet levels;
    ASSERT_EQ(levels.Build({byLevel(u"a", 1), byLevel(u"b", 10), byLevel(u"c", 20)}, u"test", items), S_OK);
    const std::pair<int, const char16_t*> cases[] = {{0, u"a"}, {9, u"a"}, {10, u"b"}, {15, u"b"}, {25, u"c"}};
    for (const auto& [level, id] : cases) {
        EXPECT_EQ(levels.FindByLevel(level)->id, id) << level;
    }
    EXPECT_EQ(levels.Build({byLevel(u"a", 0)}, u"test", items), E_INVALIDARG);
    EXPECT_EQ(levels.Build({{{u"x", u"Spoon"}, u"x", 1}}, u"test", items), E_FILE_CORRUPT);
    EXPECT_EQ(levels.FindByLevel(1), nullptr);

    CWeaponNameAbSet abilities;
    ASSERT_EQ(abilities.Build({{{u"a", u"Sword"}, u"a", 0}, {{u"b", u"Sword"}, u"b", 1, {2}}}, u"test", items), S_OK);
    CAbilityTree tree;
    SAbilityTreeDataElement node{.abilityName = u"A"};
    EXPECT_EQ(tree.Build({&node, 1}, u"test", {}), E_FILE_CORRUPT) << "unknown, but there";
    std::uint32_t level = 1;
    const LearnedLevels learned = [&level](std::u16string_view) { return std::optional(level); };
    EXPECT_EQ(abilities.FindNext(u"", tree, learned)->id, u"a");
    EXPECT_EQ(abilities.FindNext(u"a", tree, learned), nullptr);
    level = 2;
    EXPECT_EQ(abilities.FindNext(u"a", tree, learned)->id, u"b");
}
