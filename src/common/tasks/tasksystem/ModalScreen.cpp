#include "tasksystem/ModalScreen.h"

#include <algorithm>
#include <bit>

#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/Scene.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "window/GameWindow.h"

namespace {

constexpr RECT WholeScreen{0, 0, GameWindow::ClientWidth, GameWindow::ClientHeight};

/// Draws the frozen picture, which belongs to the modal screen.
class CTWork_InterruptBg final : public ITaskWork {
public:
    explicit CTWork_InterruptBg(const CTexture& picture) : m_picture(picture) {}

    STaskResult Draw(CTaskInfo& /*task*/) {
        if (const CScene scene; scene) {
            const HRESULT hr = GsDrawTexture(TheGraphics, std::nullopt, 0, 0, &m_picture, WholeScreen);
            return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
        }
        return TaskResult_Yield;
    }

private:
    const CTexture& m_picture;
};

}  // namespace

CModalScreen::~CModalScreen() {
    if (TheTaskController) {  // not at the program's end
        TheTaskController->RemoveCaptureTexture(&m_capture);
    }
}

void CModalScreen::HidePicture() {
    TaskHide(m_pictureTask);
}

HRESULT CModalScreen::Capture() {
    constexpr auto Edge =
        std::bit_ceil(static_cast<std::uint32_t>(std::max(GameWindow::ClientWidth, GameWindow::ClientHeight)));
    TRY(m_capture.CreateSystemMemory(TheGraphics, Edge));
    return TaskAddCaptureTexture(&m_capture);
}

HRESULT CModalScreen::ShowPicture(CTaskInfo& root) {
    TRY(TheGraphics.CreateVTextureFromImage(m_picture, m_capture));
    CTaskInfo* const task = TaskCreate(&m_pictureTask, u"picture");
    TaskAttachWork<CTWork_InterruptBg>(task, TaskReleaseWorkProc, *m_picture);
    task->SetMovePriority(MovePriority::Screen);
    task->SetDrawPriority(DrawPriority::Back);
    task->SetStep(TaskIdleProc);
    task->SetDrawProc(WorkProc<&CTWork_InterruptBg::Draw>);
    task->Show();
    return TaskAttach(&root, task) ? S_OK : E_FAIL;
}

STaskResult CModalScreen::StepOpen(CTaskInfo& root) {
    HRESULT hr = ShowPicture(root);
    if (Succeeded(hr)) {
        hr = CreateScreen(root, m_screen);
    }
    if (Failed(hr)) {
        return TaskFail(LogHr(hr));
    }
    root.SetStep(WorkProc<&CModalScreen::StepWait>);
    return TaskResult_Yield;
}

STaskResult CModalScreen::StepWait(CTaskInfo& root) {
    if (!TaskIsActive(m_screen)) {
        OnScreenEnded();
        root.Deactivate();
    }
    return TaskResult_Yield;
}

/// When the root is killed while its screen still runs, the screen goes first: it may use what this work holds.
STaskResult CModalScreen::Release(CTaskInfo& root) {
    if (const auto* const work = FindWork<CModalScreen>(&root)) {
        TaskKill(work->m_screen);
        TaskKill(work->m_pictureTask);
    }
    return TaskReleaseWorkProc(root);
}

HRESULT ModalScreenOpen(std::unique_ptr<CModalScreen> screen, std::u16string_view name, TaskSlot* slot) {
    if (!screen || (slot && slot->Get())) {
        return LogFail(E_INVALIDARG);
    }
    if (TaskIsRootPending()) {
        return LogFail(E_ROOT_PENDING);
    }
    TRY(LogHr(screen->Capture()));
    CTaskInfo* const root = TaskCreate(slot, name);
    if (!root) {
        return LogFail(E_FAIL);
    }
    root->SetWork(std::move(screen));
    root->SetReleaseCallback(&CModalScreen::Release);
    root->SetStep(WorkProc<&CModalScreen::StepOpen>);
    TaskPushRoot(root);
    return S_OK;
}
