// The art of notices and questions: window frames, buttons, and the check box that switches a question off.
#pragma once

#include <array>
#include <cstdint>

#include "base/Result.h"
#include "userinterface/ButtonLook.h"
#include "windowcontrol/PolyWindow.h"

/// On the start-up job. Nothing happens when the art is there.
HRESULT MessageDialogInitialize();
/// On the main thread, after the job.
HRESULT MessageDialogUploadArt();
void MessageDialogReleaseArt();

inline constexpr SIZE DialogCheckBoxSize{223, 15};

/// A ground, which the opacity of windows holds for, and the lines around it.
std::array<SPolyWindowSkin, 2> DialogFrameSkins();
/// Its cells are the looks.
SPolyWindowSkin DialogButtonSkin();
/// Inside a scene.
void DialogDrawCheckBox(POINT at, bool checked, GsUIF::ButtonLook look, std::uint16_t alpha);
