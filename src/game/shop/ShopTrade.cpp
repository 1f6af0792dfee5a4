#include "ShopTrade.h"

#include <algorithm>

#include "DataChar.h"
#include "GameTables.h"
#include "InventoryRules.h"
#include "ShopGoods.h"
#include "ShopSaveData.h"
#include "savecontrol/LocalSaveData.h"

namespace {

// What the shop gives for an item, and what it takes for appraising one, in percent of the item's price.
constexpr std::int64_t SellPercent = 50;
constexpr std::int64_t AppraisalPercent = 10;

std::int32_t GetPart(std::int32_t price, std::int64_t percent) {
    return static_cast<std::int32_t>(std::max(price, 0) * percent / 100);
}

Shop::CShopSaveData& Record() {
    return *CurrentGameState().Find(ShopSavePart);
}

/// What the item costs, or seems to cost as long as it isn't identified.
std::int32_t GetShownPrice(const CItemInfo& item) {
    if (item.IsUnidentified()) {
        return item.unjudgeName->price;
    }
    return item.HasRandomSkill() ? item.skill->data.price : item.data.price;
}

int GetRoomIn(const CItemInfoCtrl& items, const CItemInfo& item, std::int32_t container) {
    const int free = GetContainerFreeSlots(items, container);
    if (!IsStackableItem(item.data)) {
        return free;
    }
    const bool needsSlot = !items.FindTarget(item, container) && !(item.data.rules & ItemDefineFlag::KeyItem);
    return needsSlot && free == 0 ? 0 : std::max(GetStackRoom(items, item, container, true), 0);
}

/// The mark goes once the player has seen the thing's page in the status menu.
template <typename T>
void MarkAsNew(T* thing) {
    if (thing) {
        thing->flags |= T::New;
    }
}

/// Returns how many arrive.
int AddItems(const SItemData& item, int count, std::int32_t container) {
    CItemInfoCtrl& items = GetItemInfoCtrl();
    if (IsStackableItem(item)) {
        CItemInfo* stack = nullptr;
        if (count <= 0 || Failed(LogHr(items.AddItemByName(item.name, false, count, &stack, container)))) {
            return 0;
        }
        MarkAsNew(stack);
        return count;
    }
    for (int added = 0; added < count; ++added) {
        CItemInfo* piece = nullptr;
        if (Failed(LogHr(items.AddUniqueItemByName(item.name, false, &piece, container))) || !piece) {
            return added;
        }
        MarkAsNew(piece);
    }
    return count;
}

int AddSkills(const SShopGoods& goods, int count) {
    for (int added = 0; added < count; ++added) {
        CSkillInfo* const skill = GetSkillInfoCtrl().CreateSkill(goods.name, 0);
        if (!skill) {
            return added;
        }
        MarkAsNew(skill);
    }
    return count;
}

/// Once it is known, the stack joins the one of its kind. What that one has no room for would be lost, so as much goes
/// to the storage before.
bool MakeRoomToMerge(const CItemInfo& unknown) {
    CItemInfoCtrl& items = GetItemInfoCtrl();
    CItemInfo* const known = items.Find(unknown.container, unknown.GetKey(), CItemInfoCtrl::AnyIndex, true);
    if (!known || !IsStackableItem(unknown.data)) {
        return true;
    }
    const int room = GetStackLimit(items, *known, known->container, true) - known->count - known->equippedCount;
    const int tooMany = unknown.count - room;
    if (tooMany <= 0) {
        return true;
    }
    if (known->container == StorageContainer || known->count < tooMany ||
        GetRoomIn(items, *known, StorageContainer) < tooMany) {
        return false;
    }
    return MoveItemStack(items, StorageContainer, *known, tooMany) == S_OK;
}

}  // namespace

SShopRoom GetShopRoom(const CItemInfoCtrl& items, const SItemData& item) {
    CItemInfo piece;
    piece.InitFromDefine(item, CItemInfo::Stacks);
    return {GetRoomIn(items, piece, BagContainer), GetRoomIn(items, piece, StorageContainer)};
}

int SPurchase::GetMost() const {
    const int affordable = price > 0 ? money / price : MostAtOnce;
    return std::clamp(std::min({affordable, stock.value_or(MostAtOnce), room.bag + room.storage}), 0, MostAtOnce);
}

ShopLimit SPurchase::GetLimit() const {
    if (GetMost() > 0) {
        return ShopLimit::None;
    }
    if (stock && *stock <= 0) {
        return ShopLimit::Stock;
    }
    return room.bag + room.storage <= 0 ? ShopLimit::Room : ShopLimit::Money;
}

int SPurchase::GetBagPart(int count) const {
    return std::min(count, room.bag);
}

SPurchase PreparePurchase(const SOffer& offer) {
    const SShopRoom room = offer.item ? GetShopRoom(GetItemInfoCtrl(), *offer.item)
                                      : SShopRoom{.bag = GetSkillStoreFreeSlots(GetSkillInfoCtrl())};
    return {Record().money, offer.price, offer.GetLeft(), room};
}

int Buy(const SOffer& offer, int count) {
    const SPurchase purchase = PreparePurchase(offer);
    count = std::clamp(count, 0, purchase.GetMost());
    int arrived = 0;
    if (offer.item) {
        const int toBag = purchase.GetBagPart(count);
        arrived = AddItems(*offer.item, toBag, BagContainer);
        arrived += arrived == toBag ? AddItems(*offer.item, count - toBag, StorageContainer) : 0;
    } else {
        arrived = AddSkills(offer.goods, count);
    }
    AddMoney(-arrived * offer.price);
    if (offer.goods.stock > 0 && arrived > 0) {
        Record().soldCounts[{offer.goods.kind, std::u16string(offer.goods.name)}] += arrived;
    }
    return arrived;
}

std::int32_t GetSellPrice(std::int32_t price) {
    return GetPart(price, SellPercent);
}

std::int32_t GetSellPrice(const CItemInfo& item) {
    return GetSellPrice(GetShownPrice(item));
}

bool CanSell(const CItemInfo& item) {
    return item.count > 0 && item.equippedCount == 0 && !(item.data.rules & ItemDefineFlag::KeyItem);
}

void Sell(CItemInfo& item, int count) {
    if (!CanSell(item) || count <= 0) {
        return;
    }
    count = std::min<int>(count, item.count);
    const std::int64_t value = std::int64_t{GetSellPrice(item)} * count;
    item.SubCount(count);
    if (item.IsEmpty()) {
        GetItemInfoCtrl().RemoveStack(item, &GetSkillInfoCtrl());
    }
    AddMoney(static_cast<std::int32_t>(std::min<std::int64_t>(value, Shop::CShopSaveData::MaxMoney)));
}

bool CanAppraise(const CItemInfo& item) {
    return item.count > 0 && (item.IsUnidentified() || item.HasRandomSkill());
}

std::int32_t GetAppraisalPrice(const CItemInfo& item) {
    return GetPart(GetShownPrice(item), AppraisalPercent);
}

ShopAppraisal Appraise(CItemInfo& item) {
    const std::int32_t price = GetAppraisalPrice(item);
    if (price > Record().money) {
        return ShopAppraisal::NoMoney;
    }
    if (item.HasRandomSkill()) {
        if (GetSkillStoreFreeSlots(GetSkillInfoCtrl()) <= 0) {
            return ShopAppraisal::NoRoom;
        }
        item.skill->flags &= ~std::uint32_t{CSkillInfo::Unidentified | CSkillInfo::HeldByItem};
        item.skill = nullptr;  // a stack that is shown stays for a while, and would take its skill along
        GetItemInfoCtrl().RemoveStack(item, nullptr);
    } else {
        if (!MakeRoomToMerge(item)) {
            return ShopAppraisal::NoRoom;
        }
        item.SetUnidentified(false);
        GetItemInfoCtrl().MergeStacks(item.container, &GetSkillInfoCtrl());
    }
    AddMoney(-price);
    return ShopAppraisal::Done;
}
