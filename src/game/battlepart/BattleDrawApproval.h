// Two bars: how many percent of the audience are for each side, and how many people favour each heroine.
#pragma once

#include "battlecommon/BattleAudience.h"
#include "battlecommon/BattleTask.h"

HRESULT TMake_BtlDrawApproval(CTaskInfo& parent, POINT position);
HRESULT TCtrlChild_BattleApproval_SetPos(POINT position);
HRESULT TCtrlChild_BattleApproval_Animate(std::int32_t from, std::int32_t to);
HRESULT TCtrlChild_BattleApproval_Show(bool show, bool animate);
void TCtrlChild_BattleApproval_End();
HRESULT TMake_BattleAudience(CTaskInfo& parent, POINT position);
HRESULT TCtrlChild_BattleAudience_SetPos(POINT position);
HRESULT TCtrlChild_BattleAudience_Animate(const AudienceShares& from, const AudienceShares& to, bool atOnce = false);
HRESULT TCtrlChild_BattleAudience_Show(bool show, bool animate);
void TCtrlChild_BattleAudience_End();
