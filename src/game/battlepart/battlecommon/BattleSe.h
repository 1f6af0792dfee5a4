// Sounds of battles, beside those of SystemSe.
#pragma once

#include "soundcontrol/StaticSe.h"

namespace BattleSe {
inline constexpr std::uint32_t CharacterChanged = 3, Swells = 4, Refused = 5, Appears = 6;
inline constexpr std::uint32_t ExtraDrops = 14, LevelUp = 17, WeaponChanged = 18;
inline constexpr std::uint32_t Won = 21, Lost = 22, Strikes = 24;
}  // namespace BattleSe
