// The banner between two phases: it says whose phase begins.
#pragma once

#include "battlecommon/BattleTask.h"

HRESULT TMake_BattleDrawChangePhase(CTaskInfo& parent, std::int32_t side);
