// The status menu over the dungeon, and what items do here.
#include "DungeonWork.h"
#include "app/FrameTimer.h"
#include "app/Log.h"
#include "partylist/StdPartyInfo.h"
#include "savecontrol/LocalSave.h"
#include "skillinfo/ItemInfo.h"
#include "tasksystem/TaskUtility.h"

void CTWork_Dungeon::StatusMenuRequest(bool itemsOnly) {
    m_showsItemsOnly = itemsOnly;
    GoTo<&CTWork_Dungeon::TMv_StatusMenuDelay>();
}

STaskResult CTWork_Dungeon::TMv_StatusMenuDelay(CTaskInfo& /*task*/) {
    TheFrameTimer.Skip();
    GoTo<&CTWork_Dungeon::TMv_StatusMenuOpen>();
    return TaskResult_Yield;
}

/// The next state is set before: an item that is used in the menu may put its own there.
STaskResult CTWork_Dungeon::TMv_StatusMenuOpen(CTaskInfo& /*task*/) {
    constexpr std::uint32_t Whole = StatusMenuFlag::MayLoad | StatusMenuFlag::MayHandleItems;
    constexpr std::uint32_t Items = Whole | StatusMenuFlag::OnePage | StatusMenuFlag::ItemPage;
    TheFrameTimer.Skip();
    if (m_scenario.Has(TaskFlag::Paused)) {  // a script has opened a shop since the key was pressed
        GoTo<&CTWork_Dungeon::TMv_Main>();
        return TaskResult_Yield;
    }
    if (TaskIsRootPending()) {
        return TaskResult_Yield;
    }
    ReleaseViewScenes();
    GoTo<&CTWork_Dungeon::TMv_StatusMenuReturn>();
    return Done(LogHr(OpenStatusMenu(&m_menu, &m_task,
                                     {.result = &m_menuResult,
                                      .members = TheStdParty.Members(),
                                      .flags = m_showsItemsOnly ? Items : Whole,
                                      .mode = UsePlace::Dungeon})));
}

STaskResult CTWork_Dungeon::TMv_StatusMenuReturn(CTaskInfo& /*task*/) {
    TheFrameTimer.Skip();
    if (m_menuResult.code == SStatusMenuResult::LoadSlot || m_menuResult.code == SStatusMenuResult::ReturnToTitle) {
        return Done(EndPlay());
    }
    if (const HRESULT hr = LoadViewScenes(); Failed(hr)) {
        return TaskFail(hr);
    }
    GoTo<&CTWork_Dungeon::TMv_Main>();
    if (!std::exchange(m_isItemUsed, false)) {
        return TaskResult_Yield;
    }
    m_sound.Play(DungeonSe::ItemUsed);
    GoTo<&CTWork_Dungeon::TMv_ItemUsedFade>();
    return Done(Cover(FadeMask::ItemUsed));
}

/// An item leads home.
STaskResult CTWork_Dungeon::TMv_ItemReturn(CTaskInfo& /*task*/) {
    const HRESULT hr = LoadViewScenes();
    ReturnToSurface();
    return Done(hr);
}

HRESULT CTWork_Dungeon::EndPlay() {
    Enter(TaskIdleProc);
    TRY(CoverAtOnce(Black));
    if (m_menuResult.code == SStatusMenuResult::LoadSlot) {
        Ask(DungeonParentRequest::EndPlayWith, m_menuResult.value);
    } else {
        Ask(DungeonParentRequest::EndPlay);
    }
    return S_OK;
}

STaskResult CTWork_Dungeon::TMv_ItemUsedFade(CTaskInfo& /*task*/) {
    constexpr std::uint32_t Duration = 300;
    UpdateFaces();
    if (MaskFadeIsRunning(m_maskFade)) {
        return TaskResult_Yield;
    }
    GoTo<&CTWork_Dungeon::TMv_Main>();
    return Done(Reveal(FadeMask::ItemUsed, White, Duration));
}

// What the menu asks.

int CTWork_Dungeon::OnMessage(CTaskInfo& /*task*/, int message, std::intptr_t param) {
    if (message == TaskMsg_SaveRequest) {
        StoreVisit();
    }
    // Not after an item that shows what is on this floor: a save would only know that it is gone.
    const bool isMenuOpen = m_state == WorkProc<&CTWork_Dungeon::TMv_StatusMenuReturn>;
    if (message == TaskMsg_GameChanged && isMenuOpen && !m_dungeon.floor.showsKinds) {
        LocalSaveKeepGame();
    }
    if (message == TaskMsg_ChildEvent) {
        STaskEvent& event = *TaskMsgRecord<STaskEvent>(param);
        if (event.sender && event.sender == m_menu) {
            OnStatusMenuNotify(static_cast<SStatusMenuNotify&>(event));
        }
    }
    return 0;
}

void CTWork_Dungeon::OnStatusMenuNotify(SStatusMenuNotify& notify) {
    const SItemData* const item = notify.item ? notify.item->define : nullptr;
    const bool isForDungeon =
        item && ((item->rules & (ItemDefineFlag::Return | ItemDefineFlag::Map)) != 0 || item->luck != 0);
    notify.isUsable = isForDungeon;  // not `isUsedByOpener`: the menu takes the used piece away
    if (notify.code == SStatusMenuNotify::UseItem && isForDungeon) {
        UseItem(*item);
    }
}

void CTWork_Dungeon::UseItem(const SItemData& item) {
    CDungeonSaveData& record = m_dungeon.record;
    if ((item.rules & ItemDefineFlag::Return) != 0) {
        record.SetReturnFloor(record.place, record.floor, true);
        GoTo<&CTWork_Dungeon::TMv_ItemReturn>();
    }
    if ((item.rules & ItemDefineFlag::Map) != 0) {
        m_dungeon.floor.maze.objects.ForEach([](SMazeObject& object) { object.shownKind = object.kind; });
        m_dungeon.floor.showsKinds = true;
        m_cockpit.StartLuckPulse();
        m_isItemUsed = true;
    }
    if (item.luck != 0) {
        record.SetLuck(item.luck, static_cast<std::uint16_t>(item.luckSteps));
        m_cockpit.StopLuckFade();
        m_isItemUsed = true;
    }
}
