#include "windowcontrol/AutoSaveNotify.h"

#include <algorithm>
#include <chrono>

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "directgraphics/Scene.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveDeque.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/SystemTrayArt.h"
#include "windowcontrol/SystemTrayPicture.h"

namespace {

constexpr std::uint32_t NoticePriority = 0xFF00C79C;
constexpr POINT NoticePlace{707, 0};

class CTWork_AutoSaveNotify : public ITaskWork {
public:
    void Start(const CSaveWriter::Result& written) {
        m_written = written;
        m_time = 0;
    }

    STaskResult Step(CTaskInfo& task) {
        if (m_written.wait_for(std::chrono::seconds(0)) != std::future_status::ready) {
            return TaskResult_Yield;
        }
        m_time += TheFrameTimer.GetElapsed();
        if (Failed(m_written.get()) || m_time >= FadeIn + Hold + FadeOut) {
            TaskHide(&task);
        }
        return TaskResult_Yield;
    }

    /// Draws nothing while the story has released the picture's video memory.
    STaskResult Draw(CTaskInfo& /*task*/) {
        const CVTexture* const texture = TheSystemTrayPicture.GetTexture();
        if (!texture || texture->IsTemporarilyReleased()) {
            return TaskResult_Yield;
        }
        if (const CScene scene; scene) {
            TheSystemTrayPicture.Draw(NoticePlace, SystemTrayArt::AutoSaveNotice, GetAlpha());
        }
        return TaskResult_Yield;
    }

private:
    static constexpr std::uint32_t FadeIn = 200, Hold = 3000, FadeOut = 1000;  // ms

    std::uint16_t GetAlpha() const {
        const std::uint32_t end = FadeIn + Hold + FadeOut;
        const std::uint32_t left = end - std::min(m_time, end);
        return static_cast<std::uint16_t>(255 * std::min(m_time, FadeIn) / FadeIn * std::min(left, FadeOut) / FadeOut);
    }

    CSaveWriter::Result m_written;
    std::uint32_t m_time = 0;
};

TaskSlot noticeTask;

HRESULT CreateNotice() {
    CTaskInfo* const task = TaskCreate(&noticeTask);
    const bool hasWork = TaskAttachWork<CTWork_AutoSaveNotify>(task);
    task->SetStep(WorkProc<&CTWork_AutoSaveNotify::Step>);
    task->SetDrawProc(WorkProc<&CTWork_AutoSaveNotify::Draw>);
    task->SetMovePriority(NoticePriority);
    task->SetDrawPriority(NoticePriority);
    task->Set(TaskFlag::Kept);
    return TaskStart(nullptr, task, hasWork ? S_OK : E_FAIL);
}

}  // namespace

HRESULT AutoSaveNotifyShow(const CSaveWriter::Result& written) {
    if (!TheSystemTrayPicture.GetTexture()) {
        return LogFail(E_NOT_INITIALISED);
    }
    if (!TaskIsActive(noticeTask)) {
        TRY(CreateNotice());
    }
    CTWork_AutoSaveNotify* notice = nullptr;
    TRY(LogHr(GetWork(noticeTask.Get(), notice)));
    notice->Start(written);
    TaskShow(noticeTask);
    return S_OK;
}

void AutoSaveWithNotice(CSSurface& thumbnail) {
    const CSaveWriter::Result written = AutoSaveExecute(&thumbnail);
    if (written.valid() && Succeeded(LocalSaveAppendHistory(&thumbnail))) {
        MayFail(AutoSaveNotifyShow(written));
    }
}
