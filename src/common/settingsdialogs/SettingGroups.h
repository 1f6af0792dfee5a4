// Which settings belong to which page of the environment settings. Those of the start-up dialog, and what the program
// remembers by itself, belong to none.
#pragma once

#include <span>

#include "systemoption/SystemInf.h"

/// The numbers of the pages. The settings file remembers the last page by its number.
namespace SettingPageId {
inline constexpr std::int32_t Sound = 1, Text = 2, Other = 3, Keyboard = 5, Confirmation = 6, Mouse = 7;
inline constexpr std::int32_t Characters = 10, Screen = 11, Controller = 14, Joystick = 15, Pad = 16;
inline constexpr std::int32_t JoystickAnalog = 17, PadAnalog = 18, Keys = 19, JoystickKeys = 20, PadKeys = 21;
}  // namespace SettingPageId

struct SSettingGroup {
    std::int32_t page;  ///< -1 where no page shows them: only a reset of everything reaches them.
    std::span<const Setting> settings;
};
std::span<const SSettingGroup> SettingGroups();

/// What is heard while the sound page is used.
inline constexpr Setting HeardSettings[] = {Setting::SoundSwitches, Setting::Volumes};
