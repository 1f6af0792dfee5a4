// Copies, fills and reads between images. Everything but plain memory belongs to the device's thread.
#pragma once

#include "direct3d/Image.h"

namespace direct3d {

/// A part of one level.
struct Place {
    Image& image;
    std::uint32_t level;
    RECT area;
};

bool HaveSameSize(const RECT& a, const RECT& b);
/// Between two images on the device; stretches when the areas differ in size.
void CopyOnDevice(GlContext& gl, const Place& source, const Place& destination, bool linear);
/// Converts to the format of the rows.
void ReadFromDevice(GlContext& gl, const Place& source, const PixelRows& rows);
/// Converts from the format of the rows.
void WriteToDevice(const Place& destination, const PixelRows& rows);
/// Between areas of the same size, wherever the images live, converting the format.
void CopyAnywhere(GlContext& gl, const Place& source, const Place& destination);
void FillOnDevice(GlContext& gl, const Place& place, D3DCOLOR color);
/// Clears the colour of the bound framebuffer inside the scissor.
void ClearBoundColor(D3DCOLOR color);

}  // namespace direct3d
