// For commands that wait for the player without a text: an icon says so, and the system buttons work.
#pragma once

#include "AdvWork.h"

void BeginIconWait(CTWork_Adventure& adventure);
/// In every frame; see CTWork_Adventure::CheckSystemInput.
HRESULT CheckIconWait(CTWork_Adventure& adventure, bool& taken);
void EndIconWait(CTWork_Adventure& adventure);
