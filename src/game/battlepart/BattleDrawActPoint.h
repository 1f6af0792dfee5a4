// The Active Points of each side.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_ActPointName(CTaskInfo& parent, std::int32_t side, POINT offset = {});
HRESULT TCtrlChild_BattleActPoint_SetLayout(std::int32_t side, POINT offset, std::int32_t layout);
HRESULT TCtrlChild_BattleActPoint_Show(std::int32_t side, bool show, bool animate);
void TCtrlChild_BattleActPoint_End(std::int32_t side);
/// The points that a character will use.
HRESULT TCtrlChild_BattleActPoint_Reserve(std::int32_t side, const CBattleChar& character);
/// They are used.
HRESULT TCtrlChild_BattleActPoint_Play(std::int32_t side, const CBattleChar& character, bool slow);
