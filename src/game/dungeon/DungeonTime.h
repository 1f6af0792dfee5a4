// How long a frame of the dungeon lasts.
#pragma once

#include <cstdint>

#include "app/FrameTimer.h"
#include "app/InputPlus.h"

/// Milliseconds.
struct SDungeonTime {
    static constexpr std::uint32_t FastStep = 264;

    std::uint32_t elapsed = 0;
    std::uint32_t step = 0;  ///< For what the player can fast-forward.
};

inline SDungeonTime GetDungeonTime() {
    const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
    return {elapsed, TheInput.IsButtonDown(Button::FastForward) ? SDungeonTime::FastStep : elapsed};
}
