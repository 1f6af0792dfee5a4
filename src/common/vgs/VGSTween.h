#pragma once

#include <cstdint>

enum class VGSPace { Constant, Accelerating, Decelerating };

/// A value on its way. Times are milliseconds.
class CVGSTween {
public:
    void Set(std::int64_t duration, float start, float end, VGSPace pace = VGSPace::Constant);
    /// True when the value has arrived.
    bool Step(std::int64_t elapsed);

    float Current() const { return m_current; }
    /// By how much the last step moved the value.
    float Change() const { return m_current - m_previous; }
    /// The time behind the end; negative before it.
    std::int64_t Overshoot() const { return m_elapsed - m_duration; }

private:
    std::int64_t m_duration = 0, m_elapsed = 0;
    float m_start = 0, m_end = 0, m_current = 0, m_previous = 0;
    VGSPace m_pace = VGSPace::Constant;
};
