// What is shown when a battle begins: its banner, and what a victory asks for.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleStartString(CTaskInfo& parent);
void TCtrlChild_BattleStartString_Play();
bool TCtrlChild_BattleStartString_IsActive();
HRESULT TMake_VictoryCondition(CTaskInfo& parent);
HRESULT TCtrlChild_BattleVictoryCondition_Play();
