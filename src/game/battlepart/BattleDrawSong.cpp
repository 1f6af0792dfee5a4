#include "BattleDrawSong.h"

// The display is still to come: it counts as shown and gone.

HRESULT TMake_BattleDrawSong(CTaskInfo& /*parent*/, std::int32_t /*side*/) {
    return S_OK;
}

void TCtrlChild_BattleSong_Switch(std::int32_t /*side*/, bool /*restoreMusic*/) {}

bool TCtrlChild_BattleSong_Exists(std::int32_t /*side*/) {
    return false;
}

void TCtrlChild_BattleSong_ClearSong(std::int32_t /*side*/) {}
