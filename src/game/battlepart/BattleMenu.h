// The command menu, in which the player chooses for a side.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleMenuTask(CTaskInfo& parent);
/// The battle's answer to BattleEvent::MenuOpened and MenuClosed. The menu waits for it, and then goes on or closes.
HRESULT TCtrlChild_BattleMenu_NextProcess(bool close);
/// The same for CommandOpened and CommandClosed.
HRESULT TCtrlChild_BattleMenu_CommandNextProcess(bool close);
void TCtrlChild_BattleMenu_End();
bool TCtrlChild_BattleMenu_IsClosed();
