// Tasks: every screen, effect, dialog and background activity is one. A task carries a step function for the move pass,
// a draw function for the draw pass, and a work object of the screen's own class that holds its state:
//
//     CTaskInfo* const task = TaskCreate(&m_fade, u"fade");  // m_fade is a TaskSlot, empty again once the task ended
//     TaskAttachWork<CTWork_Fade>(task);
//     task->SetMovePriority(10);
//     task->SetDrawPriority(0xFE000000);
//     task->SetStep(WorkProc<&CTWork_Fade::StepWait>);       // STaskResult CTWork_Fade::StepWait(CTaskInfo& task)
//     task->SetDrawProc(WorkProc<&CTWork_Fade::Draw>);
//     task->Show();
//     TaskAttach(parent, task);                              // its first step runs in the next frame
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "app/Chain.h"
#include "base/Result.h"

class CTaskInfo;

/// What a step or a draw function answers.
struct STaskResult {
    std::int32_t code = 0;
    bool operator==(const STaskResult&) const = default;
};

inline constexpr STaskResult TaskResult_Yield{0};   ///< Done for this frame. The only good answer of a draw function.
inline constexpr STaskResult TaskResult_Exit{1};    ///< End the application.
inline constexpr STaskResult TaskResult_Repeat{2};  ///< Run the step, which may be another now, again in this frame.
inline constexpr STaskResult TaskResult_Error{-1};  ///< Ends the application with the exit error report.

/// What tasks tell each other, with the parameter of each message.
enum TaskMsg : int {
    TaskMsg_ActiveChanged = 1,        ///< To the task itself: 1 or 0.
    TaskMsg_VisibleChanged = 2,       ///< To the task itself: 1 or 0.
    TaskMsg_ChildReleased = 3,        ///< To the parent: the child.
    TaskMsg_ChildActiveChanged = 4,   ///< To the parent: the child.
    TaskMsg_ChildVisibleChanged = 5,  ///< To the parent: the child.
    TaskMsg_ParentChanged = 6,        ///< To each child: 0 the parent was deactivated, 1 it was shown.
    TaskMsg_SaveRequest = 7,          ///< Before a slot is saved: store your state into the save data.
    TaskMsg_FocusChanged = 9,         ///< To all: 1 when the game's window gets the keyboard, 0 when it loses it.
    TaskMsg_SettingsChanged = 10,
    TaskMsg_GameChanged = 11,  ///< The player has done something in a shop or a menu.
    TaskMsg_ChildEvent = 16,   ///< To the parent: an STaskEvent.
};

/// What a child hands its parent with TaskMsg_ChildEvent. Each sender derives a record of its own; the receiver knows
/// it by the sender.
struct STaskEvent {
    CTaskInfo* sender = nullptr;
    std::int32_t code = 0;
};

template <typename Record>
std::intptr_t TaskMsgParam(Record* record) {
    return reinterpret_cast<std::intptr_t>(record);
}
template <typename Record>
Record* TaskMsgRecord(std::intptr_t param) {
    return reinterpret_cast<Record*>(param);
}

using TaskProc = STaskResult (*)(CTaskInfo& task);
/// Negative is a failure, which ends a deep broadcast.
using TaskMessageHandler = int (*)(CTaskInfo& task, int message, std::intptr_t param);
using TaskDeviceCallback = bool (*)(CTaskInfo& task);

/// Base of every work object.
class ITaskWork {
public:
    virtual ~ITaskWork() = default;
};

enum class TaskFlag : std::uint32_t {
    Active = 0x1,          ///< Without it the task is released at the end of the frame.
    Visible = 0x2,         ///< It is drawn.
    Paused = 0x4,          ///< Neither step nor draw function runs; children go on.
    Kept = 0x10,           ///< A top-level task that goes on when a modal screen opens or ends.
    QuitSuspended = 0x20,  ///< Stands still, with its subtree, while the player is asked whether to quit.
    AttachedThisFrame = 0x80000000,
};

/// A variable that points at a task and is empty again once the task ended. It may die before the task does.
class TaskSlot {
public:
    TaskSlot() = default;
    ~TaskSlot();
    TaskSlot(TaskSlot&& other) noexcept;
    TaskSlot& operator=(TaskSlot&& other) noexcept;

    CTaskInfo* Get() const { return m_task; }
    operator CTaskInfo*() const { return m_task; }
    CTaskInfo* operator->() const { return m_task; }

private:
    friend class CTaskInfo;
    CTaskInfo* m_task = nullptr;
};

/// Made by TaskCreate; deleted by the scheduler, or by TaskDestroy while it isn't attached.
class CTaskInfo {
public:
    CTaskInfo();
    ~CTaskInfo();
    CTaskInfo(const CTaskInfo&) = delete;
    CTaskInfo& operator=(const CTaskInfo&) = delete;

    const std::u16string& GetName() const { return m_name; }
    void SetName(std::u16string_view name) { m_name = name; }

    bool Has(TaskFlag flag) const { return (m_status & static_cast<std::uint32_t>(flag)) != 0; }
    /// Sends no messages, unlike Activate, Deactivate, Show and Hide.
    void Set(TaskFlag flag, bool on = true);
    void ClearStatus() { m_status = 0; }

    /// Order of the steps among the children of one parent. Before attaching.
    void SetMovePriority(std::uint32_t priority) { m_moveNode.SetKey(priority); }
    std::uint32_t GetMovePriority() const { return m_moveNode.GetKey(); }
    /// Order of drawing, lowest first. Before attaching; afterwards use TaskSetDrawPriority.
    void SetDrawPriority(std::uint32_t priority) { m_drawNode.SetKey(priority); }
    std::uint32_t GetDrawPriority() const { return m_drawNode.GetKey(); }

    /// Null makes the stored next step the current one. In both cases `next` is stored. Returns the current step.
    TaskProc SetStep(TaskProc step, TaskProc next = nullptr);
    /// Like SetStep. A task that had no draw function when it was attached isn't drawn.
    TaskProc SetDrawProc(TaskProc draw, TaskProc next = nullptr);

    /// Runs once, when the task is released.
    void SetReleaseCallback(TaskProc release) { m_release = release; }
    // Null puts the default back.
    void SetMessageHandler(TaskMessageHandler handler);
    void SetDeviceLostCallback(TaskDeviceCallback callback);
    void SetDeviceResetCallback(TaskDeviceCallback callback);
    /// Puts all three defaults back, for a task that outlives its work: nothing may call the work's methods any more.
    void ResetHandlers();
    bool CallDeviceLost() { return m_deviceLost(*this); }
    bool CallDeviceReset() { return m_deviceReset(*this); }

    ITaskWork* GetWork() const { return m_work; }
    void SetWork(std::unique_ptr<ITaskWork> work);
    /// For a work that somebody else owns; he takes it back with ClearWork before it dies.
    void LendWork(ITaskWork& work);
    /// Deletes the work if the task owns it.
    void ClearWork();

    CTaskInfo* GetParent() const { return m_parent; }

    int SendMessage(int message, std::intptr_t param) { return m_messageHandler(*this, message, param); }
    /// 0 without a parent.
    int NotifyParent(int message, std::intptr_t param);
    /// TaskMsg_ChildEvent; the sender is filled in.
    int NotifyParent(STaskEvent& event);
    /// To the direct children.
    void BroadcastToChildren(int message, std::intptr_t param);
    /// To the whole subtree below, children first; ends at the first failure and returns it.
    int BroadcastDeep(int message, std::intptr_t param);

    void Activate();
    /// Clears every flag: the task ends with this frame. If it was about to open as a modal screen, it doesn't.
    void Deactivate();
    void Show();  ///< Also activates.
    void Hide();

    /// True once it was attached or pushed as a root: from then on only the scheduler deletes it.
    bool BelongsToScheduler() const { return m_belongsToScheduler; }
    /// Empties the creator's slot.
    void DetachHandle();

    STaskResult RunStep();
    STaskResult RunDraw();
    /// Tells the parent, then runs the release callback.
    void RunRelease();

private:
    friend class CTaskController;
    friend class TaskSlot;
    friend CTaskInfo* TaskCreate(TaskSlot* slot, std::u16string_view name);
    using Node = CChain<CTaskInfo>;

    void BindSlot(TaskSlot& slot);
    /// Also true for the task itself.
    bool IsBelow(const CTaskInfo& other) const;
    void AddChild(CTaskInfo& child);
    /// Leaves the siblings and the parent; the own children stay.
    void Unlink();
    void LogMissingProc() const;

    std::u16string m_name;
    Node m_moveNode{this};
    Node m_drawNode{this};
    Node m_children;  // the head of the children's ring
    CTaskInfo* m_parent = nullptr;
    std::uint32_t m_status = 0;
    std::uint32_t m_movedInFrame = 0;
    bool m_belongsToScheduler = false;
    TaskProc m_step = nullptr;
    TaskProc m_nextStep = nullptr;
    TaskProc m_draw = nullptr;
    TaskProc m_nextDraw = nullptr;
    TaskProc m_release = nullptr;
    TaskMessageHandler m_messageHandler;
    TaskDeviceCallback m_deviceLost;
    TaskDeviceCallback m_deviceReset;
    std::unique_ptr<ITaskWork> m_ownWork;
    ITaskWork* m_work = nullptr;
    TaskSlot* m_slot = nullptr;
};

/// Logs why a task's work is not what was asked for, and returns the code: E_NOT_INITIALISED without a work, else
/// E_WRONG_TYPE.
HRESULT LogWrongWork(const ITaskWork* work);

/// The task's work as a T.
template <typename T>
HRESULT GetWork(const CTaskInfo* task, T*& work) {
    work = task ? dynamic_cast<T*>(task->GetWork()) : nullptr;
    if (work) {
        return S_OK;
    }
    return task ? LogWrongWork(task->GetWork()) : E_INVALIDARG;
}

/// The task's work when it is a T, else null, without a word in the log.
template <typename T>
T* FindWork(const CTaskInfo* task) {
    return task ? dynamic_cast<T*>(task->GetWork()) : nullptr;
}

/// The answer of a step or draw function that has failed: the program ends and reports this failure.
STaskResult TaskFail(HRESULT hr);

namespace detail {
template <typename Result>
Result WrongWorkResult(HRESULT hr) {
    if constexpr (std::is_same_v<Result, STaskResult>) {
        return TaskFail(hr);
    } else if constexpr (std::is_same_v<Result, bool>) {
        return false;
    } else {
        return static_cast<Result>(hr);
    }
}

template <auto Method>
struct WorkCall;

template <typename T, typename Result, typename... Args, Result (T::*Method)(CTaskInfo&, Args...)>
struct WorkCall<Method> {
    static Result Call(CTaskInfo& task, Args... args) {
        T* work = nullptr;
        const HRESULT hr = GetWork(&task, work);
        return Failed(hr) ? WrongWorkResult<Result>(hr) : (work->*Method)(task, args...);
    }
};
}  // namespace detail

/// A method of the work as the task's step, draw, message or device function: WorkProc<&CTWork_Fade::Draw>.
template <auto Method>
inline constexpr auto WorkProc = &detail::WorkCall<Method>::Call;
