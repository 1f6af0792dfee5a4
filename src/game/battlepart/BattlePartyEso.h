// PartyESO: those who fight, as they stand about while nobody acts. CharESO: cut-ins over the whole picture.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleCharESODraw(CTaskInfo& parent);
/// `from` and `to`: words that change in the names of the animation's pictures and sounds (EsoNameChange.h).
HRESULT TCtrlChild_BattleCharESO_Play(std::u16string_view file, std::u16string_view layer,
                                      std::u16string_view from = {}, std::u16string_view to = {});
bool TCtrlChild_BattleCharESO_IsIdle();
void TCtrlChild_BattleCharESO_Stop();
void TCtrlChild_BattleCharESO_Reset();
void TCtrlChild_BattleCharESO_End();
HRESULT TMake_BattleDrawPartyESO(CTaskInfo& parent, std::int32_t side);
bool TCtrlChild_BattlePartyESO_IsReady();
/// After a change of the line-up.
void TCtrlChild_BattlePartyESO_Refresh();
