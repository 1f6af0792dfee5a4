// The banner between two phases.
#pragma once

#include "battlecommon/BattleTask.h"

/// The side whose phase begins.
HRESULT TMake_BattleDrawChangePhase(CTaskInfo& parent, std::int32_t kind);
