// What screens do with tasks. Main thread only; a null task is passed over.
#pragma once

#include <cstdint>
#include <memory>
#include <source_location>
#include <string_view>
#include <utility>

#include "base/Result.h"
#include "tasksystem/TaskInfo.h"

class CEsMosaicArea;
class CTexture;

/// The task that the slot already holds, under the new name, or a new one. A task without a slot is the caller's to
/// remember.
CTaskInfo* TaskCreate(TaskSlot* slot, std::u16string_view name = {});
/// Links the task under the parent, or at the top level without one, and activates it. Attaching again moves it.
bool TaskAttach(CTaskInfo* parent, CTaskInfo* task);
/// Attaches a new task if `setup`, the result of setting up its work, is good. Else it destroys the task and returns
/// the failure.
HRESULT TaskStart(CTaskInfo* parent, CTaskInfo* task, HRESULT setup,
                  std::source_location where = std::source_location::current());
/// For a task that could not be set up, or that must end from outside: frees it and all below it at once, or, when it
/// is attached or about to become the root, does what TaskKill does.
void TaskDestroy(CTaskInfo* task, std::source_location where = std::source_location::current());

/// The usual release callback: deletes the work.
STaskResult TaskReleaseWorkProc(CTaskInfo& task);
/// A step, draw or release function that does nothing.
STaskResult TaskIdleProc(CTaskInfo& task);
/// Waits one frame, then goes on with the stored next step.
STaskResult TaskStepNext(CTaskInfo& task);

/// Gives the task a new T, or returns the T it has. Null when its work is something else.
template <typename T, typename... Args>
T* TaskAttachWork(CTaskInfo* task, TaskProc release = TaskReleaseWorkProc, Args&&... args) {
    if (task && !task->GetWork()) {
        task->SetWork(std::make_unique<T>(std::forward<Args>(args)...));
        task->SetReleaseCallback(release);
    }
    T* work = nullptr;
    MayFail(GetWork(task, work));
    return work;
}

bool TaskIsActive(const CTaskInfo* task);
void TaskShow(CTaskInfo* task);
void TaskHide(CTaskInfo* task);
void TaskSetActive(CTaskInfo* task, bool active);
void TaskSetVisible(CTaskInfo* task, bool visible);
/// The task ends with this frame.
void TaskDeactivate(CTaskInfo* task);
/// The same, and the creator's slot is empty at once.
void TaskDeactivateDetach(CTaskInfo* task);
/// Ends the task at once, its work included; the scheduler clears the empty shell away.
void TaskKill(CTaskInfo* task);
/// Runs the release callback now. False when the work is still there afterwards.
bool TaskReleaseWork(CTaskInfo* task);

/// Only for a task that is attached and drawn.
bool TaskSetDrawPriority(CTaskInfo* task, std::uint32_t priority);
/// A modal screen: from the next frame on the task is the root, and all others stand still until it ends, except those
/// with TaskFlag::Kept. Returns the one that waited for that until now, or null.
CTaskInfo* TaskPushRoot(CTaskInfo* task);
/// No modal screen may open now: another one is about to, or TaskSetFrameFlag forbids it.
bool TaskIsRootPending();

/// The player is asked whether to quit. Screens take no input then.
bool TaskIsQuitDialogActive();
/// The pass that draws a frame once more for CTaskController::AddCaptureTexture2.
inline constexpr int CapturePass = 2;
/// CapturePass, or 0 for the normal one.
int TaskGetDrawPass();
/// The texture receives the next drawn frame; it must live until then or be removed.
HRESULT TaskAddCaptureTexture(CTexture* texture);
HRESULT TaskRemoveCaptureTexture(CTexture* texture);
/// Whoever draws a picture adds its mosaic rectangles here: the thumbnails of saves pixelate them.
CEsMosaicArea* TaskGetScreenArea();
/// Keeps modal screens from opening in this frame.
void TaskSetFrameFlag(bool flag);

enum class GamePart : std::uint8_t { None = 0, Initial = 1, Title = 2, Extras = 3, Adventure = 4 };
void TaskSetCurrentPart(GamePart part);
GamePart TaskGetCurrentPart();
