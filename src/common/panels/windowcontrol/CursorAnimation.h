#pragma once

#include <cstdint>

#include "base/Result.h"

/// How strongly the cursor of a menu is lit.
class CCursorAnimation {
public:
    enum class State : std::uint32_t {
        Idle = 0,
        SmallPulse = 1,
        BigPulse = 2,  ///< A small pulse that is running comes to its end first.
        Fade = 3,      ///< From a flash back to Idle.
    };

    HRESULT SetState(State state);
    void Update(std::uint32_t elapsed);
    std::uint16_t GetValue() const { return m_value; }

private:
    void Pulse(std::uint32_t elapsed);
    void FadeOut(std::uint32_t elapsed);

    State m_state = State::Idle;
    State m_shown = State::Idle;  ///< What runs; it lags behind from a small pulse to a big one.
    std::uint32_t m_time = 0;
    std::uint16_t m_value = 0;
};
