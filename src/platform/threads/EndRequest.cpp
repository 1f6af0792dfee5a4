#include "threads/EndRequest.h"

#include <csignal>

namespace {

volatile std::sig_atomic_t isRequested = 0;

}  // namespace

void KeepEndRequests() {
    struct sigaction action {};
    action.sa_handler = [](int) { isRequested = 1; };
    action.sa_flags = static_cast<int>(SA_RESETHAND | SA_RESTART);
    for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
        sigaction(signal, &action, nullptr);
    }
}

bool IsEndRequested() {
    return isRequested != 0;
}
