#include "Dungeon.h"

#include "GameParts.h"

HRESULT DungeonTaskCreate(CTaskInfo& /*parent*/, CTaskInfo& /*scenario*/, TaskSlot& /*slot*/) {
    return PartIsMissing(u"dungeon");
}
