// How many pieces of an item: asked before they are moved, bought or sold.
#pragma once

#include <string_view>

#include "base/Geometry.h"
#include "tasksystem/TaskInfo.h"

class CSTexture;

struct SItemTransfer {
    enum class Purpose : std::uint8_t { Move, Buy, Sell };
    static constexpr std::int32_t Cancelled = -1, Most = 99;

    Purpose purpose = Purpose::Move;
    std::int32_t minimum = 1, maximum = 1;  ///< Above 99 counts as 99.
    std::int32_t count = 1;                 ///< To begin with.
    std::int32_t fitting = -1;   ///< Room in the bag: the dialog says where the rest goes. -1: it says nothing.
    std::int32_t unitValue = 0;  ///< When something is bought or sold.
    std::u16string_view name{};
    const CSTexture* icons = nullptr;  ///< May be null.
    POINT icon{};                      ///< The corner of the item's icon there, 18 x 18.
    std::uint32_t drawPriority = 0;
};

/// The dialog is over when the slot is empty again: `count` has what the player chose, or Cancelled, as it has from the
/// beginning. Both variables must live as long.
HRESULT OpenItemTransfer(TaskSlot& slot, CTaskInfo* parent, const SItemTransfer& transfer, std::int32_t& count,
                         bool& byMouse);
