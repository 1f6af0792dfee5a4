#include "windowcontrol/SystemTray.h"

#include <algorithm>
#include <map>

#include "MainWindow.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveDeque.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "userinterface/UIFControl.h"
#include "window/GameWindow.h"
#include "windowcontrol/SystemTrayArt.h"
#include "windowcontrol/SystemTrayFace.h"
#include "windowcontrol/SystemTrayHiding.h"

namespace {

namespace Art = SystemTrayArt;

constexpr POINT TrayPlace = CSystemTrayFace::Place;
constexpr RECT TrayRect = RectAt(TrayPlace, Art::Tray);
/// Here the mouse pointer makes the tray appear.
constexpr RECT HoverRect{TrayRect.left, TrayRect.top - 10, TrayRect.right, TrayRect.bottom};

enum ButtonId : std::uint16_t {
    Auto,
    Skip,
    Backlog,
    Save,
    Load,
    QuickSave,
    QuickLoad,
    Settings,
    HideWindows,
    Pin,
    Count
};

/// What a button sends, and when it is there.
struct SButtonRule {
    std::uint64_t key = 0;
    std::int32_t code = TrayCode::None;
    bool toldApart = true;        ///< By mouse the code is one higher.
    std::uint32_t shownWith = 0;  ///< TrayAvailability
    std::uint32_t usableWith = 0;
};
constexpr std::array<SButtonRule, Count> Rules{{
    {Button::Auto, TrayCode::Auto, false},
    {Button::Skip, TrayCode::Skip, false},
    {Button::Backlog, TrayCode::Backlog},
    {Button::Save, TrayCode::Save, true, TrayAvailability::Save, TrayAvailability::Save},
    {Button::Load, TrayCode::Load, true, TrayAvailability::Load, TrayAvailability::Load},
    {Button::QuickSave, TrayCode::QuickSave, true, TrayAvailability::Save, TrayAvailability::QuickSave},
    {Button::QuickLoad, TrayCode::QuickLoad, true, TrayAvailability::Load, TrayAvailability::QuickLoad},
    {Button::Settings, TrayCode::Settings},
    {Button::ToggleWindows | Button::MouseMiddle, TrayCode::HideWindows, false},
    {0, TrayCode::Pin, false},
}};
/// When several are wanted in one frame, the first counts.
constexpr ButtonId Precedence[] = {Pin, HideWindows, Settings, Save, Load, QuickSave, QuickLoad, Auto, Skip, Backlog};
/// From left to right, for the direction keys.
constexpr ButtonId Order[] = {Auto, Skip, Backlog, QuickSave, QuickLoad, Save, Load, Settings, Pin, HideWindows};

bool HasQuickSave() {
    return TheQuickSaves.GetSaveCount() != 0;
}

class CTWork_SystemTray : public ITaskWork, public GsUIF::IItemHandler {
public:
    HRESULT Init(CTaskInfo& task, const SSystemTrayParam& param);
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);
    bool OnNotify(GsUIF::CItem& item, const GsUIF::SItemNotify& notify) override;
    void OnNavigate(GsUIF::CItem& item, GsUIF::SItemNavigation& navigation) override;
    void OnFocusEntry(GsUIF::CItem& item, GsUIF::SItemFocusEntry& entry) override;

    HRESULT Poll(std::int32_t& code, bool keepModes);
    bool IsInputForButtons() const;
    void EnableInput(bool enable) {
        m_isInputEnabled = enable;
        UpdateInput();
    }
    void SetAvailability(std::uint32_t availability) {
        m_availability = availability;
        UpdateButtons();
    }
    void SetCanSkip(bool canSkip) {
        m_canSkip = canSkip;
        UpdateButtons();
    }
    GsUIF::CItem* GetEdgeButton(bool first) const;

    void SetAutoWait(std::uint32_t milliseconds) { m_autoWait = milliseconds; }
    bool IsAutoWaiting() const { return m_autoWait != 0; }
    void RestartHideTimer() { m_hiding.Delay(TheSystemInf.IsTrayAutoHide()); }

    HRESULT AddBlocker(const CTaskInfo* task);
    HRESULT SetBlocker(const CTaskInfo* task, std::uint32_t usable);
    HRESULT RemoveBlocker(const CTaskInfo* task);

private:
    HRESULT CreateButtons();
    void UpdateInput();
    /// Whether the story, the saves and the blockers let each button be used is asked anew in every frame.
    void UpdateButtons();
    bool IsAllowed(ButtonId id) const;
    bool IsDrawn(ButtonId id) const;
    GsUIF::CItem* GetButton(ButtonId id) const { return m_items->FindChild(id); }
    const GsUIF::CItem* FindFocus() const;

    bool IsListening() const { return !m_items->IsUnusable() && m_items->IsInActiveLayer(); }
    bool IsClicked() const;
    HRESULT FindCommand(std::int32_t& code);
    HRESULT Send(std::int32_t& code);
    std::int32_t TakeDecision();

    STrayButtonLook GetLook(ButtonId id) const;

    CTaskInfo* m_task = nullptr;
    GsUIF::CItemOwner m_items;
    std::uint32_t m_availability = 0;
    bool m_canSkip = true;
    bool m_isInputEnabled = true;
    std::map<const CTaskInfo*, std::uint32_t> m_blockers;  ///< With the buttons that each leaves usable.

    std::optional<ButtonId> m_pressed;
    std::optional<ButtonId> m_decided;  ///< Since the last frame.
    bool m_decidedByMouse = false;
    std::optional<std::int32_t> m_code;  ///< This frame's, once somebody has asked.

    std::uint32_t m_autoWait = 0;
    CTrayHiding m_hiding;
    CSystemTrayFace m_face;
};

HRESULT CTWork_SystemTray::Init(CTaskInfo& task, const SSystemTrayParam& param) {
    using namespace GsUIF;
    TRY(m_face.Init());
    m_task = &task;
    m_availability = param.availability;
    const SItemLinks links{
        .up = ItemLink::Previous, .down = ItemLink::Next, .left = ItemLink::Previous, .right = ItemLink::Next};
    TRY(TheUIControl.CreateItem(m_items, nullptr,
                                {.id = param.itemId,
                                 .x = TrayPlace.x,
                                 .y = TrayPlace.y,
                                 .width = Art::Tray.cx,
                                 .height = Art::Tray.cy,
                                 .links = links},
                                *this));
    m_items->SetLayer(0);
    TRY(CreateButtons());
    m_hiding = CTrayHiding(TheSystemInf.IsTrayAutoHide());
    UpdateButtons();
    return S_OK;
}

HRESULT CTWork_SystemTray::CreateButtons() {
    using namespace GsUIF;
    constexpr std::size_t Last = std::size(Order) - 1;
    for (std::size_t i = 0; i <= Last; ++i) {
        const ButtonId id = Order[i];
        const Art::Button& art = Art::Buttons[id];
        TRY(TheUIControl.CreateButton(
            m_items.Get(), {.id = id,
                            .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst,
                            .x = art.place.x,
                            .y = art.place.y,
                            .width = art.size.cx,
                            .height = art.size.cy,
                            .links = {.left = Order[i == 0 ? Last : i - 1], .right = Order[i == Last ? 0 : i + 1]}}));
    }
    return S_OK;
}

// Which buttons can be used.

bool CTWork_SystemTray::IsAllowed(ButtonId id) const {
    const SButtonRule& rule = Rules[id];
    const bool isBlocked = id < Pin && std::ranges::any_of(m_blockers, [id](const auto& blocker) {
                               return (blocker.second >> id & 1) == 0;
                           });
    return !isBlocked && (m_availability & rule.usableWith) == rule.usableWith && (id != Skip || m_canSkip) &&
           (id != QuickLoad || HasQuickSave());
}

bool CTWork_SystemTray::IsDrawn(ButtonId id) const {
    const std::uint32_t needed = Rules[id].shownWith;
    return (m_availability & needed) == needed && (id != QuickLoad || HasQuickSave());
}

void CTWork_SystemTray::UpdateButtons() {
    for (std::uint16_t id = 0; id < Count; ++id) {
        const bool isAllowed = IsAllowed(static_cast<ButtonId>(id));
        GsUIF::CItem* const button = GetButton(static_cast<ButtonId>(id));
        if (isAllowed == ((button->GetFlags() & GsUIF::ItemFlag::Disabled) != 0)) {
            button->Enable(isAllowed);
        }
    }
}

void CTWork_SystemTray::UpdateInput() {
    m_items->Enable(m_isInputEnabled && m_task->Has(TaskFlag::Active) && m_task->Has(TaskFlag::Visible));
}

int CTWork_SystemTray::OnMessage(CTaskInfo& /*task*/, int message, std::intptr_t /*param*/) {
    if (message == TaskMsg_ActiveChanged || message == TaskMsg_VisibleChanged) {
        UpdateInput();
    }
    return 0;
}

HRESULT CTWork_SystemTray::AddBlocker(const CTaskInfo* task) {
    if (!TaskIsActive(task)) {
        return LogFail(E_INVALIDARG);
    }
    m_blockers.emplace(task, TrayButtons::All);
    return S_OK;
}

HRESULT CTWork_SystemTray::SetBlocker(const CTaskInfo* task, std::uint32_t usable) {
    const auto blocker = m_blockers.find(task);
    if (blocker == m_blockers.end()) {
        return LogFail(E_NOT_FOUND);
    }
    blocker->second = usable;
    UpdateButtons();
    return S_OK;
}

HRESULT CTWork_SystemTray::RemoveBlocker(const CTaskInfo* task) {
    if (m_blockers.erase(task) == 0) {
        return LogFail(E_NOT_FOUND);
    }
    UpdateButtons();
    return S_OK;
}

// What the player does with them.

const GsUIF::CItem* CTWork_SystemTray::FindFocus() const {
    const GsUIF::CItem* const focus = GsUIF::TheUIControl.GetFocusItem();
    return focus && focus->GetParent() == m_items.Get() ? focus : nullptr;
}

GsUIF::CItem* CTWork_SystemTray::GetEdgeButton(bool first) const {
    GsUIF::CItem* found = nullptr;
    for (const ButtonId id : Order) {
        GsUIF::CItem* const button = GetButton(id);
        if (button->IsUsable() && (!first || !found)) {
            found = button;
        }
    }
    return found;
}

bool CTWork_SystemTray::OnNotify(GsUIF::CItem& /*item*/, const GsUIF::SItemNotify& notify) {
    using GsUIF::ItemEvent;
    const auto id = static_cast<ButtonId>(notify.item->GetId());
    switch (notify.event) {
        case ItemEvent::ChildGetsFocus:
            return GsUIF::TheUIControl.IsQuiet();  // not given back after a menu: Enter is to read on
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            m_hiding.Delay(false);
            PlayFocusSe();
            break;
        case ItemEvent::Pressed:
            if (!m_hiding.IsHidden()) {  // a touch on the hidden tray only makes it appear
                m_pressed = id;
            }
            break;
        case ItemEvent::DraggedOff:
        case ItemEvent::FocusLost:
            m_pressed.reset();
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            m_decidedByMouse = notify.event == ItemEvent::Clicked;
            if (m_pressed || !m_decidedByMouse) {
                m_decided = id;
            }
            m_pressed.reset();
            break;
        case ItemEvent::Cancelled:
            PlaySystemSe(SystemSe::Cancel);
            if (GsUIF::CItem* const choice = PanelAskWhereTo(*m_task, GsUIF::Direction::Left)) {
                choice->SetFocusQuietly();
            }
            return true;
        default:
            break;
    }
    return false;
}

void CTWork_SystemTray::OnNavigate(GsUIF::CItem& /*item*/, GsUIF::SItemNavigation& navigation) {
    if (!navigation.target) {
        navigation.target = PanelAskWhereTo(*m_task, navigation.direction);
    }
}

void CTWork_SystemTray::OnFocusEntry(GsUIF::CItem& /*item*/, GsUIF::SItemFocusEntry& entry) {
    entry.target = GetEdgeButton(!entry.backward);
}

/// The code of the button that was decided on since the last frame. After a key the tray gives the focus up.
std::int32_t CTWork_SystemTray::TakeDecision() {
    if (!m_decided) {
        return TrayCode::None;
    }
    const SButtonRule& rule = Rules[*m_decided];
    m_decided.reset();
    if (!m_decidedByMouse) {
        if (GsUIF::CItem* const focus = GsUIF::TheUIControl.GetFocusItem(); focus && FindFocus()) {
            focus->KillFocus();
        }
    }
    return rule.code + (rule.toldApart && m_decidedByMouse ? 1 : 0);
}

bool CTWork_SystemTray::IsClicked() const {
    return m_task->Has(TaskFlag::Visible) && TrayRect.Contains(TheInput.GetMousePos()) &&
           TheInput.IsButtonPushed(Button::MouseLeft);
}

bool CTWork_SystemTray::IsInputForButtons() const {
    const auto isKeyPushed = [this](ButtonId id) { return IsAllowed(id) && TheInput.IsButtonPushed(Rules[id].key); };
    return IsListening() && (m_decided || IsClicked() || std::ranges::any_of(Precedence, isKeyPushed));
}

/// None, Taken, or a command that is still to be sent.
HRESULT CTWork_SystemTray::FindCommand(std::int32_t& code) {
    code = TrayCode::None;
    if (TaskIsQuitDialogActive()) {
        return S_OK;
    }
    const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
    if (m_autoWait > elapsed) {
        m_autoWait -= elapsed;
        std::int32_t waits = TrayCode::AutoWaits;
        TRY(Send(waits));
    } else {
        m_autoWait = 0;
    }
    const bool isTouched = FindFocus() && GsUIF::TheUIControl.IsCaptured();
    const std::int32_t decision = TakeDecision();
    if (!IsListening()) {
        return S_OK;
    }
    for (const ButtonId id : Precedence) {
        const SButtonRule& rule = Rules[id];
        const bool isDecided =
            decision != 0 && (decision == rule.code || decision == rule.code + (rule.toldApart ? 1 : 0));
        if (IsAllowed(id) && (isDecided || TheInput.IsButtonPushed(rule.key))) {
            code = TheInput.IsButtonPushed(rule.key) ? rule.code : decision;
            return S_OK;
        }
    }
    if (IsAllowed(Backlog) && TheSystemInf.IsWheelOpensBacklog() && GetMouseWheelNotches() > 0) {
        code = TrayCode::Backlog + 1;
    } else if (TheInput.IsButtonPushed(Button::Menu)) {
        code = TrayCode::StatusMenu;
    } else if (TheInput.IsButtonPushed(Button::MouseRight)) {
        code = TrayCode::StatusMenu + 1;
    } else if (isTouched || decision != TrayCode::None || IsClicked()) {
        code = TrayCode::Taken;
    }
    return S_OK;
}

/// What the parent takes care of becomes Taken.
HRESULT CTWork_SystemTray::Send(std::int32_t& code) {
    SPanelEvent event;
    event.code = code;
    if (const int answer = m_task->NotifyParent(event); answer != 0) {
        code = TrayCode::Taken;
        return answer < 0 ? LogFail(E_FAIL) : S_OK;
    }
    return S_OK;
}

/// A command ends automatic reading and skipping where the settings say so, but not the mode that it switches itself.
void EndModes(std::int32_t code) {
    const bool isCommand = code != TrayCode::None && code != TrayCode::Taken;
    if (isCommand && code != TrayCode::Auto && TheSystemInf.IsCancelAutoOnKey()) {
        SetAutoMode(false);
    }
    if (isCommand && code != TrayCode::Skip && TheSystemInf.IsCancelSkipOnKey()) {
        SetSkipMode(false);
    }
}

/// An input that would advance the story ends a running mode instead. True when it did.
bool EndModesOnInput() {
    const bool wasSkip = IsSkipMode(), wasAuto = IsAutoMode();
    ScenarioCancelModesOnInput();
    return IsSkipMode() != wasSkip || IsAutoMode() != wasAuto;
}

HRESULT CTWork_SystemTray::Poll(std::int32_t& code, bool keepModes) {
    if (m_code) {
        code = *m_code != TrayCode::None ? TrayCode::Taken : TrayCode::None;
        return S_OK;
    }
    UpdateButtons();
    HRESULT hr = FindCommand(code);
    if (Succeeded(hr) && code > TrayCode::Taken) {
        if (code == TrayCode::Pin) {
            TheSystemInf.SetTrayAutoHide(!TheSystemInf.IsTrayAutoHide());
        }
        hr = Send(code);
    }
    if (code == TrayCode::None && !keepModes && EndModesOnInput()) {
        code = TrayCode::Taken;
    }
    m_code = code;
    EndModes(code);
    return hr;
}

STaskResult CTWork_SystemTray::Step(CTaskInfo& task) {
    std::int32_t code = TrayCode::None;
    const HRESULT hr = m_code ? S_OK : Poll(code, true);
    m_code.reset();
    ScenarioSetInputTaken(false);
    if (task.Has(TaskFlag::Visible)) {
        const bool isWanted = HoverRect.Contains(TheInput.GetMousePos()) || FindFocus();
        m_hiding.Advance(TheFrameTimer.GetElapsed(), TheSystemInf.IsTrayAutoHide(), isWanted, !m_items->IsUnusable());
    }
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult CTWork_SystemTray::Draw(CTaskInfo& /*task*/) {
    std::array<STrayButtonLook, Count> looks;
    for (std::uint16_t id = 0; id < Count; ++id) {
        looks[id] = GetLook(static_cast<ButtonId>(id));
    }
    m_face.Draw(m_hiding.GetAlpha(), looks, FindFocus());
    return TaskResult_Yield;
}

STrayButtonLook CTWork_SystemTray::GetLook(ButtonId id) const {
    const GsUIF::CItem& button = *GetButton(id);
    const bool isOn =
        (id == Auto && IsAutoMode()) || (id == Skip && IsSkipMode()) || (id == Pin && !TheSystemInf.IsTrayAutoHide());
    const bool isUsable = button.IsUsable();
    const TrayLook look = isOn || m_pressed == id ? TrayLook::Pressed
                          : !isUsable             ? TrayLook::Unusable
                          : button.HasFocus()     ? TrayLook::Focused
                                                  : TrayLook::AtRest;
    return {.isDrawn = IsDrawn(id), .look = look, .isDim = isOn && !isUsable};
}

/// Null, and a log line, when the task is no tray.
CTWork_SystemTray* Find(const CTaskInfo* tray) {
    CTWork_SystemTray* work = nullptr;
    MayFail(LogHr(GetWork(tray, work)));
    return work;
}

}  // namespace

HRESULT SystemTrayCreate(TaskSlot& slot, CTaskInfo* parent, const SSystemTrayParam& param) {
    if (param.itemId == 0) {
        return LogFail(E_INVALIDARG);
    }
    CTaskInfo* const task = TaskCreate(&slot);
    CTWork_SystemTray* const work = TaskAttachWork<CTWork_SystemTray>(task);
    const HRESULT hr = work ? work->Init(*task, param) : E_FAIL;
    if (Failed(hr)) {
        TaskDestroy(task);
        return LogHr(hr);
    }
    task->SetStep(WorkProc<&CTWork_SystemTray::Step>);
    task->SetDrawProc(WorkProc<&CTWork_SystemTray::Draw>);
    task->SetMessageHandler(WorkProc<&CTWork_SystemTray::OnMessage>);
    task->SetMovePriority(param.movePriority);
    task->SetDrawPriority(param.drawPriority);
    task->Show();
    return TaskAttach(parent, task) ? S_OK : LogFail(E_FAIL);
}

bool SystemTrayIsShown(const CTaskInfo* tray) {
    return TaskIsActive(tray) && tray->Has(TaskFlag::Visible);
}

HRESULT SystemTrayPollButton(CTaskInfo* tray, std::int32_t& code, bool keepModes) {
    CTWork_SystemTray* const work = Find(tray);
    return work ? work->Poll(code, keepModes) : E_INVALIDARG;
}

void SystemTrayTakeInput(CTaskInfo* tray) {
    const CTWork_SystemTray* const work = FindWork<CTWork_SystemTray>(tray);
    ScenarioSetInputTaken(work && work->IsInputForButtons());
}
void SystemTrayEnableInput(CTaskInfo* tray, bool enable) {
    if (CTWork_SystemTray* const work = Find(tray)) {
        work->EnableInput(enable);
    }
}
void SystemTraySetAvailability(CTaskInfo* tray, std::uint32_t availability) {
    if (CTWork_SystemTray* const work = Find(tray)) {
        work->SetAvailability(availability);
    }
}
void SystemTraySetButtonMask(CTaskInfo* tray, bool canSkip) {
    if (CTWork_SystemTray* const work = Find(tray)) {
        work->SetCanSkip(canSkip);
    }
}
void SystemTrayRestartHideTimer(CTaskInfo* tray) {
    if (CTWork_SystemTray* const work = Find(tray)) {
        work->RestartHideTimer();
    }
}

GsUIF::CItem* SystemTrayGetEdgeButton(const CTaskInfo* tray, bool first) {
    const CTWork_SystemTray* const work = FindWork<CTWork_SystemTray>(tray);
    return work ? work->GetEdgeButton(first) : nullptr;
}

HRESULT SystemTraySetAutoWait(CTaskInfo* tray, std::uint32_t milliseconds) {
    CTWork_SystemTray* const work = Find(tray);
    if (!work) {
        return E_INVALIDARG;
    }
    work->SetAutoWait(milliseconds);
    return S_OK;
}
bool SystemTrayIsAutoWaiting(const CTaskInfo* tray) {
    const CTWork_SystemTray* const work = FindWork<CTWork_SystemTray>(tray);
    return work && work->IsAutoWaiting();
}

HRESULT SystemTrayAddBlocker(CTaskInfo* tray, const CTaskInfo* task) {
    CTWork_SystemTray* const work = Find(tray);
    return work ? work->AddBlocker(task) : E_INVALIDARG;
}
HRESULT SystemTraySetBlockerHidden(CTaskInfo* tray, const CTaskInfo* task, std::uint32_t usable) {
    CTWork_SystemTray* const work = Find(tray);
    return work ? work->SetBlocker(task, usable) : E_INVALIDARG;
}
HRESULT SystemTrayRemoveBlocker(CTaskInfo* tray, const CTaskInfo* task) {
    CTWork_SystemTray* const work = Find(tray);
    return work ? work->RemoveBlocker(task) : E_INVALIDARG;
}
