#include "tasksystem/TaskControler.h"

#include <algorithm>

#include "ExitErrorReport.h"
#include "MainWindow.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "tasksystem/TaskUtility.h"
#include "userinterface/UIFControl.h"
#include "window/GameWindow.h"

std::unique_ptr<CTaskController> TheTaskController;

namespace {

constexpr std::uint32_t MaxRepeats = 3000;  // of one task in one frame
constexpr std::size_t ScreenShapes = 100;

void FatalTaskError() {
    ExitErrorReportEntry(Here(), ExitMessage::TaskSystem, ExitCodeType::None, 0);
}

}  // namespace

CTaskController::CTaskController(GsUIF::CControl& control, CGraphics& graphics)
    : m_control(control),
      m_graphics(graphics),
      m_root(TaskCreate(&m_firstRoot, u"DefaultRootTask")),
      m_screenArea(ScreenShapes, GameWindow::ClientWidth, GameWindow::ClientHeight) {
    m_root->m_belongsToScheduler = true;
    m_root->SetReleaseCallback(TaskReleaseWorkProc);
    m_root->Activate();
}

CTaskController::~CTaskController() {
    if (CTaskInfo* const pending = std::exchange(m_pendingRoot, nullptr)) {
        ReleaseWhole(*pending);
    }
    for (CTaskInfo* const task : GetTopLevel()) {
        ReleaseWhole(*task);
    }
    ReleaseWhole(*m_root);
    for (const SavedRoot& saved : m_saved) {
        for (CTaskInfo* const task : saved.others) {
            ReleaseWhole(*task);
        }
        ReleaseWhole(*saved.root);
    }
}

bool CTaskController::Frame() {
    m_frameFlag = false;
    m_control.Update(TheInput, GetMouseWheelNotches(), CursorGlideIsActive());
    if (!MoveTasks()) {
        return false;
    }
    if (m_quitConfirmed && !IsQuitDialogActive()) {
        return false;
    }
    if (!DrawFrame()) {
        return false;
    }
    ReleaseEnded();
    if (!PopEndedRoot()) {
        return false;
    }
    PushPendingRoot();
    if (!StartQuitDialog()) {
        return false;
    }
    LetAttachedTasksMove();
    return true;
}

// Going through all tasks, and adding one.

std::vector<CTaskInfo*> CTaskController::GetTopLevel() const {
    std::vector<CTaskInfo*> tasks;
    const Node& head = m_root->m_moveNode;
    for (const Node* node = head.Next(); node != &head; node = node->Next()) {
        tasks.push_back(node->GetOwner());
    }
    return tasks;
}

std::vector<CTaskInfo*> CTaskController::GetAllTopLevel() const {
    std::vector<CTaskInfo*> tasks{m_root};
    const auto add = [&tasks](const std::vector<CTaskInfo*>& more) {
        tasks.insert(tasks.end(), more.begin(), more.end());
    };
    add(GetTopLevel());
    for (const SavedRoot& saved : m_saved) {
        add(saved.others);
        tasks.push_back(saved.root);
    }
    return tasks;
}

/// Every parent before its children.
std::vector<CTaskInfo*> CTaskController::GetWithDescendants(std::vector<CTaskInfo*> tasks) {
    for (std::size_t i = 0; i < tasks.size(); ++i) {
        const Node& head = tasks[i]->m_children;
        for (const Node* node = head.Next(); node != &head; node = node->Next()) {
            tasks.push_back(node->GetOwner());
        }
    }
    return tasks;
}

HRESULT CTaskController::BroadcastMessage(int message, std::intptr_t param) {
    for (CTaskInfo* const task : GetAllTopLevel()) {
        if (const int result = task->BroadcastDeep(message, param); result < 0) {
            return LogHr(HRESULT{result});
        }
        task->SendMessage(message, param);
    }
    return S_OK;
}

HRESULT CTaskController::BroadcastSave() {
    if (!m_firstRoot) {
        return LogFail(E_WRONG_STATE);
    }
    int result = m_firstRoot->BroadcastDeep(TaskMsg_SaveRequest, 0);
    if (result >= 0) {
        result = m_firstRoot->SendMessage(TaskMsg_SaveRequest, 0);
    }
    return result < 0 ? LogHr(HRESULT{result}) : S_OK;
}

bool CTaskController::NotifyDeviceLost() {
    return CallDevice(&CTaskInfo::CallDeviceLost);
}

bool CTaskController::NotifyDeviceReset() {
    return CallDevice(&CTaskInfo::CallDeviceReset);
}

bool CTaskController::CallDevice(bool (CTaskInfo::*callback)()) {
    std::vector<CTaskInfo*> tasks = GetAllTopLevel();
    if (m_pendingRoot) {
        tasks.push_back(m_pendingRoot);
    }
    const std::vector<CTaskInfo*> all = GetWithDescendants(std::move(tasks));
    const bool done = std::all_of(all.begin(), all.end(), [callback](CTaskInfo* task) { return (task->*callback)(); });
    if (!done) {
        LogFail(E_FAIL);
    }
    return done;
}

bool CTaskController::AttachTask(CTaskInfo* parent, CTaskInfo* task) {
    if (!task || (parent && parent->IsBelow(*task))) {
        LogFail(E_INVALIDARG);
        return false;
    }
    task->m_belongsToScheduler = true;
    UnlinkDrawNodes(*task);
    task->Unlink();
    task->Activate();
    task->Set(TaskFlag::AttachedThisFrame);
    if (parent) {
        parent->AddChild(*task);
    } else {
        m_root->m_moveNode.InsertByKey(task->m_moveNode);
    }
    if (IsBelowCurrentRoot(*task)) {
        if (task->m_draw) {
            m_root->m_drawNode.InsertByKey(task->m_drawNode);
        }
        LinkDrawNodes(*task);
    }
    return true;
}

// Moving.

bool CTaskController::MoveTasks() {
    ++m_frame;
    m_topLevelMoved = 0;
    return MoveTask(*m_root) && MoveRing(m_root->m_moveNode, nullptr, false);
}

void CTaskController::LetAttachedTasksMove() {
    m_root->Set(TaskFlag::AttachedThisFrame, false);
    LetAttachedTasksMove(m_root->m_children);
    LetAttachedTasksMove(m_root->m_moveNode);
}

void CTaskController::LetAttachedTasksMove(const Node& head) {
    for (const Node* node = head.Next(); node != &head; node = node->Next()) {
        node->GetOwner()->Set(TaskFlag::AttachedThisFrame, false);
        LetAttachedTasksMove(node->GetOwner()->m_children);
    }
}

bool CTaskController::MoveRing(Node& head, const CTaskInfo* parent, bool parentEnded) {
    for (Node* node = head.Next(); node != &head;) {
        CTaskInfo& task = *node->GetOwner();
        if (task.m_movedInFrame != m_frame) {
            task.m_movedInFrame = m_frame;
            m_topLevelMoved += parent ? 0 : 1;
            if (parentEnded && task.Has(TaskFlag::Active)) {
                task.Deactivate();
            }
            if (!MoveTask(task)) {
                return false;
            }
        }
        // A task that was attached elsewhere in its step doesn't lead on here: look again for those that haven't moved.
        const bool stayed = node->IsLinked() && task.m_parent == parent;
        node = stayed ? node->Next() : head.Next();
    }
    return true;
}

bool CTaskController::MoveTask(CTaskInfo& task) {
    if (IsQuitDialogActive() && &task != m_quitTask && task.Has(TaskFlag::QuitSuspended)) {
        return true;
    }
    const bool runs =
        task.Has(TaskFlag::Active) && !task.Has(TaskFlag::Paused) && !task.Has(TaskFlag::AttachedThisFrame);
    if (runs && !RunSteps(task)) {
        return false;
    }
    const bool ended = !task.Has(TaskFlag::Active) && &task != m_root;
    if (ended) {
        task.m_drawNode.Unlink();
        task.DetachHandle();
    }
    return MoveRing(task.m_children, &task, ended);
}

bool CTaskController::RunSteps(CTaskInfo& task) {
    for (std::uint32_t run = 1; run <= MaxRepeats; ++run) {
        const STaskResult result = task.RunStep();
        if (result == TaskResult_Yield) {
            return true;
        }
        if (result == TaskResult_Exit) {
            return false;
        }
        if (result != TaskResult_Repeat) {
            FatalTaskError();
            return false;
        }
        if (!task.Has(TaskFlag::Active) || task.Has(TaskFlag::Paused)) {
            return true;
        }
    }
    LogPrint(Here(), LogType::Error, u"過剰な繰り返し実行が発生しました。\nCount=%u\nName=\"%s\"\nContinue=%u\n",
             m_topLevelMoved, task.GetName(), MaxRepeats);
    ExitErrorReportEntry(Here(), ExitMessage::Error, ExitCodeType::None, 0);
    return false;
}

// Releasing.

void CTaskController::ReleaseEnded() {
    ReleaseBelow(*m_root, false);
    for (CTaskInfo* const task : GetTopLevel()) {
        if (task->Has(TaskFlag::Active)) {
            ReleaseBelow(*task, false);
        } else {
            ReleaseWhole(*task);
        }
    }
}

/// Children go before their parents; below a task that goes, everything goes.
void CTaskController::ReleaseBelow(CTaskInfo& task, bool all) {
    Node& head = task.m_children;
    for (Node* node = head.Next(); node != &head;) {
        CTaskInfo& child = *node->GetOwner();
        const bool ended = all || !child.Has(TaskFlag::Active);
        ReleaseBelow(child, ended);
        node = node->Next();
        if (ended) {
            ReleaseTask(child);
        }
    }
}

void CTaskController::ReleaseWhole(CTaskInfo& task) {
    ReleaseBelow(task, true);
    ReleaseTask(task);
}

void CTaskController::ReleaseTask(CTaskInfo& task) {
    task.Deactivate();
    task.m_drawNode.Unlink();
    task.Unlink();
    task.RunRelease();
    if (task.GetWork()) {
        LogPrint(Here(), LogType::Warning, u"工作ワークが開放されていないようです。 : Name=\"%s\"", task.GetName());
    }
    delete &task;
}

// Changing the root.

CTaskInfo* CTaskController::SetPendingRoot(CTaskInfo* task) {
    CTaskInfo* const displaced = std::exchange(m_pendingRoot, task);
    if (displaced) {
        displaced->m_belongsToScheduler = displaced->m_moveNode.IsLinked();
    }
    if (task) {
        task->m_belongsToScheduler = true;
    }
    return displaced;
}

void CTaskController::ForgetPendingRoot(CTaskInfo& task) {
    if (&task != m_pendingRoot) {
        return;
    }
    m_pendingRoot = nullptr;
    if (!task.m_moveNode.IsLinked()) {
        m_root->m_moveNode.InsertByKey(task.m_moveNode);
    }
}

/// The top-level tasks that go along with a new root, or the others. They are out of the ring and aren't drawn.
std::vector<CTaskInfo*> CTaskController::TakeTopLevel(bool kept) {
    std::vector<CTaskInfo*> tasks = GetTopLevel();
    std::erase_if(tasks, [kept](const CTaskInfo* task) { return task->Has(TaskFlag::Kept) != kept; });
    for (CTaskInfo* const task : tasks) {
        UnlinkDrawNodes(*task);
        task->Unlink();
    }
    return tasks;
}

/// Tasks that have ended meanwhile are released instead.
void CTaskController::AttachTopLevel(const std::vector<CTaskInfo*>& tasks) {
    for (CTaskInfo* const task : tasks) {
        if (!task->Has(TaskFlag::Active)) {
            ReleaseWhole(*task);
            continue;
        }
        AttachTask(nullptr, task);
    }
}

/// False below a root that waits, and below a task that isn't attached yet: what hangs there is drawn later.
bool CTaskController::IsBelowCurrentRoot(const CTaskInfo& task) const {
    const CTaskInfo* top = &task;
    while (top->m_parent) {
        top = top->m_parent;
    }
    return top == m_root || top->m_moveNode.IsLinked();
}

/// Neither the task nor those below it are drawn from here on.
void CTaskController::UnlinkDrawNodes(CTaskInfo& task) {
    for (CTaskInfo* const below : GetWithDescendants({&task})) {
        below->m_drawNode.Unlink();
    }
}

/// The tasks below this one are drawn with the current root.
void CTaskController::LinkDrawNodes(CTaskInfo& task) {
    const Node& head = task.m_children;
    for (const Node* node = head.Next(); node != &head; node = node->Next()) {
        CTaskInfo& child = *node->GetOwner();
        if (child.m_draw) {
            m_root->m_drawNode.InsertByKey(child.m_drawNode);
        }
        LinkDrawNodes(child);
    }
}

void CTaskController::PushPendingRoot() {
    CTaskInfo* const root = std::exchange(m_pendingRoot, nullptr);
    if (!root) {
        return;
    }
    UnlinkDrawNodes(*root);
    root->Unlink();
    const std::vector<CTaskInfo*> kept = TakeTopLevel(true);
    m_saved.push_back({m_root, TakeTopLevel(false)});
    UnlinkDrawNodes(*m_root);

    root->SetMovePriority(0);
    root->SetDrawPriority(0);
    m_root = root;
    root->Activate();
    LinkDrawNodes(*root);
    AttachTopLevel(kept);

    m_control.PushInputLayer();
    TheFrameTimer.Skip();
}

bool CTaskController::PopEndedRoot() {
    if (m_root->Has(TaskFlag::Active)) {
        return true;
    }
    if (m_saved.empty()) {
        return false;
    }
    m_control.PopInputLayer();
    const std::vector<CTaskInfo*> kept = TakeTopLevel(true);
    const std::vector<CTaskInfo*> others = TakeTopLevel(false);
    CTaskInfo* const ended = m_root;
    const SavedRoot saved = std::move(m_saved.back());
    m_saved.pop_back();
    m_root = saved.root;

    for (CTaskInfo* const task : others) {
        ReleaseWhole(*task);
    }
    ReleaseWhole(*ended);

    LinkDrawNodes(*m_root);
    AttachTopLevel(saved.others);
    AttachTopLevel(kept);
    TheFrameTimer.Skip();
    return true;
}

// Quitting.

void CTaskController::RequestQuitDialog() {
    m_quitRequested = !IsQuitDialogActive();
}

bool CTaskController::IsQuitDialogActive() const {
    return TaskIsActive(m_quitTask);
}

bool CTaskController::StartQuitDialog() {
    if (!std::exchange(m_quitRequested, false)) {
        return true;
    }
    if (!m_quitCallback) {
        return false;
    }
    const HRESULT hr = m_quitCallback(m_quitTask, m_quitConfirmed);
    if (Failed(hr)) {
        ExitErrorReportHr(Here(), hr);
        return false;
    }
    return true;
}
