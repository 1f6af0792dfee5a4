#include "ItemRows.h"

#include <algorithm>

#include "StatusMenuArt.h"
#include "app/Log.h"
#include "skillinfo/Explanation.h"
#include "skillinfo/UnjudgeName.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t LastUsedKind = 3;

bool IsKeyItem(const CItemInfo& item) {
    return (item.data.rules & ItemDefineFlag::KeyItem) != 0;
}

/// New ones first, then by category, number and enchantments.
bool CompareItemRows(const SItemRow& a, const SItemRow& b) {
    if (a.isNew != b.isNew) {
        return a.isNew;
    }
    if (a.category != b.category) {
        return a.category < b.category;
    }
    const auto number = [](const CItemInfo& item) {
        return item.data.kind == ItemKind::Skill && item.skill ? item.skill->data.id : item.data.id;
    };
    if (number(*a.item) != number(*b.item)) {
        return number(*a.item) < number(*b.item);
    }
    const auto enchants = [](const CItemInfo& item) {
        std::array<std::uint32_t, std::tuple_size_v<decltype(SItemData::enchantSlots)>> ids;
        for (std::size_t place = 0; place < ids.size(); ++place) {
            ids[place] = static_cast<std::uint32_t>(item.HasRandomSkill() ? item.skill->GetEnchant(place)
                                                                          : item.GetEnchant(place));
        }
        return ids;
    };
    return enchants(*a.item) < enchants(*b.item);
}

std::u16string DescribeEffects(const SItemData& item) {
    if (item.skill && item.skill->explanation) {
        return std::u16string(item.skill->explanation->summary);
    }
    const struct {
        std::u16string_view name;
        std::int32_t value;
        std::u16string_view unit{};
    } effects[] = {{u"HP", item.hp},
                   {u"HP", item.hpPercent, u"％"},
                   {u"技能次數", item.chargePercent, u"％"},
                   {u"能力點數", item.abilityPoints},
                   {u"力量", item.worn.attack1},
                   {u"術力", item.worn.attack2},
                   {u"堅韌", item.worn.defence1},
                   {u"心防", item.worn.defence2},
                   {u"增幅", item.worn.amplifier}};
    std::u16string text;
    for (const auto& effect : effects) {
        if (effect.value != 0) {
            text += text.empty() ? item.kind == ItemKind::ForAll ? u"全體　" : u"" : u"　";
            text += Format(u"%s %+d%s", effect.name, effect.value, effect.unit);
        }
    }
    return text;
}

}  // namespace

ItemTab GetItemCategory(const CItemInfo& item) {
    const std::int32_t kind = item.data.kind;
    if (item.IsUnidentified()) {
        return ItemTab::Unidentified;
    }
    if (IsKeyItem(item)) {
        return ItemTab::Key;
    }
    if (kind >= 0 && kind <= LastUsedKind) {
        return ItemTab::Used;
    }
    if (kind >= ItemKind::FirstEquipment && kind <= ItemKind::LastEquipment) {
        return ItemTab::Equipment;
    }
    if (kind == ItemKind::Material) {
        return ItemTab::Material;
    }
    LogFail(E_INVALIDARG);
    return kind == ItemKind::Skill ? ItemTab::Unidentified : ItemTab::All;
}

bool IsItemInTab(const CItemInfo& item, ItemTab tab) {
    if (IsKeyItem(item)) {
        return tab == ItemTab::All || tab == ItemTab::Key;
    }
    return tab == ItemTab::All || GetItemCategory(item) == tab;
}

std::u16string DescribeItem(const SItemData& item) {
    const std::u16string effects = DescribeEffects(item);
    return effects.empty() ? std::u16string(item.text) : Format(u"%s\n%s", effects, item.text);
}

std::u16string GetItemText(const CItemInfo& item) {
    return item.IsUnidentified() ? std::u16string(item.unjudgeName->text) : DescribeItem(item.data);
}

RECT GetItemIcon(const CItemInfo& item) {
    namespace Art = StatusMenuArt::Items;
    const std::int32_t kind = item.data.kind;
    const bool isUnknown = item.IsUnidentified();
    if (IsKeyItem(item)) {
        return Art::KeyItem;
    }
    if (kind >= 0 && kind <= LastUsedKind) {
        return isUnknown ? Art::UnknownUsedIcon : Art::UsedIcon;
    }
    if (kind >= ItemKind::FirstEquipment && kind <= ItemKind::LastEquipment) {
        return isUnknown ? Art::UnknownEquipmentIcon : Art::EquipmentIcon;
    }
    return kind == ItemKind::Material ? Art::MaterialIcon : kind == ItemKind::Skill ? Art::SkillIcon : RECT{};
}

std::vector<SItemRow> ListItemRows(const CItemInfoCtrl& items, std::int32_t container, ItemTab tab,
                                   const CNewAcquisitionItemList& newItems) {
    std::vector<SItemRow> rows;
    for (const auto& [name, item] : items.Stacks(container)) {
        if (item->count > 0 && IsItemInTab(*item, tab)) {
            const bool isNew =
                (item->flags & CItemInfo::New) != 0 || std::ranges::find(newItems, item) != newItems.end();
            rows.push_back({item->Hold(), GetItemCategory(*item), isNew});
        }
    }
    std::ranges::stable_sort(rows, CompareItemRows);
    return rows;
}

SItemCommands GetItemCommands(const CItemInfo& item, std::uint32_t flags, std::uint32_t mode) {
    constexpr std::int32_t ByOpener = 3;  // this kind, always
    const bool isFromBattle = (mode & UsePlace::Battle) != 0, isKey = IsKeyItem(item);
    SItemCommands commands{.canDiscard = item.count > 0 && !isKey && !isFromBattle,
                           .areDim = item.count <= 0 || (flags & StatusMenuFlag::MayHandleItems) == 0};
    if ((flags & StatusMenuFlag::StoragePage) != 0) {
        commands.canMove = !isKey;
    } else if ((flags & StatusMenuFlag::Overflow) != 0) {
        commands.areDim = false;
    } else if (item.data.kind >= 0 && item.data.kind <= LastUsedKind) {
        const std::uint32_t common = static_cast<std::uint32_t>(item.data.usableIn) & mode;
        commands.canUse = common != 0;
        commands.isOpenerAsked = common != 0 && (item.data.kind == ByOpener || (common & UsePlace::Battle) != 0);
    }
    return commands;
}
