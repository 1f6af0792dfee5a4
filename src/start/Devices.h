// Last stage of start-up: the input and drawing devices, and the services that need them.
#pragma once

#include "BootSetting.h"
#include "Program.h"
#include "base/Result.h"

HRESULT AppStartDevices(SProgram& program, const SBootSetting& setting, bool adapterChanged);
