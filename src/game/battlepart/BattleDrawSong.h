// The song that a side sings, and its music.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleDrawSong(CTaskInfo& parent, std::int32_t side);
/// It ends.
void TCtrlChild_BattleSong_Switch(std::int32_t side, bool restoreMusic);
bool TCtrlChild_BattleSong_Exists(std::int32_t side);
/// The side sings no more; its display notices that.
void TCtrlChild_BattleSong_ClearSong(std::int32_t side);
