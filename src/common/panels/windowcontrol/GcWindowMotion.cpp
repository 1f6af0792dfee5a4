#include "windowcontrol/GcWindowMotion.h"

#include <cmath>

namespace {

float Approach(float current, float target, float speed, float part) {
    // Many short steps must not fall one rounding error short of the end.
    constexpr float tolerance = 1e-4f;
    const float rest = target - current;
    return std::fabs(rest) <= speed * (part + tolerance) ? target : current + std::copysign(speed * part, rest);
}

}  // namespace

void CGcWindowMotion::Set(const Pair& target, const Pair& speed, std::uint32_t duration) {
    m_target = target;
    m_speed = {std::fabs(speed.a), std::fabs(speed.b)};
    m_duration = duration;
}

void CGcWindowMotion::Update(std::uint32_t elapsed) {
    if (!IsMoving()) {
        return;
    }
    const float part = static_cast<float>(elapsed) / static_cast<float>(m_duration);
    m_current = {Approach(m_current.a, m_target.a, m_speed.a, part),
                 Approach(m_current.b, m_target.b, m_speed.b, part)};
    if (m_current == m_target) {
        m_duration = 0;
    }
}
