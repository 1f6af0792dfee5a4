// Damage and healing as jumping digits.
#pragma once

#include "battlecommon/BattleTask.h"

/// With the face of who stands in that place.
HRESULT TMake_DrawDamage(CTaskInfo& parent, BattleSlot slot, std::int32_t kind, POINT position, std::int32_t value,
                         std::int32_t side = -1, std::int32_t place = -1);
bool TCtrlChild_BattleDamage_IsDone(BattleSlot slot);
