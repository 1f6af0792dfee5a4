#pragma once

#include <cstdint>
#include <string_view>

/// The code in the game's tables of a playable character, 0 to 3. Empty, with a line in the log, for any other number.
std::u16string_view GameGetCharacterCode(std::uint32_t slot);
