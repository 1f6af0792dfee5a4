// The question who reacts to an action. Each reaction is told to the battle with BattleEvent::Reaction, and the slot is
// empty afterwards.
#pragma once

#include "battlecommon/BattleCharState.h"
#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleInterruptChkTask(CTaskInfo& parent, ReactionKind window);
/// Whether anybody could react now.
bool BattleHasReactionCandidates(ReactionKind window);
