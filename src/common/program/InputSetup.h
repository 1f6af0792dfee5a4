// The player's controllers as the settings want them. Main thread only.
#pragma once

#include <cstdint>

#include "base/Result.h"
#include "user/PadVibration.h"

/// At start-up: finds the joysticks and gives keys, joysticks and pad their buttons.
HRESULT AppStartInput();
/// Lets go of the joysticks and of every assignment.
void AppResetInput();
/// After the key assignment changed: keys and buttons that were taken out stop working.
void AppApplyKeyAssign();
/// After the settings of controllers or their vibration changed.
void AppApplyPadSettings();

/// The game's one request for vibration.
extern CPadVibration ThePadVibration;

// For the frame: the pad before the input is read, its buttons after that, and the motors at the end.
void AppUpdatePad(std::uint32_t elapsed, bool activated);
void AppAddPadButtons();
/// Whether the player's latest press came from a pad or joystick, with which he can't answer native dialogs.
bool AppIsControllerInHand();
bool AppIsPadInHand();  ///< The same for the pad alone, whose buttons have icons.
void AppUpdateVibration(std::uint32_t elapsed);
