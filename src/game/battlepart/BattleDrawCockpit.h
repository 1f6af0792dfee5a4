// What is known of a side: its front character large, those behind it in panels.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BtlDrawCockpit(CTaskInfo& parent, std::int32_t side, bool single);
/// -1 for none.
HRESULT TCtrlChild_BattleCockpit_SetFrontSlot(std::int32_t side, std::int32_t slot, bool animate);
HRESULT TCtrlChild_BattleCockpit_ShowBackyard(std::int32_t side, bool show, bool animate);
HRESULT TCtrlChild_BattleCockpit_Show(std::int32_t side, bool show, bool animate);
/// What a hit will take.
HRESULT TCtrlChild_BattleCockpit_AnimateSub(std::int32_t side, std::int32_t slot, std::int32_t amount);
/// What it has taken.
HRESULT TCtrlChild_BattleCockpit_AnimateHp(std::int32_t side, std::int32_t slot, std::int32_t amount);
void TCtrlChild_BattleCockpit_Refresh(std::int32_t side);
void TCtrlChild_BattleCockpit_End(std::int32_t side);
