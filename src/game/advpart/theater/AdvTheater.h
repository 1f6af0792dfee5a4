// The theater as a part of the story: a task that plays it below the story's panels.
#pragma once

#include "EffectTask.h"
#include "theater/AdvTheaterPlayer.h"

/// A theater that runs in the slot goes on.
HRESULT AdvTheaterCreate(const SEffectPlace& place);
/// Null while no theater is open.
CAdvTheaterPlayer* AdvTheaterGetPlayer(const CTaskInfo* task);
