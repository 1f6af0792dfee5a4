// What scripts do with the dungeon while the party is in it. Without a running dungeon nothing happens.
#pragma once

#include <cstdint>
#include <string_view>

#include "tasksystem/TaskInfo.h"

/// The level of the character with that number, from 1 to 4; for the number 0, the lowest level in the party. Returns 0
/// for a character who isn't in the party, and 99 for a number that nobody has.
std::int32_t DungeonGetCharaLevel(std::int32_t number);

/// What the party talks about now, from one of five tables; 0 at the beginning of a visit.
std::int32_t DungeonChoiceTalk(CTaskInfo* dungeon, std::int32_t table);
void DungeonReturnToSurface(CTaskInfo* dungeon);
/// The message window comes, if it isn't there.
void DungeonTalkOpen(CTaskInfo* dungeon);
/// A message box shows it once the quests' script has run and the floor is seen.
void DungeonSetMessage(CTaskInfo* dungeon, std::u16string_view text);

// Add something to the floor that is about to be built, with a chance in percent. False when chance decides against it,
// and always while no floor is about to be built.
bool DungeonAddQuestParty(CTaskInfo* dungeon, std::u16string_view name, std::int32_t chance);
bool DungeonAddQuestItem(CTaskInfo* dungeon, std::u16string_view name, std::int32_t chance);
