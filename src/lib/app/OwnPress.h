// For screens on which a button acts when it comes up.
#pragma once

#include <cstdint>
#include <utility>

#include "app/InputPlus.h"

/// A press that began on this screen. The press that has closed another screen, such as a question, doesn't count when
/// its button comes up here.
class COwnPress {
public:
    /// Any of these buttons.
    explicit COwnPress(std::uint64_t buttons) : m_buttons(buttons) {}

    void Watch() { m_hasBegun |= TheInput.IsButtonPushed(m_buttons); }  ///< In each frame of the screen.
    void Forget() { m_hasBegun = false; }  ///< When another one has the player's attention.
    bool IsOver() { return TheInput.IsButtonReleased(m_buttons) && std::exchange(m_hasBegun, false); }

private:
    std::uint64_t m_buttons;
    bool m_hasBegun = false;
};
