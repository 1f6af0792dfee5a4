// The song that a side sings, and its music.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleDrawSong(CTaskInfo& parent, std::int32_t side);
/// Ends the song at once. `restoreMusic`: the music is again the other side's song, or the battle's own.
void TCtrlChild_BattleSong_Switch(std::int32_t side, bool restoreMusic);
bool TCtrlChild_BattleSong_Exists(std::int32_t side);
/// The side sings no more. Its display notices that, fades out and restores the music.
void TCtrlChild_BattleSong_ClearSong(std::int32_t side);
