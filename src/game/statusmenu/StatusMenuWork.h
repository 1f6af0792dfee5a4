// The running status menu: the members' panels, the side menu, and the pages that its entries open.
#pragma once

#include <functional>
#include <string>

#include "CharaInfoWindow.h"
#include "MemberChoice.h"
#include "SideMenu.h"
#include "StatusMenu.h"
#include "StatusMenuPages.h"
#include "SystemCommonFunctions.h"
#include "userinterface/InputLayer.h"
#include "windowcontrol/CursorAnimation.h"

class CTWork_StatusMenu final : public ITaskWork {
public:
    /// `resource` is loading already. It, the members and the result must outlive the menu. `leaveInBlack` is called
    /// when the player leaves the game from here: the screen is black then and must stay so.
    CTWork_StatusMenu(CTaskInfo* opener, const SStatusMenuParam& param, CStatusMenuResource& resource,
                      std::function<void()> leaveInBlack);
    ~CTWork_StatusMenu() override;

    /// The task, still without a parent, is seen as soon as everything has loaded.
    HRESULT Init(CTaskInfo& task);

private:
    enum class State : std::uint8_t {
        Load,
        EnterEntries,
        ChooseEntry,
        ChooseMember,
        OpenPage,
        Page,
        AskToClose,
        RunFunction,
        Close
    };

    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);

    HRESULT RunState();
    HRESULT Load();
    HRESULT Begin();
    HRESULT Update(std::uint32_t elapsed);
    HRESULT DrawAll();

    // The side menu.
    void ShowEntries();
    void EnterEntries();
    HRESULT ChooseEntry();
    HRESULT TakeEntry(SideMenuEntry entry);
    void SwitchEntries();
    bool IsEntryEnabled(SideMenuEntry entry) const;

    // Members and pages.
    HRESULT BeginPage(SideMenuEntry entry);
    HRESULT BeginMemberChoice(SideMenuTitle title, MemberTest canChoose = IsSomebody);
    void ChooseMember();
    void TakeMember(std::size_t place);
    void SwapMembers(std::size_t first, std::size_t second);
    bool HasMembers() const;
    bool IsAnyPanelMoving() const;
    void ShowPanels(bool show);
    void PreparePage();
    HRESULT OpenPage();
    HRESULT RunPage();
    void LeavePage();

    // The end.
    HRESULT AskToClose();
    void TakeAnswer();
    void Close();
    HRESULT StartFunction(SystemFunction function);
    void LeaveGame(SStatusMenuResult::Code code, std::int32_t value = 0);

    const std::u16string m_caption;
    const std::uint32_t m_flags;
    SStatusMenuResult& m_result;
    const std::function<void()> m_leaveInBlack;
    CTaskInfo* m_task = nullptr;
    TaskSlot m_dialog, m_function;

    State m_state = State::Load;
    State m_askedFrom = State::ChooseEntry;
    std::int32_t m_answer = 0;
    bool m_ownByMouse = false;
    bool& m_byMouse;          ///< The opener's, if he has one.
    bool m_isSystem = false;  ///< The side menu has its second set of entries, from Save to Quit.
    SideMenuEntry m_entry = SideMenuEntry::Items;
    std::size_t m_member = 0;
    std::optional<std::size_t> m_firstToSwap;

    CStatusMenuResource& m_resource;
    StatusMenuMembers m_members;
    CNewAcquisitionItemList m_newItems;
    CNewAcquisitionSkillList m_newSkills;
    CGsSprite m_sprites;
    CBgRenderer m_background;
    CCursorAnimation m_light;
    std::array<CCharaInfoWindow, 4> m_panels;
    GsUIF::CInputLayer m_layer;
    CSideMenu m_sideMenu;
    CMemberChoice m_choice;
    SStatusMenuContext m_context;
    const SStatusMenuPageKind* m_pageKind = nullptr;
    std::unique_ptr<IStatusMenuPage> m_page;  ///< The last one that was open.
};
