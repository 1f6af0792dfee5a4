// What the pages of the environment settings share: copies that they edit, and the devices that they try out.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "SettingLPDialog.h"
#include "dx/JoyStick.h"
#include "systemoption/AnalogKeySetting.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"

/// What a page of keys or analog inputs is about; the numbers are those of the controller setting.
enum class SettingDevice : std::uint8_t {
    Keyboard = CSystemInf::NoController,
    Joystick = CSystemInf::JoystickController,
    Pad = CSystemInf::PadController,
};

struct SSettingWork {
    CSystemInf settings;
    KeyAssignPages keys;
    CAnalogKeySettingPack analog;
    bool preGame = false;  ///< There is neither a window nor sound yet.
    bool changed = false;

    /// For what the pages try out and read. The game has objects of its own for the same joysticks, with the same
    /// numbers. Where there is no joystick, the object is closed.
    std::array<CJoyStick, CDI::MaxDevices> joysticks;
    std::vector<std::u16string> joystickNames;  ///< As lists show them.

    CSettingLPDialog* dialog = nullptr;
};
