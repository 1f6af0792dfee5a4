#include "windowcontrol/SystemTray.h"

#include <algorithm>
#include <map>

#include "MainWindow.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/GsSprite.h"
#include "directgraphics/Scene.h"
#include "savecontrol/LocalSaveDeque.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "userinterface/UIFControl.h"
#include "window/GameWindow.h"
#include "windowcontrol/PolyWindow.h"
#include "windowcontrol/SystemTrayArt.h"
#include "windowcontrol/SystemTrayPicture.h"

namespace {

namespace Art = SystemTrayArt;

constexpr POINT TrayPlace{0, GameWindow::ClientHeight - Art::Tray.cy};
constexpr RECT TrayRect{TrayPlace.x, TrayPlace.y, TrayPlace.x + Art::Tray.cx, TrayPlace.y + Art::Tray.cy};
/// Where the mouse calls the tray.
constexpr RECT HoverRect{TrayRect.left, TrayRect.top - 10, TrayRect.right, TrayRect.bottom};

constexpr std::uint32_t ShowTime = 100, HideTime = 200, HideDelay = 2000;  // ms
constexpr std::int32_t FullyHidden = 256;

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
    {Button::ShowWindows | Button::MouseMiddle, TrayCode::HideWindows, false},
    {0, TrayCode::Pin, false},
}};
/// When several are wanted in one frame, the first counts.
constexpr ButtonId Precedence[] = {Pin, HideWindows, Settings, Save, Load, QuickSave, QuickLoad, Auto, Skip, Backlog};
/// From left to right, for the direction keys.
constexpr ButtonId Order[] = {Auto, Skip, Backlog, QuickSave, QuickLoad, Save, Load, Settings, Pin, HideWindows};

enum Look : std::int32_t { AtRest, Focused, Pressed, Unusable };

bool HasQuickSave() {
    return TheQuickSaves.GetSaveCount() != 0;
}

SPolyWindowSkin MakeStrip(const Art::Strip& strip) {
    using PolyPartMode::Stretch;
    constexpr SPolyWindowPart None{0, 0, PolyPartMode::Hidden};
    const auto part = [&strip](std::int32_t x) { return SPolyWindowPart{strip.place.x + x, strip.place.y, Stretch}; };
    return {
        .borders = {strip.border, strip.height, strip.border, 0},
        .centre = {strip.middle, 0},
        .parts = {{part(0), part(strip.border + strip.middle), None, None, part(strip.border), None, None, None, None}},
        .cells = {},
        .minSize = {0, 0},
        .insets = {},
        .texture = TheSystemTrayPicture.GetTexture()};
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
    void RestartHideTimer() { m_hideDelay = TheSystemInf.IsTrayAutoHide() ? HideDelay : 0; }

    HRESULT AddBlocker(const CTaskInfo* task);
    HRESULT SetBlocker(const CTaskInfo* task, std::uint32_t usable);
    HRESULT RemoveBlocker(const CTaskInfo* task);

private:
    enum class Motion { Showing, Shown, Hiding, Hidden };

    HRESULT CreateButtons();
    void UpdateInput();
    /// Whether the story, the saves and the blockers let each button be used is asked anew in every frame.
    void UpdateButtons();
    bool IsAllowed(ButtonId id) const;
    bool IsDrawn(ButtonId id) const;
    GsUIF::CItem* GetButton(ButtonId id) const { return m_items->FindChild(id); }
    const GsUIF::CItem* FindFocus() const;

    HRESULT FindCommand(std::int32_t& code);
    HRESULT Send(std::int32_t& code);
    std::int32_t TakeDecision();

    bool IsWanted() const { return HoverRect.Contains(TheInput.GetMousePos()) || FindFocus(); }
    void Animate(std::uint32_t elapsed);
    void DrawButtons(std::uint32_t alpha);
    void DrawFocus(std::uint8_t alpha);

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
    std::uint32_t m_hideDelay = 0;
    Motion m_motion = Motion::Shown;
    std::uint32_t m_elapsed = 0;
    std::int32_t m_hiding = 0;  ///< From 0, shown, to FullyHidden.

    CGsSprite m_sprite;
    CPolyWindow m_ground, m_trim, m_wideFocus, m_smallFocus;
};

HRESULT CTWork_SystemTray::Init(CTaskInfo& task, const SSystemTrayParam& param) {
    using namespace GsUIF;
    if (!TheSystemTrayPicture.GetTexture()) {
        return LogFail(E_NOT_INITIALISED);
    }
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
    TRY(m_ground.SetSkin(MakeStrip(Art::Ground)));
    TRY(m_trim.SetSkin(MakeStrip(Art::Trim)));
    TRY(m_wideFocus.SetSkin(MakeStrip(Art::WideFocus)));
    TRY(m_smallFocus.SetSkin(MakeStrip(Art::SmallFocus)));
    for (CPolyWindow* const glow : {&m_wideFocus, &m_smallFocus}) {
        TRY(glow->SetBlend(GsBlendAdd));
    }
    TRY(m_sprite.Allocate(Count));
    if (TheSystemInf.IsTrayAutoHide()) {
        m_motion = Motion::Hidden;
        m_hiding = FullyHidden;
    }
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
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            m_hideDelay = 0;
            PlaySystemSe(SystemSe::FocusMoved);
            break;
        case ItemEvent::Pressed:
            m_pressed = id;
            break;
        case ItemEvent::DraggedOff:
        case ItemEvent::FocusLost:
            m_pressed.reset();
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            m_pressed.reset();
            m_decided = id;
            m_decidedByMouse = notify.event == ItemEvent::Clicked;
            break;
        case ItemEvent::Cancelled:
            PlaySystemSe(SystemSe::Cancel);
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

/// The code of the button that was decided on since the last frame. After a key the tray gives the focus back.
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
    if (m_items->IsUnusable() || !m_items->IsInActiveLayer()) {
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
    } else if (isTouched || decision != TrayCode::None ||
               (m_task->Has(TaskFlag::Visible) && TrayRect.Contains(TheInput.GetMousePos()) &&
                TheInput.IsButtonPushed(Button::MouseLeft))) {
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

/// A command ends the mode that it doesn't switch itself.
void EndModes(std::int32_t code) {
    const bool isCommand = code != TrayCode::None && code != TrayCode::Taken;
    if (isCommand && code != TrayCode::Auto && TheSystemInf.IsCancelAutoOnKey()) {
        SetAutoMode(false);
    }
    if (isCommand && code != TrayCode::Skip && TheSystemInf.IsCancelSkipOnKey()) {
        SetSkipMode(false);
    }
}

/// An advance input only ends the mode that it finds.
bool EndModesOnInput() {
    if (!ScenarioIsAdvanceInput()) {
        return false;
    }
    const bool endsSkip = IsSkipMode() && TheSystemInf.IsCancelSkipOnKey();
    const bool endsAuto = IsAutoMode() && TheSystemInf.IsCancelAutoOnKey();
    if (endsSkip) {
        SetSkipMode(false);
    }
    if (endsAuto) {
        SetAutoMode(false);
    }
    return endsSkip || endsAuto;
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

// The picture.

void CTWork_SystemTray::Animate(std::uint32_t elapsed) {
    const auto start = [this](Motion motion, std::uint32_t from) {
        m_motion = motion;
        m_elapsed = from;
    };
    const auto show = [&] {
        start(Motion::Showing, static_cast<std::uint32_t>(FullyHidden - m_hiding) * ShowTime / FullyHidden);
    };
    switch (m_motion) {
        case Motion::Showing:
            m_elapsed = std::min(m_elapsed + elapsed, ShowTime);
            m_hiding = FullyHidden - static_cast<std::int32_t>(m_elapsed * FullyHidden / ShowTime);
            m_motion = m_hiding == 0 ? Motion::Shown : Motion::Showing;
            break;
        case Motion::Shown:
            if (TheSystemInf.IsTrayAutoHide() && !IsWanted()) {
                start(Motion::Hiding, 0);
            }
            break;
        case Motion::Hiding:
            if (m_hideDelay > 0) {
                m_hideDelay -= std::min(m_hideDelay, elapsed);
            } else {
                m_elapsed = std::min(m_elapsed + elapsed, HideTime);
                m_hiding = static_cast<std::int32_t>(m_elapsed * FullyHidden / HideTime);
            }
            if (IsWanted() && !m_items->IsUnusable()) {
                show();
            } else if (m_hiding == FullyHidden) {
                m_motion = Motion::Hidden;
            }
            break;
        case Motion::Hidden:
            if (!m_items->IsUnusable() && (IsWanted() || m_hideDelay > 0 || !TheSystemInf.IsTrayAutoHide())) {
                show();
            }
            break;
    }
}

STaskResult CTWork_SystemTray::Step(CTaskInfo& task) {
    std::int32_t code = TrayCode::None;
    const HRESULT hr = m_code ? S_OK : Poll(code, true);
    m_code.reset();
    if (task.Has(TaskFlag::Visible)) {
        Animate(TheFrameTimer.GetElapsed());
    }
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

STaskResult CTWork_SystemTray::Draw(CTaskInfo& /*task*/) {
    const auto alpha = static_cast<std::uint8_t>(255 - 255 * m_hiding / FullyHidden);
    if (alpha == 0 || TheSystemTrayPicture.GetTexture()->IsTemporarilyReleased()) {
        return TaskResult_Yield;
    }
    if (const CScene scene; scene) {
        const std::uint32_t opacity = std::min<std::uint32_t>(TheSystemInf.GetWindowOpacity(), 255);
        for (CPolyWindow* const frame : {&m_ground, &m_trim}) {
            frame->SetPosition(TrayPlace);
            frame->SetSize(Art::Tray);
            frame->SetAlpha(frame == &m_ground ? static_cast<std::uint8_t>(alpha * opacity / 255) : alpha);
            MayFail(frame->Draw(TheGraphics));
        }
        DrawButtons(alpha);
        DrawFocus(alpha);
    }
    return TaskResult_Yield;
}

void CTWork_SystemTray::DrawButtons(std::uint32_t alpha) {
    const auto isOn = [](ButtonId id) {
        return (id == Auto && IsAutoMode()) || (id == Skip && IsSkipMode()) ||
               (id == Pin && !TheSystemInf.IsTrayAutoHide());
    };
    m_sprite.SetTexture(TheSystemTrayPicture.GetTexture());
    for (std::uint16_t number = 0; number < Count; ++number) {
        const auto id = static_cast<ButtonId>(number);
        if (!IsDrawn(id)) {
            continue;
        }
        const GsUIF::CItem& button = *GetButton(id);
        const bool isUsable = !button.IsUnusable();
        const std::int32_t look = isOn(id) || m_pressed == id ? Pressed
                                  : !isUsable                 ? Unusable
                                  : button.HasFocus()         ? Focused
                                                              : AtRest;
        const Art::Button& art = Art::Buttons[id];
        const std::int32_t top = Art::FirstLookY + look * Art::LookDistance;
        const bool isDim = isOn(id) && !isUsable;
        const POINT place = button.GetScreenPosition();
        MayFail(m_sprite.AddSimple(place.x, place.y, RECT{art.artX, top, art.artX + art.size.cx, top + art.size.cy},
                                   static_cast<std::uint16_t>(isDim ? alpha / 2 : alpha)));
    }
    MayFail(m_sprite.FlushTo(TheGraphics));
}

void CTWork_SystemTray::DrawFocus(std::uint8_t alpha) {
    const GsUIF::CItem* const focus = FindFocus();
    if (!focus) {
        return;
    }
    const bool isSmall = focus->GetId() >= HideWindows;
    const POINT place = focus->GetScreenPosition();
    const SIZE size = focus->GetSize();
    CPolyWindow& glow = isSmall ? m_smallFocus : m_wideFocus;
    glow.SetPosition(isSmall ? place : POINT{place.x - 5, place.y + 1});
    glow.SetSize(isSmall ? size : SIZE{size.cx + 5, size.cy - 1});
    glow.SetAlpha(alpha);
    MayFail(glow.Draw(TheGraphics));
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
