#include "savecontrol/SaveTime.h"

#include <chrono>

namespace {

using Steps = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
constexpr std::chrono::sys_days Start = std::chrono::year{1601} / 1 / 1;
constexpr std::chrono::sys_days End = std::chrono::year{10000} / 1 / 1;

}  // namespace

std::uint64_t SaveTimeFrom(const SYSTEMTIME& time) {
    using namespace std::chrono;
    const sys_days day = year{time.year} / time.month / time.day;
    const Steps inDay =
        hours{time.hour} + minutes{time.minute} + seconds{time.second} + milliseconds{time.milliseconds};
    return static_cast<std::uint64_t>((Steps{day - Start} + inDay).count());
}

SYSTEMTIME SaveTimeToSystemTime(std::uint64_t time) {
    using namespace std::chrono;
    if (time >= static_cast<std::uint64_t>(Steps{End - Start}.count())) {
        return {};
    }
    const Steps steps{static_cast<std::int64_t>(time)};
    const sys_days day = Start + floor<days>(steps);
    const year_month_day date = day;
    const hh_mm_ss clock{floor<milliseconds>(steps - floor<days>(steps))};
    const auto narrow = [](auto value) { return static_cast<std::uint16_t>(value); };
    return {narrow(static_cast<int>(date.year())), narrow(static_cast<unsigned>(date.month())),
            narrow(weekday{day}.c_encoding()),     narrow(static_cast<unsigned>(date.day())),
            narrow(clock.hours().count()),         narrow(clock.minutes().count()),
            narrow(clock.seconds().count()),       narrow(clock.subseconds().count())};
}
