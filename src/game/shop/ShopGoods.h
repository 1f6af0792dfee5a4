// What shops sell: a table for each, "NAME.bin" in shop.arc.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "app/Columns.h"
#include "app/LsBinary2.h"

struct SItemData;
struct SSkillDefine;

inline constexpr std::u16string_view ShopArchive = u"shop.arc";

struct SShopGoods {
    enum Kind : std::int32_t { Item = 0, Skill = 1 };
    static constexpr SColumnWord KindWords[] = {{"item", Item}, {"skill", Skill}};

    std::int32_t kind = Item;
    TFixedText<64> name{};   ///< An item's name, or the key from which random skills are made.
    std::int32_t price = 0;  ///< 0 for the usual one.
    std::int32_t stock = 0;  ///< 0 for any number.

    static void Columns(auto& self, auto&& column) {
        column("kind", self.kind, KindWords);
        column("name", self.name);
        column("price", self.price);
        column("stock", self.stock);
    }
};

/// Goods that the game's tables know: an item or a skill.
struct SOffer {
    SShopGoods goods;
    const SItemData* item = nullptr;
    const SSkillDefine* skill = nullptr;
    std::int32_t price = 0;                       ///< Never less than the shop would pay for it.
    std::optional<std::int32_t> GetLeft() const;  ///< Nothing for any number.
};

/// In the table's order. Goods that no table knows are left out, with a line in the log.
HRESULT LoadOffers(std::u16string_view shop, std::vector<SOffer>& offers);
