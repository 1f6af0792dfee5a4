// The story's variables by which scripts and the dungeon tell each other things. One that the story doesn't declare
// reads as 0 and can't be written; the log says so.
#pragma once

#include <cstdint>
#include <string_view>

namespace DungeonVariable {
// What the story asks for. 0 leaves place and setting as they are. The player chooses a floor if `FloorSelect` is 1.
inline constexpr std::u16string_view Place = u"nDungeonPlace", Setting = u"nDungeonSetting";
inline constexpr std::u16string_view FloorSelect = u"nDungeonFloorSelect";
/// Not 0 for a first visit: it begins on a floor of its own, and is short. A lost fight costs nothing then, except with
/// `FightsCount`.
inline constexpr std::u16string_view Tutorial = u"nDungeonTutorial";
inline constexpr std::int32_t FightsCount = 2;
// Quests.
inline constexpr std::u16string_view QuestIndex = u"nDungeonQuestIndex", QuestNo = u"nDungeonQuestNo";
inline constexpr std::u16string_view MissionExecNo = u"nDungeonMissionExecNo", MissionPlace = u"nDungeonMissionPlace",
                                     MissionBlock = u"nDungeonMissionBlock", MissionEndNo = u"nDungeonMissionEndNo";
// What happened.
inline constexpr std::u16string_view MapMessageQuestNo = u"nDungeonMapMessageQuestNo",
                                     MapMessageNo = u"nDungeonMapMessageNo";
/// 1 when the party has touched a quest's object that holds no item ("none"). The script "QuestExec" runs next, and has
/// to set it back.
inline constexpr std::u16string_view QuestMessageReq = u"nDungeonQuestMessageReq";
inline constexpr std::u16string_view AllDead = u"nDungeonAllDead";
}  // namespace DungeonVariable

std::int32_t DungeonGetVariable(std::u16string_view name);
void DungeonSetVariable(std::u16string_view name, std::int32_t value);

// Variables of an active quest. Its slot counts from 0.
void DungeonSetQuestNoVar(std::int32_t slot, std::int32_t value);
void DungeonSetQuestProgressVar(std::int32_t slot, std::int32_t value);
std::int32_t DungeonGetQuestProgressVar(std::int32_t slot);
