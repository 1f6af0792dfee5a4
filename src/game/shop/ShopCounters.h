// What one can do in a shop. Each counter has its list, and knows what becomes of the row that the player takes.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "ShopList.h"
#include "StatusMenu.h"
#include "StatusMenuItemTransfer.h"
#include "windowcontrol/Dialogs.h"

/// What a counter can use of the shop's screen. When a dialog is over the list is made anew.
class IShopDesk {
public:
    virtual ~IShopDesk() = default;

    virtual HRESULT Tell(std::u16string_view text) = 0;
    /// The default button is AnswerYes or CancelButton. `whenYes` may open the next dialog.
    virtual HRESULT Ask(std::u16string_view text, std::uint32_t defaultButton, std::function<HRESULT()> whenYes) = 0;
    virtual HRESULT AskCount(const SItemTransfer& transfer, std::function<HRESULT(int count)> then) = 0;
    /// After the next dialog the player has to discard as many things as there is no room for.
    virtual void MakeRoomFor(CNewAcquisitionItemList items, CNewAcquisitionSkillList skills) = 0;
};

class IShopCounter {
public:
    virtual ~IShopCounter() = default;

    virtual std::vector<SShopRow> List() = 0;
    /// What the screen says about a row of the last list.
    virtual std::u16string GetText(std::size_t row) = 0;
    virtual HRESULT Take(std::size_t row, IShopDesk& desk) = 0;
};

/// Null when the shop has no goods table.
std::unique_ptr<IShopCounter> MakeBuyingCounter(std::u16string_view shop);
std::unique_ptr<IShopCounter> MakeSellingCounter();
std::unique_ptr<IShopCounter> MakeAppraisalCounter();
std::unique_ptr<IShopCounter> MakeQuestCounter();
/// Where heroines forget their abilities, to choose others.
std::unique_ptr<IShopCounter> MakeAbilityCounter();
