// Shops: buying, selling, and the guild with its quests.
#pragma once

#include <cstdint>
#include <string_view>

#include "tasksystem/TaskInfo.h"

/// With this a shop asks the story, its parent, to end.
struct ShopParentRequest : STaskEvent {
    enum Code : std::int32_t { EndPlayWith = 0, EndPlay = 1 };

    std::int32_t slot = 0;  ///< With EndPlayWith: the one to be loaded.
};

/// The visit is over when the slot is empty again. The game state says which shop it is (CShopSaveData).
HRESULT OpenShop(TaskSlot& slot, CTaskInfo& parent, std::uint32_t movePriority, std::uint32_t drawPriority,
                 std::uint32_t mode);
/// Whether there is a shop of that name.
bool ShopFileExists(std::u16string_view shop);
