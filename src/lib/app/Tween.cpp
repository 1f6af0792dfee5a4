#include "app/Tween.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float Nothing = 0.000001f;  // a shorter time or way counts as none

constexpr std::int32_t ToFixed(std::int32_t whole) {
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(whole) << 16);
}

}  // namespace

void CFloatTween::Set(float seconds, float from, float to, TweenMode mode) {
    *this = {};
    m_to = to;
    m_origin = m_value = m_previous = from;
    if (!(seconds > Nothing)) {
        m_value = m_previous = to;
        return;
    }
    m_duration = seconds;
    const float way = to - from;
    switch (mode) {
        case TweenMode::Linear:
            m_rate = way / seconds;
            break;
        case TweenMode::Accelerating:
            m_acceleration = 2 * way / (seconds * seconds);
            break;
        case TweenMode::Decelerating:  // the same curve backwards in time
            m_acceleration = -2 * way / (seconds * seconds);
            m_origin = to;
            m_time = -seconds;
            m_duration = 0;
            break;
    }
    if (std::abs(way) < Nothing) {
        Finish();
    }
}

bool CFloatTween::Step(float seconds) {
    m_previous = m_value;
    m_time += seconds;
    m_value = IsRunning() ? (m_time * m_acceleration * 0.5f + m_rate) * m_time + m_origin : m_to;
    return IsRunning();
}

void CFloatTween::Finish() {
    m_time = std::max(m_time, m_duration);
    m_value = m_to;
}

void CFixedLerp::Set(std::int32_t count, std::int16_t from, std::int16_t to) {
    const bool moves = count > 0 && from != to;
    m_remaining = moves ? count : 0;
    m_target = to;
    m_value = ToFixed(moves ? from : to);
    m_step = moves ? static_cast<std::int32_t>((std::int64_t{to} - from) * 65536 / count) : 0;
}

bool CFixedLerp::Update(std::int32_t units) {
    if (m_remaining <= 0) {
        return false;
    }
    m_remaining -= units;
    if (m_remaining > 0) {
        m_value += units * m_step;
        return true;
    }
    m_remaining = 0;
    m_value = ToFixed(m_target);
    return false;
}
