#include "threads/EndRequest.h"

#include <atomic>
#include <csignal>
#include <ctime>
#include <initializer_list>

namespace {

constexpr std::time_t SecondsToClose = 2;

std::atomic<std::time_t> requestedAt = 0;
static_assert(decltype(requestedAt)::is_always_lock_free, "a signal handler may use nothing that locks");

std::time_t MonotonicSeconds() {
    timespec now{};
    clock_gettime(CLOCK_MONOTONIC, &now);
    return now.tv_sec + 1;  // 0 stands for "not yet"
}

void OnEndRequest(int signal) {
    const std::time_t now = MonotonicSeconds();
    std::time_t first = 0;
    if (!requestedAt.compare_exchange_strong(first, now) && now - first >= SecondsToClose) {
        std::signal(signal, SIG_DFL);
        std::raise(signal);
    }
}

}  // namespace

void KeepEndRequests() {
    struct sigaction action {};
    action.sa_handler = OnEndRequest;
    action.sa_flags = SA_RESTART;
    for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
        struct sigaction before {};
        sigaction(signal, nullptr, &before);
        if (before.sa_handler != SIG_IGN) {  // else it stays ignored, as `nohup` wants it
            sigaction(signal, &action, nullptr);
        }
    }
}

bool IsEndRequested() {
    return requestedAt != 0;
}
