// Names and HP of a side: one character large, the others in small panels.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BtlDrawCockpit(CTaskInfo& parent, std::int32_t side, bool single);
/// Who is shown large, wherever he stands. -1 for nobody.
HRESULT TCtrlChild_BattleCockpit_SetFrontSlot(std::int32_t side, std::int32_t slot, bool animate);
HRESULT TCtrlChild_BattleCockpit_ShowBackyard(std::int32_t side, bool show, bool animate);
HRESULT TCtrlChild_BattleCockpit_Show(std::int32_t side, bool show, bool animate);
/// Previews what a hit will take from the one who is shown large.
HRESULT TCtrlChild_BattleCockpit_AnimateSub(std::int32_t side, std::int32_t slot, std::int32_t amount);
/// The bar follows what a hit has taken already. An `amount` below 0 was healed.
HRESULT TCtrlChild_BattleCockpit_AnimateHp(std::int32_t side, std::int32_t slot, std::int32_t amount);
/// Before the next action: previews of the last one are forgotten.
void TCtrlChild_BattleCockpit_Refresh(std::int32_t side);
void TCtrlChild_BattleCockpit_End(std::int32_t side);
