// Buying, selling and appraising.
#include <algorithm>

#include "CharDataAccess.h"
#include "DataChar.h"
#include "GameTables.h"
#include "InventoryRules.h"
#include "ItemRows.h"
#include "ShopCounters.h"
#include "ShopGoods.h"
#include "ShopTrade.h"
#include "StatusMenuArt.h"
#include "partylist/StdPartyInfo.h"
#include "text/Format.h"

namespace {

int CountOwned(std::u16string_view item) {
    int count = 0;
    for (const std::int32_t container : {BagContainer, StorageContainer}) {
        for (const auto& [key, stack] : GetItemInfoCtrl().Stacks(container).Equal(item)) {
            count += stack->IsUnidentified() ? 0 : stack->count + stack->equippedCount;
        }
    }
    return count;
}

std::u16string GetWearers(const SItemData& item) {
    std::u16string names;
    for (const CCharInfo* const member : TheStdParty.Members()) {
        const std::int32_t heroine = member && member->define ? member->define->uiIndex - 1 : -1;
        if (heroine >= 0 && (GetItemEquipMask(item) & (1u << heroine)) != 0) {
            names += names.empty() ? u"可裝備：" : u"、";
            names += CharDataGetName(*member);
        }
    }
    return names;
}

/// The count that the dialog begins with: ten of a thing that stacks, if twice as many could be bought, else one.
int GetUsualCount(const SOffer& offer, int most) {
    constexpr int Usual = 10;
    return offer.item && IsStackableItem(*offer.item) && most >= 2 * Usual ? Usual : 1;
}

RECT GetIcon(const SOffer& offer) {
    if (!offer.item) {
        return StatusMenuArt::Items::SkillIcon;
    }
    CItemInfo item;
    item.InitFromDefine(*offer.item, CItemInfo::Stacks);
    return GetItemIcon(item);
}

class CBuyingCounter final : public IShopCounter {
public:
    explicit CBuyingCounter(std::vector<SOffer> offers) : m_offers(std::move(offers)) {}

    std::vector<SShopRow> List() override {
        std::vector<SShopRow> rows;
        for (const SOffer& offer : m_offers) {
            SShopRow row{.price = offer.price, .isDim = PreparePurchase(offer).GetMost() == 0};
            row.icon = GetIcon(offer);
            if (offer.item) {
                row.name = offer.item->name;
                row.owned = CountOwned(offer.item->name);
            } else {
                row.name = offer.skill->name;
            }
            rows.push_back(std::move(row));
        }
        return rows;
    }

    std::u16string GetText(std::size_t row) override {
        const SOffer& offer = m_offers[row];
        std::u16string text, last;
        if (offer.item) {
            text = DescribeItem(*offer.item);
            last = GetWearers(*offer.item);
        } else if (const SSkillExplanation* const explanation =
                       TheGameTables().explanations.FindSkill(offer.goods.name)) {
            text = explanation->summary;
        }
        if (const std::optional<std::int32_t> left = offer.GetLeft()) {
            last += Format(u"%s庫存：%d", last.empty() ? u"" : u"　", *left);
        }
        return text + u'\n' + last;
    }

    HRESULT Take(std::size_t row, IShopDesk& desk) override {
        const SOffer& offer = m_offers[row];
        const SPurchase purchase = PreparePurchase(offer);
        switch (purchase.GetLimit()) {
            case ShopLimit::Money:
                return desk.Tell(u"錢不夠。");
            case ShopLimit::Stock:
                return desk.Tell(u"這件商品已經賣完了。");
            case ShopLimit::Room:
                return desk.Tell(offer.item ? u"背包與倉庫都放不下了。" : u"無法再持有更多技能。");
            case ShopLimit::None:
                break;
        }
        const RECT icon = GetIcon(offer);
        return desk.AskCount({.purpose = SItemTransfer::Purpose::Buy,
                              .maximum = purchase.GetMost(),
                              .count = GetUsualCount(offer, purchase.GetMost()),
                              .fitting = offer.item ? purchase.room.bag : -1,
                              .unitValue = offer.price,
                              .name = offer.item ? offer.item->name.View() : offer.skill->name.View(),
                              .icon = {icon.left, icon.top}},
                             [&offer](int count) {
                                 Buy(offer, count);
                                 return S_OK;
                             });
    }

private:
    const std::vector<SOffer> m_offers;
};

/// Stacks of the bag. They are held while they are shown, so that an empty one stays until the next list.
class CBagCounter : public IShopCounter {
public:
    std::vector<SShopRow> List() override {
        m_rows.clear();
        GetItemInfoCtrl().DeleteEmptyStacks(BagContainer, &GetSkillInfoCtrl());
        m_rows = ListItemRows(GetItemInfoCtrl(), BagContainer, ItemTab::All, {});
        std::erase_if(m_rows, [this](const SItemRow& row) { return !Accepts(*row.item); });
        std::vector<SShopRow> rows;
        for (const SItemRow& row : m_rows) {
            const CItemInfo& item = *row.item;
            rows.push_back({.name = std::u16string(item.GetShownName()),
                            .icon = GetItemIcon(item),
                            .owned = item.count,
                            .price = GetPrice(item)});
        }
        return rows;
    }
    std::u16string GetText(std::size_t row) override { return GetItemText(*m_rows[row].item); }

protected:
    virtual bool Accepts(const CItemInfo& item) const = 0;
    virtual std::int32_t GetPrice(const CItemInfo& item) const = 0;
    std::shared_ptr<CItemInfo> GetItem(std::size_t row) const { return m_rows[row].item; }

private:
    std::vector<SItemRow> m_rows;
};

class CSellingCounter final : public CBagCounter {
    bool Accepts(const CItemInfo& item) const override { return CanSell(item); }
    std::int32_t GetPrice(const CItemInfo& item) const override { return GetSellPrice(item); }

    HRESULT Take(std::size_t row, IShopDesk& desk) override {
        const std::shared_ptr<CItemInfo> item = GetItem(row);
        const auto sell = [item](int count) {
            Sell(*item, count);
            return S_OK;
        };
        if (item->count == 1) {
            return desk.Ask(Format(u"要以 %d 枚金幣賣出「%s」嗎？", GetPrice(*item), item->GetShownName()), AnswerYes,
                            [sell] { return sell(1); });
        }
        const RECT icon = GetItemIcon(*item);
        return desk.AskCount({.purpose = SItemTransfer::Purpose::Sell,
                              .maximum = item->count,
                              .unitValue = GetPrice(*item),
                              .name = item->GetShownName(),
                              .icon = {icon.left, icon.top}},
                             sell);
    }
};

class CAppraisalCounter final : public CBagCounter {
    bool Accepts(const CItemInfo& item) const override { return CanAppraise(item); }
    std::int32_t GetPrice(const CItemInfo& item) const override { return GetAppraisalPrice(item); }

    HRESULT Take(std::size_t row, IShopDesk& desk) override {
        const std::shared_ptr<CItemInfo> item = GetItem(row);
        const std::u16string question =
            Format(u"要花費 %d 枚金幣鑑定「%s」嗎？", GetPrice(*item), item->GetShownName());
        return desk.Ask(question, AnswerYes, [item, &desk] {
            const std::u16string name(item->HasRandomSkill() ? item->skill->data.name.View() : item->data.name.View());
            switch (Appraise(*item)) {
                case ShopAppraisal::NoMoney:
                    return desk.Tell(u"錢不夠。");
                case ShopAppraisal::NoRoom:
                    return desk.Tell(u"沒有空間可以存放。");
                case ShopAppraisal::Done:
                    break;
            }
            return desk.Tell(Format(u"鑑定結果是「%s」。", name));
        });
    }
};

}  // namespace

std::unique_ptr<IShopCounter> MakeBuyingCounter(std::u16string_view shop) {
    std::vector<SOffer> offers;
    return Succeeded(LoadOffers(shop, offers)) ? std::make_unique<CBuyingCounter>(std::move(offers)) : nullptr;
}

std::unique_ptr<IShopCounter> MakeSellingCounter() {
    return std::make_unique<CSellingCounter>();
}

std::unique_ptr<IShopCounter> MakeAppraisalCounter() {
    return std::make_unique<CAppraisalCounter>();
}
