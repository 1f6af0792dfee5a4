#include "EsoAnimation.h"

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "directgraphics/Scene.h"

namespace {

constexpr char16_t UsualLayer[] = u"出力";
constexpr std::int32_t PicturesOfEffects = 0x6665;  // their owner number, by which an effect releases them at its end

}  // namespace

CTWork_EsoAnimation::CTWork_EsoAnimation() {
    m_player.Initialize();
    m_player.SetTextureOwner(PicturesOfEffects);
}

CTWork_EsoAnimation::~CTWork_EsoAnimation() {
    m_player.ReleaseOwnTextures();
}

HRESULT CTWork_EsoAnimation::Start(const SEsoEffectParam& param) {
    m_loop = param.loop;
    m_endWhenDone = param.endWhenDone;
    CEsoOnePlay::SetArchive(u"ef\\" + param.name + u".arc", u"ef");
    const HRESULT hr = m_player.Load(param.name + u".eso", param.layer.empty() ? UsualLayer : param.layer);
    m_scene.camera.Reset();
    return hr;
}

STaskResult CTWork_EsoAnimation::Step(CTaskInfo& task) {
    const auto elapsed = static_cast<std::int32_t>(TheFrameTimer.GetElapsed());
    if (!m_player.Update(elapsed, false)) {
        return TaskResult_Yield;
    }
    if (m_loop) {
        m_player.Restart(true);
        m_scene.camera.Reset();
        m_player.Update(0, false);  // no frame stays empty
    } else if (m_endWhenDone) {
        task.Deactivate();
    }
    return TaskResult_Yield;
}

STaskResult CTWork_EsoAnimation::Draw(CTaskInfo&) {
    if (const CScene scene; scene) {
        m_player.UpdateCamera();
        m_player.Draw();
    }
    return TaskResult_Yield;
}

HRESULT EsoEffectStart(TaskSlot& slot, CTaskInfo* parent, std::uint32_t movePriority, std::uint32_t drawPriority,
                       const SEsoEffectParam& param) {
    if (param.name.empty()) {
        return LogFail(E_INVALIDARG);
    }
    CTaskInfo* const task = TaskCreate(&slot);
    auto* const work = TaskAttachWork<CTWork_EsoAnimation>(task);
    if (!work) {
        TaskDestroy(task);
        return LogFail(E_FAIL);
    }
    task->SetStep(WorkProc<&CTWork_EsoAnimation::Step>);
    task->SetDrawProc(WorkProc<&CTWork_EsoAnimation::Draw>);
    task->SetMovePriority(movePriority);
    task->SetDrawPriority(drawPriority);
    const HRESULT loaded = work->Start(param);
    task->Show();
    TaskAttach(parent, task);
    if (Failed(loaded)) {
        TaskDeactivate(task);
    }
    return S_OK;
}
