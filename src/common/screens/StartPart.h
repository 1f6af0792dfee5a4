// The first step of a part of the game: logo, title, scenes.
#pragma once

#include "GameParts.h"
#include "WaitScreen.h"

/// For a work with Start(root) and Step(root): waits until the wait screen has faded out, then gives the root task the
/// work and calls Start. From the next frame on Step runs.
template <typename Work>
STaskResult StartPart(CTaskInfo& root, GamePart part) {
    if (!WaitScreenGivesWay()) {
        return TaskResult_Yield;
    }
    Work* const work = BeginPart<Work>(root, part);
    if (!work) {
        return TaskResult_Error;
    }
    root.SetStep(WorkProc<&Work::Step>);
    const HRESULT hr = work->Start(root);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}
