#include "Dungeon.h"

#include "DungeonWork.h"

HRESULT DungeonTaskCreate(CTaskInfo& parent, CTaskInfo& scenario, TaskSlot& slot) {
    constexpr std::uint32_t MovePriority = 10;
    CTaskInfo* const task = TaskCreate(&slot, u"dungeon");
    auto* const work = TaskAttachWork<CTWork_Dungeon>(task, TaskReleaseWorkProc, *task, scenario);
    if (!work) {
        TaskDestroy(task);
        return LogFail(E_FAIL);
    }
    task->SetMovePriority(MovePriority);
    task->SetDrawPriority(0);
    task->Set(TaskFlag::QuitSuspended);
    task->Show();
    // The dungeon asks its parent for scripts while it is set up.
    const HRESULT hr = TaskAttach(&parent, task) ? work->Begin() : E_FAIL;
    if (Failed(hr)) {
        TaskDestroy(task);
    }
    return hr;
}
