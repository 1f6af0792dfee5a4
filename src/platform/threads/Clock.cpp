#include "threads/Clock.h"

#include <atomic>
#include <chrono>
#include <ctime>
#include <thread>

namespace {

constexpr std::int64_t SteppingStart = 1'700'000'000'000;  // milliseconds since 1970

std::atomic<bool> stepping = false;
std::atomic<std::int64_t> steppedTime = SteppingStart;
std::thread::id steppingThread;

std::int64_t MillisecondsSince1970() {
    using namespace std::chrono;
    return stepping ? steppedTime.load() : duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

}  // namespace

std::uint32_t Clock::Now() {
    using namespace std::chrono;
    const std::int64_t now =
        stepping ? steppedTime.load() : duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
    return static_cast<std::uint32_t>(now);
}

void Clock::Sleep(std::uint32_t milliseconds) {
    if (stepping && std::this_thread::get_id() == steppingThread) {
        Advance(milliseconds);
    } else {
        std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
    }
}

SYSTEMTIME Clock::LocalTime() {
    const std::int64_t now = MillisecondsSince1970();
    const std::time_t seconds = static_cast<std::time_t>(now / 1000);
    std::tm parts{};
    if (stepping) {
        gmtime_r(&seconds, &parts);  // the same wherever the run is repeated
    } else {
        localtime_r(&seconds, &parts);
    }
    const auto field = [](std::int64_t value) { return static_cast<std::uint16_t>(value); };
    return {field(parts.tm_year + 1900), field(parts.tm_mon + 1), field(parts.tm_wday), field(parts.tm_mday),
            field(parts.tm_hour),        field(parts.tm_min),     field(parts.tm_sec),  field(now % 1000)};
}

std::int64_t Clock::UnixTime() {
    return MillisecondsSince1970() / 1000;
}

void Clock::StartStepping() {
    steppingThread = std::this_thread::get_id();
    steppedTime = SteppingStart;
    stepping = true;
}

void Clock::StopStepping() {
    stepping = false;
}

bool Clock::IsStepping() {
    return stepping;
}

void Clock::Advance(std::uint32_t milliseconds) {
    steppedTime += milliseconds;
}
