// What every 2D draw sets on the device beside its blend mode.
#pragma once

#include <optional>

#include "direct3d/Direct3D.h"

/// Added to screen coordinates: for the device a whole number is the centre of a pixel, for us it is its edge.
inline constexpr float GsPixelShift = -0.5f;

/// Clipping on; lighting, depth, culling and texture wrapping off.
void GsSetQuadStates(IDirect3DDevice9& device);
/// Makes the rectangle the viewport. Nobody resets it afterwards: the next CScene starts with the whole screen.
HRESULT GsSetClip(IDirect3DDevice9& device, const std::optional<RECT>& clip);
