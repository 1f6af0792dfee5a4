#include "GcWindowMotion.h"

#include <algorithm>

namespace {

constexpr std::int32_t MaxOpacity = 255;

}  // namespace

void CGcWindowMotion::SetMoveTime(std::uint32_t milliseconds) {
    m_moveTime = std::clamp<std::uint32_t>(milliseconds, 1, 30000);
}

void CGcWindowMotion::MoveTo(const SGcWindowLayout& target) {
    Finish();
    m_target = target;
    m_target.opacity = std::min(target.opacity, MaxOpacity);
    m_duration = m_target == m_start ? 0 : m_moveTime;
}

void CGcWindowMotion::SetPosition(POINT position) {
    Finish();
    m_start.position = m_target.position = position;
}

void CGcWindowMotion::SetSize(SIZE size) {
    Finish();
    m_start.size = m_target.size = size;
}

void CGcWindowMotion::SetOpacity(std::uint32_t opacity) {
    Finish();
    m_start.opacity = m_target.opacity = static_cast<std::int32_t>(std::min<std::uint32_t>(opacity, MaxOpacity));
}

bool CGcWindowMotion::Update(std::uint32_t elapsed) {
    if (!IsMoving()) {
        return false;
    }
    m_elapsed = std::min(m_elapsed + elapsed, m_duration);
    return true;
}

SGcWindowLayout CGcWindowMotion::GetLayout() const {
    if (!IsMoving()) {
        return m_target;
    }
    const auto between = [this](std::int32_t from, std::int32_t to) {
        return from + static_cast<std::int32_t>((std::int64_t{to} - from) * m_elapsed / m_duration);
    };
    return {{between(m_start.position.x, m_target.position.x), between(m_start.position.y, m_target.position.y)},
            {between(m_start.size.cx, m_target.size.cx), between(m_start.size.cy, m_target.size.cy)},
            between(m_start.opacity, m_target.opacity)};
}

void CGcWindowMotion::Finish() {
    m_start = m_target;
    m_duration = 0;
    m_elapsed = 0;
}
