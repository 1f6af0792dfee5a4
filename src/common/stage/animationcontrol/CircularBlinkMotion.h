#pragma once

#include <cstdint>

/// A value that swings between 0 and 255, for cursors and highlights that pulse.
class CCircularBlinkMotion {
public:
    /// Clamped to 1 to 30000 ms. Starts again at 0.
    void SetPeriod(std::uint32_t milliseconds);
    /// Starts at a part of the period.
    void SetPhase(float part);
    /// Returns the new value.
    std::uint16_t Advance(std::uint32_t elapsed);
    std::uint16_t GetValue() const { return m_value; }

private:
    std::uint32_t m_elapsed = 0;
    std::uint32_t m_period = 1000;
    std::uint16_t m_value = 0;
};
