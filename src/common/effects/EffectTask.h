// How an effect starts: as a task whose work has Start, Step and Draw. A running effect in the slot begins anew with
// the new parameters. An effect that has ended leaves its slot empty.
#pragma once

#include <cstdint>

#include "tasksystem/TaskUtility.h"

/// Where an effect's task goes.
struct SEffectPlace {
    TaskSlot& slot;
    CTaskInfo* parent;
    std::uint32_t movePriority;
    std::uint32_t drawPriority;  ///< The effect changes all that is drawn before it.
};

/// The arguments are those of `HRESULT Work::Start`. When that fails, the slot is empty afterwards.
template <typename Work, typename... Args>
HRESULT EffectStart(const SEffectPlace& place, const Args&... args) {
    CTaskInfo* const task = TaskCreate(&place.slot);
    Work* const work = TaskAttachWork<Work>(task);
    const HRESULT hr = work ? work->Start(args...) : E_FAIL;
    if (Failed(hr)) {
        TaskDestroy(task);
        return hr;
    }
    task->SetMovePriority(place.movePriority);
    task->SetDrawPriority(place.drawPriority);
    task->SetStep(WorkProc<&Work::Step>);
    task->SetDrawProc(WorkProc<&Work::Draw>);
    task->Show();
    return TaskAttach(place.parent, task) ? S_OK : E_FAIL;
}
