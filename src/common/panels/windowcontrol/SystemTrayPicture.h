// The picture that the system buttons and the notice of automatic saves are cut from; see SystemTrayArt.h.
#pragma once

#include "pictures/ScreenPicture.h"

extern CScreenPicture TheSystemTrayPicture;

/// Once, before the first tray or notice.
HRESULT SystemTrayLoadArt();
/// At shutdown.
void SystemTrayReleaseArt();

// The video memory can be given up while neither is shown.
HRESULT SystemTrayTempRelease();
HRESULT SystemTrayTempRestore();
