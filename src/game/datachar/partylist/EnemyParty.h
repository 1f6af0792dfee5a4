// Enemies for a battle, and what they leave behind.
#pragma once

#include <array>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "partylist/PartyTables.h"

class CCharInfo;
class CItemInfo;
class CSkillInfo;

// The dungeon's enemies: 1 those of the floors, 2 those of quests.
HRESULT LoadDungeonPartyTables1(std::u16string_view groups, std::u16string_view levels, std::u16string_view parties);
HRESULT LoadDungeonPartyTables2(std::u16string_view groups, std::u16string_view levels, std::u16string_view parties);

// Null for an unknown group. `special`: from the tables of quests' enemies.
const SPartyAppearance* FindAdvPartyAppearance(std::u16string_view group);
const SPartyAppearance* FindDungeonPartyAppearance(bool special, std::u16string_view group);
std::span<const SPartyAppearance* const> GetDungeonPartyAppearanceInfo(bool special);

using PartyLevels = std::array<int, 4>;
using PartyMembers = std::array<CCharInfo*, 4>;
// The caller deletes the members, also those that were made before a failure. Places without one are null.
/// In the story's battles a level of 0 leaves a member out.
HRESULT CreateAdvParty(std::u16string_view party, const PartyLevels& levels, PartyMembers& members);
HRESULT CreateDungeonParty(bool special, std::u16string_view party, const PartyLevels& levels, PartyMembers& members);

/// Each victory rolls the first part of a group's drops, and one with an extra drop (`secondDrops`) the second, too.
enum class DropPart { First, Second };

/// What a party has got. The stacks lie in the bag; they stay as long as they are held here.
struct SDropList {
    std::vector<std::shared_ptr<CItemInfo>> items;
    std::vector<std::shared_ptr<CItemInfo>> skillItems;  ///< Items that stand for skills.
    std::vector<CSkillInfo*> skills;
};

bool HasDropEntries(const SDropBlock& block, DropPart part);
/// `bonus` adds to each chance, in thousandths. S_FALSE when something could drop, but didn't; with `untilSomething` it
/// rolls on. Afterwards equal stacks of the bag are merged: call FollowDrops for lists from earlier calls.
HRESULT CreateDrops(const SDropBlock& block, DropPart part, bool untilSomething, int bonus, SDropList& drops);
/// Replaces stacks that were merged into others by these.
void FollowDrops(SDropList& drops);
