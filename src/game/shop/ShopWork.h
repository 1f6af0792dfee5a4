// The shop's screen: at the left what one can do there, beside it the list of the counter that is open, below what the
// focused row is, and above all the purse.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "Shop.h"
#include "ShopCounters.h"
#include "StatusMenuResource.h"
#include "StatusMenuWindow.h"
#include "textcontrol/TextField.h"
#include "userinterface/InputLayer.h"

class CTWork_Shop final : public ITaskWork, private IShopDesk, private GsUIF::IItemHandler {
public:
    ~CTWork_Shop() override;
    HRESULT Init(CTaskInfo& task);

private:
    enum class State : std::uint8_t { Load, Services, Counter, Dialog, Menu, Over };

    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

    HRESULT RunState();
    HRESULT Load();
    HRESULT Begin();
    HRESULT CreateTexts();
    HRESULT Update(std::uint32_t elapsed);
    HRESULT UpdateTexts();
    HRESULT Explain(std::u16string text);

    // What one can do.
    HRESULT ChooseService();
    HRESULT TakeService(std::size_t service);
    void EnterServices();
    void ShowGoods();
    HRESULT OpenCounter(std::unique_ptr<IShopCounter> counter, std::u16string_view nothing);
    HRESULT RunCounter();
    void LeaveCounter();

    // Dialogs.
    HRESULT Tell(std::u16string_view text) override;
    HRESULT Ask(std::u16string_view text, std::uint32_t defaultButton, std::function<HRESULT()> whenYes) override;
    HRESULT AskCount(const SItemTransfer& transfer, std::function<HRESULT(int count)> then) override;
    void MakeRoomFor(CNewAcquisitionItemList items, CNewAcquisitionSkillList skills) override;
    void BeginDialog(std::function<HRESULT()> then);
    HRESULT GoOnAfterDialog();

    // The status menu.
    HRESULT OpenMenu(std::uint32_t flags);
    HRESULT OpenMenuForNewThings();
    HRESULT LeaveMenu();

    HRESULT DrawAll();
    HRESULT DrawPurse();

    CTaskInfo* m_task = nullptr;
    State m_state = State::Load;
    bool m_byMouse = false;
    std::u16string m_name;
    std::optional<std::size_t> m_shown;            ///< The service whose goods are seen.
    std::optional<std::size_t> m_leaveMarkedFrom;  ///< The service on which a right click has marked the way out.
    std::unique_ptr<IShopCounter> m_counter;       ///< The one that is open.

    TaskSlot m_dialog;
    std::function<HRESULT()> m_then;  ///< When the dialog is over.
    std::int32_t m_answer = 0;
    SStatusMenuResult m_menuResult;
    std::optional<std::uint32_t> m_menuFlags;  ///< Of a menu that waits until it can open.
    CNewAcquisitionItemList m_newItems;
    CNewAcquisitionSkillList m_newSkills;

    CStatusMenuResource m_resource;
    CGsSprite m_sprites;
    std::array<CSmBaseWindow, 3> m_frames;
    CTextFieldCharTextureBuffer m_glyphs;
    CTextField m_title, m_heads, m_explanation;
    GsUIF::CInputLayer m_layer;
    CShopList m_services, m_goods;
    GsUIF::CItemOwner m_items;  ///< The last member, to be destroyed first: its items still notify us.
};
