// From SDL's keys and mouse buttons to virtual-key codes.
#pragma once

#include <SDL_keyboard.h>

#include <cstdint>

/// 0 for a key without a code. Digits, and characters without a code of their own, follow the key's place, everything
/// else the layout.
std::uint8_t VirtualKeyFromSdl(const SDL_Keysym& key);

/// VK_LBUTTON, VK_RBUTTON, VK_MBUTTON or one of the two side buttons; 0 for others.
std::uint8_t VirtualKeyFromSdlButton(std::uint8_t button);
