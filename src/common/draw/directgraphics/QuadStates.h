// What every 2D draw sets on the device beside its blend mode.
#pragma once

#include <optional>

#include "direct3d/Direct3D.h"

/// Screen pixels lie half a pixel off the device's.
inline constexpr float GsPixelShift = -0.5f;

/// Clipping on; lighting, depth, culling and texture wrapping off.
void GsSetQuadStates(IDirect3DDevice9& device);
/// Makes the rectangle the viewport, which nobody takes back: a group of drawing starts from the default states.
HRESULT GsSetClip(IDirect3DDevice9& device, const std::optional<RECT>& clip);
