// Background jobs. One thread runs them one at a time, in the order added; the task that wants the result polls the
// job's id once per frame:
//
//     JobAdd(&m_job, std::make_unique<CThreadJob_Initial>(), 1000);
//     ...
//     const HRESULT hr = JobPoll(m_job);  // 1 while it runs
#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "app/Handle.h"
#include "base/Result.h"

/// What a running job sees of the worker.
class IThreadJobHandlerInterface {
public:
    virtual ~IThreadJobHandlerInterface() = default;
    virtual bool IsCancelRequested() = 0;
    /// Hold it around data that the main thread reads meanwhile, but never while you wait for anybody.
    [[nodiscard]] virtual std::unique_lock<std::recursive_mutex> Lock() = 0;
};

class IThreadJob {
public:
    virtual ~IThreadJob() = default;
    /// On the job thread. S_OK, a failure, or E_CANCELLED when the job stopped because it was asked to: it looks at
    /// IsCancelRequested between its steps. The job is deleted afterwards.
    virtual HRESULT Run(IThreadJobHandlerInterface& handler) = 0;
    /// On the thread that cancels, while the job runs.
    virtual void Cancel() {}
    /// A short description for the log.
    virtual std::u16string GetInfo() const { return u"no data"; }
};

/// 0 and 0xFFFFFFFF are never ids of jobs.
using JobId = std::uint32_t;

enum class JobStatus : std::uint32_t { Done = 0, Running = 1, Cancelled = 2, Failed = 13 };

/// What the worker's operations answer.
enum class WorkerCode : std::uint32_t {
    Success = 0,
    Failed = 3,
    NoJob = 5,
    UnknownId = 7,
    NoThread = 8,
    NotStarted = 11,
    NoFreeId = 12,
    OnJobThread = 14,  ///< A job must neither add jobs nor wait for them.
};

constexpr HRESULT TwrCodeToHr(WorkerCode code) {
    return code == WorkerCode::Success ? S_OK : E_FAIL;
}

class CThreadWorker {
public:
    CThreadWorker();
    ~CThreadWorker();

    WorkerCode Start();
    /// Cancels every job, waits for the running one and ends the thread.
    void Stop();

    /// Once the job has run for more frame time than its budget, in milliseconds, the thread gets normal priority.
    WorkerCode AddJob(JobId* id, std::unique_ptr<IThreadJob> job, std::uint32_t budget);
    /// A finished job is reported once; its id is free afterwards.
    WorkerCode PollJob(JobId id, JobStatus& status, HRESULT* result = nullptr);
    /// Cancels the job, waits for it if it runs, and forgets it. Does nothing for 0 and 0xFFFFFFFF.
    WorkerCode RemoveJob(JobId id);
    /// Until the job has finished; it is still to be polled or removed.
    WorkerCode WaitJob(JobId id);
    /// Asks the job to stop; if it runs, waits until it has. It is still to be polled or removed.
    WorkerCode CancelJob(JobId id);
    void CancelAll();

    /// While paused no further job starts.
    WorkerCode Pause();
    WorkerCode Resume();
    bool IsPaused() const;
    bool IsJobRunning() const;
    bool HasJob(JobId id) const;

    /// A thread that waits for a job calls `service` whenever AskForService was called: the job may itself be waiting
    /// for that thread to show a message box.
    void SetWaitService(void (*service)());
    void AskForService();

    /// Once per frame. On a stepped clock (Clock.h) jobs only run here and in WaitJob, so that they end at the same
    /// frame each time.
    WorkerCode AccountFrameTime(std::uint32_t elapsed);

private:
    class Job;
    using Guard = std::unique_lock<std::recursive_mutex>;

    WorkerCode CheckCaller() const;
    Job* Find(JobId id) const;
    void Erase(const Job& job);
    void Cancel(Guard& lock, Job& job);
    template <typename Condition>
    void WaitUntil(Guard& lock, Condition condition);
    void WaitUntilFinished(Guard& lock, const Job& job);
    void RunOnSteppedClock(Guard& lock);
    void SetPriority(bool raised);
    WorkerCode SetPaused(bool paused);

    void ThreadMain();
    /// The next waiting job, when one may start now.
    Job* FindNext() const;
    void RunJob(Guard& lock, Job& job);

    mutable std::recursive_mutex m_lock;  // guards everything below
    std::condition_variable_any m_wake;   // a job may have become ready to start
    std::condition_variable_any m_done;   // a job has finished, or wants service
    void (*m_waitService)() = nullptr;
    bool m_serviceWanted = false;
    std::thread m_thread;
    std::uint32_t m_threadId = 0;
    CHandleList m_ids;
    std::deque<std::unique_ptr<Job>> m_queue;  // in the order added, finished ones until they are polled
    Job* m_running = nullptr;
    bool m_started = false;
    bool m_stopping = false;
    bool m_paused = false;
    bool m_priorityRaised = false;
    bool m_steppedRun = false;  // jobs may start although the clock is stepped
};

extern CThreadWorker TheThreadWorker;

/// No further job starts while this lives. Somebody else's pause goes on afterwards.
class JobPause {
public:
    JobPause() : m_wasPaused(TheThreadWorker.IsPaused()) { TheThreadWorker.Pause(); }
    ~JobPause() {
        if (!m_wasPaused) {
            TheThreadWorker.Resume();
        }
    }
    JobPause(const JobPause&) = delete;
    JobPause& operator=(const JobPause&) = delete;

private:
    bool m_wasPaused;
};

// For tasks, on the main thread.

/// A job that can't be added is deleted.
HRESULT JobAdd(JobId* id, std::unique_ptr<IThreadJob> job, std::uint32_t budget);
/// 1 while the job waits or runs, 0 once it is done, its own failure, or E_CANCELLED.
HRESULT JobPoll(JobId id);
HRESULT JobWait(JobId id);
HRESULT JobRemove(JobId id);
