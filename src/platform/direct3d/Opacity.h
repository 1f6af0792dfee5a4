// What a flat draw's opacity says about the cheapest way to draw it.
#pragma once

#include "direct3d/DeviceState.h"
#include "direct3d/Image.h"

namespace direct3d {

/// The vertices of one draw, as callers hand them over.
struct VertexView {
    const std::byte* first;
    std::uint32_t count;
    std::uint32_t stride;
};

/// Nothing would be seen: faded-out figures and open curtains are drawn in every frame.
bool IsInvisible(const DeviceState& state, const VertexView& vertices);

/// An upright picture that fills much of the viewport and lets nothing through: blending and testing change nothing.
bool ReplacesMuch(const DeviceState& state, const VertexView& vertices, Image& picture);

}  // namespace direct3d
