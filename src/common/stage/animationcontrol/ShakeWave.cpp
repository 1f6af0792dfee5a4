#include "animationcontrol/ShakeWave.h"

#include <algorithm>
#include <cmath>
#include <numbers>

void CShakeWave::Start(Form form, std::uint32_t time) {
    *this = {};
    m_form = form;
    m_halfWave = std::max(time / 2, 1u);
}

void CShakeWave::Advance(std::uint32_t elapsed) {
    m_time += elapsed;
    // Long frames would jump over the peak: each half wave stops once in its middle.
    if (m_quarters < 2 * m_time / m_halfWave) {
        ++m_quarters;
        if (m_quarters % 2 != 0) {
            m_time = m_quarters * m_halfWave / 2;
        }
    }
    if (m_time >= m_halfWave) {
        ++m_halfWaves;
        m_quarters = 0;
        m_time %= m_halfWave;
    }
}

double CShakeWave::GetDisplacement() const {
    const double part = static_cast<double>(m_time) / static_cast<double>(m_halfWave);
    const bool isOdd = m_halfWaves % 2 != 0;
    if (m_form == Form::Sine) {
        const double wave = std::sin(std::numbers::pi * part);
        return isOdd ? wave : -wave;
    }
    const double wave = m_time < m_halfWave / 2 ? 2 * part : std::min(2 * (1 - part), 1.0);
    return isOdd ? -wave : wave;
}
