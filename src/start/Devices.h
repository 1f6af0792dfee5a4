// The input and drawing devices and the services that need them: last stage of start-up, first of the end.
#pragma once

#include "BootSetting.h"
#include "Program.h"
#include "base/Result.h"

HRESULT AppStartDevices(SProgram& program, const SBootMode& setting, bool adapterChanged);
/// In reverse order, and saves the settings on the way. There must be a window.
void AppStopDevices(SProgram& program);
