#include "Shop.h"

#include "GameParts.h"

HRESULT OpenShop(TaskSlot& /*slot*/, CTaskInfo& /*parent*/, std::uint32_t /*movePriority*/,
                 std::uint32_t /*drawPriority*/, std::uint32_t /*mode*/) {
    return PartIsMissing(u"shop");
}

/// Saves keep the name for the day when it can be visited.
bool ShopFileExists(std::u16string_view /*shop*/) {
    return true;
}
