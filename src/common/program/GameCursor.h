// The game's own pictures for the window: they are needed before any data file is open.
#pragma once

#include <cstdint>

#include "window/GameWindow.h"

/// The choice of the settings that stands for the game's own cursor; all others are the system's arrow.
inline constexpr std::uint32_t GameCursorShape = 1;

WindowImage GetGameCursor();
WindowImage GetGameIcon();
