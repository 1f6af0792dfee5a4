// What scripts do with the dungeon while the party is in it. Without a running dungeon nothing happens.
#pragma once

#include <cstdint>
#include <string_view>

#include "tasksystem/TaskInfo.h"

/// Of the character with that number, from 1 to 4; 0 asks for the lowest of all. 0 for one who isn't in the party, 99 for
/// a number that nobody has.
std::int32_t DungeonGetCharaLevel(std::int32_t number);

/// What the party talks about now, from one of five tables; 0 at the beginning of a visit.
std::int32_t DungeonChoiceTalk(CTaskInfo* dungeon, std::int32_t table);
void DungeonReturnToSurface(CTaskInfo* dungeon);
/// The message window comes, if it isn't there.
void DungeonTalkOpen(CTaskInfo* dungeon);
/// Shown when the next floor stands.
void DungeonSetMessage(CTaskInfo* dungeon, std::u16string_view text);

// The next floor gets them, by a chance in percent, while scripts can add to it. False when it doesn't.
bool DungeonAddQuestParty(CTaskInfo* dungeon, std::u16string_view name, std::int32_t chance);
bool DungeonAddQuestItem(CTaskInfo* dungeon, std::u16string_view name, std::int32_t chance);
