#pragma once

#include <cstdint>

class GameWindow;

/// One frame: input, tasks, picture, and the sleep until the next. False ends the game.
bool AppFrame(GameWindow& window);

/// What decides how long a frame sleeps at its end.
struct SPacing {
    std::uint32_t interval = 33;      ///< ms, as the settings say.
    std::uint32_t fixedInterval = 0;  ///< ms; a part of the game may ask for its own.
    bool hurry = false;               ///< The player skips or fast-forwards, or CFrameTimer::Skip announced a stall.
    bool verticalSync = false;        ///< Presenting waits already.
    bool loading = false;             ///< Another thread needs the time more.
};
std::uint32_t FrameSleep(const SPacing& pacing, std::uint32_t spent);
