// Values that move from one number to another in a given time.
#pragma once

#include <cstdint>

enum class TweenMode : std::int8_t {
    Decelerating = -1,  ///< It ends at rest.
    Linear = 0,
    Accelerating = 1,  ///< It starts at rest.
};

/// Time in seconds.
class CFloatTween {
public:
    void Set(float seconds, float from, float to, TweenMode mode = TweenMode::Linear);
    void SetMs(std::uint32_t milliseconds, float from, float to, TweenMode mode = TweenMode::Linear) {
        Set(static_cast<float>(milliseconds) / 1000, from, to, mode);
    }

    /// True while it runs. In the end the value is exactly the target.
    bool Step(float seconds);
    bool StepMs(std::uint32_t milliseconds) { return Step(static_cast<float>(milliseconds) / 1000); }
    /// To the end at once.
    void Finish();

    bool IsRunning() const { return m_duration > m_time; }
    float Value() const { return m_value; }
    float Previous() const { return m_previous; }  ///< The value before the last step.
    float Target() const { return m_to; }
    float Overshoot() const { return m_time - m_duration; }  ///< Seconds since the end, below 0 before it.

private:
    float m_duration = 0;
    float m_time = 0;
    float m_rate = 0;
    float m_acceleration = 0;
    float m_value = 0;
    float m_previous = 0;
    float m_origin = 0;  // where the curve is at time 0
    float m_to = 0;
};

/// Goes evenly from one whole number to another, in 16.16 fixed-point. Its time is in whatever units the user counts.
class CFixedLerp {
public:
    void Set(std::int32_t count, std::int16_t from, std::int16_t to);
    /// True while it runs.
    bool Update(std::int32_t units);

    bool IsRunning() const { return m_remaining > 0; }
    std::int32_t Value() const { return m_value >> 16; }
    std::int32_t FixedValue() const { return m_value; }

private:
    std::int32_t m_remaining = 0;
    std::int32_t m_step = 0;
    std::int32_t m_value = 0;
    std::int16_t m_target = 0;
};
