#include "FieldMap.h"

#include "GameParts.h"

HRESULT FieldMapTaskCreate(TaskSlot& /*slot*/, CTaskInfo& /*parent*/, bool& /*byMouse*/, std::uint32_t /*flags*/) {
    return PartIsMissing(u"field map");
}

bool FieldMapIsFinished(const CTaskInfo* /*map*/) {
    return true;
}

HRESULT FieldMapSetInputEnable(CTaskInfo* /*map*/, bool /*enable*/) {
    return PartIsMissing(u"field map");
}
