// A label of a character's script that runs beside the battle.
#pragma once

#include "battlecommon/BattleTask.h"

/// In place of one that still runs, which goes on if the character has no such label.
HRESULT TMake_CharScript(CTaskInfo& parent, CBattleChar& character, std::u16string_view label);
bool TCtrlChild_CharScript_IsDone();
