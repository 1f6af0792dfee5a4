#include "tasksystem/TaskInfo.h"

#include <algorithm>

#include "ExitErrorReport.h"
#include "app/Log.h"
#include "app/TypeName.h"
#include "tasksystem/TaskControler.h"

namespace {

int IgnoreMessage(CTaskInfo& /*task*/, int /*message*/, std::intptr_t /*param*/) {
    return 0;
}

bool IgnoreDevice(CTaskInfo& /*task*/) {
    return true;
}

/// The next node is read first: a handler may take its own task out of the ring.
template <typename Node, typename Function>
void ForEach(Node& head, Function function) {
    for (Node* node = head.Next(); node != &head;) {
        Node* const next = node->Next();
        function(*node->GetOwner());
        node = next;
    }
}

TaskProc Advance(TaskProc& current, TaskProc& stored, TaskProc proc, TaskProc next) {
    current = proc ? proc : stored;
    stored = next;
    return current;
}

}  // namespace

TaskSlot::~TaskSlot() {
    if (m_task) {
        m_task->DetachHandle();
    }
}

TaskSlot::TaskSlot(TaskSlot&& other) noexcept {
    *this = std::move(other);
}

TaskSlot& TaskSlot::operator=(TaskSlot&& other) noexcept {
    if (this != &other) {
        if (m_task) {
            m_task->DetachHandle();
        }
        if (CTaskInfo* const task = other.m_task) {
            task->BindSlot(*this);
        }
    }
    return *this;
}

CTaskInfo::CTaskInfo() : m_messageHandler(IgnoreMessage), m_deviceLost(IgnoreDevice), m_deviceReset(IgnoreDevice) {}

CTaskInfo::~CTaskInfo() {
    DetachHandle();
}

void CTaskInfo::Set(TaskFlag flag, bool on) {
    const auto bit = static_cast<std::uint32_t>(flag);
    m_status = on ? m_status | bit : m_status & ~bit;
}

TaskProc CTaskInfo::SetStep(TaskProc step, TaskProc next) {
    return Advance(m_step, m_nextStep, step, next);
}

TaskProc CTaskInfo::SetDrawProc(TaskProc draw, TaskProc next) {
    return Advance(m_draw, m_nextDraw, draw, next);
}

void CTaskInfo::SetMessageHandler(TaskMessageHandler handler) {
    m_messageHandler = handler ? handler : IgnoreMessage;
}

void CTaskInfo::SetDeviceLostCallback(TaskDeviceCallback callback) {
    m_deviceLost = callback ? callback : IgnoreDevice;
}

void CTaskInfo::SetDeviceResetCallback(TaskDeviceCallback callback) {
    m_deviceReset = callback ? callback : IgnoreDevice;
}

void CTaskInfo::ResetHandlers() {
    SetMessageHandler(nullptr);
    SetDeviceLostCallback(nullptr);
    SetDeviceResetCallback(nullptr);
}

void CTaskInfo::SetWork(std::unique_ptr<ITaskWork> work) {
    m_work = work.get();
    m_ownWork = std::move(work);
}

void CTaskInfo::LendWork(ITaskWork& work) {
    m_ownWork.reset();
    m_work = &work;
}

void CTaskInfo::ClearWork() {
    m_work = nullptr;
    m_ownWork.reset();
}

int CTaskInfo::NotifyParent(int message, std::intptr_t param) {
    return m_parent ? m_parent->SendMessage(message, param) : 0;
}

int CTaskInfo::NotifyParent(STaskEvent& event) {
    event.sender = this;
    return NotifyParent(TaskMsg_ChildEvent, TaskMsgParam(&event));
}

void CTaskInfo::BroadcastToChildren(int message, std::intptr_t param) {
    ForEach(m_children, [&](CTaskInfo& child) { child.SendMessage(message, param); });
}

int CTaskInfo::BroadcastDeep(int message, std::intptr_t param) {
    int result = 0;
    ForEach(m_children, [&](CTaskInfo& child) {
        if (result >= 0) {
            result = child.BroadcastDeep(message, param);
        }
        if (result >= 0) {
            result = child.SendMessage(message, param);
        }
    });
    if (result < 0) {
        LogHr(HRESULT{result});
    }
    return std::min(result, 0);
}

void CTaskInfo::Activate() {
    Set(TaskFlag::Active);
    SendMessage(TaskMsg_ActiveChanged, 1);
    NotifyParent(TaskMsg_ChildActiveChanged, TaskMsgParam(this));
}

void CTaskInfo::Deactivate() {
    if (TheTaskController) {
        TheTaskController->ForgetPendingRoot(*this);
    }
    ClearStatus();
    SendMessage(TaskMsg_ActiveChanged, 0);
    BroadcastToChildren(TaskMsg_ParentChanged, 0);
    NotifyParent(TaskMsg_ChildActiveChanged, TaskMsgParam(this));
}

void CTaskInfo::Show() {
    Set(TaskFlag::Active);
    Set(TaskFlag::Visible);
    SendMessage(TaskMsg_VisibleChanged, 1);
    BroadcastToChildren(TaskMsg_ParentChanged, 1);
    NotifyParent(TaskMsg_ChildVisibleChanged, TaskMsgParam(this));
}

void CTaskInfo::Hide() {
    Set(TaskFlag::Visible, false);
    SendMessage(TaskMsg_VisibleChanged, 0);
    NotifyParent(TaskMsg_ChildVisibleChanged, TaskMsgParam(this));
}

bool CTaskInfo::IsBelow(const CTaskInfo& other) const {
    const CTaskInfo* task = this;
    while (task && task != &other) {
        task = task->m_parent;
    }
    return task != nullptr;
}

void CTaskInfo::AddChild(CTaskInfo& child) {
    m_children.InsertByKey(child.m_moveNode);
    child.m_parent = this;
}

void CTaskInfo::Unlink() {
    m_moveNode.Unlink();
    m_parent = nullptr;
}

void CTaskInfo::BindSlot(TaskSlot& slot) {
    DetachHandle();
    m_slot = &slot;
    slot.m_task = this;
}

void CTaskInfo::DetachHandle() {
    if (m_slot) {
        m_slot->m_task = nullptr;
        m_slot = nullptr;
    }
}

STaskResult CTaskInfo::RunStep() {
    if (m_step) {
        return m_step(*this);
    }
    LogMissingProc();
    return TaskFail(E_FAIL);
}

STaskResult CTaskInfo::RunDraw() {
    if (m_draw) {
        return m_draw(*this);
    }
    LogMissingProc();
    return TaskFail(E_FAIL);
}

void CTaskInfo::RunRelease() {
    NotifyParent(TaskMsg_ChildReleased, TaskMsgParam(this));
    if (const TaskProc release = std::exchange(m_release, nullptr)) {
        release(*this);
    } else {
        LogMissingProc();
    }
}

void CTaskInfo::LogMissingProc() const {
    LogPrint(Here(), LogType::Error, u"null ptr : Name=\"%s\", MvPrio=%u, DrPrio=%u", m_name, GetMovePriority(),
             GetDrawPriority());
}

HRESULT LogWrongWork(const ITaskWork* work) {
    if (!work) {
        return LogFail(E_NOT_INITIALISED);
    }
    LogPrint(Here(), LogType::Error, u"bad cast : from \"%s\"", TypeName(typeid(*work)));
    return E_WRONG_TYPE;
}

STaskResult TaskFail(HRESULT hr) {
    ExitErrorReportHr(Here(), hr);
    return TaskResult_Error;
}
