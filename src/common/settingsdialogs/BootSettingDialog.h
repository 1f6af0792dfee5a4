// The start-up dialog: the player chooses how the game is shown.
#pragma once

#include "BootSetting.h"

/// Finds the devices and settles with which choice the game starts. Where the player has turned the dialog off, or
/// there is no screen to show it on, that is the last choice. `centre` receives the point of the desktop around which
/// the game's window is to open: the dialog's middle, else that of the last game's window. False when the game can't or
/// shall not start.
bool BootSettingDialogRun(const IDirect3D9& direct3D, SBootMode& setting, CDeviceInfoList& devices, POINT& centre);
