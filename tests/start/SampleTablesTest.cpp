// The sample's tables, as the game loads them.
#include <gtest/gtest.h>

#include "AppFolders.h"
#include "CharacterCode.h"
#include "GameTables.h"
#include "TableWriter.h"
#include "TestFiles.h"
#include "skillinfo/AbilityTrees.h"

namespace {

class SampleTables : public testing::Test {
protected:
    void SetUp() override { AppFolders().data = FromUtf8(KESTROVA_SAMPLE_GAME) + u"/data/"; }
    void TearDown() override {
        ReleaseDataChar();
        AppFolders() = {};
    }
};

std::vector<std::byte> ReadEntry(const std::u16string& entry) {
    CPartialFile file;
    std::vector<std::byte> content;
    EXPECT_EQ(OpenDataFile(file, DataCharArchive, entry), S_OK) << ToUtf8(entry);
    EXPECT_EQ(file.ReadAll(content), S_OK);
    return content;
}

template <typename Record>
void ExpectSameBytes(const std::u16string& entry) {
    TLsBinary2<Record> table;
    ASSERT_EQ(LoadTable(table, DataCharArchive, entry), S_OK);
    EXPECT_EQ(MakeTable<Record>(table.Elements()), ReadEntry(entry)) << ToUtf8(entry);
}

struct Kind {
    std::u16string_view prefix;
    void (*expectSameBytes)(const std::u16string& entry);
};
constexpr Kind Kinds[] = {
    {u"UnjudgeSkill", ExpectSameBytes<SUnjudgeName>},
    {u"UnjudgeItem", ExpectSameBytes<SUnjudgeName>},
    {u"charData", ExpectSameBytes<SCharDefineData>},
    {u"CharSetting", ExpectSameBytes<SCharSettingData>},
    {u"coefficient", ExpectSameBytes<SCoefficient>},
    {u"mgnification", ExpectSameBytes<SExpMagnification>},
    {u"EnchantParam", ExpectSameBytes<SEnchantInfo>},
    {u"SkillUI", ExpectSameBytes<SSkillData>},
    {u"SkillData", ExpectSameBytes<SSkillDefine>},
    {u"SkillExp", ExpectSameBytes<SSkillExplanation>},
    {u"AbilityMain", ExpectSameBytes<SAbility_MainData>},
    {u"AbilitySub", ExpectSameBytes<SAbility_SubData>},
    {u"AbilityExp", ExpectSameBytes<SAbilityExplanation>},
    {u"AbilityTreeLine", ExpectSameBytes<StatusMenu::SAbilityTreeLineElement>},
    {u"AbilityTree", ExpectSameBytes<SAbilityTreeDataElement>},
    {u"ItemData", ExpectSameBytes<SItemData>},
    {u"ADVAppLV", ExpectSameBytes<SPartyAppearanceLV>},
    {u"ADVApp", ExpectSameBytes<SPartyAppearance>},
    {u"ADVPList", ExpectSameBytes<SPartyElement>},
};

}  // namespace

TEST_F(SampleTables, AreWrittenBackByteForByte) {
    ASSERT_EQ(LoadDataChar(), S_OK);
    for (const std::u16string& entry : GameTableNames()) {
        const auto kind = std::ranges::find_if(Kinds, [&](const Kind& row) { return entry.starts_with(row.prefix); });
        ASSERT_NE(kind, std::end(Kinds)) << ToUtf8(entry);
        kind->expectSameBytes(entry);
    }
    for (const auto& [key, character] : TheGameTables().charDefines.ByName()) {
        ExpectSameBytes<SCharGrowth>(character->growthName.c_str() + std::u16string(u".bin"));
        if (!character->weaponLvSetName.empty()) {
            ExpectSameBytes<SWeaponNameLvDataElement>(character->weaponLvSetName.c_str() + std::u16string(u".bin"));
            ExpectSameBytes<SWeaponNameAbDataElement>(character->weaponAbSetName.c_str() + std::u16string(u".bin"));
        }
    }
}

TEST_F(SampleTables, HoldWhatTheHeroinesNeed) {
    ASSERT_EQ(LoadDataChar(), S_OK);
    ASSERT_EQ(LoadAbilityTrees(), S_OK);
    const SGameTables& tables = TheGameTables();
    for (std::uint32_t heroine = 0; heroine < 4; ++heroine) {
        const SCharDefineData* const character = tables.charDefines.Find(GameGetCharacterCode(heroine));
        ASSERT_NE(character, nullptr);
        EXPECT_EQ(character->charIndex, static_cast<std::int32_t>(heroine));
        EXPECT_NE(tables.weaponNames.FindLvSet(character->weaponLvSetName), nullptr);
        EXPECT_GT(FindAbilityTreeEntry(character->key)->tree.GetCount(), 2u);

        const SCharSettingData* const preset = tables.charSettings.GetAt(heroine + 1);
        ASSERT_NE(preset, nullptr);
        EXPECT_EQ(preset->charName, character->key);
        const CSkillInfo* const attack = FindUniqueSkill(preset->skills[0].name, preset->skills[0].level);
        const CSkillInfo* const reaction = FindUniqueSkill(preset->skills[1].name, preset->skills[1].level);
        const CSkillInfo* const item = FindUniqueSkill(preset->battleItems[0].name, preset->battleItems[0].level);
        ASSERT_TRUE(attack && reaction && item) << heroine;
        EXPECT_EQ(attack->data.flags, SkillFlag::Active | SkillFlag::Attack);
        EXPECT_EQ(attack->data.usage, 8);
        EXPECT_EQ(attack->data.hpThreshold, -1);
        EXPECT_GT(attack->data.atOnce.power1, 0);
        EXPECT_EQ(reaction->data.usage, 9);
        EXPECT_TRUE(item->data.flags & (SkillFlag::Guard | SkillFlag::Recovery));
    }
    for (std::uint32_t difficulty = 0; difficulty < 3; ++difficulty) {
        ASSERT_EQ(LoadAdvPartyTables(difficulty), S_OK);
        for (const SPartyAppearance* const group : tables.parties.Set(0).GetAppearances()) {
            const SParty* const party = tables.parties.Set(0).FindParty(group->groupName);
            ASSERT_NE(party, nullptr);
            EXPECT_NE(tables.charDefines.Find(party->members[0].charName), nullptr);
            EXPECT_NE(FindUniqueSkill(party->members[0].skills[0].name, party->members[0].skills[0].level), nullptr);
            constexpr std::size_t SkillDrops = 5;
            for (std::size_t i = 0; i < group->drops.size(); ++i) {
                const std::u16string_view name = group->drops[i].name;
                EXPECT_TRUE(name == u"none" || (i < SkillDrops ? tables.skillDefines.Find(name) != nullptr
                                                               : tables.items.Find(name) != nullptr))
                    << ToUtf8(name);
            }
        }
    }
}

TEST_F(SampleTables, TellWhatEachSkillOfThePartyIs) {
    ASSERT_EQ(LoadDataChar(), S_OK);
    const SGameTables& tables = TheGameTables();
    std::vector<std::u16string_view> keys;
    for (const auto& [key, skill] : tables.skills.ByKey()) {
        if (skill->data.owner < SCharDefineData::Heroines) {
            keys.push_back(skill->data.key);
        }
    }
    for (const auto& [key, define] : tables.skillDefines.ByName()) {
        keys.push_back(define->key);
    }
    const auto isChinese = [](std::u16string_view text) {
        return !text.empty() && std::ranges::none_of(text, [](char16_t c) { return c >= u'a' && c <= u'z'; });
    };
    for (const std::u16string_view key : keys) {
        const SSkillExplanation* const explanation = tables.explanations.FindSkill(key);
        ASSERT_NE(explanation, nullptr) << ToUtf8(key);
        EXPECT_TRUE(isChinese(explanation->summary)) << ToUtf8(key);
        ASSERT_GT(explanation->pageCount, 0) << ToUtf8(key);
        for (std::int16_t page = 0; page < explanation->pageCount; ++page) {
            EXPECT_TRUE(isChinese(explanation->pages.at(static_cast<std::size_t>(page)))) << ToUtf8(key);
        }
    }
}

TEST_F(SampleTables, BindSkillsToWhatHasThem) {
    ASSERT_EQ(LoadDataChar(), S_OK);
    const SGameTables& tables = TheGameTables();
    EXPECT_EQ(tables.items.Find(u"藥水")->skill, nullptr);
    const CSkillInfo* const thrown = tables.items.Find(u"火油罐")->skill;
    ASSERT_NE(thrown, nullptr);
    EXPECT_EQ(thrown->data.atOnce.power2, 60);
    EXPECT_EQ(thrown->explanation->summary, u"燒灼所有敵人。");
}

TEST_F(SampleTables, KnowWhatAbilitiesCost) {
    ASSERT_EQ(LoadDataChar(), S_OK);
    EXPECT_EQ(GetAbilityLevelCost(u"CH001:ma001", 0), 2);
    EXPECT_EQ(GetAbilityLevelCost(u"CH001:ma001", 3), 0);
    EXPECT_EQ(GetAbilityLevelName(u"CH001:ma001", 2), u"穩健的手");
    EXPECT_EQ(GetAbilityLevelName(u"CH001:ma001", 3), u"unknown");
    EXPECT_EQ(SumAbilityCost(u"CH001:ma001", 3), 12);
    EXPECT_EQ(SumAbilityCost(u"CH001:sa001", 2), 9);
    EXPECT_EQ(SumAbilityCost(u"CH001:sa001", 0), 0);
}
