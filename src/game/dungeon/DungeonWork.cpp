#include "DungeonWork.h"

#include "DungeonData.h"
#include "DungeonEncounters.h"
#include "DungeonFloors.h"
#include "DungeonQuests.h"
#include "DungeonVariables.h"
#include "Fade.h"
#include "app/Log.h"
#include "directgraphics/Scene.h"
#include "scenariocontrol/ScenarioFlow.h"
#include "scenariocontrol/ScenarioTask.h"
#include "soundcontrol/SoundControl.h"

CTWork_Dungeon::CTWork_Dungeon(CTaskInfo& task, CTaskInfo& scenario)
    : m_task(task), m_scenario(scenario), m_dungeon(DungeonRecord()) {
    task.SetDrawProc(WorkProc<&CTWork_Dungeon::Draw>);
    task.SetMessageHandler(WorkProc<&CTWork_Dungeon::OnMessage>);
    task.SetDeviceLostCallback(WorkProc<&CTWork_Dungeon::OnDeviceLost>);
    task.SetDeviceResetCallback(WorkProc<&CTWork_Dungeon::OnDeviceReset>);
    GoTo<&CTWork_Dungeon::TMv_SceneLoadWait>();
}

CTWork_Dungeon::~CTWork_Dungeon() {
    for (TaskSlot* const slot : {&m_maskFade, &m_fade, &m_floorSelect, &m_dialog, &m_battleTask, &m_menu}) {
        TaskKill(*slot);
    }
    m_cockpit.Release();
}

void CTWork_Dungeon::Enter(TaskProc state) {
    m_state = state;
    m_rightClick.Forget();
    m_cockpit.LightButtons();
    m_task.SetStep(state);
}

HRESULT CTWork_Dungeon::Begin() {
    CDungeonSaveData& record = m_dungeon.record;
    if (!DungeonChoose()) {
        return LogFail(E_INVALIDARG);
    }
    constexpr std::int32_t FirstChoice = 6;
    const bool goesOn = record.isInterrupted != 0;
    if (!goesOn) {
        record.BeginVisit();
        m_isFloorSelect = record.GetAtPlace(&CDungeonSaveData::returnFloors, record.place) != 0 ||
                          record.GetAtPlace(&CDungeonSaveData::floors, record.place) >= FirstChoice;
    }
    TRY(Init(goesOn));
    record.isInterrupted = 0;
    if (!goesOn) {
        BTInit(m_dungeon);
    }
    // The saved mode has to be seen and heard: SetAreaMode does nothing for one that is set already.
    m_dungeon.encounter.omen = record.areaMode;
    SetAreaMode(std::exchange(record.areaMode, 0));
    return S_OK;
}

HRESULT CTWork_Dungeon::Init(bool goesOn) {
    CDungeonSaveData& record = m_dungeon.record;
    MayFail(ThePadVibManager.Register(m_vibration));
    m_sound.LoadAll();
    TRY(m_view.Load(record.place));
    m_cockpit.Setup(record.place, m_sound);
    TRY(ReportDungeonData(m_dungeon.tables.Load(record.place, record.setting)));
    TRY(LoadQuestPartyTables());
    if (goesOn) {
        SetupAudience(m_dungeon, m_battle, &record.audienceShares);
        m_battle.SetAudience(record.audienceApproval);
    } else {
        constexpr std::int32_t EvenlyDivided = 50;
        ++record.visits;
        SetupAudience(m_dungeon, m_battle);
        m_battle.SetAudience(EvenlyDivided);
    }
    PlayMusic();
    if (m_isFloorSelect) {
        return BeginFloorSelect();
    }
    m_cockpit.Show();
    MayFail(RunScript(u"DungeonKaiwa", u"StopOnly"));
    record.acceptsEvents = 1;
    QuestCheckStart<&CTWork_Dungeon::TMv_SceneLoadWait>();
    return S_OK;
}

// The frame.

STaskResult CTWork_Dungeon::TMv_SceneLoadWait(CTaskInfo& /*task*/) {
    if (m_isLoading) {
        HRESULT hr = S_OK;
        if (!m_view.IsLoaded(hr)) {
            return Done(hr);
        }
        hr = m_view.LoadScenes(m_dungeon.floor.isExtra);
        if (Failed(hr)) {
            return TaskFail(hr);
        }
        m_isLoading = false;
        hr = FadeFrom(Black);
        if (Failed(hr)) {
            return TaskFail(hr);
        }
    }
    m_cockpit.LightButtons();
    if (!FadeIsRunning(m_fade)) {
        TaskDeactivateDetach(m_fade);
        m_afterQuestCheck = WorkProc<&CTWork_Dungeon::TMv_Main>;
        EndQuestCheck();
    }
    UpdateView();
    return TaskResult_Yield;
}

STaskResult CTWork_Dungeon::TMv_Main(CTaskInfo& /*task*/) {
    m_rightClick.Watch();
    if (!MaskFadeIsRunning(m_maskFade)) {
        TaskDeactivateDetach(m_maskFade);
    }
    if (!FadeIsRunning(m_fade)) {
        TaskDeactivateDetach(m_fade);
    }
    KeepPicture();
    const HRESULT hr = m_isFloorSelect               ? ChooseFloor()
                       : m_dungeon.staging.isRunning ? EnsyutuUpdate()
                       : m_dungeon.encounter.isHyper ? HyperBattle()
                                                     : MoveUpdate();
    UpdateView();
    return Done(hr);
}

void CTWork_Dungeon::UpdateView() {
    const std::int32_t facing = m_dungeon.floor.facing;
    m_view.BuildView(m_dungeon, facing);
    if (m_move.IsTurn()) {
        m_view.BuildView(m_dungeon, m_move.facing, true);
    }
    if (m_symbol && m_isSymbolGone) {
        m_view.GetSymbol(*m_symbol).isVisible = false;
    }
    CloseTalk();
    UpdateFaces();
}

void CTWork_Dungeon::UpdateFaces() {
    const SDungeonTime time = GetDungeonTime();
    m_view.Update(m_dungeon.floor.maze);
    m_cockpit.Update(time);
    const bool isStagingLoading = m_state == WorkProc<&CTWork_Dungeon::TMv_DungeonCutinESOLoadWait>;
    if (m_dungeon.staging.isRunning && !m_dungeon.staging.isFirstPart && !isStagingLoading) {
        m_dungeon.staging.isPartFinished |= DungeonCutinUpdate(m_cockpit.GetStagingPlayer(), time.step);
    }
    if (m_faceChange > time.step) {
        m_faceChange -= time.step;
    } else if (m_faceChange != 0) {
        FaceChangeStop();
    }
}

STaskResult CTWork_Dungeon::Draw(CTaskInfo& /*task*/) {
    if (m_isLoading) {
        return TaskResult_Yield;
    }
    if (const CScene scene; scene) {
        LogHr(m_view.Draw());
        LogHr(m_view.DrawMap(m_dungeon));
        m_cockpit.Draw(m_dungeon);
    }
    return TaskResult_Yield;
}

bool CTWork_Dungeon::OnDeviceLost(CTaskInfo& /*task*/) {
    m_cockpit.OnLostDevice();
    return true;
}
bool CTWork_Dungeon::OnDeviceReset(CTaskInfo& /*task*/) {
    m_cockpit.OnResetDevice();
    return true;
}

HRESULT CTWork_Dungeon::LoadViewScenes() {
    TRY(m_view.LoadScenes(m_dungeon.floor.isExtra));
    m_cockpit.OnResetDevice();
    m_task.SetDrawProc(WorkProc<&CTWork_Dungeon::Draw>);
    return S_OK;
}

/// Another screen needs the video memory.
void CTWork_Dungeon::ReleaseViewScenes() {
    m_view.ReleaseScenes();
    m_cockpit.OnLostDevice();
    m_task.SetDrawProc(TaskIdleProc);
}

/// Omens can be seen and heard.
void CTWork_Dungeon::SetAreaMode(std::int32_t mode) {
    if (mode == m_dungeon.record.areaMode) {
        return;
    }
    m_dungeon.record.areaMode = mode;
    m_view.SetAreaMode(mode);
    m_cockpit.SetFrameStyle(mode);
    m_cockpit.SetWallColor(mode == 0 ? White : m_view.GetLightColor());
    PlayMusic();
}

void CTWork_Dungeon::PlayMusic() {
    constexpr std::int32_t Calm = 36, Omen = 37;
    const std::int32_t music = m_dungeon.record.areaMode == 0 ? Calm : Omen;
    SoundStopBgmExcept(music, 0);
    MayFail(SoundControlBgm(SoundAction::Play, music, true, 0, SoundFullVolume));
}

// What it asks of the story.

int CTWork_Dungeon::Ask(DungeonParentRequest::Code code, std::int32_t slot) {
    DungeonParentRequest request;
    request.code = code;
    request.slot = slot;
    return m_task.NotifyParent(request);
}

HRESULT CTWork_Dungeon::RunScript(std::u16string_view file, std::u16string_view label) {
    HRESULT hr = ScenarioJump(&m_scenario, file, label);
    hr = Succeeded(hr) ? ScenarioDispatchCurrent(&m_scenario) : hr;
    m_isScriptLost = Failed(hr);
    Ask(DungeonParentRequest::ScriptStoppedReset);
    return LogHr(hr);
}

bool CTWork_Dungeon::HasScriptStopped() {
    return m_isScriptLost || Ask(DungeonParentRequest::ScriptStoppedQuery) == 1;
}

HRESULT CTWork_Dungeon::VoiceSelectTalkStart() {
    constexpr std::u16string_view Talks[] = {u"DungeonKaiwa_Doukutu", u"DungeonKaiwa_Meikyuu", u"DungeonKaiwa_Tou",
                                             u"DungeonKaiwa_Hushigi"};
    const auto place = static_cast<std::size_t>(m_dungeon.record.place - 1);
    return HasScriptStopped() || m_isFirstTalk ? RunScript(Talks[place], u"VoiceSelect") : S_OK;
}

void CTWork_Dungeon::HurryTalk() {
    if (m_isTalkOpen && !HasScriptStopped()) {
        Ask(DungeonParentRequest::ScriptHurry);
    }
}

void CTWork_Dungeon::CloseTalk() {
    if (m_isTalkOpen && HasScriptStopped()) {
        Ask(DungeonParentRequest::TalkClose);
        m_isTalkOpen = false;
    }
}

void CTWork_Dungeon::TalkOpen() {
    if (!std::exchange(m_isTalkOpen, true)) {
        Ask(DungeonParentRequest::TalkOpen);
    }
}

std::int32_t CTWork_Dungeon::ChoiceTalk(std::int32_t table) {
    const auto& talks = m_dungeon.tables.talks;
    if (std::exchange(m_isFirstTalk, false) || table < 0 || table >= std::ssize(talks)) {
        return 0;
    }
    return ChoiceTalkNo(talks[static_cast<std::size_t>(table)], m_dungeon.record.areaMode, m_dungeon.record.setting,
                        m_dungeon.draws);
}

void CTWork_Dungeon::SetMessage(std::u16string_view text) {
    constexpr std::size_t Longest = 255;
    m_message = text.substr(0, Longest);
}

// Over the view.

SEffectPlace CTWork_Dungeon::Over(TaskSlot& slot, std::uint32_t above) {
    return {slot, &m_task, 0, m_task.GetDrawPriority() + above};
}

HRESULT CTWork_Dungeon::Cover(std::int32_t mask, COLORREF color, std::uint32_t duration) {
    return LogHr(MaskFadeStart(Over(m_maskFade), {.duration = duration, .mask = mask, .color = color}));
}
HRESULT CTWork_Dungeon::Reveal(std::int32_t mask, COLORREF color, std::uint32_t duration) {
    return LogHr(MaskFadeStart(Over(m_maskFade), {.duration = duration, .mask = mask, .reveal = true, .color = color}));
}

HRESULT CTWork_Dungeon::FadeFrom(COLORREF color) {
    constexpr std::uint32_t Duration = 1000, Above = 101;
    return LogHr(FadeStart(Over(m_fade, Above), {.duration = Duration, .color = color, .reveal = true}));
}

HRESULT CTWork_Dungeon::CoverAtOnce(COLORREF color) {
    constexpr std::uint32_t Above = 101;
    return LogHr(FadeStart(Over(m_fade, Above), {.duration = 1, .color = color}));
}

HRESULT CTWork_Dungeon::Tell(std::u16string_view text) {
    return LogHr(
        MessageDialogEsCreate(m_dialog, &m_task, {.text = text, .drawPriority = m_task.GetDrawPriority() + 1}));
}

HRESULT CTWork_Dungeon::Query(SQueryDialogParam query) {
    query.drawPriority = m_task.GetDrawPriority() + 1;
    m_answer = 0;
    return LogHr(QueryDialogEsCreate(m_dialog, &m_task, query, m_answer));
}
