// What the item page lists: the stacks of a container in one of its tabs, in their order.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "InventoryRules.h"
#include "StatusMenu.h"
#include "base/Geometry.h"

/// The tabs of the item page. The first has everything.
enum class ItemTab : std::uint8_t { All, Used, Worn, Material, Unidentified, Key, Count };

struct SItemRow {
    std::shared_ptr<CItemInfo> item;  ///< Held, so that it outlives whatever becomes of the stack.
    ItemTab category = ItemTab::All;
    bool isNew = false;
};

ItemTab GetItemCategory(const CItemInfo& item);
bool IsItemInTab(const CItemInfo& item, ItemTab tab);
/// First what it does, then its text.
std::u16string DescribeItem(const SItemData& item);
/// The same; while it is unidentified, not its own.
std::u16string GetItemText(const CItemInfo& item);
/// In the common sheet.
RECT GetItemIcon(const CItemInfo& item);

/// Those of `newItems` are new, like those that are marked.
std::vector<SItemRow> ListItemRows(const CItemInfoCtrl& items, std::int32_t container, ItemTab tab,
                                   const CNewAcquisitionItemList& newItems);

/// What the player may do with a stack.
struct SItemCommands {
    bool canUse = false, canMove = false, canDiscard = false;
    bool areDim = false;         ///< All of them are only shown.
    bool isOpenerAsked = false;  ///< Whether it can be used, and who does it.

    bool operator==(const SItemCommands&) const = default;
};
/// `flags` and `mode` are those of the menu.
SItemCommands GetItemCommands(const CItemInfo& item, std::uint32_t flags, std::uint32_t mode);
