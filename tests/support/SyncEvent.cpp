#include "SyncEvent.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>

namespace {

// One lock and one condition for all events: that is what waiting for any of several takes, and there are few waiters.
struct Waiters {
    std::mutex lock;
    std::condition_variable changed;
};

Waiters& TheWaiters() {
    static Waiters waiters;
    return waiters;
}

}  // namespace

void SyncEvent::Set() {
    const std::lock_guard guard(TheWaiters().lock);
    m_signalled = true;
    TheWaiters().changed.notify_all();
}

void SyncEvent::Clear() {
    const std::lock_guard guard(TheWaiters().lock);
    m_signalled = false;
}

bool SyncEvent::Wait(std::uint32_t milliseconds) {
    return WaitAny({this}, milliseconds) == 0;
}

int SyncEvent::WaitAny(std::initializer_list<SyncEvent*> events, std::uint32_t milliseconds) {
    int index = -1;
    const auto take = [&] {
        const auto taken = std::find_if(events.begin(), events.end(), [](SyncEvent* event) { return event->Take(); });
        index = taken == events.end() ? -1 : static_cast<int>(taken - events.begin());
        return index >= 0;
    };
    std::unique_lock guard(TheWaiters().lock);
    if (milliseconds == Forever) {
        TheWaiters().changed.wait(guard, take);
    } else {
        TheWaiters().changed.wait_for(guard, std::chrono::milliseconds(milliseconds), take);
    }
    return index;
}

bool SyncEvent::Take() {
    const bool signalled = m_signalled;
    m_signalled = signalled && m_reset == Reset::Manual;
    return signalled;
}
