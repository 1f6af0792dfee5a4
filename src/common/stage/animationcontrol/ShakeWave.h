#pragma once

#include <cstdint>

/// The wave of everything that swings to and fro, half a wave after the other.
class CShakeWave {
public:
    enum class Form : std::uint32_t { Triangle = 0, Sine = 1 };

    /// The time of a whole wave in milliseconds.
    void Start(Form form, std::uint32_t time);
    void Advance(std::uint32_t elapsed);

    std::uint32_t GetHalfWaves() const { return m_halfWaves; }
    /// For a wave without end, whose half waves only take turns.
    void ForgetWholeWaves() { m_halfWaves %= 2; }
    /// From -1 to 1.
    double GetDisplacement() const;

private:
    Form m_form = Form::Triangle;
    std::uint32_t m_halfWaves = 0;
    std::int64_t m_halfWave = 1;  ///< Its length in milliseconds.
    std::int64_t m_time = 0;      ///< Within the half wave.
    std::int64_t m_quarters = 0;  ///< Of the half wave's middles and ends that were passed.
};
