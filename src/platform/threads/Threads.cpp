#include "threads/Threads.h"

#include <sched.h>
#include <unistd.h>

std::uint32_t CurrentThreadId() {
    static thread_local const auto id = static_cast<std::uint32_t>(gettid());
    return id;
}

void SetThreadPriority(std::uint32_t threadId, ThreadPriority priority) {
    // A thread that was made "nicer" could not come back without special rights; between these two it may change
    // freely.
    const int policy = priority == ThreadPriority::Lowest ? SCHED_BATCH : SCHED_OTHER;
    const sched_param none{};
    sched_setscheduler(static_cast<pid_t>(threadId), policy, &none);
}
