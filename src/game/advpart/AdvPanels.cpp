// The adventure's panels: message window, wait icon and system buttons.
#include <algorithm>

#include "AdvWork.h"
#include "advobject/AdvObjectManager.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "textcontrol/ScenarioUtility.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/AdvWindow.h"
#include "windowcontrol/SkinDatabase.h"
#include "windowcontrol/SystemTrayPicture.h"
#include "windowcontrol/WaitIcon.h"

namespace {

constexpr std::uint16_t WindowItem = 200, TrayItem = 1000;
constexpr std::uint32_t FaceEdge = 256;

}  // namespace

// The message window.

HRESULT CTWork_Adventure::CreateMessageWindow() {
    const CAdvTextInfoPack& page = *CurrentGameState().Find(TextInfoSavePart);
    TRY(AdvWindowCreate(Slot(AdvTask::Window), m_task,
                        {.movePriority = MovePriority::Screen,
                         .drawPriority = DrawPriority::MessageWindow,
                         .control = &GsUIF::TheUIControl,
                         .itemId = WindowItem,
                         .pack = &page,
                         .faceEdge = FaceEdge}));
    const bool isKnown = WindowSkinFindData(page.GetSkinName()) != nullptr;  // not once an update has renamed it
    return isKnown ? ApplyPageSkin() : SetWindowSkin(StandardSkin);
}

HRESULT CTWork_Adventure::ApplyPageSkin() {
    const CAdvTextInfoPack& page = *CurrentGameState().Find(TextInfoSavePart);
    TRY(LogHr(AdvWindowSetSkinByName(GetWindow(), page.GetSkinName())));
    return AdvWindowSetPlacement(GetWindow(), page.windowPosition, page.windowSize);
}

HRESULT CTWork_Adventure::SetWindowSkin(std::u16string_view skin) {
    const AdvWindow::CSkinData* const found = WindowSkinFindData(skin);
    if (!found) {
        return E_FAIL;
    }
    CAdvTextInfoPack& page = *CurrentGameState().Find(TextInfoSavePart);
    TRY(page.SetSkinName(skin));
    page.windowPosition = found->defaultPosition;
    if (!TaskIsActive(GetWindow())) {
        return S_OK;
    }
    TRY(ApplyPageSkin());
    return AdvWindowRefreshText(GetWindow());
}

HRESULT CTWork_Adventure::ShowWindow(bool animate) {
    return GetWindow() ? LogHr(AdvWindowShow(GetWindow(), animate)) : S_OK;
}
HRESULT CTWork_Adventure::HideWindow(bool animate) {
    return GetWindow() ? LogHr(AdvWindowHide(GetWindow(), animate)) : S_OK;
}
bool CTWork_Adventure::IsWindowMoving() const {
    return GetWindow() && AdvWindowIsMoving(GetWindow());
}
void CTWork_Adventure::StopWindowMotion() {
    if (GetWindow()) {
        MayFail(AdvWindowStopMotion(GetWindow()));
    }
}
void CTWork_Adventure::ClearWindowText() {
    if (GetWindow()) {
        MayFail(AdvWindowClearText(GetWindow()));
    }
}
void CTWork_Adventure::SetWindowPlain(bool plain) {
    if (GetWindow() && (!plain || TheSystemInf.IsSimpleTextWhileSkipping())) {
        MayFail(LogHr(AdvWindowSetPlain(GetWindow(), plain)));
    }
}

HRESULT CTWork_Adventure::ClearAllText() {
    ScenarioClearTextInfo(AllMessageWindows);
    if (!TaskIsActive(GetWindow())) {
        return S_OK;
    }
    TRY(AdvWindowRequestClear(GetWindow()));
    return AdvWindowRefreshText(GetWindow());
}

// The wait icon.

HRESULT CTWork_Adventure::CreateWaitIcon() {
    return WaitIconCreate(Slot(AdvTask::WaitIcon), m_task, MovePriority::WaitIcon, DrawPriority::WaitIcon);
}

HRESULT CTWork_Adventure::UpdateWaitIcon() {
    if (record.dungeonActive) {
        HideWaitIcon();
        return S_OK;
    }
    if (IsAutoMode()) {
        return SetWaitIcon(WaitIconState::Auto);
    }
    if (IsSkipMode()) {
        return SetWaitIcon(WaitIconState::Skip);
    }
    if (TheInput.IsButtonDown(Button::FastForward)) {
        return SetWaitIcon(WaitIconState::Fast);
    }
    switch (m_textEnd) {
        case TextEndKind::Voice:
            return SetWaitIcon(WaitIconState::Voice);
        case TextEndKind::Break:
            return SetWaitIcon(WaitIconState::Break);
        case TextEndKind::Page:
            return SetWaitIcon(WaitIconState::PageEnd);
        default:
            break;
    }
    if (m_waitIconOnEmpty) {
        return SetWaitIcon(WaitIconState::Push);
    }
    HideWaitIcon();
    return S_OK;
}

HRESULT CTWork_Adventure::SetWaitIcon(WaitIconState state) {
    CTaskInfo* const icon = GetTask(AdvTask::WaitIcon);
    if (!icon || !GetWindow()) {
        return S_OK;
    }
    SWaitIconImage image;
    std::shared_ptr<const CVTexture> texture;
    POINT position;
    TRY(AdvWindowGetSkinImage(GetWindow(), AdvWindowIsShown(GetWindow()), state, image, texture));
    TRY(WaitIconFindPosition(image, GetWindow(), position));
    TRY(WaitIconSetImage(icon, image, std::move(texture), position));
    TaskShow(icon);
    return S_OK;
}

void CTWork_Adventure::HideWaitIcon() {
    TaskHide(GetTask(AdvTask::WaitIcon));
}

std::int32_t CTWork_Adventure::CalcAutoWait() const {
    std::size_t characters = 0;
    const AdvWindow::CSkinInfo* const skin = AdvWindowGetSkinInfo(GetWindow());
    if (!skin || Failed(AdvWindowGetCharCount(GetWindow(), characters))) {
        return 0;
    }
    return std::max(skin->messageWindow.CalcAutoWait(static_cast<std::int32_t>(characters)), 0);
}

void CTWork_Adventure::StartAutoWait() {
    MayFail(LogHr(SystemTraySetAutoWait(GetTask(AdvTask::Tray), static_cast<std::uint32_t>(CalcAutoWait()))));
}

// The system buttons.

HRESULT CTWork_Adventure::CreateSystemTray() {
    TaskSlot& tray = Slot(AdvTask::Tray);
    TRY(SystemTrayCreate(tray, m_task,
                         {.movePriority = MovePriority::SystemButtons,
                          .drawPriority = DrawPriority::SystemButtons,
                          .itemId = TrayItem,
                          .availability = GetActionAvailability()}));
    TRY(SystemTrayAddBlocker(tray, m_task));
    SystemTrayEnableInput(tray, false);
    TaskSetVisible(tray, m_isTrayEnabled);
    return S_OK;
}

void CTWork_Adventure::EnableSystemTray() {
    m_isTrayEnabled = true;
    TaskShow(GetTask(AdvTask::Tray));
}
void CTWork_Adventure::DisableSystemTray() {
    m_isTrayEnabled = false;
    TaskHide(GetTask(AdvTask::Tray));
}

void CTWork_Adventure::SetTrayBlockerHidden(std::uint32_t usable) {
    constexpr std::uint32_t Saving = 0x28;  // of TrayButtons: save and quick save
    if (CTaskInfo* const tray = GetTask(AdvTask::Tray)) {
        MayFail(SystemTraySetBlockerHidden(tray, m_task, GetTask(AdvTask::Theater) ? usable & ~Saving : usable));
    }
}

std::uint32_t CTWork_Adventure::GetActionAvailability() const {
    using namespace TrayAvailability;
    if (m_isRecollection) {
        return 0;
    }
    std::uint32_t availability = Load | QuickLoad;
    if (GetTask(AdvTask::Theater)) {
        return availability;  // no save could bring it back
    }
    if (record.GetFlag(CAdvSaveData::SaveAllowed)) {
        availability |= Save;
    }
    if (record.GetFlag(CAdvSaveData::QuickSaveAllowed)) {
        availability |= QuickSave;
    }
    return availability;
}

void CTWork_Adventure::SetActionFlag(CAdvSaveData::Flag flag, bool on) {
    record.SetFlag(flag, on);
    UpdateActionAvailability();
}

void CTWork_Adventure::UpdateActionAvailability() {
    if (CTaskInfo* const tray = GetTask(AdvTask::Tray)) {
        SystemTraySetAvailability(tray, GetActionAvailability());
    }
}

bool CTWork_Adventure::CanSaveNow() const {
    return (GetActionAvailability() & TrayAvailability::Save) != 0 && !GetTask(AdvTask::Dungeon) &&
           !GetTask(AdvTask::Battle);
}

bool CTWork_Adventure::IsTrayButtonPressed() {
    std::int32_t code = TrayCode::None;
    CTaskInfo* const tray = GetTask(AdvTask::Tray);
    return tray && Succeeded(SystemTrayPollButton(tray, code, true)) && code != TrayCode::None;
}

// All panels together.

HRESULT CTWork_Adventure::SetUiVisible(bool visible) {
    constexpr std::array Panels{AdvTask::Window, AdvTask::Tray, AdvTask::WaitIcon, AdvTask::Choices};
    if (visible == !m_hiddenPanels) {
        return LogFail(E_FAIL);
    }
    if (visible) {
        for (std::size_t i = 0; i < Panels.size(); ++i) {
            if ((*m_hiddenPanels)[i]) {
                TaskShow(GetTask(Panels[i]));
            }
        }
        m_hiddenPanels.reset();
        return S_OK;
    }
    PauseScript();
    m_hiddenPanels.emplace();
    for (std::size_t i = 0; i < Panels.size(); ++i) {
        CTaskInfo* const panel = GetTask(Panels[i]);
        (*m_hiddenPanels)[i] = panel && panel->Has(TaskFlag::Visible);
        TaskHide(panel);
    }
    return S_OK;
}

HRESULT CTWork_Adventure::CreateUi() {
    TRY(CreateSystemTray());
    TRY(CreateWaitIcon());
    TRY(CreateMessageWindow());
    return NewStage();
}

void CTWork_Adventure::ReleaseUi() {
    Clear3DObjectAnimation();
    for (const AdvTask panel : {AdvTask::WaitIcon, AdvTask::Choices, AdvTask::Tray, AdvTask::Window}) {
        TaskKill(GetTask(panel));
    }
    TheObjectManager.DeleteAll();
}

HRESULT CTWork_Adventure::SetVibration(std::uint32_t motor, std::uint32_t strength, std::int32_t duration) {
    constexpr std::uint32_t Strongest = 0xFFFF;
    return LogHr(m_vibration.Set(motor, static_cast<std::uint16_t>(std::min(strength, Strongest)), duration));
}

HRESULT CTWork_Adventure::SuspendChildren() {
    TRY(LogHr(TheObjectManager.GetImageBuffer().OnDeviceLost()));
    TRY(GetWindow() ? LogHr(AdvWindowSaveTextures(GetWindow())) : S_OK);
    return LogHr(SystemTrayTempRelease());
}

HRESULT CTWork_Adventure::ResumeChildren() {
    TRY(LogHr(SystemTrayTempRestore()));
    TRY(GetWindow() ? LogHr(AdvWindowRestoreTextures(GetWindow())) : S_OK);
    return LogHr(TheObjectManager.GetImageBuffer().OnDeviceReset());
}
