#pragma once

#include <cstdint>

/// The wave of whatever swings to and fro: an object of the stage, or the whole screen. It counts its half waves.
class CShakeWave {
public:
    enum class Form : std::uint32_t { Triangle = 0, Sine = 1 };

    /// The time of a whole wave in milliseconds.
    void Start(Form form, std::uint32_t time);
    void Advance(std::uint32_t elapsed);

    std::uint32_t GetHalfWaves() const { return m_halfWaves; }
    /// For a wave without end: of the count it only keeps whether it is odd.
    void ForgetWholeWaves() { m_halfWaves %= 2; }
    /// From -1 to 1.
    double GetDisplacement() const;

private:
    Form m_form = Form::Triangle;
    std::uint32_t m_halfWaves = 0;
    std::int64_t m_halfWave = 1;  ///< Its length in milliseconds.
    std::int64_t m_time = 0;      ///< Within the half wave.
    std::int64_t m_quarters = 0;  ///< Quarter waves that have passed within the half wave.
};
