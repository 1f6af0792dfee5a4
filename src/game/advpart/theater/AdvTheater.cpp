#include "theater/AdvTheater.h"

#include "app/FrameTimer.h"
#include "directgraphics/Scene.h"

namespace {

class CTWork_AdvTheater final : public ITaskWork {
public:
    HRESULT Start() { return S_OK; }
    STaskResult Step(CTaskInfo& /*task*/) {
        player.Update(TheFrameTimer.GetElapsed());
        return TaskResult_Yield;
    }
    STaskResult Draw(CTaskInfo& /*task*/) {
        const CScene scene;
        const HRESULT hr = scene ? player.Draw() : S_OK;
        return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
    }

    CAdvTheaterPlayer player;
};

}  // namespace

HRESULT AdvTheaterCreate(const SEffectPlace& place) {
    return EffectStart<CTWork_AdvTheater>(place);
}

CAdvTheaterPlayer* AdvTheaterGetPlayer(const CTaskInfo* task) {
    CTWork_AdvTheater* const work = FindWork<CTWork_AdvTheater>(task);
    return work ? &work->player : nullptr;
}
