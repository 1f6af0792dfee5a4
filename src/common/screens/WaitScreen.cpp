#include "WaitScreen.h"

#include <algorithm>
#include <array>
#include <span>

#include "app/CrtRand.h"
#include "app/FrameTimer.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "pictures/ScreenPicture.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"

namespace {

constexpr int PictureCount = 9;
constexpr float FadeTime = 200;               // ms
constexpr std::uint32_t ShortestStay = 1000;  // ms, after it has faded in

/// A part of the picture that shows one cell after the other, each for the same time.
struct Animation {
    POINT at;
    SIZE cell;
    std::span<const POINT> cells;
};
constexpr std::uint32_t CellTime = 400;  // ms
constexpr POINT LampCells[] = {{256, 0}, {384, 0}};
constexpr POINT StripCells[] = {{0, 0}, {0, 64}, {0, 128}, {0, 192}};
constexpr std::array<Animation, 2> Animations{{
    {{416, 458}, {128, 128}, LampCells},
    {{537, 529}, {256, 64}, StripCells},
}};

class CTaskWork_WaitScreen : public ITaskWork {
public:
    void Start(CTaskInfo& task);
    void Hide(CTaskInfo& task, bool immediately);

    STaskResult Update(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

private:
    enum class State { Idle, FadeIn, Hold, FadeOut };

    CScreenPicture m_picture;
    State m_state = State::Idle;
    bool m_hideRequested = false;
    std::uint32_t m_time = 0;   // of the animations
    std::uint32_t m_shown = 0;  // since it has faded in
    float m_fade = 0;
};

void CTaskWork_WaitScreen::Start(CTaskInfo& task) {
    m_hideRequested = false;
    m_time = m_shown = 0;
    m_fade = 0;
    m_state = State::Idle;
    if (Succeeded(m_picture.Load(u"gd.arc", Format(u"WaitScreen%02d.png", CrtRand() % PictureCount + 1)))) {
        m_state = State::FadeIn;
        TaskShow(&task);
    } else {
        TaskHide(&task);  // it may still be there from the last time, and nothing would fade it out
    }
}

void CTaskWork_WaitScreen::Hide(CTaskInfo& task, bool immediately) {
    m_hideRequested = true;
    if (immediately) {
        m_state = State::Idle;
        TaskHide(&task);
    }
}

STaskResult CTaskWork_WaitScreen::Update(CTaskInfo& task) {
    const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
    m_time += elapsed;
    const float step = static_cast<float>(elapsed) / FadeTime;
    switch (m_state) {
        case State::Idle:
            break;
        case State::FadeIn:
            m_fade = std::min(m_fade + step, 1.0f);
            m_state = m_fade < 1 ? State::FadeIn : State::Hold;
            break;
        case State::Hold:
            m_shown = std::min(m_shown + elapsed, ShortestStay);
            m_state = m_hideRequested && m_shown == ShortestStay ? State::FadeOut : State::Hold;
            break;
        case State::FadeOut:
            m_fade = std::max(m_fade - step, 0.0f);
            if (m_fade == 0) {
                m_state = State::Idle;
                TaskHide(&task);
            }
            break;
    }
    return TaskResult_Yield;
}

/// The black lies there from the first frame on; only the animations fade.
STaskResult CTaskWork_WaitScreen::Draw(CTaskInfo& /*task*/) {
    if (const CScene scene; scene) {
        MayFail(GsFillRect(TheGraphics, std::nullopt, {}, Black));
        for (const Animation& animation : Animations) {
            const POINT cell = animation.cells[m_time / CellTime % animation.cells.size()];
            m_picture.Draw(animation.at, RectAt(cell, animation.cell), static_cast<std::uint16_t>(m_fade * 255));
        }
    }
    return TaskResult_Yield;
}

TaskSlot waitScreenTask;

HRESULT GetWaitScreen(CTaskWork_WaitScreen*& work) {
    return TaskIsActive(waitScreenTask) ? GetWork(waitScreenTask.Get(), work) : E_NOT_INITIALISED;
}

}  // namespace

HRESULT WaitScreenCreate() {
    CTaskInfo* const task = TaskCreate(&waitScreenTask, u"WaitScreen");
    const bool hasWork = TaskAttachWork<CTaskWork_WaitScreen>(task);
    task->SetStep(WorkProc<&CTaskWork_WaitScreen::Update>);
    task->SetDrawProc(WorkProc<&CTaskWork_WaitScreen::Draw>);
    task->SetMovePriority(MovePriority::Screen);
    task->SetDrawPriority(DrawPriority::WaitScreen);
    return TaskStart(nullptr, task, hasWork ? S_OK : E_FAIL);
}

HRESULT WaitScreenShow() {
    CTaskWork_WaitScreen* work = nullptr;
    const HRESULT hr = GetWaitScreen(work);
    if (Succeeded(hr)) {
        work->Start(*waitScreenTask.Get());
    }
    return hr;
}

HRESULT WaitScreenHide(bool immediately) {
    CTaskWork_WaitScreen* work = nullptr;
    const HRESULT hr = GetWaitScreen(work);
    if (Succeeded(hr)) {
        work->Hide(*waitScreenTask.Get(), immediately);
    }
    return hr;
}

bool WaitScreenIsShowing() {
    return TaskIsActive(waitScreenTask) && waitScreenTask->Has(TaskFlag::Visible);
}

bool WaitScreenGivesWay() {
    if (!WaitScreenIsShowing()) {
        return true;
    }
    MayFail(WaitScreenHide(false));
    return false;
}
