// Keys that a dialog receives, as the game names them.
#pragma once

#include <cstdint>

typedef struct _GdkEventKey GdkEventKey;

/// A virtual-key code; 0 for a key without one.
std::uint8_t VirtualKeyFromGdk(const GdkEventKey& event);
