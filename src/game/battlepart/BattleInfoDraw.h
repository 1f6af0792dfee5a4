// A line of text in a window of its own.
#pragma once

#include "battlecommon/BattleTask.h"

struct SBattleInfo {
    std::u16string_view text;
    std::int32_t fontSize = 20;
    std::uint32_t milliseconds = 0;  ///< How long it stays; 0 until it is closed.
    std::int32_t centerX = 400;
    std::int32_t top = 5;
};

HRESULT TMake_BattleInfoDraw(CTaskInfo& parent, BattleSlot slot, const SBattleInfo& info);
void TCtrlChild_BattleInfo_Close(BattleSlot slot, bool animate);
