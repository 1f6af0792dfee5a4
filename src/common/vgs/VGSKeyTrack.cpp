#include "VGSKeyTrack.h"

#include <algorithm>

std::int64_t VGSToInteger(float value) {
    constexpr float Limit = 2147483520;  // the largest float below 2 to the 31st
    return value == value ? static_cast<std::int64_t>(std::clamp(value, -Limit, Limit)) : 0;
}

std::int64_t SVGSKey::Duration() const {
    return std::max<std::int64_t>(VGSToInteger(duration * 1000), 0);
}

std::int64_t SVGSKey::Interval() const {
    return std::max(std::bit_cast<std::int32_t>(parameters[0]), 0);
}

VGSPace SVGSKey::Pace() const {
    constexpr std::uint32_t Accelerating = 1, Decelerating = 2;
    return parameters[0] == Accelerating   ? VGSPace::Accelerating
           : parameters[0] == Decelerating ? VGSPace::Decelerating
                                           : VGSPace::Constant;
}

bool SVGSMotion::StepInterval(std::int64_t elapsed, std::int64_t length) {
    if (!interval.Step(elapsed)) {
        return false;
    }
    const std::int64_t overshoot = length == 0 ? 0 : interval.Overshoot();
    interval.Set(length, 0, 1);
    interval.Step(overshoot);
    return true;
}

void CVGSKeyTrack::Update(std::span<const SVGSKey> keys, IVGSKeyPlayer& player, std::int64_t elapsed) {
    if (keys.empty()) {
        return;
    }
    if (m_startsLate) {
        m_startsLate = false;
        Advance(keys.size());
        elapsed = 0;
    }
    // Keys that take no time can't make the track go round more than once.
    for (std::size_t timeless = 0; timeless < keys.size();) {
        const SVGSKey& key = keys[m_current];
        if (!m_isStarted) {
            m_takesTime = player.Start(key);
            m_isStarted = true;
        }
        const std::optional<std::int64_t> left = player.Step(key, elapsed);
        if (!left) {
            return;
        }
        elapsed = *left;
        timeless = m_takesTime ? 0 : timeless + 1;
        Advance(keys.size());
    }
}
