#include "DungeonEncounters.h"

#include <algorithm>

#include "DataChar.h"
#include "DungeonData.h"
#include "DungeonFloors.h"
#include "DungeonVariables.h"
#include "partylist/StdPartyInfo.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t QuestTables = 5;  // where the names of other tables have the place's number

std::int32_t BlockOf(std::int32_t floor) {
    return (floor - 1) / CDungeonSaveData::FloorsOfAnArea + 1;
}

CDungeonParty CopyOf(const SPartyAppearance* party) {
    return party ? std::make_shared<const SPartyAppearance>(*party) : nullptr;
}

bool ComesOn(const SPartyAppearance& party, std::int32_t floor) {
    const auto [low, high] = std::minmax(party.floorFrom, party.floorTo);
    return low <= floor && floor <= high;
}

std::vector<const SPartyAppearance*> FindCandidates(DungeonPartyType type, std::int32_t floor) {
    bool isKnown = false;
    std::vector<const SPartyAppearance*> candidates;
    for (const SPartyAppearance* const party : GetDungeonPartyAppearanceInfo(false)) {
        if (party->groupType == static_cast<std::int32_t>(type)) {
            isKnown = true;
            if (ComesOn(*party, floor)) {
                candidates.push_back(party);
            }
        }
    }
    if (std::ranges::none_of(candidates, [](const SPartyAppearance* party) { return party->appearChance > 0; })) {
        candidates.clear();
    }
    if (!isKnown) {
        LogPrint(Here(), LogType::Error, u" PartyAddSerch : 不是指定種類的族群 type = %d", type);
    } else if (candidates.empty()) {
        LogPrint(Here(), LogType::Error, u" PartyAddSerch : 指定した種類のパーティがこの樓層では出ません type = %d",
                 type);
    }
    return candidates;
}

void AddQuestObject(CMaze& maze, SMazeObject object, const CDraws& draws) {
    object.kind = object.shownKind = MazeObjectKind::Quest;
    if (SMazeObject* const added = maze.objects.Append(object); added && !maze.PlaceObject(*added, draws)) {
        maze.objects.Of(MazeObjectKind::Quest).pop_back();
    }
}

void AddQuestObjects(SDungeonState& dungeon) {
    CMaze& maze = dungeon.floor.maze;
    for (const std::u16string& name : dungeon.encounter.questEnemies.Take()) {
        const SPartyAppearance* const special = FindDungeonPartyAppearance(true, name);
        const SPartyAppearance* const party = special ? special : FindDungeonPartyAppearance(false, name);
        if (!party) {
            LogPrint(Here(), LogType::Error, u" SetFloorObjectNakami : QUEST用パーティ作成で空 name = %s", name);
            continue;
        }
        AddQuestObject(maze, {.isSpecialParty = special != nullptr, .party = CopyOf(party)}, dungeon.draws);
    }
    for (const std::u16string& name : dungeon.encounter.questItems.Take()) {
        AddQuestObject(maze, {.item = name}, dungeon.draws);
    }
}

/// Whether the guardian is a strong one: three rows of the contents say how often.
bool PicksStrongGuardian(const SDungeonState& dungeon) {
    constexpr int FirstRow = 100, Rows = 3;
    const SEnemyChoiceTable* const row = FindContents(dungeon.tables.contents, FirstRow + dungeon.draws() % Rows);
    return dungeon.draws() % Percent < (row ? row->stairsShown.back() : 0);
}

void SetGuardian(SDungeonState& dungeon) {
    for (SMazeObject& stairs : dungeon.floor.maze.objects.Of(MazeObjectKind::Stairs)) {
        stairs.isMissionGuardian = IsMissionFloor(dungeon.record);
        stairs.party = PartyAddSerch(dungeon, stairs.isMissionGuardian       ? DungeonPartyType::MissionGuardian
                                              : PicksStrongGuardian(dungeon) ? DungeonPartyType::StrongGuardian
                                                                             : DungeonPartyType::Guardian);
    }
}

/// Gives each enemy of that kind its party. Those for which there is none are removed.
void CreateEnemies(SDungeonState& dungeon, MazeObjectKind kind) {
    CMaze& maze = dungeon.floor.maze;
    maze.objects.Keep(kind, [&](SMazeObject& object) {
        const bool hasParty = CreateEnemyNakami(dungeon, object);
        if (!hasParty) {
            maze.ClearObject(object.cell, kind);
        }
        return hasParty;
    });
}

/// Another party takes the place of this one, if there is one.
void Replace(const SDungeonState& dungeon, CDungeonParty& party,
             std::initializer_list<std::pair<DungeonPartyType, DungeonPartyType>> successors) {
    for (const auto& [from, to] : successors) {
        if (party->groupType == static_cast<std::int32_t>(from)) {
            const CDungeonParty successor = PartyAddSerch(dungeon, to);
            party = successor ? successor : party;
            return;
        }
    }
}

void MakeStronger(const SDungeonState& dungeon, CDungeonParty& party) {
    using enum DungeonPartyType;
    if (dungeon.encounter.isRareChange) {
        Replace(dungeon, party, {{Enemy, RareEnemy}, {Guardian, StrongGuardian}});
    }
    if (dungeon.record.bt == 0) {
        Replace(dungeon, party,
                {{Enemy, BonusEnemy},
                 {RareEnemy, BonusRareEnemy},
                 {Guardian, BonusGuardian},
                 {StrongGuardian, BonusStrongGuardian}});
    }
}

PartyLevels PickLevels(const SPartyAppearance& party, const CDraws& draws) {
    PartyLevels levels{};
    for (std::size_t i = 0; i < levels.size(); ++i) {
        const auto [low, high] = std::minmax(party.levels.members[i].minLevel, party.levels.members[i].maxLevel);
        levels[i] = low == high ? low : RandRange(draws, low, high + 1);
    }
    return levels;
}

HRESULT AddMembers(SDungeonState& dungeon, const SPartyAppearance& party, CBattleParam& battle) {
    PartyMembers enemies{};
    const bool isSpecial = dungeon.encounter.isQuest && dungeon.encounter.isSpecialParty;
    if (const HRESULT hr = CreateDungeonParty(isSpecial, party.groupName, PickLevels(party, dungeon.draws), enemies);
        Failed(hr)) {
        std::ranges::for_each(enemies, DeleteCharInfo);
        return LogHr(hr);
    }
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        TRY(battle.SetMember(1, slot, enemies[static_cast<std::size_t>(slot)]));
    }
    return S_OK;
}

void SetMusic(const SDungeonState& dungeon, const SPartyAppearance& party, CBattleParam& battle) {
    constexpr std::int32_t OmenMusic = 37;
    battle.keepBgm = dungeon.record.areaMode != 0 && dungeon.record.bt != 0 && !dungeon.encounter.isBoss;
    battle.bgm = battle.keepBgm ? OmenMusic : party.music;
}

const SEnemyDungeonTable* FindAudience(const SDungeonState& dungeon) {
    return RowAt(dungeon.tables.floors, std::max(dungeon.record.GetOpenFloor(dungeon.record.place), 1) - 1);
}

constexpr std::int16_t LeastAudience = 50;

/// A bonus battle comes nearer, and something may announce it.
void AnnounceBonus(SDungeonState& dungeon) {
    constexpr int Near = 4, OmenChance = 91, OmenSteps = 4, FakeOmenSteps = 3;
    CDungeonSaveData& record = dungeon.record;
    std::int32_t& omen = dungeon.encounter.omen;
    if (record.bt < Near) {
        if (record.areaMode == 1 || dungeon.draws() % Percent < OmenChance || record.bt == 1) {
            omen = 2;
            record.omenCountdown = OmenSteps;
        }
        record.omenCountdown = std::max(record.omenCountdown, 1) - 1;
    } else if (ChoiceFakeZentyou(dungeon.tables.bt, record.bt, dungeon.draws)) {
        omen = 1;
        record.omenCountdown = FakeOmenSteps;
    } else if (record.areaMode == 1) {
        record.omenCountdown = std::max(record.omenCountdown, 1) - 1;
        omen = record.omenCountdown == 0 ? 0 : omen;
    }
}

void CountDown(SDungeonState& dungeon) {
    CDungeonSaveData& record = dungeon.record;
    dungeon.encounter.isShortcut = record.isShortcut != 0;
    if (!record.isShortcut) {
        record.bt = std::clamp(record.bt, 1, MostBT + 1) - 1;
        return;
    }
    record.btMode = ChoiceTansyukuNextMode(dungeon.tables.modes, record.setting, record.btMode, dungeon.draws);
    record.bt = std::min(record.bt, ChoiceBT(dungeon.tables.bt, BTColumnShortcut, dungeon.draws));
}

/// After a bonus battle: when the next one comes.
void BeginPeriod(SDungeonState& dungeon) {
    CDungeonSaveData& record = dungeon.record;
    const CModeTable& modes = dungeon.tables.modes;
    dungeon.encounter.isShortcut = false;
    record.btMode = ChoiceNextMode(modes, record.setting, record.btMode, dungeon.draws);
    record.isSeries = Choice1BRen(modes, record.setting, record.btMode, dungeon.draws) ? 1 : 0;
    dungeon.encounter.omen = record.isSeries ? 2 : 0;
    record.omenCountdown = record.isSeries ? 1 : 0;
    if (!record.isSeries) {
        record.bt = ChoiceBT(dungeon.tables.bt, record.btMode == 1 ? BTColumnMode1 : record.setting, dungeon.draws);
    }
}

}  // namespace

bool IsMissionFloor(const CDungeonSaveData& record) {
    return DungeonGetVariable(DungeonVariable::MissionExecNo) != 0 &&
           DungeonGetVariable(DungeonVariable::MissionPlace) == record.place &&
           DungeonGetVariable(DungeonVariable::MissionBlock) == BlockOf(record.floor);
}

HRESULT CQuestQueue::Add(std::u16string_view name) {
    if (name.size() > NameLimit || m_names.size() >= Capacity) {
        LogFail(E_INVALIDARG);
        return S_FALSE;
    }
    m_names.emplace_back(name);
    return S_OK;
}

HRESULT LoadFloorPartyTables(const CDungeonSaveData& record) {
    constexpr std::int32_t LastBlock = 10;
    if (record.floor < 1 || record.floor > CDungeonSaveData::FloorCount) {
        return ReportDungeonData(E_INVALIDARG);
    }
    const std::int32_t block = std::min(LastBlock, BlockOf(record.floor));
    const auto name = [&](const char16_t* prefix) { return Format(u"%s%02d_%03d.bin", prefix, record.place, block); };
    TRY(ReportDungeonData(LoadDungeonPartyTables1(name(u"DNGApp"), name(u"DNGAppLV"), name(u"DNGPList"))));
    return ReportDungeonData(LoadEnchantTables(Format(u"EnchantTable%02d_S.bin", block), u"EnchantProb01_S.bin",
                                               Format(u"EnchantTable%02d_I.bin", block), u"EnchantProb01_I.bin"));
}

HRESULT LoadQuestPartyTables() {
    const auto name = [](const char16_t* prefix) { return Format(u"%s%02d.bin", prefix, QuestTables); };
    return ReportDungeonData(LoadDungeonPartyTables2(name(u"DNGApp"), name(u"DNGAppLV"), name(u"DNGPList")));
}

CDungeonParty PartyAddSerch(const SDungeonState& dungeon, DungeonPartyType type) {
    const std::vector<const SPartyAppearance*> candidates = FindCandidates(type, dungeon.record.floor);
    while (!candidates.empty()) {
        for (const SPartyAppearance* const party : candidates) {
            if (dungeon.draws() % Percent < party->appearChance) {
                return CopyOf(party);
            }
        }
    }
    return nullptr;
}

void SetFloorObjectNakami(SDungeonState& dungeon) {
    AddQuestObjects(dungeon);
    if (IsBossFloor(dungeon.record.floor)) {
        SetGuardian(dungeon);
    }
    CreateEnemies(dungeon, MazeObjectKind::Enemy);
    CreateEnemies(dungeon, MazeObjectKind::RareEnemy);
}

bool CreateEnemyNakami(const SDungeonState& dungeon, SMazeObject& object) {
    if (object.kind != MazeObjectKind::Enemy && object.kind != MazeObjectKind::RareEnemy) {
        LogPrint(Here(), LogType::Error, u" CreateEnemyNakami : 不是指定敵人 type = %d", object.kind);
        return false;
    }
    const DungeonPartyType type =
        object.kind == MazeObjectKind::Enemy ? DungeonPartyType::Enemy : DungeonPartyType::RareEnemy;
    object.party = PartyAddSerch(dungeon, type);
    if (!object.party) {
        LogPrint(Here(), LogType::Error, u" SetFloorObjectNakami : 通常族群作成空 type = %d", type);
    }
    return object.party != nullptr;
}

bool EnemyErase(SDungeonState& dungeon, const SMazeObject& object) {
    SDungeonEncounter& encounter = dungeon.encounter;
    encounter.party = object.party;
    encounter.isSpecialParty = object.isSpecialParty;
    encounter.isQuest = object.kind == MazeObjectKind::Quest;
    encounter.isMissionGuardian = object.isMissionGuardian;
    const bool isEnemy = object.kind == MazeObjectKind::Enemy || object.kind == MazeObjectKind::RareEnemy;
    if (isEnemy && !object.party) {
        LogPrint(Here(), LogType::Error, u" EnemyErase : 族群是空的 type = %d", object.kind);
    }
    return object.party != nullptr;
}

HRESULT SetupBattle(SDungeonState& dungeon, CBattleParam& battle) {
    constexpr std::int32_t Mode = 2, FirstField = 24, LuckBonus = 10, ExtraMapBonus = 50;
    SDungeonEncounter& encounter = dungeon.encounter;
    battle.Clear();
    if (!encounter.party) {
        return LogFail(E_FAIL);
    }
    if (!encounter.isQuest) {
        MakeStronger(dungeon, encounter.party);
    }
    const SPartyAppearance& party = *encounter.party;
    const auto type = static_cast<DungeonPartyType>(party.groupType);
    using enum DungeonPartyType;
    encounter.isBoss = type >= Guardian && type <= BonusStrongGuardian;
    const bool isMarked =
        type == RareEnemy || type == BonusRareEnemy || type == StrongGuardian || type == BonusStrongGuardian;
    TRY(AddMembers(dungeon, party, battle));

    battle.dropBonus = LuckBonus * dungeon.record.luck + (dungeon.floor.isExtra ? ExtraMapBonus : 0);
    battle.restrictFlaggedSkills = (party.battleFlags & 1) != 0;
    battle.SetDropTable(&party.drops);
    battle.secondDrops = encounter.hasExtraDrop;
    battle.SetCommonScript(u"BtlCom");
    battle.SetOptionWord(0);
    TRY(battle.SetMode(Mode, -1));
    battle.SetPhaseLimit(-1);
    TRY(battle.SetInitiative(static_cast<std::int32_t>(BattleInitiative::Player)));
    TRY(battle.SetField(FirstField + dungeon.record.place - 1));
    TRY(battle.SetSideAi(0, false, 0, false));
    TRY(battle.SetSideAi(1, false, party.script, isMarked));
    SetMusic(dungeon, party, battle);
    return S_OK;
}

void SetupAudience(const SDungeonState& dungeon, CBattleParam& battle, const AudienceShares* shares) {
    const SEnemyDungeonTable* const row = FindAudience(dungeon);
    if (!row) {
        LogFail(E_FAIL);
        return;
    }
    AudienceShares own{};
    std::ranges::transform(row->audienceShares, own.begin(),
                           [](std::int32_t share) { return static_cast<std::int16_t>(share); });
    battle.SetupAudience(LeastAudience, static_cast<std::int16_t>(row->audienceMaximum),
                         static_cast<std::int16_t>(row->audienceTotal), shares ? shares : &own);
}

void SetAudienceRange(const SDungeonState& dungeon, CBattleParam& battle) {
    if (const SEnemyDungeonTable* const row = FindAudience(dungeon)) {
        battle.audience.SetRange(LeastAudience, static_cast<std::int16_t>(row->audienceMaximum), -1);
    }
}

void BTInit(SDungeonState& dungeon) {
    CDungeonSaveData& record = dungeon.record;
    record.bt = record.lastBt = ChoiceBT(dungeon.tables.bt, record.setting, dungeon.draws);
}

void BTStep(SDungeonState& dungeon) {
    dungeon.record.lastBt = dungeon.record.bt;
    if (dungeon.record.bt != 0) {
        AnnounceBonus(dungeon);
        CountDown(dungeon);
    } else {
        BeginPeriod(dungeon);
    }
}

CCharInfo* FindPartyMember(std::int32_t number) {
    if (number < 1 || number > SCharDefineData::Heroines) {
        LogHr(E_FAIL);
        return nullptr;
    }
    const auto& members = TheStdParty.Members();
    const auto found = std::ranges::find_if(members, [number](const CCharInfo* member) {
        return member && member->define && member->define->number == number;
    });
    return found == members.end() ? nullptr : *found;
}

std::int32_t PartyHealthPercent() {
    double sum = 0;
    int count = 0;
    for (std::int32_t number = 1; number <= SCharDefineData::Heroines; ++number) {
        if (const CCharInfo* const member = FindPartyMember(number)) {
            const std::int32_t most = member->GetMaxHp();
            sum += most > 0 ? static_cast<double>(member->GetHp()) / most : 0;
            ++count;
        }
    }
    return count == 0 ? Percent : static_cast<std::int32_t>(sum / count * Percent);
}
