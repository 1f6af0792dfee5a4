#include "app/ThreadWorker.h"

#include <gtest/gtest.h>

#include <atomic>
#include <vector>

#include "SyncEvent.h"
#include "threads/Clock.h"

namespace {

/// What a job went through; it outlives the job.
struct Record {
    SyncEvent started{SyncEvent::Reset::Manual};
    SyncEvent mayEnd{SyncEvent::Reset::Manual};
    std::vector<int> order;  // guarded by the worker's lock
    std::atomic<int> ran = 0, cancelled = 0, deleted = 0;
};

class TestJob : public IThreadJob {
public:
    TestJob(Record& record, HRESULT result, int number = 0, bool waits = false)
        : m_record(record), m_result(result), m_number(number), m_waits(waits) {}
    ~TestJob() override { ++m_record.deleted; }

    HRESULT Run(IThreadJobHandlerInterface& handler) override {
        ++m_record.ran;
        {
            const auto lock = handler.Lock();
            m_record.order.push_back(m_number);
        }
        m_record.started.Set();
        while (m_waits && !m_record.mayEnd.Wait(1)) {
            if (handler.IsCancelRequested()) {
                return E_CANCELLED;
            }
        }
        return m_result;
    }
    void Cancel() override { ++m_record.cancelled; }

private:
    Record& m_record;
    const HRESULT m_result;
    const int m_number;
    const bool m_waits;
};

class ThreadWorker : public testing::Test {
protected:
    ThreadWorker() { EXPECT_EQ(worker.Start(), WorkerCode::Success); }

    JobId Add(HRESULT result, int number = 0, bool waits = false) {
        JobId id = 0;
        EXPECT_EQ(worker.AddJob(&id, std::make_unique<TestJob>(record, result, number, waits), 100),
                  WorkerCode::Success);
        return id;
    }
    JobId AddAndStart() {
        const JobId id = Add(S_OK, 0, true);
        record.started.Wait();
        return id;
    }
    JobStatus Finish(JobId id, HRESULT* result = nullptr) {
        JobStatus status = JobStatus::Running;
        EXPECT_EQ(worker.WaitJob(id), WorkerCode::Success);
        EXPECT_EQ(worker.PollJob(id, status, result), WorkerCode::Success);
        return status;
    }

    Record record;
    CThreadWorker worker;
};

}  // namespace

TEST_F(ThreadWorker, RunsJobsInOrderAndReportsEachOnce) {
    const JobId first = Add(S_OK, 1), second = Add(E_FILE_CORRUPT, 2), third = Add(S_OK, 3);
    HRESULT result = S_OK;
    EXPECT_EQ(Finish(third), JobStatus::Done);
    EXPECT_EQ(Finish(second, &result), JobStatus::Failed);
    EXPECT_EQ(result, E_FILE_CORRUPT);
    EXPECT_EQ(Finish(first), JobStatus::Done);
    EXPECT_EQ(record.order, (std::vector{1, 2, 3}));
    EXPECT_EQ(record.deleted, 3);

    JobStatus status = JobStatus::Running;
    EXPECT_EQ(worker.PollJob(first, status), WorkerCode::UnknownId);
}

TEST_F(ThreadWorker, JobCancelledWhileWaitingNeverRuns) {
    const JobId running = AddAndStart();
    const JobId waiting = Add(S_OK, 1), removed = Add(S_OK, 2);
    EXPECT_EQ(worker.CancelJob(waiting), WorkerCode::Success);
    EXPECT_EQ(worker.RemoveJob(removed), WorkerCode::Success);
    EXPECT_FALSE(worker.HasJob(removed));
    EXPECT_EQ(record.deleted, 2);
    record.mayEnd.Set();
    EXPECT_EQ(Finish(running), JobStatus::Done);
    EXPECT_EQ(Finish(waiting), JobStatus::Cancelled);
    EXPECT_EQ(record.ran, 1);
}

TEST_F(ThreadWorker, RemovingARunningJobWaitsForIt) {
    const JobId id = AddAndStart();
    EXPECT_TRUE(worker.IsJobRunning());
    EXPECT_EQ(worker.RemoveJob(id), WorkerCode::Success);
    EXPECT_EQ(record.cancelled, 1);
    EXPECT_EQ(record.deleted, 1);
    EXPECT_FALSE(worker.IsJobRunning());
    EXPECT_EQ(worker.RemoveJob(id), WorkerCode::UnknownId);
    EXPECT_EQ(worker.RemoveJob(0), WorkerCode::Success);
    EXPECT_EQ(worker.RemoveJob(0xFFFFFFFF), WorkerCode::Success);
}

// Cancels at any moment of a short job's life, the one in which the worker takes it included.
TEST_F(ThreadWorker, CancellingIsSafeAtAnyMoment) {
    for (int i = 0; i < 2000; ++i) {
        const JobId id = Add(S_OK);
        if (i % 3 == 0) {
            worker.RemoveJob(id);
        } else {
            worker.CancelJob(id);
            const JobStatus status = Finish(id);
            EXPECT_TRUE(status == JobStatus::Done || status == JobStatus::Cancelled);
        }
        EXPECT_EQ(record.deleted, i + 1);
    }
}

TEST_F(ThreadWorker, PausedWorkerEndsTheRunningJobAndStartsNoOther) {
    const JobId running = AddAndStart();
    worker.Pause();
    const JobId waiting = Add(S_OK);
    record.mayEnd.Set();
    EXPECT_EQ(Finish(running), JobStatus::Done);
    EXPECT_EQ(worker.WaitJob(waiting), WorkerCode::Failed);
    EXPECT_EQ(record.ran, 1);
    worker.Resume();
    EXPECT_EQ(Finish(waiting), JobStatus::Done);
}

TEST_F(ThreadWorker, StopCancelsEverything) {
    AddAndStart();
    Add(S_OK);
    worker.Stop();
    EXPECT_EQ(record.ran, 1);
    EXPECT_EQ(record.deleted, 2);
    JobId id = 0;
    EXPECT_EQ(worker.AddJob(&id, std::make_unique<TestJob>(record, S_OK), 0), WorkerCode::NotStarted);
    EXPECT_EQ(worker.Start(), WorkerCode::Success);
    EXPECT_EQ(Finish(Add(S_OK)), JobStatus::Done);
}

TEST_F(ThreadWorker, JobMustNotWaitForJobs) {
    struct Waiter : IThreadJob {
        explicit Waiter(CThreadWorker& jobWorker) : worker(jobWorker) {}
        HRESULT Run(IThreadJobHandlerInterface&) override {
            return worker.WaitJob(1) == WorkerCode::OnJobThread ? E_PENDING : S_OK;
        }
        CThreadWorker& worker;
    };
    JobId id = 0;
    ASSERT_EQ(worker.AddJob(&id, std::make_unique<Waiter>(worker), 0), WorkerCode::Success);
    HRESULT result = S_OK;
    EXPECT_EQ(Finish(id, &result), JobStatus::Failed);
    EXPECT_EQ(result, E_PENDING);
}

TEST_F(ThreadWorker, NoIdIsLeftAfter4095Jobs) {
    worker.Pause();
    for (int i = 0; i < 4095; ++i) {
        Add(S_OK);
    }
    JobId id = 0;
    EXPECT_EQ(worker.AddJob(&id, std::make_unique<TestJob>(record, S_OK), 0), WorkerCode::NoFreeId);
    worker.CancelAll();
    EXPECT_EQ(record.ran, 0);
    EXPECT_EQ(record.deleted, 4096);
}

TEST_F(ThreadWorker, OnASteppedClockJobsRunBetweenFrames) {
    Clock::StartStepping();
    const JobId id = Add(S_OK);
    JobStatus status = JobStatus::Done;
    EXPECT_EQ(worker.PollJob(id, status), WorkerCode::Success);
    EXPECT_EQ(status, JobStatus::Running);
    EXPECT_FALSE(worker.IsJobRunning());
    worker.AccountFrameTime(33);
    EXPECT_EQ(worker.PollJob(id, status), WorkerCode::Success);
    EXPECT_EQ(status, JobStatus::Done);
    Clock::StopStepping();
}

TEST(JobPoll, AnswersWhatTasksExpect) {
    Record record;
    ASSERT_EQ(TheThreadWorker.Start(), WorkerCode::Success);
    const struct {
        HRESULT result, expected;
    } cases[] = {{S_OK, S_OK}, {S_FALSE, S_OK}, {E_CANCELLED, E_CANCELLED}, {E_DISK_FULL, E_DISK_FULL}};
    for (const auto& c : cases) {
        JobId id = 0;
        ASSERT_EQ(JobAdd(&id, std::make_unique<TestJob>(record, c.result, 0, true), 0), S_OK);
        record.started.Wait();
        EXPECT_EQ(JobPoll(id), S_FALSE);
        record.mayEnd.Set();
        EXPECT_EQ(JobWait(id), S_OK);
        EXPECT_EQ(JobPoll(id), c.expected);
        EXPECT_EQ(JobPoll(id), E_FAIL);
        record.started.Clear();
        record.mayEnd.Clear();
    }
    TheThreadWorker.Stop();
    JobId id = 0;
    EXPECT_EQ(JobAdd(&id, std::make_unique<TestJob>(record, S_OK), 0), E_FAIL);
}
