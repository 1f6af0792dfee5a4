// The short sounds of menus and dialogs. They are decoded at start-up, so that a click sounds at once.
#pragma once

#include <cstdint>

inline constexpr std::uint32_t SystemSeCount = 29;

/// Sounds that many screens share.
namespace SystemSe {
inline constexpr std::uint32_t FocusMoved = 0, Decide = 1, Cancel = 2, DialogOpens = 3, ScreenCloses = 4;
inline constexpr std::uint32_t Saved = 15, Load = 16;
}  // namespace SystemSe

/// False for an unknown number.
bool PlaySystemSe(std::uint32_t number);
/// When an item gets the focus. Nothing is heard when it wasn't the player who moved it.
void PlayFocusSe();

void StaticSeLoad();
void StaticSeRelease();
bool StaticSePlay(std::uint32_t number, bool stopOthers);
void StaticSeStop(std::int32_t number);  ///< -1 stops all.
