#include "Battle.h"

#include "GameParts.h"

HRESULT TMake_Battle(CTaskInfo& /*parent*/, TaskSlot& /*slot*/, CBattleParam& /*param*/) {
    return PartIsMissing(u"battle");
}

bool BattleIsRunning(const CTaskInfo* battle) {
    return TaskIsActive(battle);
}
