// Floors: where a visit begins, how the next one is built, and the stairs between them.
#include <algorithm>

#include "DungeonAreas.h"
#include "DungeonData.h"
#include "DungeonEncounters.h"
#include "DungeonFloors.h"
#include "DungeonVariables.h"
#include "DungeonWork.h"
#include "ExitErrorReport.h"
#include "Fade.h"
#include "FloorSelect.h"
#include "app/Log.h"
#include "savecontrol/LocalSave.h"

namespace {

constexpr std::u16string_view SelectScript = u"DungeonSelect";
constexpr std::u16string_view SelectLabels[] = {u"FloorSelectStart", u"FloorSelectStart_AutoOnly",
                                                u"FloorSelectStart_PointOnly"};
constexpr std::uint32_t DescentTime = 750;

bool IsTutorial() {
    return DungeonGetVariable(DungeonVariable::Tutorial) != 0;
}

}  // namespace

// Choosing a floor: a script talks about it, the panel asks, and the portal leads there.

HRESULT CTWork_Dungeon::BeginFloorSelect() {
    const CDungeonSaveData& record = m_dungeon.record;
    SetupEntranceFloor(m_dungeon);
    m_view.ResetCamera(m_dungeon.floor.facing);
    m_view.portal.isVisible = true;
    m_view.map.Show(false);
    m_cockpit.Hide();
    m_cockpit.SetLetterbox(true);
    m_cockpit.SetQuestTickerVisible(false);
    m_floorSelectLabel = record.GetAtPlace(&CDungeonSaveData::returnFloors, record.place) == 0 ? 1
                         : record.GetAtPlace(&CDungeonSaveData::openAreas, record.place) == 0  ? 2
                                                                                               : 0;
    MayFail(RunScript(SelectScript, SelectLabels[m_floorSelectLabel]));
    return S_OK;
}

HRESULT CTWork_Dungeon::ChooseFloor() {
    constexpr std::int32_t BelowOpenFloor = 9;
    CDungeonSaveData& record = m_dungeon.record;
    if (!m_isPanelOpen) {
        if (!HasScriptStopped()) {
            return S_OK;
        }
        if (DungeonGetVariable(DungeonVariable::FloorSelect) != 1) {
            std::int32_t& floor = *record.AtPlace(&CDungeonSaveData::returnFloors, record.place);
            return StartOnFloor(std::exchange(floor, 0));
        }
        m_isPanelOpen = true;
        const std::int32_t highest = std::max(record.GetAtPlace(&CDungeonSaveData::floors, record.place),
                                              record.GetOpenFloor(record.place) - BelowOpenFloor);
        return LogHr(FloorSelectCreate(
            Over(m_floorSelect), {.place = record.place, .highestFloor = highest, .mustGo = m_floorSelectLabel != 0}));
    }
    SFloorSelectResult chosen;
    if (Failed(FloorSelectGetResult(m_floorSelect, chosen)) || !chosen.isDone) {
        return S_OK;
    }
    if (chosen.isAccepted) {
        TaskDeactivateDetach(m_floorSelect);
        return StartOnFloor(chosen.floor);
    }
    TaskHide(m_floorSelect);
    m_isPanelOpen = false;
    TalkOpen();
    MayFail(RunScript(SelectScript, SelectLabels[m_floorSelectLabel]));
    return S_OK;
}

HRESULT CTWork_Dungeon::StartOnFloor(std::int32_t floor) {
    m_dungeon.record.floor = std::clamp(floor, 1, CDungeonSaveData::FloorCount);
    m_isFloorSelect = false;
    MayFail(RunScript(SelectScript, u"FloorSelectEnd"));
    SetupAudience(m_dungeon, m_battle);
    m_sound.Play(DungeonSe::Stairs);
    Ask(DungeonParentRequest::TalkClose);
    m_isTalkOpen = false;
    GoTo<&CTWork_Dungeon::TMv_FloorStartFadeWait>();
    return Cover(FadeMask::FloorStart);
}

STaskResult CTWork_Dungeon::TMv_FloorStartFadeWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (!MaskFadeIsRunning(m_maskFade)) {
        m_dungeon.record.acceptsEvents = 1;
        GoTo<&CTWork_Dungeon::TMv_FloorStart>();
    }
    return TaskResult_Yield;
}

/// The fade that opens the view is paused until the floor is built.
STaskResult CTWork_Dungeon::TMv_FloorStart(CTaskInfo& /*task*/) {
    HRESULT hr = Reveal(FadeMask::FloorStart);
    hr = Succeeded(hr) ? MaskFadeSetPause(m_maskFade, true) : hr;
    CDungeonSaveData& record = m_dungeon.record;
    std::int32_t& deepest = *record.AtPlace(&CDungeonSaveData::deepestFloors, record.place);
    deepest = std::max(deepest, record.floor);
    m_view.portal.isVisible = false;
    m_view.map.Show(true);
    m_cockpit.SetLetterbox(false);
    m_cockpit.SetQuestTickerVisible(true);
    m_cockpit.Show();
    QuestCheckStart<&CTWork_Dungeon::TMv_MaskFadeWait>();
    return Done(hr);
}

STaskResult CTWork_Dungeon::TMv_MaskFadeWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (!MaskFadeIsRunning(m_maskFade)) {
        GoTo<&CTWork_Dungeon::TMv_Main>();
    }
    return TaskResult_Yield;
}

// Quests.

STaskResult CTWork_Dungeon::TMv_QuestCheckWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (HasScriptStopped() && m_cockpit.IsShown()) {
        MayFail(QuestExecStart());
        GoTo<&CTWork_Dungeon::TMv_QuestExecWait>();
    }
    return TaskResult_Yield;
}

HRESULT CTWork_Dungeon::QuestExecStart() {
    for (std::int32_t slot = 0; SDungeonQuestSlot* const active = m_dungeon.record.GetActiveQuest(slot); ++slot) {
        DungeonSetQuestNoVar(slot, active->quest);
        active->isCompleted = 0;
    }
    return RunScript(u"QuestExec", u"start");
}

STaskResult CTWork_Dungeon::TMv_QuestExecWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (!HasScriptStopped()) {
        return TaskResult_Yield;
    }
    for (std::int32_t slot = 0; SDungeonQuestSlot* const active = m_dungeon.record.GetActiveQuest(slot); ++slot) {
        active->progress = DungeonGetQuestProgressVar(slot);
    }
    const HRESULT hr = std::exchange(m_dungeon.record.acceptsEvents, std::uint8_t{0}) != 0 ? FloorLoad() : S_OK;
    MayFail(MaskFadeSetPause(m_maskFade, false));
    if (Succeeded(hr)) {
        constexpr std::uint32_t ToPicture = 2;
        LocalSaveKeepGame();  // the program may end at any time
        m_pictureFrames = ToPicture;
    }
    EndQuestCheck();
    return Done(hr);
}

/// A message that scripts have left (SetMessage) comes before anything else, but waits until the floor is seen.
void CTWork_Dungeon::EndQuestCheck() {
    if (m_message.empty() || m_isLoading) {
        Enter(m_afterQuestCheck);
    } else {
        GoTo<&CTWork_Dungeon::TMv_FloorMessageOpen>();
    }
}

STaskResult CTWork_Dungeon::TMv_FloorMessageOpen(CTaskInfo& /*task*/) {
    if (MaskFadeIsRunning(m_maskFade) || FadeIsRunning(m_fade)) {
        UpdateFaces();
        return TaskResult_Yield;
    }
    m_cockpit.StopBanner();  // the message box has the same place
    RevealAround();
    UpdateView();
    GoTo<&CTWork_Dungeon::TMv_FloorMessageWait>();
    return Done(Tell(std::exchange(m_message, {})));
}

STaskResult CTWork_Dungeon::TMv_FloorMessageWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    CloseTalk();
    if (!m_dialog) {
        ClearStaging();
        Enter(m_afterQuestCheck);
    }
    return TaskResult_Yield;
}

// The next floor.

/// When it can't be built, the party stays where it is.
HRESULT CTWork_Dungeon::FloorLoad() {
    CDungeonSaveData& record = m_dungeon.record;
    const bool hasOldFloor = !m_dungeon.floor.maze.objects.Of(MazeObjectKind::Stairs).empty();
    if (record.floor < 1 || record.floor > CDungeonSaveData::FloorCount) {
        LogHr(E_FAIL);
        return hasOldFloor ? S_OK : E_FAIL;
    }
    record.steps = 0;
    RareCountReset();
    if (record.floor % CDungeonSaveData::FloorsOfAnArea == 1) {
        SetAudienceRange(m_dungeon, m_battle);
    }
    const HRESULT hr = LogHr(BuildFloor());
    if (Failed(hr) && (!hasOldFloor || ExitErrorIsPending())) {
        return ReportDungeonData(hr);
    }
    TRY(Succeeded(hr) ? ShowFloor() : S_OK);
    EndDescent();
    return S_OK;
}

HRESULT CTWork_Dungeon::BuildFloor() {
    constexpr std::int32_t TutorialMap = 999, FirstExtraMap = 73;
    const CDungeonSaveData& record = m_dungeon.record;
    if (IsBossFloor(record.floor)) {
        return BuildFixedFloor(ChooseBossMap(), false);
    }
    const int extraMap =
        record.hasExtraMap != 0 ? ChooseExtraMap(m_dungeon.tables.extraMaps, record.place, m_dungeon.draws) : -1;
    ChooseNextFloor();
    if (IsTutorial() && record.floor == 1) {
        return BuildFixedFloor(TutorialMap, false);
    }
    if (extraMap >= 0) {
        return BuildFixedFloor(FirstExtraMap + extraMap, true);
    }
    TRY(SetupRandomFloor(m_dungeon));
    m_dungeon.floor.isFixed = m_dungeon.floor.isExtra = false;
    return S_OK;
}

HRESULT CTWork_Dungeon::BuildFixedFloor(std::int32_t number, bool isExtra) {
    TRY(LoadFixedMap(m_dungeon.tables.map, number));
    TRY(NameDataFile(SetupFixedFloor(m_dungeon), DungeonArchive, DungeonMapFile(number)));
    m_dungeon.floor.isFixed = true;
    m_dungeon.floor.isExtra = isExtra;
    return S_OK;
}

/// The floor's own map, or one of two that thirty floors share.
std::int32_t CTWork_Dungeon::ChooseBossMap() {
    constexpr std::int32_t MapsOfAPlace = 18, LastFloor = 100, FloorsOfAStage = 30, RegularChance = 34;
    const CDungeonSaveData& record = m_dungeon.record;
    const std::int32_t floor = std::min(record.floor, LastFloor);
    const std::int32_t first = MapsOfAPlace * (record.place - 1);
    if (IsMissionFloor(record) || m_dungeon.draws() % Percent < RegularChance) {
        return first + floor / CDungeonSaveData::FloorsOfAnArea;
    }
    constexpr std::int32_t FirstAlternative = 11;
    return first + FirstAlternative + (floor - 1) / FloorsOfAStage * 2 + m_dungeon.draws() % 2;
}

/// Whether it is one of the extra maps, and how likely the party makes remarks until then.
void CTWork_Dungeon::ChooseNextFloor() {
    constexpr int ExtraChance = 10, TalkativeChance = 10;
    const bool isBeforeBoss = IsBossFloor(m_dungeon.record.floor + 1);
    m_isExtraNext = !isBeforeBoss && m_dungeon.draws() % Percent < ExtraChance && !m_isFirstFloor;
    m_commentColumn = m_isExtraNext ? 2 : m_dungeon.draws() % Percent < TalkativeChance ? 1 : 0;
}

HRESULT CTWork_Dungeon::ShowFloor() {
    constexpr std::int32_t FloorsOfAStage = 30;
    const CDungeonSaveData& record = m_dungeon.record;
    SDungeonFloor& floor = m_dungeon.floor;
    if (std::exchange(floor.showsKinds, false)) {
        floor.maze.objects.ForEach([](SMazeObject& object) { object.shownKind = object.kind; });
    }
    LogPrint(Here(), LogType::Information, u"dungeon %d, floor %d", record.place, record.floor);
    floor.facing = 1;
    m_symbol.reset();
    m_isFirstFloor = false;
    if (!m_isLoading) {
        TRY(LogHr(m_view.LoadScenes(floor.isExtra)));
    }
    m_cockpit.LoadWalls(record.place, floor.isExtra);
    m_cockpit.ShowGitaiMark(floor.isExtra);
    LogHr(m_cockpit.SetAreaSubtitle(record.place, (record.floor - 1) / FloorsOfAStage));
    m_cockpit.StartBanner(floor.isExtra);
    RevealAround();
    return S_OK;
}

// Stairs.

void CTWork_Dungeon::ReachStairs() {
    RecordFloorReached(m_dungeon.record.place, m_dungeon.record.floor);
    DungeonUpdatePlace4OpenArea();
    m_stepTime = 0;
    m_view.stairs.isVisible = true;
    GoTo<&CTWork_Dungeon::TMv_Stairs>();
}

STaskResult CTWork_Dungeon::TMv_Stairs(CTaskInfo& /*task*/) {
    constexpr std::int32_t LastTutorialFloor = 3;
    const HRESULT hr = m_stepTime == 0 ? Reveal(FadeMask::Stairs) : S_OK;
    CloseTalk();
    if (m_symbol) {
        m_view.GetSymbol(*m_symbol).isVisible = false;
    }
    m_stepTime = std::min(m_stepTime + std::max(GetDungeonTime().step, 1u), DescentTime);
    m_view.DescentCamera(m_dungeon.floor.facing, m_stepTime);
    UpdateFaces();
    if (Failed(hr) || m_stepTime < DescentTime || !HasScriptStopped()) {  // a talk on the way may ask the player, too
        return Done(hr);
    }
    const CDungeonSaveData& record = m_dungeon.record;
    const bool isLast = IsTutorial() ? record.floor >= LastTutorialFloor
                                     : IsBossFloor(record.floor) && record.floor >= record.GetOpenFloor(record.place);
    return Done(isLast ? ReturnQuery() : ContinueQuery());
}

HRESULT CTWork_Dungeon::ContinueQuery() {
    SQueryDialogParam query{.text = u"是否繼續往前進？",
                            .buttonCount = 4,
                            .labels = {u"往下個樓層", u"回到地上", u"中斷", u"取消"},
                            .defaultButton = 1,
                            .canCancel = true};
    if (IsTutorial()) {
        query.buttonCount = 3;
        query.labels[2] = u"取消";
    }
    GoTo<&CTWork_Dungeon::TMv_ContinueAnswer>();
    return Query(query);
}

HRESULT CTWork_Dungeon::ReturnQuery() {
    GoTo<&CTWork_Dungeon::TMv_ReturnAnswer>();
    return Query(YesOrCancel({.text = u"已經無法再繼續前進，是否回到地上？", .defaultButton = AnswerYes}));
}

STaskResult CTWork_Dungeon::TMv_ContinueAnswer(CTaskInfo& /*task*/) {
    enum : std::int32_t { Next = 1, Home = 2, Interrupt = 3 };
    UpdateFaces();
    if (m_dialog) {
        return TaskResult_Yield;
    }
    if (m_answer == Next) {
        GoTo<&CTWork_Dungeon::TMv_NextFloor>();
        return Done(Cover(FadeMask::Stairs));
    }
    if (m_answer == Home) {
        ReturnToSurface();
        return TaskResult_Yield;
    }
    return Done(m_answer == Interrupt && !IsTutorial() ? TyuudanSaveStart() : LeaveStairs());
}

STaskResult CTWork_Dungeon::TMv_ReturnAnswer(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (m_dialog) {
        return TaskResult_Yield;
    }
    if (m_answer != AnswerYes) {
        return Done(LeaveStairs());
    }
    m_dungeon.record.SetReturnFloor(m_dungeon.record.place, m_dungeon.record.floor, false);
    ReturnToSurface();
    return TaskResult_Yield;
}

/// The party stands on its floor, as before it took stairs.
void CTWork_Dungeon::EndDescent() {
    m_view.ResetCamera(m_dungeon.floor.facing);
    m_view.stairs.isVisible = false;
    UpdateView();
}

/// The party stays.
HRESULT CTWork_Dungeon::LeaveStairs() {
    EndDescent();
    GoTo<&CTWork_Dungeon::TMv_StairsCancel>();
    return Cover(FadeMask::Stairs, White, 1);
}

STaskResult CTWork_Dungeon::TMv_StairsCancel(CTaskInfo& /*task*/) {
    if (MaskFadeIsRunning(m_maskFade)) {
        return TaskResult_Yield;
    }
    GoTo<&CTWork_Dungeon::TMv_Main>();
    return Done(Reveal(FadeMask::Stairs));
}

/// In the record, the party is then on the next floor.
void CTWork_Dungeon::TakeStairs() {
    CDungeonSaveData& record = m_dungeon.record;
    ++record.floor;
    record.hasExtraMap = m_isExtraNext ? 1 : 0;
    std::int32_t& reached = *record.AtPlace(&CDungeonSaveData::floors, record.place);
    reached = std::max(reached, record.floor);
}

STaskResult CTWork_Dungeon::TMv_NextFloor(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (MaskFadeIsRunning(m_maskFade)) {
        return TaskResult_Yield;
    }
    TakeStairs();
    m_dungeon.record.acceptsEvents = 1;
    QuestCheckStart<&CTWork_Dungeon::TMv_Main>();
    const HRESULT hr = Reveal(FadeMask::Stairs);
    return Done(Succeeded(hr) ? MaskFadeSetPause(m_maskFade, true) : hr);
}
