#include "Movie.h"

#include "AppFolders.h"
#include "MsgBox.h"
#include "app/InputPlus.h"
#include "directgraphics/Scene.h"
#include "pictures/DsmvUtil.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"
#include "userinterface/InputLayer.h"

namespace {

constexpr std::uint64_t SkipButtons =
    Button::MouseLeft | Button::MouseRight | Button::Confirm | Button::Cancel | Button::FastForward;

class CTWork_Movie2 final : public ITaskWork {
public:
    CTWork_Movie2(std::uint32_t number, bool isSkippable) : m_number(number), m_isSkippable(isSkippable) {}

    STaskResult StepOpen(CTaskInfo& task);
    STaskResult StepPlay(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);
    bool OnDeviceLost(CTaskInfo& task);

private:
    bool Start();

    const std::uint32_t m_number;
    const bool m_isSkippable;
    MoviePlayer m_movie;
    GsUIF::CInputLayer m_layer;  ///< Nobody else gets the input that skips it.
};

/// False when it can't be played; the player has been told.
bool CTWork_Movie2::Start() {
    if (const HRESULT hr = m_movie.Open(AppFolders().data + Format(u"mv%04u.bin", m_number)); Failed(hr)) {
        LogHr(hr);
        MsgBox(MB_ICONSTOP, u"無法開啟動畫檔案。略過播放。");
        return false;
    }
    m_movie.SetVolume(VolumeToAttenuation(static_cast<std::int32_t>(TheSystemInf.GetVolume(SoundChannel::Bgm))));
    if (const HRESULT hr = m_movie.Run(); Failed(hr)) {
        LogHr(hr);
        MsgBox(MB_ICONSTOP, u"動畫檔播放失敗。略過播放。");
        return false;
    }
    m_movie.Update();  // the first picture
    return m_layer.Push();
}

STaskResult CTWork_Movie2::StepOpen(CTaskInfo& task) {
    if (Start()) {
        task.SetStep(WorkProc<&CTWork_Movie2::StepPlay>);
        task.Show();
    } else {
        task.Deactivate();
    }
    return TaskResult_Yield;
}

STaskResult CTWork_Movie2::StepPlay(CTaskInfo& task) {
    m_movie.Update();
    const bool isSkipped = m_isSkippable && TheInput.IsButtonPushed(SkipButtons);
    if (!TaskIsQuitDialogActive() && (isSkipped || m_movie.IsFinished())) {
        m_movie.Stop();
        task.Deactivate();
    }
    return TaskResult_Yield;
}

STaskResult CTWork_Movie2::Draw(CTaskInfo& /*task*/) {
    if (const CScene scene; scene) {
        MayFail(DsmvDrawFrame(m_movie, 0, 0));
    }
    return TaskResult_Yield;
}

/// It waits while the game waits in the background.
int CTWork_Movie2::OnMessage(CTaskInfo& task, int message, std::intptr_t param) {
    if (message == TaskMsg_FocusChanged && task.Has(TaskFlag::Visible)) {
        if (param != 0) {
            MayFail(LogHr(m_movie.Run()));
        } else {
            m_movie.Stop();
        }
    }
    return 0;
}

bool CTWork_Movie2::OnDeviceLost(CTaskInfo& /*task*/) {
    m_movie.OnLostDevice();
    return true;
}

}  // namespace

HRESULT Movie2Create(TaskSlot& slot, CTaskInfo* parent, std::uint32_t number, bool isSkippable) {
    CTaskInfo* const task = TaskCreate(&slot, u"movie");
    const bool hasWork = TaskAttachWork<CTWork_Movie2>(task, TaskReleaseWorkProc, number, isSkippable);
    task->SetMovePriority(MovePriority::Screen);
    task->SetDrawPriority(DrawPriority::WaitScreen - 1);  // above the whole stage and its panels
    task->SetStep(WorkProc<&CTWork_Movie2::StepOpen>);
    task->SetDrawProc(WorkProc<&CTWork_Movie2::Draw>);
    task->SetMessageHandler(WorkProc<&CTWork_Movie2::OnMessage>);
    task->SetDeviceLostCallback(WorkProc<&CTWork_Movie2::OnDeviceLost>);
    return TaskStart(parent, task, hasWork ? S_OK : E_FAIL);
}
