#include "TransitionWork.h"

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "directgraphics/ScreenCopy.h"
#include "window/GameWindow.h"

/// The frames in which the old screen is taken and the scene changes take no time.
STaskResult CTWork_TransitionBase::Step(CTaskInfo& task) {
    if (!m_started) {
        m_started = true;
        TheFrameTimer.Skip();
    } else {
        m_elapsed = std::min(m_elapsed + TheFrameTimer.GetElapsed(), m_duration);
    }
    if (!m_oldScreen || m_elapsed == m_duration) {
        task.Deactivate();
    }
    return TaskResult_Yield;
}

STaskResult CTWork_TransitionBase::Draw(CTaskInfo& /*task*/) {
    const CScene scene;
    if (m_started) {
        if (scene) {
            DrawPicture();
        }
        return TaskResult_Yield;
    }
    TheFrameTimer.Skip();
    if (scene && !m_oldScreen && TaskGetDrawPass() != CapturePass && Failed(LogHr(CaptureOldScreen()))) {
        m_oldScreen.reset();
    }
    return TaskResult_Yield;
}

HRESULT CTWork_TransitionBase::CaptureOldScreen() {
    TRY(TheGraphics.CreateVTexture(m_oldScreen, ScreenCopyEdge, 1, BackBufferFormat, true));
    return TheGraphics.CaptureBackBufferToTexture(*m_oldScreen);
}

bool CTWork_TransitionBase::OnDeviceLost(CTaskInfo& task) {
    task.Deactivate();
    return true;
}

void DrawScreenPicture(const CVTexture& screen, POINT place, std::uint16_t alpha, std::uint32_t blend) {
    MayFail(GsDrawTexture(TheGraphics, std::nullopt, place.x, place.y, &screen, GameWindow::ClientRect, {}, White,
                          alpha, blend));
}

HRESULT PrepareTransitionSlot(const TaskSlot& slot) {
    if (!slot) {
        return S_OK;
    }
    CTWork_TransitionBase* last = nullptr;
    TRY(GetWork(slot.Get(), last));
    if (TaskIsActive(slot)) {
        return LogFail(E_TRANSITION_RUNNING);
    }
    return TaskReleaseWork(slot) ? S_OK : E_FAIL;
}
