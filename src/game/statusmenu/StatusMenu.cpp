#include "StatusMenu.h"

#include "GameParts.h"

HRESULT OpenStatusMenu(TaskSlot* /*slot*/, CTaskInfo* /*caller*/, const SStatusMenuParam& param) {
    *param.result = {};
    return PartIsMissing(u"status menu");
}
