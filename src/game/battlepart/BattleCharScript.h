// A label of a character's script that runs while the battle goes on, mostly to say something.
#pragma once

#include "battlecommon/BattleTask.h"

/// Replaces a label that still runs. Nothing happens when the character's script doesn't have `label`.
HRESULT TMake_CharScript(CTaskInfo& parent, CBattleChar& character, std::u16string_view label);
bool TCtrlChild_CharScript_IsDone();
