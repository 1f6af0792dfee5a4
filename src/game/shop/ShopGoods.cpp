#include "ShopGoods.h"

#include <algorithm>

#include "DataChar.h"
#include "DataTable.h"
#include "GameTables.h"
#include "ShopSaveData.h"
#include "ShopTrade.h"
#include "savecontrol/LocalSaveData.h"

namespace {

/// The price of a skill made from the definition, without what its sub abilities will add.
std::int32_t GetUsualPrice(const SSkillDefine& skill) {
    const SAbility_MainData* const ability =
        FindAbilityMainData(TheGameTables().abilities.main, skill.mainAbilityName, skill.mainAbilityLevel);
    return ability ? ability->price : 0;
}

SOffer MakeOffer(const SShopGoods& goods) {
    SOffer offer{.goods = goods};
    if (goods.kind == SShopGoods::Skill) {
        offer.skill = TheGameTables().skillDefines.Find(goods.name);
        offer.price = goods.price > 0 || !offer.skill ? goods.price : GetUsualPrice(*offer.skill);
    } else {
        offer.item = TheGameTables().items.Find(goods.name);
        offer.price = goods.price > 0 || !offer.item ? goods.price : offer.item->price;
        offer.price = std::max(offer.price, offer.item ? GetSellPrice(offer.item->price) : 0);
    }
    return offer;
}

}  // namespace

std::optional<std::int32_t> SOffer::GetLeft() const {
    const bool isOnlyOne = item && (item->rules & ItemDefineFlag::OnlyOne) != 0;
    if (isOnlyOne && GetItemInfoCtrl().FindAny(item->name)) {
        return 0;  // the party has it
    }
    if (goods.stock <= 0) {
        return isOnlyOne ? std::optional(1) : std::nullopt;
    }
    const auto& sold = CurrentGameState().Find(ShopSavePart)->soldCounts;
    const auto count = sold.find({goods.kind, std::u16string(goods.name)});
    return std::clamp(goods.stock - (count == sold.end() ? 0 : count->second), 0, isOnlyOne ? 1 : goods.stock);
}

HRESULT LoadOffers(std::u16string_view shop, std::vector<SOffer>& offers) {
    offers.clear();
    TLsBinary2<SShopGoods> table;
    TRY(LoadTable(table, ShopArchive, std::u16string(shop) + u".bin"));
    for (const SShopGoods& goods : table.Elements()) {
        if (const SOffer offer = MakeOffer(goods); offer.item || offer.skill) {
            offers.push_back(offer);
        } else {
            LogPrint(Here(), LogType::Error, u"the shop \"%s\" sells \"%s\", which doesn't exist", shop, goods.name);
        }
    }
    return S_OK;
}
