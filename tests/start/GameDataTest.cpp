// Characters, items and skills that live: made from the sample's tables, and saved.
#include "RecordFile.h"
#include "SampleData.h"
#include "charinfo/AbilityLearning.h"
#include "charinfo/CharWeaponNames.h"
#include "partylist/EnemyParty.h"
#include "partylist/StdPartyInfo.h"
#include "partylist/StdPartySaveData.h"

namespace {

class GameData : public SampleData {
protected:
    static CCharInfo* Create(std::uint32_t number) {
        CCharInfo* heroine = nullptr;
        EXPECT_EQ(CreateCharFromSetting(number, true, heroine), S_OK);
        EXPECT_EQ(LearnInitialAbilities(*heroine), S_OK);
        return heroine;
    }
    static void Wear(CCharInfo& heroine, std::u16string_view name) {
        CItemInfo* item = nullptr;
        ASSERT_EQ(GetItemInfoCtrl().AddUniqueItemByName(name, false, &item, BagContainer), S_OK);
        ASSERT_EQ(heroine.EquipItem(0, item), S_OK);
        item->SubCount(1);
        item->AddEquippedCount(1);
    }
    /// Four heroines with equipment, things in both containers, and lessons that somebody found.
    static void MakeGame() {
        for (std::uint32_t number = 1; number <= 4; ++number) {
            CCharInfo& heroine = *Create(number);
            TheStdParty.SetMember(number - 1, &heroine);
            heroine.AddExp(700);
            Wear(heroine, u"帆布斗篷");
        }
        ASSERT_EQ(GetItemInfoCtrl().AddItemByName(u"藥水", false, 12, nullptr, BagContainer), S_OK);
        ASSERT_EQ(GetItemInfoCtrl().AddItemByName(u"靈藥", false, 3, nullptr, StorageContainer), S_OK);
        for (int i = 0; i < 3; ++i) {
            CSkillInfo* const lesson = GetSkillInfoCtrl().CreateSkill(u"FoundAlicia", 0);
            ASSERT_NE(lesson, nullptr);
            ASSERT_EQ(GetItemInfoCtrl().AddSkillItem(*lesson, i == 0, nullptr, BagContainer), S_OK);
        }
        CCharInfo& alicia = *TheStdParty.GetMember(0);
        alicia.SetSkill(5, GetSkillInfoCtrl().FindRandomSkill(u"FoundAlicia", 0), true);
    }

    static CDataChar& Current() { return *CurrentGameState().Find(CharactersSavePart); }
};

}  // namespace

TEST_F(GameData, AGameWithRecoveryPointsIsSavedAsItIs) {
    MakeGame();
    ASSERT_EQ(TheLocalSaveData().StoreRecoveryPoint1(), S_OK);
    TheStdParty.GetMember(1)->AddExp(5000);
    CurrentGameState().Find(PartySavePart)->SetFromPartyInfo(TheStdParty);
    const std::vector<std::byte> bytes = WriteRecord(Current());
    CDataChar copy;
    EXPECT_EQ(ReadRecord(copy, bytes), S_OK);
    EXPECT_EQ(WriteRecord(copy), bytes);
    EXPECT_EQ(copy.CopyFrom(Current()), S_OK);
    for (const auto& character : copy.Characters().Characters()) {
        for (const CCharSkillData& slot : character->Slots()) {
            EXPECT_EQ(copy.Skills().FindOwn(slot.source), slot.source);
            EXPECT_TRUE(slot.IsEmpty() || slot.skill.owner == character.get());
        }
    }

    const TempFolder folder;
    const auto write = [&folder](CLocalSaveData& data) {
        File file;
        EXPECT_EQ(file.Open(folder.Put("save", ""), FileMode::Create), S_OK);
        EXPECT_EQ(data.Write(file), S_OK);
        return ReadAll(folder.Root() + u"save");
    };
    const std::string saved = write(TheLocalSaveData());
    File file;
    ASSERT_EQ(file.Open(folder.Root() + u"save", FileMode::Read), S_OK);
    CLocalSaveData loaded;
    ASSERT_EQ(loaded.Initialize(), S_OK);
    ASSERT_EQ(loaded.Read(file), S_OK);
    file.Close();
    EXPECT_TRUE(write(loaded) == saved);
}

TEST_F(GameData, ARecoveryPointBringsBackThePartyWithoutItsOldMembers) {
    MakeGame();
    CStdPartySaveData places;
    places.SetFromPartyInfo(TheStdParty);
    const std::int32_t level = TheStdParty.GetMember(0)->status.level;
    ASSERT_EQ(TheLocalSaveData().StoreRecoveryPoint2(), S_OK);
    EXPECT_NE(TheStdParty.GetMember(0), nullptr);
    TheStdParty.GetMember(0)->AddExp(100'000);
    DeleteCharInfo(TheStdParty.GetMember(3));
    ASSERT_EQ(TheLocalSaveData().RestoreRecoveryPoint2(), S_OK);
    EXPECT_EQ(TheStdParty.GetMember(0), nullptr) << "whoever restores it sets the party";
    TheStdParty.SetFromSaveData(places);
    ASSERT_NE(TheStdParty.GetMember(3), nullptr);
    EXPECT_EQ(TheStdParty.GetMember(0)->status.level, level);
    EXPECT_NE(TheStdParty.GetMember(0)->GetEquippedItem(0, GetItemInfoCtrl()), nullptr);
}

TEST_F(GameData, AHeroineWithANewNameStaysInTheParty) {
    MakeGame();
    CCharInfo* const heroine = TheStdParty.GetMember(0);
    CStdPartySaveData places;
    places.SetFromPartyInfo(TheStdParty);
    places.entries[0].name = u"Mira";  // as she was called when the game was saved
    TheStdParty.SetFromSaveData(places);
    EXPECT_EQ(TheStdParty.GetMember(0), heroine);
}

TEST_F(GameData, AnEffectOutlivesItsEnemy) {
    CCharInfo& heroine = *Create(1);
    ASSERT_EQ(LoadAdvPartyTables(0), S_OK);
    PartyMembers enemies{};
    ASSERT_EQ(CreateAdvParty(u"Rats in the Reeds", {3, 0, 1, 1}, enemies), S_OK);
    ASSERT_NE(enemies[0], nullptr);
    EXPECT_EQ(enemies[1], nullptr) << "a level of 0 leaves it out";
    CCharSkillData* const bite = enemies[0]->GetSkillSlot(0);
    ASSERT_FALSE(bite->IsEmpty());
    ASSERT_TRUE(bite->UseCharge(true));
    bite->turns = 2;
    heroine.AddBuff(*bite, false, false);
    DeleteCharInfo(enemies[0]);
    CDataChar copy;
    EXPECT_EQ(copy.CopyFrom(Current()), S_OK);
    heroine.Recalc();
    heroine.TickBuffs();
    heroine.TickBuffs();
    EXPECT_TRUE(heroine.Buffs().empty());
    EXPECT_EQ(copy.Characters().Characters()[0]->Buffs().size(), 1u);
}

TEST_F(GameData, FightersTakeTheirRandomSkillsWithThem) {
    CCharInfo& fighter = *Create(1);
    fighter.SetSkill(3, GetSkillInfoCtrl().CreateSkill(u"FoundAlicia", 0), true);
    DeleteFighter(&fighter);
    EXPECT_EQ(GetSkillInfoCtrl().RandomSkills().GetCount(), 0u);
}

TEST_F(GameData, AReadyMadeHeroineHasTheWeaponOfHerLevel) {
    EXPECT_EQ(GetWeaponNameEntries(*Create(5)).byLevel->name, u"燈火劍");
}

TEST_F(GameData, DamageIsRefusedAndLeavesTheTablesUsable) {
    Create(1);
    const std::vector<std::byte> good = WriteRecord(Current());
    // Equipment and the names of weapons have no CRC. They stand before what the character has learned.
    const std::string_view text(reinterpret_cast<const char*>(good.data()), good.size());
    constexpr std::size_t EmptyPlaces = 3 * (4 + 4 * sizeof(char16_t) + 4);
    const SCharWeaponNames names = GetWeaponNameEntries(*FindCharInfo(u"CH001a"));
    const std::size_t namesSize = 8 + 2 * (names.byLevel->id.View().size() + names.byAbility->id.View().size());
    const std::size_t checkedAgain = text.find("ABLI");
    const std::size_t unchecked = checkedAgain - EmptyPlaces - namesSize;
    CDataChar block;
    for (std::size_t at = 0; at < good.size(); ++at) {
        std::vector<std::byte> bad = good;
        bad[at] ^= std::byte{0x41};
        const bool isRead = Succeeded(ReadRecord(block, bad));
        EXPECT_TRUE(!isRead || (unchecked <= at && at < checkedAgain)) << "byte " << at;
        EXPECT_TRUE(!isRead || !block.Characters().Characters()[0]->GetEquippedItem(0));
        bad.resize(at);
        EXPECT_TRUE(Failed(ReadRecord(block, bad))) << "cut at " << at;
    }
    EXPECT_EQ(ReadRecord(block, good), S_OK);
    EXPECT_EQ(WriteRecord(block), good);
}

TEST_F(GameData, AnImpossibleEnchantmentIsDamage) {
    GetSkillInfoCtrl().CreateSkill(u"FoundAlicia", 0)->data.enchantSlots[0] = 0x22000000;
    CDataChar block;
    EXPECT_EQ(ReadRecord(block, WriteRecord(Current())), E_BAD_CHUNK);
}

TEST_F(GameData, TheHeroinesLearnAndForget) {
    for (std::uint32_t number = 1; number <= 4; ++number) {
        CCharInfo& heroine = *Create(number);
        heroine.AddAbilityPoints(50);
        EXPECT_FALSE(HasUpgradableAbility(heroine));
        const auto ability =
            std::ranges::find_if(heroine.learning, [](auto& each) { return each.second.IsUnlocked(); });
        ASSERT_NE(ability, heroine.learning.end());
        EXPECT_FALSE(ability->second.flags & SAbilityLearning::New);
        const std::uint32_t before = ability->second.learnedLevel;
        SetAbilityLearned(ability->second, before + 1);
        const std::int32_t cost = GetAbilityLevelCost(ability->first, static_cast<int>(before));
        EXPECT_GE(SumAbilityCost(heroine, ability->first), cost);
        heroine.SpendAbilityPoints(cost);
        ASSERT_EQ(LearnAcquirableAbilities(heroine), S_OK);
        EXPECT_TRUE(HasUpgradableAbility(heroine));

        ASSERT_EQ(RefreshAbilityTreeState(heroine), S_OK);
        EXPECT_FALSE(HasUpgradableAbility(heroine));
        EXPECT_EQ(heroine.abilityPoints, heroine.abilityPointsTotal);
        EXPECT_TRUE(std::ranges::all_of(heroine.Slots(), &CCharSkillData::IsEmpty));
        EXPECT_NE(GetWeaponNameEntries(heroine).byAbility, nullptr);
    }
}

TEST_F(GameData, DropsLieInTheBag) {
    SDropBlock block{};
    SDropList drops;
    EXPECT_EQ(CreateDrops(block, DropPart::First, true, 0, drops), S_OK);
    block[0] = {u"FoundAlicia", 1000};
    block[5] = {u"藥水", -1000};
    block[6] = {u"港口戒指", 1000};
    block[7] = {u"燈室鑰匙", -1000};
    block[8] = {u"nothing we know", 1000};
    block[10] = {u"靈藥", 1};
    ASSERT_EQ(GetItemInfoCtrl().AddItemByName(u"藥水", false, 2, nullptr, BagContainer), S_OK);
    for (const std::size_t items : {3u, 2u}) {
        ASSERT_EQ(CreateDrops(block, DropPart::First, false, 0, drops), S_OK);
        ASSERT_EQ(drops.items.size(), items) << "of the key there is only one";
        EXPECT_TRUE(drops.items[1]->IsUnidentified());
        ASSERT_EQ(drops.skillItems.size(), 1u);
        EXPECT_EQ(drops.skillItems[0]->skill, drops.skills[0]);
    }
    EXPECT_EQ(drops.items[0]->count, 4);
    EXPECT_EQ(CreateDrops(block, DropPart::Second, true, 0, drops), S_OK);
    EXPECT_EQ(drops.items.size(), 1u);
    for (SSkillDefine& define : TheGameTables().skillDefines.Records()) {
        define.unjudgeIndex = 0;
    }
    EXPECT_EQ(CreateDrops(block, DropPart::First, false, 0, drops), S_OK);
    EXPECT_EQ(drops.skills.size(), 1u);
    EXPECT_TRUE(drops.skillItems.empty()) << "a known skill lies with the others";
}
