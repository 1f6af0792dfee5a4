// The display of each side's Active Points (BattleApPool.h).
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_ActPointName(CTaskInfo& parent, std::int32_t side, POINT offset = {});
/// `layout`: 0 among the other displays, 1 alone and wide, while orders are given.
HRESULT TCtrlChild_BattleActPoint_SetLayout(std::int32_t side, POINT offset, std::int32_t layout);
HRESULT TCtrlChild_BattleActPoint_Show(std::int32_t side, bool show, bool animate);
void TCtrlChild_BattleActPoint_End(std::int32_t side);
/// The points that are reserved for the character appear in their places.
HRESULT TCtrlChild_BattleActPoint_Reserve(std::int32_t side, const CBattleChar& character);
/// They grow and fade away: slowly when they are used, fast when the player takes an order back.
HRESULT TCtrlChild_BattleActPoint_Play(std::int32_t side, const CBattleChar& character, bool slow);
