// The start-up dialog: the player chooses how the game is shown.
#pragma once

#include "BootSetting.h"

/// Finds the devices and settles with which choice the game starts. A player who turned the dialog off, and one without
/// a screen, keeps the last choice. `centre` receives the middle of the place on the desktop where it was made. False
/// when the game can't or shall not start.
bool BootSettingDialogRun(const IDirect3D9& direct3D, SBootMode& setting, CDeviceInfoList& devices, POINT& centre);
