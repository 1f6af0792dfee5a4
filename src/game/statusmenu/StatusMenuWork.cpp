#include "StatusMenuWork.h"

#include <algorithm>

#include "MainWindow.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/Scene.h"
#include "partylist/StdPartyInfo.h"
#include "savecontrol/LocalSave.h"
#include "soundcontrol/StaticSe.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "window/GameWindow.h"
#include "windowcontrol/ControlGuide.h"
#include "windowcontrol/Dialogs.h"

namespace {

constexpr POINT GuideEnd{765, 590};
constexpr std::uint64_t Back = Button::Cancel | Button::MouseRight;

constexpr CSideMenu::SButton PageEntries[] = {
    {SideMenuEntry::Items, 20},      {SideMenuEntry::Status, 60},     {SideMenuEntry::Skills, 100},
    {SideMenuEntry::Abilities, 140}, {SideMenuEntry::Equipment, 180}, {SideMenuEntry::PartyOrder, 220},
    {SideMenuEntry::Quests, 260},    {SideMenuEntry::System, 400},
};
constexpr CSideMenu::SButton SystemEntries[] = {
    {SideMenuEntry::Save, 20},      {SideMenuEntry::Load, 60},           {SideMenuEntry::WindowMode, 100},
    {SideMenuEntry::Settings, 140}, {SideMenuEntry::ReturnToTitle, 360}, {SideMenuEntry::Quit, 400},
};

/// Nothing when the menu begins with the side menu.
std::optional<SideMenuEntry> GetStartEntry(std::uint32_t flags) {
    using namespace StatusMenuFlag;
    switch (flags & StartPage) {
        case StatusPage:
            return SideMenuEntry::Status;
        case SkillPage:
        case NewSkillPage:
            return SideMenuEntry::Skills;
        case ItemPage:
        case StoragePage:
            return SideMenuEntry::Items;
        default:
            return std::nullopt;
    }
}

/// Another screen or dialog has the input.
bool IsElsewhere() {
    return TaskIsQuitDialogActive() || GsUIF::TheUIControl.IsCaptured();
}

/// All screens share the one guide.
void PrepareGuide() {
    TheControlGuide.SetPosition(GuideEnd);
    TheControlGuide.SetAlign(ControlGuideAlign::End);
    TheControlGuide.SetAlpha(255);
    TheControlGuide.ClearEntries();
}

}  // namespace

HRESULT SStatusMenuContext::AskOpener(SStatusMenuNotify& request) const {
    request.sender = task->GetParent();
    request.isUsable = request.isUsedByOpener = false;
    return opener ? static_cast<HRESULT>(opener->SendMessage(TaskMsg_ChildEvent, TaskMsgParam<STaskEvent>(&request)))
                  : S_FALSE;
}

CTWork_StatusMenu::CTWork_StatusMenu(CTaskInfo* opener, const SStatusMenuParam& param, CStatusMenuResource& resource,
                                     std::function<void()> leaveInBlack)
    : m_caption(param.caption),
      m_flags(param.flags),
      m_result(*param.result),
      m_leaveInBlack(std::move(leaveInBlack)),
      m_byMouse(param.byMouse ? *param.byMouse : m_ownByMouse),
      m_resource(resource),
      m_newItems(param.newItems),
      m_newSkills(param.newSkills),
      m_context{.opener = opener,
                .resource = m_resource,
                .background = m_background,
                .members = m_members,
                .byMouse = m_byMouse,
                .flags = m_flags,
                .mode = param.mode,
                .newItems = m_newItems,
                .newSkills = m_newSkills} {
    for (std::size_t place = 0; place < m_members.size(); ++place) {
        m_members[place] = {param.members[place], place};
    }
}

CTWork_StatusMenu::~CTWork_StatusMenu() {
    TaskKill(m_dialog);
    TaskKill(m_function);
}

HRESULT CTWork_StatusMenu::Init(CTaskInfo& task) {
    m_task = m_context.task = &task;
    task.SetStep(WorkProc<&CTWork_StatusMenu::Step>);
    task.SetDrawProc(WorkProc<&CTWork_StatusMenu::Draw>);
    task.SetMessageHandler(WorkProc<&CTWork_StatusMenu::OnMessage>);
    return m_layer.Push() ? S_OK : LogFail(E_FAIL);
}

STaskResult CTWork_StatusMenu::Step(CTaskInfo& /*task*/) {
    HRESULT hr = RunState();
    if (Succeeded(hr) && m_state != State::Load) {
        hr = Update(TheFrameTimer.GetElapsed());
    }
    return Failed(hr) ? TaskFail(LogHr(hr)) : TaskResult_Yield;
}

HRESULT CTWork_StatusMenu::RunState() {
    switch (m_state) {
        case State::Load:
            return Load();
        case State::EnterEntries:
            EnterEntries();
            return S_OK;
        case State::ChooseEntry:
            return ChooseEntry();
        case State::ChooseMember:
            ChooseMember();
            return S_OK;
        case State::OpenPage:
            return OpenPage();
        case State::Page:
            return RunPage();
        case State::AskToClose:
            TakeAnswer();
            return S_OK;
        case State::RunFunction:
            return S_OK;
        case State::Close:
            if (!m_sideMenu.IsMoving() && !IsAnyPanelMoving()) {
                m_task->Deactivate();
            }
            return S_OK;
    }
    return S_OK;
}

HRESULT CTWork_StatusMenu::Load() {
    const HRESULT hr = m_resource.PollLoad();
    return hr == S_OK ? Begin() : hr;
}

HRESULT CTWork_StatusMenu::Begin() {
    TRY(m_sprites.Allocate(CGsSprite::MaxQuads));
    TRY(m_background.Create(m_resource.GetCommon(), true));
    TRY(m_sideMenu.Create(m_resource.GetCommon(), m_byMouse));
    for (std::size_t place = 0; place < m_panels.size(); ++place) {
        TRY(m_panels[place].Create(m_resource, place));
    }
    TRY(m_light.SetState(CCursorAnimation::State::SmallPulse));
    PrepareGuide();
    TheFrameTimer.Skip();
    m_task->Show();
    m_isSystem = !HasMembers();
    m_entry = m_isSystem ? SideMenuEntry::Save : SideMenuEntry::Items;
    const std::optional<SideMenuEntry> start = GetStartEntry(m_flags);
    if (!start || !HasMembers()) {
        ShowEntries();
        return S_OK;
    }
    m_entry = *start;
    m_pageKind = FindStatusMenuPage(m_entry);
    m_member =
        static_cast<std::size_t>(std::ranges::find_if(m_members, &SStatusMenuMember::character) - m_members.begin());
    const bool isNew = (m_flags & StatusMenuFlag::StartPage) == StatusMenuFlag::NewSkillPage;
    m_sideMenu.SetItems(isNew ? SideMenuTitle::NewSkills : m_pageKind->title);
    PreparePage();
    return S_OK;
}

HRESULT CTWork_StatusMenu::Update(std::uint32_t elapsed) {
    m_background.Update(elapsed);
    m_light.Update(elapsed);
    for (CCharaInfoWindow& panel : m_panels) {
        panel.Update(elapsed);
    }
    if (m_page) {
        TRY(m_page->Update(elapsed));
    }
    return m_sideMenu.Update(elapsed);
}

STaskResult CTWork_StatusMenu::Draw(CTaskInfo& /*task*/) {
    const CScene scene;
    const HRESULT hr = scene ? DrawAll() : S_OK;
    return Failed(hr) ? TaskFail(LogHr(hr)) : TaskResult_Yield;
}

HRESULT CTWork_StatusMenu::DrawAll() {
    constexpr std::uint16_t PickedLight = 100;
    TRY(m_background.Draw(GameWindow::ClientRect));
    for (std::size_t place = 0; place < m_panels.size(); ++place) {
        const std::uint16_t pointed = m_choice.GetPointed() == place ? m_light.GetValue() : 0;
        TRY(m_panels[place].Draw(m_sprites, m_members[place], m_firstToSwap == place ? PickedLight : pointed));
    }
    if (m_page) {
        TRY(m_page->Draw());
    }
    TRY(m_sideMenu.Draw());
    MayFail(TheControlGuide.Draw());
    return S_OK;
}

// The side menu.

bool CTWork_StatusMenu::IsEntryEnabled(SideMenuEntry entry) const {
    switch (entry) {
        case SideMenuEntry::PartyOrder:
        case SideMenuEntry::System:
            return true;
        case SideMenuEntry::Save:
            return (m_flags & StatusMenuFlag::MaySave) != 0;
        case SideMenuEntry::Load:
            return (m_flags & StatusMenuFlag::MayLoad) != 0;
        case SideMenuEntry::WindowMode:
        case SideMenuEntry::Settings:
        case SideMenuEntry::ReturnToTitle:
        case SideMenuEntry::Quit:
            return true;
        default: {
            const SStatusMenuPageKind* const page = FindStatusMenuPage(entry);
            return page && (!page->needsMember ||
                            std::ranges::any_of(m_members, page->canChoose, &SStatusMenuMember::character));
        }
    }
}

void CTWork_StatusMenu::ShowEntries() {
    const std::span<const CSideMenu::SButton> entries =
        m_isSystem ? std::span<const CSideMenu::SButton>(SystemEntries) : PageEntries;
    std::vector<CSideMenu::SButton> buttons(entries.begin(), entries.end());
    for (CSideMenu::SButton& button : buttons) {
        button.isDisabled = !IsEntryEnabled(button.entry);
    }
    m_sideMenu.SetItems(SideMenuTitle::Entries, std::move(buttons));
    ShowPanels(HasMembers());
    m_state = State::EnterEntries;
}

void CTWork_StatusMenu::EnterEntries() {
    if (!m_sideMenu.IsMoving()) {
        m_sideMenu.Enable(m_entry);
        m_state = State::ChooseEntry;
    }
}

HRESULT CTWork_StatusMenu::ChooseEntry() {
    constexpr std::uint64_t Turn =
        Button::Left | Button::Right | Button::Menu | Button::PreviousPage | Button::NextPage;
    if (const std::optional<SideMenuEntry> entry = m_sideMenu.TakeChoice()) {
        m_entry = *entry;
        return TakeEntry(*entry);
    }
    if (IsElsewhere()) {
        return S_OK;
    }
    const bool isBack = TheInput.IsButtonPushed(Back);
    if (HasMembers() && (TheInput.IsButtonPushed(Turn) || (isBack && m_isSystem))) {
        m_byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        PlaySystemSe(isBack ? SystemSe::Cancel : SystemSe::Decide);
        SwitchEntries();
    } else if (isBack) {
        m_byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        return AskToClose();
    }
    return S_OK;
}

void CTWork_StatusMenu::SwitchEntries() {
    m_isSystem = !m_isSystem;
    m_entry = m_isSystem ? SideMenuEntry::Save : SideMenuEntry::System;
    ShowEntries();
}

HRESULT CTWork_StatusMenu::TakeEntry(SideMenuEntry entry) {
    switch (entry) {
        case SideMenuEntry::PartyOrder:
            return BeginMemberChoice(SideMenuTitle::PartyOrder);
        case SideMenuEntry::System:
            SwitchEntries();
            return S_OK;
        case SideMenuEntry::Save:
            return StartFunction(SystemFunction::Save);
        case SideMenuEntry::Load:
            return StartFunction(SystemFunction::Load);
        case SideMenuEntry::Settings:
            return StartFunction(SystemFunction::Settings);
        case SideMenuEntry::ReturnToTitle:
            return StartFunction(SystemFunction::ReturnToTitle);
        case SideMenuEntry::WindowMode:
            PostToMainWindow(MainWindowMessage::ToggleScreenMode);
            return S_OK;
        case SideMenuEntry::Quit:
            TheTaskController->RequestQuitDialog();
            return S_OK;
        default:
            return BeginPage(entry);
    }
}

// Members.

bool CTWork_StatusMenu::HasMembers() const {
    return std::ranges::any_of(m_members, [](const SStatusMenuMember& member) { return member.character != nullptr; });
}

bool CTWork_StatusMenu::IsAnyPanelMoving() const {
    return std::ranges::any_of(m_panels, &CCharaInfoWindow::IsMoving);
}

void CTWork_StatusMenu::ShowPanels(bool show) {
    for (CCharaInfoWindow& panel : m_panels) {
        show ? panel.Open() : panel.Close();
    }
}

HRESULT CTWork_StatusMenu::BeginPage(SideMenuEntry entry) {
    m_pageKind = FindStatusMenuPage(entry);
    if (!m_pageKind) {
        return S_OK;
    }
    if (m_pageKind->needsMember) {
        return BeginMemberChoice(m_pageKind->title, m_pageKind->canChoose);
    }
    m_sideMenu.SetItems(m_pageKind->title);
    PreparePage();
    return S_OK;
}

HRESULT CTWork_StatusMenu::BeginMemberChoice(SideMenuTitle title, MemberTest canChoose) {
    m_sideMenu.SetItems(title);
    m_state = State::ChooseMember;
    return m_choice.Open(m_members, m_member, m_byMouse, canChoose);
}

void CTWork_StatusMenu::ChooseMember() {
    if (const std::optional<std::size_t> place = m_choice.TakeChoice()) {
        TakeMember(*place);
        return;
    }
    if (IsElsewhere() || !TheInput.IsButtonPushed(Back)) {
        return;
    }
    m_byMouse = TheInput.IsButtonPushed(Button::MouseRight);
    PlaySystemSe(SystemSe::Cancel);
    if (m_firstToSwap) {
        m_firstToSwap.reset();
        return;
    }
    m_choice.Close();
    ShowEntries();
}

void CTWork_StatusMenu::TakeMember(std::size_t place) {
    m_member = place;
    if (m_entry != SideMenuEntry::PartyOrder) {
        m_choice.Close();
        PreparePage();
    } else if (m_firstToSwap) {
        SwapMembers(*std::exchange(m_firstToSwap, std::nullopt), place);
    } else {
        m_firstToSwap = place;
    }
}

/// Swaps two members of the party, and their panels with them. Members who aren't the party's own stay in their places.
void CTWork_StatusMenu::SwapMembers(std::size_t first, std::size_t second) {
    const bool isParty = TheStdParty.GetMember(first) == m_members[first].character &&
                         TheStdParty.GetMember(second) == m_members[second].character;
    if (isParty && (m_flags & StatusMenuFlag::ViewOnly) == 0 && Succeeded(TheStdParty.SwapMembers(first, second))) {
        std::swap(m_members[first], m_members[second]);
        LocalSaveKeepChange();
    }
}

// Pages.

void CTWork_StatusMenu::PreparePage() {
    ShowPanels(false);
    m_state = State::OpenPage;
}

HRESULT CTWork_StatusMenu::OpenPage() {
    if (m_sideMenu.IsMoving() || IsAnyPanelMoving()) {
        return S_OK;
    }
    m_state = State::Page;
    m_page = m_pageKind->create(m_context);
    return m_page->Open(m_member);
}

HRESULT CTWork_StatusMenu::RunPage() {
    if (IsElsewhere()) {
        return S_OK;
    }
    StatusMenuPageEnd end = StatusMenuPageEnd::Open;
    TRY(m_page->HandleInput(end));
    if (end == StatusMenuPageEnd::CloseMenu) {
        Close();
    } else if (end == StatusMenuPageEnd::Left) {
        constexpr std::uint32_t startPage = StatusMenuFlag::StartPage;
        if ((m_flags & StatusMenuFlag::OnePage) != 0 && (m_flags & startPage) != 0) {
            return AskToClose();
        }
        PlaySystemSe(SystemSe::Cancel);
        LeavePage();
        ShowEntries();
    }
    return S_OK;
}

void CTWork_StatusMenu::LeavePage() {
    if (m_page) {
        m_page->Close();
    }
    TheControlGuide.ClearEntries();
}

// The end.

HRESULT CTWork_StatusMenu::AskToClose() {
    m_askedFrom = m_state;
    m_state = State::AskToClose;
    m_answer = AnswerYes;
    return m_caption.empty()
               ? S_OK
               : QueryDialogEsCreate(m_dialog, m_task,
                                     YesOrCancel({.text = m_caption, .drawPriority = m_task->GetDrawPriority() + 1}),
                                     m_answer, &m_byMouse);
}

void CTWork_StatusMenu::TakeAnswer() {
    if (m_dialog) {
        return;
    }
    if (m_answer != AnswerYes) {
        m_state = m_askedFrom;
        return;
    }
    PlaySystemSe(SystemSe::Cancel);
    Close();
}

void CTWork_StatusMenu::Close() {
    LeavePage();
    ShowPanels(false);
    m_sideMenu.SetItems(SideMenuTitle::None);
    m_state = State::Close;
}

HRESULT CTWork_StatusMenu::StartFunction(SystemFunction function) {
    m_sideMenu.Disable();
    m_state = State::RunFunction;
    return SystemCommonFunctionsCreate(m_function, m_task,
                                       {.function = function,
                                        .noSave = !IsEntryEnabled(SideMenuEntry::Save),
                                        .noLoad = !IsEntryEnabled(SideMenuEntry::Load),
                                        .drawPriority = m_task->GetDrawPriority() + 1},
                                       &m_byMouse);
}

int CTWork_StatusMenu::OnMessage(CTaskInfo& /*task*/, int message, std::intptr_t param) {
    const auto* const event = message == TaskMsg_ChildEvent ? TaskMsgRecord<const STaskEvent>(param) : nullptr;
    if (!event || event->sender != m_function) {
        return 0;
    }
    switch (event->code) {
        case SystemFunctionCode::Over:
            PrepareGuide();
            m_state = State::EnterEntries;
            break;
        case SystemFunctionCode::LoadSlot:
            LeaveGame(SStatusMenuResult::LoadSlot,
                      static_cast<std::int32_t>(static_cast<const SSystemFunctionEvent*>(event)->slot));
            break;
        case SystemFunctionCode::ReturnToTitle:
            LeaveGame(SStatusMenuResult::ReturnToTitle);
            break;
        default:
            break;
    }
    return 0;
}

/// The screen is black, and stays so.
void CTWork_StatusMenu::LeaveGame(SStatusMenuResult::Code code, std::int32_t value) {
    m_result = {.code = code, .value = value};
    m_leaveInBlack();
    m_task->Deactivate();
}
