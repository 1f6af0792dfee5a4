// Stagings: up to four animations that play in the cockpit's window, and what they lead to.
#include <algorithm>

#include "DungeonFloors.h"
#include "DungeonWork.h"
#include "app/Log.h"
#include "soundcontrol/SoundControl.h"

namespace {

constexpr std::u16string_view NoFile = u"none";
constexpr std::int32_t FirstSlowStaging = 12;  ///< From here on, the first part's pictures load in the background.

/// Null when the staging has no such part.
const SEnsyutuPart* FindPart(const std::vector<SEnsyutuFileList>& stagings, std::int32_t staging, std::int32_t part) {
    const SEnsyutuFileList* const row = RowAt(stagings, staging);
    if (!row || part < 0 || part >= std::ssize(row->parts)) {
        return nullptr;
    }
    const SEnsyutuPart& found = row->parts[static_cast<std::size_t>(part)];
    return found.file == NoFile ? nullptr : &found;
}

}  // namespace

void CTWork_Dungeon::StartStaging(std::int32_t index) {
    SDungeonStaging& staging = m_dungeon.staging;
    staging.index = index;
    staging.isRunning = true;
    staging.isFirstPart = true;
    staging.isPartFinished = false;
    staging.step = 0;
    staging.part = 0;
}

void CTWork_Dungeon::ClearStaging() {
    m_dungeon.staging = {};
}

/// One of three that look alike.
CockpitShutter CTWork_Dungeon::PickShutter(CockpitShutter first) {
    constexpr int Kinds = 3;
    return static_cast<CockpitShutter>(static_cast<std::int32_t>(first) + m_dungeon.draws() % Kinds);
}

HRESULT CTWork_Dungeon::EnsyutuUpdate() {
    SDungeonStaging& staging = m_dungeon.staging;
    if (staging.step == 0) {
        if (!HasScriptStopped()) {  // a talk on the way may ask the player, too
            return S_OK;
        }
        BeginEnsyutu();
    }
    SkipEnsyutu();
    const bool isNext = staging.isPartFinished || (staging.isFirstPart && m_cockpit.IsShown());
    if (staging.isRunning && isNext) {
        NextEnsyutuPart();
    }
    ++staging.step;
    return staging.isRunning ? S_OK : EndEnsyutu();
}

void CTWork_Dungeon::BeginEnsyutu() {
    SDungeonStaging& staging = m_dungeon.staging;
    staging.isFirstPart = true;
    staging.isPartFinished = false;
    staging.isRunning = staging.index >= 0;
    if (staging.isRunning && !staging.followsVictory) {
        m_cockpit.StartShutter(PickShutter(CockpitShutter::Fall0), staging.index);
    }
}

/// When the player asks for it: to the part's end, or to an object in it that doesn't let itself be skipped.
void CTWork_Dungeon::SkipEnsyutu() {
    SDungeonStaging& staging = m_dungeon.staging;
    const bool isAsked = TheInput.IsButtonPushed(Button::Confirm) || TheInput.IsButtonReleased(Button::MouseLeft);
    if (!staging.isRunning || staging.isFirstPart || staging.isPartFinished || !isAsked) {
        return;
    }
    SkipPart();
    m_isSkipping = staging.isPartFinished;
}

void CTWork_Dungeon::SkipPart() {
    CEsoOnePlay& player = m_cockpit.GetStagingPlayer();
    player.SkipToEnd();
    CTestESOPlay::StopAllSounds();
    m_dungeon.staging.isPartFinished = DungeonCutinUpdate(player, 0);
}

void CTWork_Dungeon::NextEnsyutuPart() {
    SDungeonStaging& staging = m_dungeon.staging;
    do {
        staging.part += staging.isFirstPart ? 0 : 1;
        staging.isFirstPart = false;
        staging.isPartFinished = false;
        if (!EnsyutuPartLoad()) {
            staging.isRunning = false;
        } else if (m_isSkipping) {
            SkipPart();
        }
    } while (staging.isRunning && m_isSkipping && staging.isPartFinished);
    m_isSkipping = false;
}

/// False when there is none. A part whose animation is missing has ended at once.
bool CTWork_Dungeon::EnsyutuPartLoad() {
    const SDungeonStaging& staging = m_dungeon.staging;
    const SEnsyutuPart* const part = FindPart(m_dungeon.tables.stagings, staging.index, staging.part);
    if (!part) {
        return false;
    }
    CEsoOnePlay& player = m_cockpit.GetStagingPlayer();
    DungeonCutinSetup(player);
    if (Failed(LogHr(player.Load(part->file, part->layer)))) {
        return true;
    }
    const bool isSlow = staging.part == 0 && staging.index >= FirstSlowStaging;
    if (Succeeded(LogHr(player.LoadTextureList(false, isSlow))) && isSlow) {
        GoTo<&CTWork_Dungeon::TMv_DungeonCutinESOLoadWait>();
    }
    player.SetLoop(false);
    return true;
}

STaskResult CTWork_Dungeon::TMv_DungeonCutinESOLoadWait(CTaskInfo& /*task*/) {
    UpdateFaces();
    const HRESULT hr = m_cockpit.GetStagingPlayer().CheckTextureLoad();
    if (hr != S_FALSE) {
        GoTo<&CTWork_Dungeon::TMv_Main>();
    }
    return Done(LogHr(hr));
}

// What a staging leads to.

HRESULT CTWork_Dungeon::EndEnsyutu() {
    const SDungeonStaging& staging = m_dungeon.staging;
    m_cockpit.SetHintRow(CDungeonCockpit::NoHint);
    return staging.leadsToBattle    ? EndEncounterStaging()
           : staging.followsVictory ? EndVictoryStaging()
                                    : EndThingStaging();
}

HRESULT CTWork_Dungeon::EndEncounterStaging() {
    constexpr int ObjectChance = 60;
    constexpr std::uint32_t MusicFade = 200;
    if (m_dungeon.staging.index < 0) {
        m_cockpit.StartShutter(PickShutter(CockpitShutter::Fall0));
    }
    m_dungeon.staging.leadsToBattle = false;
    TRY(BeginBattle());
    if (!m_battle.keepBgm) {
        MayFail(SoundControlBgm(SoundAction::Stop, 0, false, MusicFade, SoundFullVolume));
    }
    m_sound.Play(DungeonSe::StagingEnds);
    const bool isAlone = m_dungeon.encounter.isBoss || m_dungeon.encounter.isQuest || m_dungeon.floor.isFixed;
    if (!isAlone && m_dungeon.draws() % Percent < ObjectChance) {
        AddFloorObject(m_dungeon);
    }
    return S_OK;
}

HRESULT CTWork_Dungeon::EndVictoryStaging() {
    constexpr int HyperChance = 10;
    CDungeonSaveData& record = m_dungeon.record;
    SDungeonEncounter& encounter = m_dungeon.encounter;
    const std::int32_t index = m_dungeon.staging.index;
    PlayMusic();
    if (record.bt != 0) {
        SetAreaMode(encounter.omen);
    } else {
        constexpr std::int32_t RealOmen = 2;
        encounter.omen = RealOmen;
        record.omenCountdown = 1;
        SetAreaMode(RealOmen);
    }
    m_cockpit.StartShutter(PickShutter(CockpitShutter::Rise3), index);
    ClearStaging();
    const bool announcesHyper = (index >= 27 && index <= 29) || (index >= 33 && index <= 35);
    if (announcesHyper || (record.bt == 0 && m_dungeon.draws() % Percent < HyperChance)) {
        encounter.isHyper = true;
    } else {
        GoOnAfterBattle();
    }
    return S_OK;
}

HRESULT CTWork_Dungeon::EndThingStaging() {
    const SDungeonStaging staging = m_dungeon.staging;
    if (staging.index >= 0 && staging.kind >= 0) {
        m_cockpit.StartShutter(PickShutter(CockpitShutter::Rise3), staging.index);
    }
    ClearStaging();
    switch (static_cast<MazeObjectKind>(staging.kind)) {
        case MazeObjectKind::Treasure:
            return m_dungeon.record.keys < 1 ? NoKeyMessage() : TreasureOpenQuery();
        case MazeObjectKind::Spring:
            return HealSpring();
        case MazeObjectKind::Quest:
            return TreasureGetDialogOpen();
        default:
            return S_OK;
    }
}

HRESULT CTWork_Dungeon::HyperBattle() {
    if (HyperBattleCutin(m_dungeon, m_cockpit)) {
        GoOnAfterBattle();
    }
    return S_OK;
}
