// What to do with a stack of items: the player reads about it, uses it on whom he likes, or decides on something that
// the page does then.
#pragma once

#include <memory>

#include "ItemRows.h"
#include "StatusMenuPage.h"

struct SItemUseAnswer {
    enum class Command : std::uint8_t {
        None,  ///< Pieces may have been used up.
        Discard,
        Move,     ///< `count` pieces.
        HandOver  ///< The menu's opener uses it.
    };

    Command command = Command::None;
    std::int32_t count = 0;
};

/// The dialog is over when the slot is empty again. `destination` is the container for what is moved. The answer must
/// live as long.
HRESULT OpenItemUseQueryDialog(TaskSlot& slot, SStatusMenuContext& menu, std::shared_ptr<CItemInfo> item,
                               const SItemCommands& commands, std::int32_t destination, SItemUseAnswer& answer);
