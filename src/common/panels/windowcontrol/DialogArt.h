// The art of notices and questions: window frames, buttons, and the check box that switches a question off.
#pragma once

#include <array>
#include <cstdint>

#include "base/Result.h"
#include "userinterface/ButtonLook.h"
#include "windowcontrol/PolyWindow.h"

/// Loads the art, on the start-up job, unless it is there already.
HRESULT MessageDialogInitialize();
/// On the main thread, after the job.
HRESULT MessageDialogUploadArt();
void MessageDialogReleaseArt();

inline constexpr SIZE DialogCheckBoxSize{223, 15};

/// The ground, to which the player's setting for the opacity of windows applies, and the lines around it.
std::array<SPolyWindowSkin, 2> DialogFrameSkins();
/// Its cells have the order of GsUIF::ButtonLook.
SPolyWindowSkin DialogButtonSkin();
/// Inside a scene.
void DialogDrawCheckBox(POINT at, bool checked, GsUIF::ButtonLook look, std::uint16_t alpha);
