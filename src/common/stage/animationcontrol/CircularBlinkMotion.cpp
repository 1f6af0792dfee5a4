#include "animationcontrol/CircularBlinkMotion.h"

#include <algorithm>
#include <cmath>

#include "app/Curves.h"

void CCircularBlinkMotion::SetPeriod(std::uint32_t milliseconds) {
    *this = {};
    m_period = std::clamp<std::uint32_t>(milliseconds, 1, 30000);
}

void CCircularBlinkMotion::SetPhase(float part) {
    m_elapsed = 0;
    const float phase = std::fmod(part, 1.0f);
    Advance(static_cast<std::uint32_t>((phase < 0 ? phase + 1 : phase) * static_cast<float>(m_period)));
}

std::uint16_t CCircularBlinkMotion::Advance(std::uint32_t elapsed) {
    m_elapsed += elapsed;
    if (m_elapsed > m_period) {
        m_elapsed %= m_period;
    }
    m_value = static_cast<std::uint16_t>((1 - CosineWave(static_cast<double>(m_elapsed) / m_period)) * 255);
    return m_value;
}
