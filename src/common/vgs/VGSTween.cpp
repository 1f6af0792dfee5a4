#include "VGSTween.h"

void CVGSTween::Set(std::int64_t duration, float start, float end, VGSPace pace) {
    m_duration = duration;
    m_elapsed = 0;
    m_start = start;
    m_end = end;
    m_pace = pace;
    m_current = m_previous = duration == 0 ? end : start;
}

bool CVGSTween::Step(std::int64_t elapsed) {
    m_previous = m_current;
    m_elapsed += elapsed;
    if (m_elapsed >= m_duration) {
        m_current = m_end;
        return true;
    }
    float part = static_cast<float>(m_elapsed) / static_cast<float>(m_duration);
    if (m_pace == VGSPace::Accelerating) {
        part *= part;
    } else if (m_pace == VGSPace::Decelerating) {
        part = 1 - (1 - part) * (1 - part);
    }
    m_current = m_start + (m_end - m_start) * part;
    return false;
}
