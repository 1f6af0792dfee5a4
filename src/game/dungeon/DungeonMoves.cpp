// Walking, and what happens on the cell where a step ends.
#include <algorithm>

#include "DungeonData.h"
#include "DungeonEncounters.h"
#include "DungeonFloors.h"
#include "DungeonVariables.h"
#include "DungeonWork.h"
#include "app/Log.h"
#include "userinterface/UIFControl.h"

namespace {

using enum DungeonMoveCommand;

constexpr std::uint32_t BumpInterval = 500;
constexpr std::int32_t CellsPerFootstep = 4;  // in a run: a footstep for each cell would rattle
constexpr std::size_t Members = 4;

}  // namespace

/// A key held down leads from one step to the next without a frame between them.
HRESULT CTWork_Dungeon::MoveUpdate() {
    if (!m_move.IsIdle()) {
        TRY(AdvanceMove());
        const bool goesOn = m_move.IsIdle() && m_state == WorkProc<&CTWork_Dungeon::TMv_Main>;
        if (goesOn) {
            StartMove();
        }
        return S_OK;
    }
    StartMove();
    return m_move.IsIdle() ? S_OK : AdvanceMove();
}

void CTWork_Dungeon::StartMove() {
    m_buttons.Update(TheInput);
    const bool isForeignClick = TheInput.IsButtonReleased(Button::MouseRight) && !m_rightClick.IsOver();
    // In a shop, at a question or at choices that a script has opened on the way.
    const bool isElsewhere = m_scenario.Has(TaskFlag::Paused) || GsUIF::TheUIControl.GetLayer() != 0 ||
                             Ask(DungeonParentRequest::ChoicesQuery) == 1;
    if (isElsewhere) {
        m_rightClick.Forget();  // the press may be what closes the shop
    }
    const DungeonMoveCommand command = isForeignClick || isElsewhere ? None : m_buttons.GetCommand();
    m_cockpit.LightButtons(command, m_buttons.GetHovered());
    if (command == Items || command == Menu) {
        StatusMenuRequest(command == Items);
    }
    if (command == None || command == Items || command == Menu) {
        m_bumpTime = 0;
        m_isRunLatched = false;
        return;
    }
    const std::int32_t facing = m_dungeon.floor.facing;
    const bool toRight = command == TurnRight || command == StepRight;
    const bool isAhead = command == Forward || command == Back;
    m_move = {.facing = isAhead ? facing : TurnFacing(facing, toRight ? 1 : -1), .sign = command == Back ? -1 : 1};
    if (command == TurnRight || command == TurnLeft) {
        m_move.kind = command;
        return;
    }
    if (isAhead && m_isRunLatched) {
        return;
    }
    const SDungeonPath path = FindPath(m_dungeon.floor.maze, m_dungeon.floor.position, m_move.facing, m_move.sign,
                                       isAhead && TheInput.IsButtonDown(Button::Dash));
    m_isRunLatched = path.endsRun;
    if (path.cells == 0) {
        Bump();
        return;
    }
    m_bumpTime = 0;
    m_move.kind = command;
    m_move.cells = path.cells;
    m_move.isRunning = path.isRun;
    m_sound.Play(DungeonSe::Step);
}

/// Again and again while the party walks against a wall.
void CTWork_Dungeon::Bump() {
    if (m_bumpTime == 0) {
        m_sound.Play(DungeonSe::Bump);
        m_vibration.Shake();
    }
    const std::uint32_t time = m_bumpTime + std::max(TheFrameTimer.GetElapsed(), 1u);
    m_bumpTime = time < BumpInterval ? time : 0;
}

HRESULT CTWork_Dungeon::AdvanceMove() {
    const float factor = m_move.isRunning                             ? SDungeonMove::RunFactor
                         : TheInput.IsButtonDown(Button::FastForward) ? SDungeonMove::FastFactor
                                                                      : 1;
    m_move.progress += static_cast<float>(TheFrameTimer.GetElapsed()) * factor;
    if (m_move.IsTurn()) {
        AdvanceTurn();
        return S_OK;
    }
    SDungeonFloor& floor = m_dungeon.floor;
    if (m_move.progress < SDungeonMove::Length) {
        m_view.StepCamera(floor.facing, m_move.facing, m_move.Share() * static_cast<float>(m_move.sign));
        return S_OK;
    }
    m_move.progress = 0;
    m_view.ResetCamera(floor.facing);
    floor.position = AheadOf(floor.position, m_move.facing, m_move.sign);
    CountStep();
    if (++m_move.cellsDone < m_move.cells) {
        if (m_move.cellsDone % CellsPerFootstep == 0) {
            m_sound.Play(DungeonSe::Step);
        }
        return S_OK;
    }
    m_move = {};
    return CellEvents();
}

void CTWork_Dungeon::AdvanceTurn() {
    constexpr float Quarter = 90;
    SDungeonFloor& floor = m_dungeon.floor;
    if (m_move.progress < SDungeonMove::Length) {
        m_view.TurnCamera(floor.facing, m_move.Share() * (m_move.kind == TurnRight ? Quarter : -Quarter));
        return;
    }
    floor.facing = m_move.facing;
    m_view.ResetCamera(floor.facing);
    m_move = {};
}

void CTWork_Dungeon::CountStep() {
    ++m_dungeon.record.steps;
    LuckCountStep();
    RareCountStep();
    RevealAround();
}

void CTWork_Dungeon::LuckCountStep() {
    CDungeonSaveData& record = m_dungeon.record;
    if (record.luckSteps == 1 && !m_cockpit.IsLuckFading()) {
        record.luckSteps = 0;
        record.luck = 0;
        m_cockpit.StartLuckFade();
    } else if (record.luckSteps > 1) {
        --record.luckSteps;
    }
}

void CTWork_Dungeon::RareCountStep() {
    SDungeonEncounter& encounter = m_dungeon.encounter;
    const auto& patterns = m_dungeon.tables.rarePeriods;
    if (++encounter.rareSteps >= encounter.rarePeriod) {
        RareCountReset();
        encounter.rarePattern = ChooseRarePattern(patterns, encounter.isRare, m_dungeon.draws);
        return;
    }
    const std::int32_t left = encounter.rarePeriod - encounter.rareSteps;
    if (left <= static_cast<std::int32_t>(Members) && IsRareLampOn(patterns, encounter.rarePattern, left)) {
        m_cockpit.StartRareEnsyutu(static_cast<std::int32_t>(Members) - left);
    }
}

void CTWork_Dungeon::RareCountReset() {
    SDungeonEncounter& encounter = m_dungeon.encounter;
    encounter.rareSteps = 0;
    encounter.rarePattern = 0;
    encounter.rarePeriod =
        ChoiceRareChange(m_dungeon.tables.modes, m_dungeon.record.setting, encounter.isRare, m_dungeon.draws);
    for (std::size_t member = 0; member < Members; ++member) {
        m_cockpit.EndRareEnsyutu(static_cast<std::int32_t>(member));
    }
}

void CTWork_Dungeon::RevealAround() {
    constexpr std::int32_t Sight = 2;
    const POINT party = m_dungeon.floor.position;
    for (std::int32_t y = party.y - Sight; y <= party.y + Sight; ++y) {
        for (std::int32_t x = party.x - Sight; x <= party.x + Sight; ++x) {
            m_dungeon.floor.maze.Reveal({x, y}, CMaze::JustSeen);
        }
    }
}

std::optional<CMazeObjectTable::Place> CTWork_Dungeon::FindHere() const {
    return m_dungeon.floor.maze.objects.FindAt(m_dungeon.floor.position);
}

/// Null for none: it may have gone already.
SMazeObject* CTWork_Dungeon::GetObjectHere() {
    const std::optional<CMazeObjectTable::Place> here = FindHere();
    return here ? &m_dungeon.floor.maze.objects.Of(here->kind)[here->index] : nullptr;
}

void CTWork_Dungeon::RemoveObjectHere() {
    if (const std::optional<CMazeObjectTable::Place> here = FindHere()) {
        m_dungeon.floor.maze.RemoveObject(*here);
        m_symbol.reset();
    }
}

// What a cell holds.

HRESULT CTWork_Dungeon::CellEvents() {
    const std::optional<CMazeObjectTable::Place> here = FindHere();
    if (here) {
        TouchObject(*here);
    }
    if (m_faceChange == 0) {
        FaceChange();
    }
    if (here) {
        return S_OK;  // a quest's object may lie on a marker, which then has its turn when it is gone
    }
    Comment();
    TRY(Talk());
    if (const std::uint8_t marker = m_dungeon.floor.maze.GetMarker(m_dungeon.floor.position); marker != 0) {
        Quieten();
        MeetMarker(marker);
    }
    return S_OK;
}

/// Cuts remarks, talks and the banner short, because something more important happens.
void CTWork_Dungeon::Quieten() {
    m_cockpit.AbortCommentCutIn();
    HurryTalk();
    m_cockpit.StopBanner();
}

void CTWork_Dungeon::TouchObject(CMazeObjectTable::Place place) {
    Quieten();
    m_symbol = place;
    m_isSymbolGone = false;
    SMazeObject& object = *GetObjectHere();
    const bool isDisguised = object.shownKind != object.kind;
    m_cockpit.StartLampFlash(object.kind);
    m_stepTime = 0;
    if (object.kind == MazeObjectKind::Stairs && !object.party) {
        ReachStairs();
        m_sound.Play(DungeonSe::Stairs);
    } else {
        SDungeonStaging& staging = m_dungeon.staging;
        staging.leadsToBattle = false;
        std::int32_t index = -1;
        switch (object.kind) {
            case MazeObjectKind::Blank:
                m_dungeon.record.CountBlank();
                break;
            case MazeObjectKind::Stairs:
                index = MeetGuardian(object);
                break;
            case MazeObjectKind::Enemy:
            case MazeObjectKind::RareEnemy:
                index = MeetEnemy(object);
                break;
            case MazeObjectKind::Treasure:
                index = FindTreasure(object);
                break;
            case MazeObjectKind::Quest:
                index = FindQuestObject(object);
                break;
            default:
                break;
        }
        StartStaging(index);
        staging.kind = static_cast<std::int32_t>(object.kind);
        GoTo<&CTWork_Dungeon::TMv_SymbolZoomStart>();
    }
    if (isDisguised) {
        m_sound.Play(DungeonSe::Surprise);
        m_afterChange = m_state;
        GoTo<&CTWork_Dungeon::TMv_CellObjectChange>();
    }
}

std::int32_t CTWork_Dungeon::MeetGuardian(const SMazeObject& guardian) {
    CDungeonSaveData& record = m_dungeon.record;
    SDungeonEncounter& encounter = m_dungeon.encounter;
    m_dungeon.staging.leadsToBattle = true;
    encounter.bt = record.bt;
    encounter.hasExtraDrop = false;
    encounter.isRareChange = encounter.isRare && encounter.rareSteps == 0;
    if (!guardian.isMissionGuardian) {
        record.isShortcut = ChoiceTansyuku(m_dungeon.tables.modes, record.setting, m_dungeon.draws) ? 1 : 0;
    }
    return -1;
}

std::int32_t CTWork_Dungeon::MeetEnemy(const SMazeObject& enemy) {
    enum : std::int32_t { Ordinary = 0, Rare = 1, Shortcut = 2 };
    CDungeonSaveData& record = m_dungeon.record;
    SDungeonEncounter& encounter = m_dungeon.encounter;
    const CModeTable& modes = m_dungeon.tables.modes;
    m_dungeon.staging.leadsToBattle = true;
    encounter.bt = record.bt;
    encounter.hasExtraDrop = ChoiceExtraDrop(modes, record.setting, PartyHealthPercent(), m_dungeon.draws);
    encounter.isRareChange = enemy.kind == MazeObjectKind::Enemy && encounter.isRare && encounter.rareSteps == 0;
    record.isShortcut = ChoiceTansyuku(modes, record.setting, m_dungeon.draws) ? 1 : 0;
    const bool isRare = enemy.kind == MazeObjectKind::RareEnemy || encounter.isRareChange;
    return ChooseEnemyStaging(encounter.isShortcut ? Shortcut : isRare ? Rare : Ordinary);
}

std::int32_t CTWork_Dungeon::ChooseEnemyStaging(std::int32_t grade) const {
    const auto& [rare, afterShortcut, others] = m_dungeon.tables.enemyStagings;
    const CDungeonSaveData& record = m_dungeon.record;
    const std::int32_t setting = record.setting - 1;
    const auto choose = [&](const CEnsyutuTable& table, std::int32_t column) {
        return ChooseEnsyutu(table, grade, column, record.areaMode, m_dungeon.draws);
    };
    std::int32_t staging = record.bt != 0 ? choose(afterShortcut, setting) : -1;
    staging = staging < 0 ? choose(others, m_dungeon.encounter.hasExtraDrop ? 0 : 1) : staging;
    return staging < 0 ? choose(rare, setting) : staging;
}

std::int32_t CTWork_Dungeon::FindTreasure(const SMazeObject& chest) {
    constexpr std::int32_t ExtraFloorBonus = 50;
    const CDungeonSaveData& record = m_dungeon.record;
    const SDungeonTables& tables = m_dungeon.tables;
    m_dungeon.treasure = {};
    if (record.keys < 1) {
        return -1;
    }
    const std::int32_t grade = chest.grade >= 0
                                   ? chest.grade
                                   : ChoiceTreasureType(tables.modes, record.setting, record.btMode, m_dungeon.draws);
    const std::int32_t list = ChooseTreasureList(tables.floors, record.floor, m_dungeon.draws);
    const std::int32_t bonus = record.luck + (m_dungeon.floor.isExtra ? ExtraFloorBonus : 0);
    const SFoundItem found = ChooseTreasure(tables.treasures, list, grade, bonus, m_dungeon.draws);
    m_dungeon.treasure = {.item = found.item, .isUnidentified = found.isUnidentified};
    return ChooseEnsyutu(tables.treasureStagings, grade, record.setting - 1, record.areaMode, m_dungeon.draws);
}

std::int32_t CTWork_Dungeon::FindQuestObject(const SMazeObject& object) {
    SDungeonEncounter& encounter = m_dungeon.encounter;
    m_dungeon.staging.leadsToBattle = object.item.empty();
    encounter.hasExtraDrop = encounter.isRareChange = encounter.isShortcut = false;
    encounter.bt = m_dungeon.record.bt;
    if (!object.item.empty()) {
        m_dungeon.treasure = {.item = object.item, .isUnidentified = false};
    }
    return -1;
}

/// Some of the party look at the player for a while.
void CTWork_Dungeon::FaceChange() {
    constexpr std::uint32_t Duration = 5000;
    const std::int32_t who = ChooseFaceChange(m_dungeon.tables.faceChanges, m_dungeon.record.areaMode, m_dungeon.draws);
    if (who == 0) {
        return;
    }
    for (std::size_t member = 0; member < Members; ++member) {
        if ((who >> member & 1) != 0) {
            m_cockpit.SetWalkTexture(static_cast<std::int32_t>(member), true);
        }
    }
    m_faceChange = Duration;
}

void CTWork_Dungeon::FaceChangeStop() {
    for (std::size_t member = 0; member < Members; ++member) {
        m_cockpit.SetWalkTexture(static_cast<std::int32_t>(member), false);
    }
    m_faceChange = 0;
}

void CTWork_Dungeon::Comment() {
    constexpr int Chance = 20;
    constexpr std::int32_t CommentsOfAMember = 4;
    const CDungeonSaveData& record = m_dungeon.record;
    if (m_dungeon.draws() % Percent >= Chance || m_cockpit.IsCommentRunning()) {
        return;
    }
    const auto choose = [&](const CEnsyutuTable& table, std::int32_t column) {
        return ChooseEnsyutu(table, record.place - 1, column, record.areaMode, m_dungeon.draws);
    };
    if (const std::int32_t falling = choose(m_dungeon.tables.fallingComments, m_commentColumn); falling >= 0) {
        m_cockpit.StartCommentCutIn(falling / CommentsOfAMember, CockpitComment::Falls);
    } else if (const std::int32_t crossing = choose(m_dungeon.tables.crossingComments, record.btMode); crossing >= 0) {
        m_cockpit.StartCommentCutIn(crossing / CommentsOfAMember, CockpitComment::Sinks);
    }
}

HRESULT CTWork_Dungeon::Talk() {
    constexpr int Chance = 20, Sparse = 100, Dense = 50;
    const bool isTutorialStart = DungeonGetVariable(DungeonVariable::Tutorial) != 0 && m_dungeon.record.floor == 1;
    if (isTutorialStart || m_dungeon.draws() % (m_dungeon.record.areaMode != 0 ? Dense : Sparse) >= Chance ||
        m_isTalkOpen) {
        return S_OK;
    }
    TalkOpen();
    MayFail(VoiceSelectTalkStart());
    return S_OK;
}

/// Only floors that were drawn by hand have some.
void CTWork_Dungeon::MeetMarker(std::uint8_t marker) {
    constexpr std::uint8_t KindBits = 0xF0, NumberBits = 0x0F;
    constexpr std::int32_t WallOpens = 10;
    CMaze& maze = m_dungeon.floor.maze;
    POINT& position = m_dungeon.floor.position;
    const auto number = static_cast<std::uint8_t>(marker & NumberBits);
    if ((marker & KindBits) == MazeMarker::WallSwitch) {
        maze.SetMarker(position, 0);
        if (const std::optional<POINT> wall = maze.FindMarker(MazeMarker::SwitchedWall | number)) {
            maze.SetCell(*wall, 0);
            maze.SetMarker(*wall, 0);
            maze.Forget(*wall);
        }
        MapMessage(WallOpens);
    } else if ((marker & KindBits) == MazeMarker::WarpEntrance) {
        if (const std::optional<POINT> exit = maze.FindMarker(MazeMarker::WarpExit | number)) {
            position = *exit;
            RevealAround();
        }
    } else if (marker <= MazeMarker::LastMessage) {
        maze.SetMarker(position, 0);
        MapMessage(marker);
    }
}

void CTWork_Dungeon::MapMessage(std::int32_t number) {
    constexpr std::int32_t NoQuest = 100;
    DungeonSetVariable(DungeonVariable::MapMessageNo, number);
    DungeonSetVariable(DungeonVariable::MapMessageQuestNo, NoQuest);
    GoTo<&CTWork_Dungeon::TMv_QuestMessageWait>();
}

STaskResult CTWork_Dungeon::TMv_QuestMessageWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (HasScriptStopped()) {
        MayFail(RunScript(u"QuestMessageSelect", u"start"));
        GoTo<&CTWork_Dungeon::TMv_ScriptStopWait>();
    }
    return TaskResult_Yield;
}

/// What the script has given may be what a quest asks for.
STaskResult CTWork_Dungeon::TMv_ScriptStopWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    if (HasScriptStopped()) {
        QuestCheckStart<&CTWork_Dungeon::TMv_Main>();
    }
    return TaskResult_Yield;
}
