// Last stage of start-up: the input and drawing devices, and the services that need them.
#pragma once

#include "Program.h"
#include "base/Result.h"
#include "systemoption/BootSetting.h"

HRESULT AppStartDevices(SProgram& program, const SBootSetting& setting, bool adapterChanged);
