// Whom the party meets, and how the battles add up. Every so many battles comes a bonus battle, which omens announce;
// after it the count begins anew, or another one follows at once.
#pragma once

#include <optional>

#include "DungeonState.h"
#include "battlecommon/BattleParam.h"

enum class DungeonPartyType : std::int32_t {
    Enemy = 0,
    RareEnemy = 1,
    BonusEnemy = 2,
    BonusRareEnemy = 3,
    Guardian = 4,
    BonusGuardian = 5,
    StrongGuardian = 6,
    BonusStrongGuardian = 7,
    MissionGuardian = 8,
};

/// Whether the story's mission leads to the area that this floor belongs to.
bool IsMissionFloor(const CDungeonSaveData& record);

/// The enemies of the floor, and the enchantments of what is found there. After a failure there are no enemies at all.
HRESULT LoadFloorPartyTables(const CDungeonSaveData& record);
/// The enemies of quests, once for each visit.
HRESULT LoadQuestPartyTables();

using CDungeonParty = std::shared_ptr<const SPartyAppearance>;
/// Draws a party of that type that comes on this floor; null when there is none.
CDungeonParty PartyAddSerch(const SDungeonState& dungeon, DungeonPartyType type);

/// Gives a party to all enemies and guardians of a new floor, and removes enemies for which there is none. Adds what
/// quests want there.
void SetFloorObjectNakami(SDungeonState& dungeon);
/// False when there is no party for it.
bool CreateEnemyNakami(const SDungeonState& dungeon, SMazeObject& object);
/// The party has touched an object: its enemies are those of the coming battle. False when it has none.
bool EnemyErase(SDungeonState& dungeon, const SMazeObject& object);

/// The coming battle, with its enemies made. They are the caller's, to be deleted after it. The party isn't in it yet.
HRESULT SetupBattle(SDungeonState& dungeon, CBattleParam& battle);
/// The audience of the deepest floor that is open, or these `shares` of it.
void SetupAudience(const SDungeonState& dungeon, CBattleParam& battle, const AudienceShares* shares = nullptr);
/// Only how many there can be.
void SetAudienceRange(const SDungeonState& dungeon, CBattleParam& battle);

void BTInit(SDungeonState& dungeon);
/// After a battle that was won.
void BTStep(SDungeonState& dungeon);

/// Characters count from 1 to 4. Null for one who isn't in the party.
CCharInfo* FindPartyMember(std::int32_t number);
/// The average of its members; 100 without any.
std::int32_t PartyHealthPercent();
