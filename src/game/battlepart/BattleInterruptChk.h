// The question who reacts to an action. In the end it sends BattleEvent::Reaction for each one who will, and leaves
// BattleSlot::Interrupt empty.
#pragma once

#include "battlecommon/BattleCharState.h"
#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleInterruptChkTask(CTaskInfo& parent, ReactionKind window);
/// Whether anybody could react now.
bool BattleHasReactionCandidates(ReactionKind window);
