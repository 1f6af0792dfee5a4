#include "DungeonEncounters.h"

#include "DungeonData.h"
#include "DungeonFixture.h"
#include "partylist/StdPartyInfo.h"

namespace {

class DungeonEncounters : public DungeonFixture {
protected:
    void SetUp() override {
        DungeonFixture::SetUp();
        DungeonRecord().place = 1;
        m_dungeon.tables.bt.assign(11, {.weights = {9, 9, 9, 9}, .width = 3, .fakeOmen = 50, .shortcutWeight = 9});
        m_dungeon.tables.modes.assign(
            3, {.nextMode = {50, 0, 50, 0}, .nextModeAfterShortcut = {50, 0, 50, 0}, .noSeries = {80, 0, 80, 0}});
    }
    void TearDown() override {
        TheStdParty.Clear();
        DungeonFixture::TearDown();
    }

    void PutParties(const std::vector<SPartyAppearance>& parties) {
        Put("dc/groups.bin", parties);
        Put<SPartyAppearanceLV>("dc/levels.bin", {{u"L", {{{5, 4}, {3, 3}, {1, 1}, {1, 1}}}}});
        Put<SPartyElement>("dc/parties.bin", {});
        ASSERT_EQ(LoadDungeonPartyTables1(u"groups.bin", u"levels.bin", u"parties.bin"), S_OK);
    }

    SDungeonState m_dungeon{DungeonRecord()};
};

}  // namespace

TEST_F(DungeonEncounters, BonusBattlesComeAndGo) {
    int bonuses = 0, series = 0;
    m_dungeon.draws = SeededDraws(5);
    BTInit(m_dungeon);
    for (int battle = 0; battle < 20000; ++battle) {
        CDungeonSaveData& record = m_dungeon.record;
        bonuses += record.bt == 0 ? 1 : 0;
        record.isShortcut = battle % 7 == 0 ? 1 : 0;
        const std::int32_t before = record.bt;
        BTStep(m_dungeon);
        record.areaMode = m_dungeon.encounter.omen;
        ASSERT_TRUE(record.bt >= 0 && record.bt <= MostBT) << record.bt;
        ASSERT_TRUE(record.omenCountdown >= 0 && record.omenCountdown <= 4);
        ASSERT_EQ(record.lastBt, before);
        ASSERT_TRUE(before != 1 || m_dungeon.encounter.omen == 2) << "the last battle before it announces it";
        series += before == 0 && record.bt == 0 && record.isSeries ? 1 : 0;
    }
    EXPECT_GT(bonuses, 1000);
    EXPECT_GT(series, 100);
}

TEST_F(DungeonEncounters, PartiesComeByTypeFloorAndChance) {
    PutParties({{.groupName = u"never", .floorFrom = 1, .floorTo = 9, .groupType = 0, .appearChance = 0},
                {.groupName = u"deep", .floorFrom = 9, .floorTo = 5, .groupType = 0, .appearChance = 100},
                {.groupName = u"rare", .floorFrom = 1, .floorTo = 1, .groupType = 1, .appearChance = 1}});
    EXPECT_EQ(PartyAddSerch(m_dungeon, DungeonPartyType::Enemy), nullptr) << "only one without a chance";
    EXPECT_EQ(PartyAddSerch(m_dungeon, DungeonPartyType::Guardian), nullptr);
    const CDungeonParty rare = PartyAddSerch(m_dungeon, DungeonPartyType::RareEnemy);
    ASSERT_TRUE(rare);
    EXPECT_EQ(rare->groupName, u"rare");
    DungeonRecord().floor = 6;
    EXPECT_EQ(PartyAddSerch(m_dungeon, DungeonPartyType::Enemy)->groupName, u"deep");
    TheGameTables().parties.ReleaseAll();
    EXPECT_EQ(rare->groupName, u"rare") << "its own copy";
}

TEST_F(DungeonEncounters, ABattleGetsTheStrongestPartyThatItsStateAllows) {
    std::vector<SPartyAppearance> parties;
    std::vector<SPartyElement> members;
    for (const std::int32_t type : {0, 1, 3, 4}) {
        const std::u16string name = u"type " + std::u16string(1, static_cast<char16_t>(u'0' + type));
        parties.push_back({.groupName = name,
                           .floorFrom = 1,
                           .floorTo = 1,
                           .groupType = type,
                           .appearChance = 100,
                           .levelKey = u"L",
                           .battleFlags = 1,
                           .script = 7,
                           .music = 12});
        for (int i = 0; i < 4; ++i) {
            members.push_back({{}, name, 0, u"none"});
        }
    }
    Put("dc/groups.bin", parties);
    Put<SPartyAppearanceLV>("dc/levels.bin", {{u"L", {{{5, 4}, {3, 3}, {1, 1}, {1, 1}}}}});
    Put("dc/parties.bin", members);
    ASSERT_EQ(LoadDungeonPartyTables1(u"groups.bin", u"levels.bin", u"parties.bin"), S_OK);

    const struct {
        std::int32_t type, bt;
        bool isRareChange, isQuest;
        std::int32_t fought;
        bool isBoss, isMarked;
    } cases[] = {
        {0, 1, false, false, 0, false, false}, {0, 1, true, false, 1, false, true},
        {0, 0, true, false, 3, false, true},   {0, 0, true, true, 0, false, false},
        {0, 0, false, false, 0, false, false},  // there is no type 2
        {4, 1, true, false, 4, true, false},
    };
    for (const auto& row : cases) {
        DungeonRecord().bt = row.bt;
        DungeonRecord().luck = 2;
        DungeonRecord().areaMode = 2;
        SMazeObject object{.kind = row.isQuest ? MazeObjectKind::Quest : MazeObjectKind::Enemy};
        object.party = std::make_shared<SPartyAppearance>(parties[row.type == 4 ? 3 : 0]);
        ASSERT_TRUE(EnemyErase(m_dungeon, object));
        m_dungeon.encounter.isRareChange = row.isRareChange;
        CBattleParam battle;
        ASSERT_EQ(SetupBattle(m_dungeon, battle), S_OK);
        EXPECT_EQ(m_dungeon.encounter.party->groupType, row.fought);
        EXPECT_EQ(m_dungeon.encounter.isBoss, row.isBoss);
        EXPECT_EQ(battle.sides[1].marker, row.isMarked);
        EXPECT_EQ(battle.sides[1].aiScript, 7);
        EXPECT_EQ(battle.dropBonus, 20);
        EXPECT_TRUE(battle.restrictFlaggedSkills);
        EXPECT_EQ(battle.fieldIndex, 24);
        EXPECT_EQ(battle.commonScript, u"BtlCom");
        const bool keepsMusic = row.bt != 0 && !row.isBoss;
        EXPECT_EQ(battle.keepBgm, keepsMusic);
        EXPECT_EQ(battle.bgm, keepsMusic ? 37 : 12);
    }
    EXPECT_FALSE(EnemyErase(m_dungeon, {.kind = MazeObjectKind::Enemy}));
    CBattleParam battle;
    EXPECT_EQ(SetupBattle(m_dungeon, battle), E_FAIL);
}

TEST_F(DungeonEncounters, HealthIsThatOfWhoeverIsThere) {
    EXPECT_EQ(PartyHealthPercent(), 100) << "nobody";
    const SCharDefineData define{.number = 3};
    CCharInfo member;
    member.define = &define;
    member.status.maxHp = 200;
    member.hp = 50;
    TheStdParty.SetMember(2, &member);
    EXPECT_EQ(FindPartyMember(3), &member);
    EXPECT_EQ(FindPartyMember(1), nullptr);
    EXPECT_EQ(FindPartyMember(5), nullptr);
    EXPECT_EQ(PartyHealthPercent(), 25);
    member.status.maxHp = 0;
    EXPECT_EQ(PartyHealthPercent(), 0);
}

TEST_F(DungeonEncounters, TheAudienceGrowsWithTheOpenPartOfThePlace) {
    m_dungeon.tables.floors.assign(20,
                                   {.audienceShares = {10, 10, 10, 10}, .audienceTotal = 100, .audienceMaximum = 500});
    m_dungeon.tables.floors[19].audienceTotal = 300;
    CBattleParam battle;
    SetupAudience(m_dungeon, battle);
    EXPECT_EQ(battle.audience.total, 100);
    EXPECT_EQ(battle.audience.maximum, 500);
    EXPECT_EQ(battle.audience.shares, (AudienceShares{10, 10, 10, 10, 60}));
    DungeonRecord().openAreas[0] = 2;
    SetupAudience(m_dungeon, battle);
    EXPECT_EQ(battle.audience.total, 300);
    DungeonRecord().openAreas[0] = 3;
    SetupAudience(m_dungeon, battle);
    EXPECT_EQ(battle.audience.total, 300) << "no such row";
}
