// The ways out of the dungeon: home, or a pause in the middle of a visit.
#include "DungeonWork.h"
#include "Fade.h"
#include "MsgBox.h"
#include "app/Log.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/SaveThumbnail.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"

void CTWork_Dungeon::ReturnToSurface() {
    HurryTalk();
    GoTo<&CTWork_Dungeon::TMv_ReturnScriptWait>();
}

STaskResult CTWork_Dungeon::TMv_ReturnScriptWait(CTaskInfo& /*task*/) {
    if (!HasScriptStopped()) {
        return TaskResult_Yield;
    }
    CloseTalk();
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
    m_dungeon.record.floor = 1;
    m_dungeon.record.hasExtraMap = 0;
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
    record.isInterrupted = 1;
    ++record.floor;
    record.audienceShares = m_battle.audience.shares;
    record.audienceApproval = m_battle.approval;
    constexpr std::uint32_t InterruptSlot = 121;
    const HRESULT hr = LogHr(LocalSaveSaveWithTitle({}, {}, InterruptSlot));
    if (hr == S_OK) {
        PlaySystemSe(SystemSe::Saved);
        Enter(TaskIdleProc);
        Ask(DungeonParentRequest::EndPlay);
        return TaskResult_Yield;
    }
    record.isInterrupted = 0;
    --record.floor;
    // After S_FALSE the player knows why.
    return Done(hr == S_FALSE ? ContinueQuery() : RefuseSave());
}

/// The party still stands on the stairs.
HRESULT CTWork_Dungeon::RefuseSave() {
    MsgBox(MB_ICONSTOP, u"中斷儲存失敗");
    return ContinueQuery();
}
