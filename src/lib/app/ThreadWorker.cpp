#include "app/ThreadWorker.h"

#include <algorithm>
#include <limits>
#include <system_error>
#include <typeinfo>
#include <utility>

#include "app/Log.h"
#include "app/TypeName.h"
#include "base/FailWithoutMemory.h"
#include "threads/Clock.h"
#include "threads/Threads.h"

CThreadWorker TheThreadWorker;

namespace {

constexpr std::uint32_t MaxJobs = CHandleList::MaxSlots;
constexpr std::uint32_t LongestTime = std::numeric_limits<std::uint32_t>::max();

thread_local const CThreadWorker* workerOfThisThread = nullptr;

WorkerCode Refuse(WorkerCode code, std::source_location where = std::source_location::current()) {
    LogPrint(Here(where), LogType::Error, u"error");
    return code;
}

}  // namespace

/// An added job with what is known of it. Only the worker's lock guards it.
class CThreadWorker::Job final : public IThreadJobHandlerInterface {
public:
    enum class State { Queued, Running, Finished };

    Job(std::recursive_mutex& mutex, JobId jobId, std::unique_ptr<IThreadJob> newJob, std::uint32_t jobBudget)
        : id(jobId), job(std::move(newJob)), budget(jobBudget), m_mutex(mutex) {}

    bool IsCancelRequested() override {
        const Guard lock(m_mutex);
        return cancelRequested;
    }
    Guard Lock() override { return Guard(m_mutex); }

    const JobId id;
    std::unique_ptr<IThreadJob> job;  // null once it has run
    const std::uint32_t budget;
    std::uint32_t frameTime = 0;
    State state = State::Queued;
    bool cancelRequested = false;
    JobStatus status = JobStatus::Done;
    HRESULT result = S_OK;

private:
    std::recursive_mutex& m_mutex;
};

CThreadWorker::CThreadWorker() = default;

CThreadWorker::~CThreadWorker() {
    Stop();
}

WorkerCode CThreadWorker::Start() {
    Guard lock(m_lock);
    if (m_started) {
        return WorkerCode::Success;
    }
    m_ids.Create(MaxJobs);
    m_stopping = m_paused = m_priorityRaised = false;
    m_threadId = 0;
    try {
        m_thread = std::thread(&CThreadWorker::ThreadMain, this);
    } catch (const std::system_error&) {
        return Refuse(WorkerCode::NoThread);
    }
    m_done.wait(lock, [this] { return m_threadId != 0; });
    m_started = true;
    return WorkerCode::Success;
}

void CThreadWorker::Stop() {
    if (workerOfThisThread == this) {
        Refuse(WorkerCode::OnJobThread);
        return;
    }
    {
        const Guard lock(m_lock);
        if (!m_started) {
            return;
        }
        SetPriority(true);
    }
    CancelAll();
    {
        const Guard lock(m_lock);
        m_stopping = true;
        m_started = false;
    }
    m_wake.notify_all();
    m_thread.join();
    m_ids.Release();
}

WorkerCode CThreadWorker::CheckCaller() const {
    if (workerOfThisThread == this) {
        return Refuse(WorkerCode::OnJobThread);
    }
    const Guard lock(m_lock);
    return m_started ? WorkerCode::Success : Refuse(WorkerCode::NotStarted);
}

CThreadWorker::Job* CThreadWorker::Find(JobId id) const {
    const auto found = std::find_if(m_queue.begin(), m_queue.end(), [id](const auto& job) { return job->id == id; });
    return found == m_queue.end() ? nullptr : found->get();
}

void CThreadWorker::Erase(const Job& job) {
    m_ids.Free(job.id);
    std::erase_if(m_queue, [&job](const auto& entry) { return entry.get() == &job; });
}

WorkerCode CThreadWorker::AddJob(JobId* id, std::unique_ptr<IThreadJob> job, std::uint32_t budget) {
    if (const WorkerCode code = CheckCaller(); code != WorkerCode::Success) {
        return code;
    }
    if (!id || !job) {
        return Refuse(WorkerCode::NoJob);
    }
    const Guard lock(m_lock);
    const JobId newId = m_ids.Alloc();
    if (newId == CHandleList::Invalid) {
        return Refuse(WorkerCode::NoFreeId);
    }
    m_queue.push_back(std::make_unique<Job>(m_lock, newId, std::move(job), budget));
    *id = newId;
    m_wake.notify_all();
    return WorkerCode::Success;
}

WorkerCode CThreadWorker::PollJob(JobId id, JobStatus& status, HRESULT* result) {
    if (const WorkerCode code = CheckCaller(); code != WorkerCode::Success) {
        return code;
    }
    const Guard lock(m_lock);
    const Job* const job = Find(id);
    if (!job) {
        return WorkerCode::UnknownId;
    }
    if (job->state != Job::State::Finished) {
        status = JobStatus::Running;
        return WorkerCode::Success;
    }
    status = job->status;
    if (result) {
        *result = job->result;
    }
    Erase(*job);
    return WorkerCode::Success;
}

WorkerCode CThreadWorker::RemoveJob(JobId id) {
    if (id == 0 || id == CHandleList::Invalid) {
        return WorkerCode::Success;
    }
    if (const WorkerCode code = CheckCaller(); code != WorkerCode::Success) {
        return code;
    }
    Guard lock(m_lock);
    Job* const job = Find(id);
    if (!job) {
        return WorkerCode::UnknownId;
    }
    Cancel(lock, *job);
    Erase(*job);
    return WorkerCode::Success;
}

WorkerCode CThreadWorker::CancelJob(JobId id) {
    if (const WorkerCode code = CheckCaller(); code != WorkerCode::Success) {
        return code;
    }
    Guard lock(m_lock);
    Job* const job = Find(id);
    if (!job) {
        return Refuse(WorkerCode::UnknownId);
    }
    Cancel(lock, *job);
    return WorkerCode::Success;
}

void CThreadWorker::CancelAll() {
    if (CheckCaller() != WorkerCode::Success) {
        return;
    }
    Guard lock(m_lock);
    for (const auto& job : m_queue) {
        if (job.get() != m_running) {
            Cancel(lock, *job);  // doesn't wait
        }
    }
    if (m_running) {
        Cancel(lock, *m_running);
    }
    m_queue.clear();
    m_ids.FreeAll();
}

void CThreadWorker::Cancel(Guard& lock, Job& job) {
    if (job.state == Job::State::Queued) {
        job.state = Job::State::Finished;
        job.status = JobStatus::Cancelled;
        job.job.reset();
        return;
    }
    job.cancelRequested = true;
    if (job.job) {
        job.job->Cancel();
    }
    WaitUntilFinished(lock, job);
}

template <typename Condition>
void CThreadWorker::WaitUntil(Guard& lock, Condition condition) {
    while (!condition()) {
        if (std::exchange(m_serviceWanted, false) && m_waitService) {
            void (*const service)() = m_waitService;
            lock.unlock();
            service();
            lock.lock();
        } else {
            m_done.wait(lock);
        }
    }
}

void CThreadWorker::SetWaitService(void (*service)()) {
    const Guard lock(m_lock);
    m_waitService = service;
}

void CThreadWorker::AskForService() {
    const Guard lock(m_lock);
    m_serviceWanted = true;
    m_done.notify_all();
}

void CThreadWorker::WaitUntilFinished(Guard& lock, const Job& job) {
    WaitUntil(lock, [&job] { return job.state == Job::State::Finished; });
}

WorkerCode CThreadWorker::WaitJob(JobId id) {
    if (const WorkerCode code = CheckCaller(); code != WorkerCode::Success) {
        return code;
    }
    Guard lock(m_lock);
    const Job* const job = Find(id);
    if (!job) {
        return Refuse(WorkerCode::UnknownId);
    }
    if (m_paused && job->state == Job::State::Queued) {
        return Refuse(WorkerCode::Failed);  // it would never end
    }
    const bool wasRaised = m_priorityRaised;
    SetPriority(true);
    RunOnSteppedClock(lock);
    WaitUntilFinished(lock, *job);
    SetPriority(wasRaised);
    return WorkerCode::Success;
}

WorkerCode CThreadWorker::Pause() {
    return SetPaused(true);
}

WorkerCode CThreadWorker::Resume() {
    return SetPaused(false);
}

WorkerCode CThreadWorker::SetPaused(bool paused) {
    const WorkerCode code = CheckCaller();
    if (code == WorkerCode::Success) {
        const Guard lock(m_lock);
        m_paused = paused;
        m_wake.notify_all();
    }
    return code;
}

bool CThreadWorker::IsPaused() const {
    const Guard lock(m_lock);
    return m_started && m_paused;
}

bool CThreadWorker::IsJobRunning() const {
    const Guard lock(m_lock);
    return m_running != nullptr;
}

bool CThreadWorker::HasJob(JobId id) const {
    const Guard lock(m_lock);
    return Find(id) != nullptr;
}

WorkerCode CThreadWorker::AccountFrameTime(std::uint32_t elapsed) {
    if (const WorkerCode code = CheckCaller(); code != WorkerCode::Success) {
        return code;
    }
    Guard lock(m_lock);
    RunOnSteppedClock(lock);
    if (!m_running) {
        SetPriority(false);
        return WorkerCode::Success;
    }
    m_running->frameTime += std::min(elapsed, LongestTime - m_running->frameTime);
    if (m_running->frameTime >= m_running->budget) {
        SetPriority(true);
    }
    return WorkerCode::Success;
}

void CThreadWorker::RunOnSteppedClock(Guard& lock) {
    if (!Clock::IsStepping()) {
        return;
    }
    m_steppedRun = true;
    m_wake.notify_all();
    WaitUntil(lock, [this] { return !m_running && !FindNext(); });
    m_steppedRun = false;
}

void CThreadWorker::SetPriority(bool raised) {
    if (m_priorityRaised != raised) {
        m_priorityRaised = raised;
        SetThreadPriority(m_threadId, raised ? ThreadPriority::Normal : ThreadPriority::Lowest);
    }
}

void CThreadWorker::ThreadMain() {
    workerOfThisThread = this;
    const std::uint32_t threadId = CurrentThreadId();
    LogPrint(Here(), LogType::Information, u"工作串連を開始します : ThreadID=0x%x", threadId);
    SetThreadPriority(threadId, ThreadPriority::Lowest);

    Guard lock(m_lock);
    m_threadId = threadId;
    m_done.notify_all();
    while (!m_stopping) {
        if (Job* const job = FindNext()) {
            RunJob(lock, *job);
        } else {
            m_wake.wait(lock);
        }
    }
    lock.unlock();
    LogPrint(Here(), LogType::Information, u"工作串連を終了します : ThreadID=0x%x", threadId);
}

CThreadWorker::Job* CThreadWorker::FindNext() const {
    if (m_paused || (Clock::IsStepping() && !m_steppedRun)) {
        return nullptr;
    }
    const auto next =
        std::find_if(m_queue.begin(), m_queue.end(), [](const auto& job) { return job->state == Job::State::Queued; });
    return next == m_queue.end() ? nullptr : next->get();
}

void CThreadWorker::RunJob(Guard& lock, Job& job) {
    job.state = Job::State::Running;
    m_running = &job;
    lock.unlock();

    IThreadJob& work = *job.job;
    const std::u16string type = TypeName(typeid(work));
    const std::u16string info = work.GetInfo();
    const std::uint32_t start = Clock::Now();
    const HRESULT hr = FailWithoutMemory([&] { return work.Run(job); });
    if (Failed(hr) && hr != E_CANCELLED) {
        LogPrint(Here(), LogType::Error, u"job error. : id=0x%08x, r=0x%08x, time=%u, type=%s, info={ %s }\n", job.id,
                 hr, Clock::Now() - start, type, info);
    }

    lock.lock();
    std::unique_ptr<IThreadJob> done = std::move(job.job);  // from here on nobody calls its Cancel
    lock.unlock();
    done.reset();

    lock.lock();
    job.result = hr;
    job.status = hr == E_CANCELLED ? JobStatus::Cancelled : Failed(hr) ? JobStatus::Failed : JobStatus::Done;
    job.state = Job::State::Finished;
    m_running = nullptr;
    m_done.notify_all();
}

namespace {

HRESULT ReportCode(WorkerCode code, std::source_location where = std::source_location::current()) {
    if (code != WorkerCode::Success) {
        LogPrint(Here(where), LogType::Error, u"error : twr=%u", code);
    }
    return TwrCodeToHr(code);
}

}  // namespace

HRESULT JobAdd(JobId* id, std::unique_ptr<IThreadJob> job, std::uint32_t budget) {
    return ReportCode(TheThreadWorker.AddJob(id, std::move(job), budget));
}

HRESULT JobPoll(JobId id) {
    JobStatus status = JobStatus::Running;
    HRESULT result = S_OK;
    if (const WorkerCode code = TheThreadWorker.PollJob(id, status, &result); code != WorkerCode::Success) {
        return ReportCode(code);
    }
    switch (status) {
        case JobStatus::Running:
            return S_FALSE;
        case JobStatus::Done:
            return S_OK;
        case JobStatus::Cancelled:
            LogPrint(Here(), LogType::HookOnly, u"cancel");
            return E_CANCELLED;
        case JobStatus::Failed:
            return LogHr(result);
    }
    return E_FAIL;
}

HRESULT JobWait(JobId id) {
    return ReportCode(TheThreadWorker.WaitJob(id));
}

HRESULT JobRemove(JobId id) {
    const WorkerCode code = TheThreadWorker.RemoveJob(id);
    return code == WorkerCode::UnknownId ? S_OK : ReportCode(code);  // at shutdown CancelAll has removed it already
}
