// The ways out of the dungeon: home, or a pause in the middle of a visit. Whoever just closes the program finds his
// visit again, too.
#include "Battle.h"
#include "DungeonWork.h"
#include "Fade.h"
#include "MsgBox.h"
#include "app/Log.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/SaveThumbnail.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"

/// What the party has found may be what a quest asks for, also when the script that gave it leads home.
void CTWork_Dungeon::ReturnToSurface() {
    HurryTalk();
    if (m_state == WorkProc<&CTWork_Dungeon::TMv_ScriptStopWait>) {
        QuestCheckStart<&CTWork_Dungeon::TMv_ReturnScriptWait>();
    } else {
        GoTo<&CTWork_Dungeon::TMv_ReturnScriptWait>();
    }
}

STaskResult CTWork_Dungeon::TMv_ReturnScriptWait(CTaskInfo& /*task*/) {
    if (!HasScriptStopped()) {
        return TaskResult_Yield;
    }
    CloseTalk();
    TaskKill(m_dialog);  // a question about what the party touched meanwhile
    m_sound.Play(DungeonSe::Stairs);
    m_dungeon.record.SetLuck(0, 0);
    GoTo<&CTWork_Dungeon::TMv_ReturnFadeOut>();
    return Done(Cover(FadeMask::Stairs));
}

STaskResult CTWork_Dungeon::TMv_ReturnFadeOut(CTaskInfo& task) {
    constexpr std::uint32_t MusicFade = 10;
    if (MaskFadeIsRunning(m_maskFade)) {
        return TaskResult_Yield;
    }
    TaskDeactivateDetach(m_maskFade);
    SoundStopBgmExcept(0, MusicFade);
    task.SetDrawProc(TaskIdleProc);
    GoTo<&CTWork_Dungeon::TMv_ReturnEnd>();
    return Done(FadeFrom(White));
}

/// The story sees that the dungeon has gone.
STaskResult CTWork_Dungeon::TMv_ReturnEnd(CTaskInfo& task) {
    if (FadeIsRunning(m_fade)) {
        return TaskResult_Yield;
    }
    TaskDeactivateDetach(m_fade);
    MayFail(BattleReleaseSideMembers(m_battle, 1));  // a talk may have led home before their battle began
    m_dungeon.record.EndVisit();
    Enter(TaskIdleProc);
    task.Deactivate();
    return TaskResult_Yield;
}

// A pause: a save of its own, on the next floor.

HRESULT CTWork_Dungeon::TyuudanSaveStart() {
    GoTo<&CTWork_Dungeon::TMv_TyuudanSave>();
    if (Failed(LogHr(SaveDataCaptureScreen()))) {
        return RefuseSave();
    }
    return S_OK;
}

STaskResult CTWork_Dungeon::TMv_TyuudanSave(CTaskInfo& /*task*/) {
    CDungeonSaveData& record = m_dungeon.record;
    if (record.floor >= record.GetOpenFloor(record.place)) {
        LogHr(E_FAIL);
        return Done(RefuseSave());
    }
    const CDungeonSaveData running = record;
    TakeStairs();
    const HRESULT hr = LogHr(LocalSaveSaveWithTitle({}, {}, InterruptSlot));
    record = running;
    if (hr == S_OK) {
        PlaySystemSe(SystemSe::Saved);
        Enter(TaskIdleProc);
        Ask(DungeonParentRequest::EndPlay);
        return TaskResult_Yield;
    }
    // After S_FALSE the player knows why.
    return Done(hr == S_FALSE ? ContinueQuery() : RefuseSave());
}

/// Whoever saves here, in whatever way, goes on at the beginning of the record's floor, or chooses a floor again.
void CTWork_Dungeon::StoreVisit() {
    CDungeonSaveData& record = m_dungeon.record;
    record.isInterrupted = m_isFloorSelect ? 0 : 1;
    record.audienceShares = m_battle.audience.shares;
    record.audienceApproval = m_battle.approval;
}

/// The game is kept each time the quests' script has run, maybe while a fade still covers the view. Once the view is
/// open, it is kept again, with the picture that lists of saves show.
void CTWork_Dungeon::KeepPicture() {
    if (m_pictureFrames == 0 || m_maskFade || m_fade || m_isFloorSelect) {
        return;
    }
    if (--m_pictureFrames > 0) {
        MayFail(LogHr(SaveDataCaptureScreen()));
    } else {
        LocalSaveKeepGame();
    }
}

/// The party still stands on the stairs.
HRESULT CTWork_Dungeon::RefuseSave() {
    MsgBox(MB_ICONSTOP, u"中斷儲存失敗");
    return ContinueQuery();
}
