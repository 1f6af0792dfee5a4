// What the item page lists: the stacks of a container in one of its tabs, in their order.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "InventoryRules.h"
#include "StatusMenu.h"
#include "base/Geometry.h"

/// The tabs of the item page. The first has everything.
enum class ItemTab : std::uint8_t { All, Used, Equipment, Material, Unidentified, Key, Count };

struct SItemRow {
    std::shared_ptr<CItemInfo> item;  ///< Held, so that it outlives whatever becomes of the stack.
    ItemTab category = ItemTab::All;
    bool isNew = false;
};

ItemTab GetItemCategory(const CItemInfo& item);
bool IsItemInTab(const CItemInfo& item, ItemTab tab);
/// First what it does, then its text.
std::u16string DescribeItem(const SItemData& item);
/// The same, but for an unidentified item only the text that stands in for its own.
std::u16string GetItemText(const CItemInfo& item);
/// Where its icon lies in the common sheet.
RECT GetItemIcon(const CItemInfo& item);

/// A row is new when its stack is among `newItems`, or marked as new.
std::vector<SItemRow> ListItemRows(const CItemInfoCtrl& items, std::int32_t container, ItemTab tab,
                                   const CNewAcquisitionItemList& newItems);

/// What the player may do with a stack.
struct SItemCommands {
    bool canUse = false, canMove = false, canDiscard = false;
    bool areDim = false;         ///< All of them are shown, but can't be chosen.
    bool isOpenerAsked = false;  ///< The menu's opener decides whether it can be used, and uses it.

    bool operator==(const SItemCommands&) const = default;
};
/// `flags` and `mode` are those of the menu.
SItemCommands GetItemCommands(const CItemInfo& item, std::uint32_t flags, std::uint32_t mode);
