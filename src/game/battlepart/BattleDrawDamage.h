// Damage and healing as jumping digits.
#pragma once

#include "battlecommon/BattleTask.h"

/// `kind`: 0 to 2 for damage, 3 to 5 for healing, each medium, large and small. With `side` and `place` the face of
/// whoever stands there is shown, too.
HRESULT TMake_DrawDamage(CTaskInfo& parent, BattleSlot slot, std::int32_t kind, POINT position, std::int32_t value,
                         std::int32_t side = -1, std::int32_t place = -1);
bool TCtrlChild_BattleDamage_IsDone(BattleSlot slot);
