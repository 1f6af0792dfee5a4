#include "windowcontrol/CursorAnimation.h"

#include <algorithm>

#include "app/Curves.h"
#include "app/Log.h"

namespace {

constexpr std::uint32_t Period = 600;
constexpr std::uint32_t SmallStart = 150;
constexpr std::uint32_t BigStart = 100;
constexpr std::uint32_t FadeTime = 200;
constexpr double SmallStrength = 50;
constexpr double BigStrength = 100;
constexpr double FlashStrength = 500;

}  // namespace

HRESULT CCursorAnimation::SetState(State state) {
    if (state > State::Fade) {
        return LogFail(E_INVALIDARG);
    }
    if (state == m_state) {
        return S_OK;
    }
    const bool pulseGoesOn = m_shown == State::SmallPulse && state == State::BigPulse;
    m_state = state;
    if (!pulseGoesOn) {
        m_shown = state;
        m_time = state == State::SmallPulse ? SmallStart : state == State::BigPulse ? BigStart : 0;
        m_value = 0;
    }
    return S_OK;
}

void CCursorAnimation::Update(std::uint32_t elapsed) {
    if (m_shown == State::Fade) {
        FadeOut(elapsed);
    } else if (m_shown != State::Idle) {
        Pulse(elapsed);
    }
}

void CCursorAnimation::Pulse(std::uint32_t elapsed) {
    m_time += elapsed;
    if (m_time >= Period) {
        m_time = m_shown == m_state ? m_time % Period : 0;
        m_shown = m_state;
    }
    const double strength = m_shown == State::SmallPulse ? SmallStrength : BigStrength;
    m_value = static_cast<std::uint16_t>((1 - CosineWave(static_cast<double>(m_time) / Period)) * strength);
}

void CCursorAnimation::FadeOut(std::uint32_t elapsed) {
    if (m_time == FadeTime) {
        *this = {};
        return;
    }
    m_time = std::min(m_time + elapsed, FadeTime);
    m_value = static_cast<std::uint16_t>((1 - static_cast<double>(m_time) / FadeTime) * FlashStrength);
}
