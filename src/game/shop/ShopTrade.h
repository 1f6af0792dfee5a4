// What changes hands in a shop. Nothing is ever paid for what doesn't arrive: a refusal leaves money and goods as they
// were.
#pragma once

#include <cstdint>
#include <optional>

class CItemInfo;
class CItemInfoCtrl;
struct SItemData;
struct SOffer;

/// How many more pieces of an item there is room for.
struct SShopRoom {
    int bag = 0;
    int storage = 0;
};
SShopRoom GetShopRoom(const CItemInfoCtrl& items, const SItemData& item);

/// What limits a purchase.
enum class ShopLimit : std::uint8_t { None, Money, Stock, Room };
struct SPurchase {
    static constexpr int MostAtOnce = 99;

    std::int32_t money = 0;
    std::int32_t price = 0;
    std::optional<std::int32_t> stock{};  ///< Nothing for any number.
    SShopRoom room{};

    int GetMost() const;
    /// Why nothing can be bought.
    ShopLimit GetLimit() const;
    /// The others go to the storage.
    int GetBagPart(int count) const;
};
SPurchase PreparePurchase(const SOffer& offer);

/// Pays for what arrives. Returns how many that are.
int Buy(const SOffer& offer, int count);

/// What the shop gives for a piece that costs so much.
std::int32_t GetSellPrice(std::int32_t price);
/// For one piece. One that isn't identified yet is worth what it seems to be.
std::int32_t GetSellPrice(const CItemInfo& item);
bool CanSell(const CItemInfo& item);
/// A stack that is sold out is gone, unless somebody holds it (CItemInfo::IsHeld): then it stays, empty.
void Sell(CItemInfo& item, int count);

/// A stack that isn't identified yet, or a skill that lies in the bag as an item.
bool CanAppraise(const CItemInfo& item);
std::int32_t GetAppraisalPrice(const CItemInfo& item);
enum class ShopAppraisal : std::uint8_t { Done, NoMoney, NoRoom };
/// Afterwards the stack may have merged with another one, or the skill have left the bag for the other skills.
ShopAppraisal Appraise(CItemInfo& item);
