#include "FieldMapWork.h"

#include <algorithm>

#include "Fade.h"
#include "FieldMapArt.h"
#include "MainWindow.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "partylist/StdPartyInfo.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveDeque.h"
#include "savecontrol/SaveThumbnail.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "skillinfo/ItemData.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/AutoSaveNotify.h"
#include "windowcontrol/ControlGuide.h"

namespace {

constexpr std::uint32_t FadeTime = 500, SlideTime = 100, GaugeTime = 2000;  // ms
constexpr std::uint32_t GaugeSound = 26;                                    // a system sound

constexpr SControlGuideEntry GuideWord(std::uint64_t actions, POINT source) {
    return {.actions = actions, .at = {3, -13}, .advance = 31, .source = source, .size = FieldMapArt::GuideWord};
}
constexpr SControlGuideEntry GuideSave = GuideWord(Button::Save, FieldMapArt::GuideSave);
constexpr SControlGuideEntry GuideLoad = GuideWord(Button::Load, FieldMapArt::GuideLoad);
constexpr SControlGuideEntry GuideMenu = GuideWord(Button::Menu, FieldMapArt::GuideMenu);

void PlaceGuide() {
    constexpr POINT Corner{770, 595};
    TheControlGuide.SetPosition(Corner);
    TheControlGuide.SetAlign(ControlGuideAlign::End);
    TheControlGuide.SetAlpha(255);
}

/// A fade is also over when the player wants to go on, or wants no animations.
bool IsFadeOver(const TaskSlot& fade) {
    return !FadeIsRunning(fade) || ScenarioIsAdvanceInput() || !TheSystemInf.IsScreenAnimationEnabled();
}

}  // namespace

void CTWork_FieldMap::SetState(State state) {
    m_state = state;
    m_time = 0;
}

STaskResult CTWork_FieldMap::Step(CTaskInfo& /*task*/) {
    const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
    m_time += elapsed;
    if (const HRESULT hr = RunState(); Failed(hr)) {
        return TaskFail(LogHr(hr));
    }
    for (SPlace& place : m_places) {
        place.marker.Update(elapsed);
    }
    m_scene.Update(elapsed);
    m_iconBlink.Advance(elapsed);
    m_gaugeBlink.Advance(elapsed);
    return TaskResult_Yield;
}

HRESULT CTWork_FieldMap::RunState() {
    switch (m_state) {
        case State::Idle:
        case State::RunFunction:
            return S_OK;
        case State::WaitForScene:
            return m_scene.IsReady() ? Show() : S_OK;
        case State::FadeIn:
            return FadeIn();
        case State::MakeThumbnail:
            return MakeThumbnail();
        case State::CountGauge:
            CountGauge();
            return S_OK;
        case State::SlideListIn:
        case State::SlideListOut:
            SlideList();
            return S_OK;
        case State::EnterList:
            return m_isInputEnabled ? EnterList() : S_OK;
        case State::ChoosePlace:
            return ChoosePlace();
        case State::EnterPlace:
            return EnterPlace();
        case State::ChooseEvent:
            ChooseEvent();
            return S_OK;
        case State::FadeOut:
            return FadeOut();
        case State::Launch:
            return Launch();
        case State::OpenMenu:
            return OpenMenu();
        case State::MenuClosed:
            return LeaveMenu();
    }
    return S_OK;
}

// The map appears.

HRESULT CTWork_FieldMap::Show() {
    m_isSceneActive = true;
    m_task->Show();
    TRY(BuildPlaceList());
    for (SPlace& place : m_places) {
        place.marker.Appear();
    }
    TheFrameTimer.Skip();
    SetState(State::FadeIn);
    return FadeStart({m_fade, m_task, 0, m_task->GetDrawPriority() + 1}, {.duration = FadeTime, .reveal = true});
}

HRESULT CTWork_FieldMap::FadeIn() {
    if (!IsFadeOver(m_fade)) {
        return S_OK;
    }
    TaskDeactivateDetach(m_fade);
    MayFail(LogHr(SaveDataCaptureScreen()));
    SetState(State::MakeThumbnail);
    return S_OK;
}

HRESULT CTWork_FieldMap::MakeThumbnail() {
    TRY(SaveDataCreateThumbSurface(m_thumbnail));
    MayFail(LogHr(SaveDataMakeThumbnail(&m_thumbnail)));
    m_hasOpened = true;
    LocalSaveKeepChange();
    const bool hasNews = m_record.gaugeTarget != m_record.gaugeShown && m_record.dateMode != 0;
    SetState(hasNews ? State::CountGauge : State::SlideListIn);
    if (hasNews) {
        PlaySystemSe(GaugeSound);
    }
    return S_OK;
}

void CTWork_FieldMap::CountGauge() {
    constexpr std::uint64_t Mouse = Button::MouseLeft | Button::MouseRight;
    constexpr std::uint64_t Hurry = Button::FastForward | Mouse | Button::Confirm | Button::Cancel | Button::Menu;
    if (TheInput.IsButtonDown(Hurry) && !TaskIsQuitDialogActive()) {
        m_byMouse = TheInput.IsButtonDown(Mouse);
        m_time = GaugeTime;
    }
    const std::int64_t way = std::int64_t{m_record.gaugeTarget} - m_record.gaugeShown;
    m_gauge = static_cast<std::int32_t>(m_record.gaugeShown + way * std::min(m_time, GaugeTime) / GaugeTime);
    if (m_time >= GaugeTime) {
        m_gauge = m_record.gaugeShown = m_record.gaugeTarget;
        SetState(State::SlideListIn);
    }
}

// The player chooses.

void CTWork_FieldMap::SlideList() {
    const bool isComing = m_state == State::SlideListIn;
    const float share = static_cast<float>(std::min(m_time, SlideTime)) / static_cast<float>(SlideTime);
    m_listShare = isComing ? share : 1 - share;
    if (m_time >= SlideTime) {
        SetState(isComing ? State::EnterList : State::EnterPlace);
    }
}

HRESULT CTWork_FieldMap::EnterList() {
    PlaceGuide();
    TheControlGuide.ClearEntries();
    const CSTexture* const words = m_images.GetTexture(0);
    for (SControlGuideEntry entry : {GuideSave, GuideLoad, GuideMenu, GuideDecide}) {
        entry.image = entry.actions == GuideDecide.actions ? nullptr : words;
        if (entry.actions != GuideSave.actions || (m_flags & FieldMapFlag::NoSave) == 0) {
            TRY(TheControlGuide.AddEntry(entry));
        }
    }
    EnableItems(true);
    FocusList();
    SetState(State::ChoosePlace);
    return S_OK;
}

HRESULT CTWork_FieldMap::ChoosePlace() {
    if (TaskIsQuitDialogActive() || !m_isInputEnabled) {
        return S_OK;
    }
    if (TheInput.IsButtonPushed(Button::Menu | Button::MouseRight)) {
        m_byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        PlaySystemSe(SystemSe::Decide);
        EnableItems(false);
        SetState(State::OpenMenu);
        return S_OK;
    }
    struct Shortcut {
        std::uint64_t key;
        SystemFunction function;
        bool isAllowed = true;
    };
    const Shortcut shortcuts[] = {
        {Button::QuickSave, SystemFunction::QuickSave, (m_flags & FieldMapFlag::NoQuickSave) == 0},
        {Button::QuickLoad, SystemFunction::QuickLoad, TheQuickSaves.GetSaveCount() > 0},
        {Button::Save, SystemFunction::Save, (m_flags & FieldMapFlag::NoSave) == 0},
        {Button::Load, SystemFunction::Load},
        {Button::Backlog, SystemFunction::Backlog},
        {Button::Settings, SystemFunction::Settings}};
    const bool isWheel = GetMouseWheelNotches() > 0 && TheSystemInf.IsWheelOpensBacklog();
    for (const auto& [key, function, isAllowed] : shortcuts) {
        const bool isPushed = TheInput.IsButtonPushed(key);
        if ((isPushed && isAllowed) || (isWheel && function == SystemFunction::Backlog)) {
            m_byMouse = !isPushed;
            return StartFunction(function);
        }
    }
    return S_OK;
}

HRESULT CTWork_FieldMap::EnterPlace() {
    TRY(TheControlGuide.SetEntries({{GuideDecide, GuideCancel}}));
    EnableItems(true);
    if (m_byMouse) {
        GsUIF::TheUIControl.InvalidateHover();
    }
    m_places[m_place].marker.GetIcons().front().button->SetFocus(false);
    SetState(State::ChooseEvent);
    return S_OK;
}

void CTWork_FieldMap::ChooseEvent() {
    const bool isElsewhere = TaskIsQuitDialogActive() || GsUIF::TheUIControl.IsCaptured();
    if (!isElsewhere && TheInput.IsButtonPushed(Button::Cancel | Button::MouseRight)) {
        m_byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        ClosePlace();
    }
}

// The story goes on.

HRESULT CTWork_FieldMap::FadeOut() {
    SetState(State::Launch);
    return FadeStart({m_fade, m_task, 0, m_task->GetDrawPriority() + 1}, {.duration = FadeTime});
}

/// A save that fails doesn't stop it; the player was told.
HRESULT CTWork_FieldMap::Launch() {
    if (!IsFadeOver(m_fade)) {
        return S_OK;
    }
    const bool isSaved = m_record.GetPlaceSwitch(m_places[m_place].name).autoSave;
    if (isSaved && (m_flags & FieldMapFlag::NoSave) == 0) {
        AutoSaveWithNotice(m_thumbnail);
    }
    FieldMapParentRequest request;
    request.code = FieldMapParentRequest::EventChosen;
    request.title = m_event->title;
    request.file = m_event->file;
    request.label = m_event->label;
    TRY(MakeResult(static_cast<std::uint32_t>(m_task->NotifyParent(request))));
    m_record.events.clear();
    m_record.placeEvents.clear();
    SetState(State::Idle);
    m_task->Deactivate();
    return S_OK;
}

// Menus over the map.

HRESULT CTWork_FieldMap::StartFunction(SystemFunction function) {
    PlaySystemSe(SystemSe::Decide);
    EnableItems(false);
    SetState(State::RunFunction);
    return SystemCommonFunctionsCreate(m_function, m_task,
                                       {.function = function,
                                        .noSave = (m_flags & FieldMapFlag::NoSave) != 0,
                                        .captureScreen = true,
                                        .drawPriority = m_task->GetDrawPriority() + 1},
                                       &m_byMouse);
}

int CTWork_FieldMap::OnMessage(CTaskInfo& /*task*/, int message, std::intptr_t param) {
    const auto* const event = message == TaskMsg_ChildEvent ? TaskMsgRecord<const STaskEvent>(param) : nullptr;
    if (event && event->sender == m_function) {
        return OnFunctionEvent(*event);
    }
    return 0;
}

int CTWork_FieldMap::OnFunctionEvent(const STaskEvent& event) {
    switch (event.code) {
        case SystemFunctionCode::Over:
            SetState(State::EnterList);
            break;
        case SystemFunctionCode::LoadSlot:
            EndPlay(FieldMapParentRequest::EndPlayWith,
                    static_cast<std::int32_t>(static_cast<const SSystemFunctionEvent&>(event).slot));
            break;
        case SystemFunctionCode::ReturnToTitle:
            EndPlay(FieldMapParentRequest::EndPlay);
            break;
        default:
            break;
    }
    return 0;
}

HRESULT CTWork_FieldMap::OpenMenu() {
    using namespace StatusMenuFlag;
    if (TaskIsRootPending()) {
        return S_OK;
    }
    TheFrameTimer.Skip();
    SetState(State::MenuClosed);
    const std::int32_t* const inTraining = ScenarioFindVariable(u"nInTraning");
    std::uint32_t flags = MayHandleItems | MayLoad;
    flags |= inTraining && *inTraining == 0 ? MayChangeSkills : 0;
    flags |= (m_flags & FieldMapFlag::NoSave) == 0 ? MaySave | CaptureForSave : 0;
    m_menuResult = {};
    return OpenStatusMenu(&m_menu, m_task,
                          {.result = &m_menuResult,
                           .members = TheStdParty.Members(),
                           .flags = flags,
                           .mode = UsePlace::Story,
                           .byMouse = &m_byMouse});
}

/// The menu holds the game: here it has closed.
HRESULT CTWork_FieldMap::LeaveMenu() {
    TheFrameTimer.Skip();
    const bool loads = m_menuResult.code == SStatusMenuResult::LoadSlot;
    if (!loads && m_menuResult.code != SStatusMenuResult::ReturnToTitle) {
        SetState(State::EnterList);
        return S_OK;
    }
    TRY(FadeCoverBlack(m_cover, m_task));
    EndPlay(loads ? FieldMapParentRequest::EndPlayWith : FieldMapParentRequest::EndPlay, m_menuResult.value);
    return S_OK;
}

void CTWork_FieldMap::EndPlay(FieldMapParentRequest::Code code, std::int32_t slot) {
    SetState(State::Idle);
    FieldMapParentRequest request;
    request.code = code;
    request.slot = slot;
    m_task->NotifyParent(request);
}
