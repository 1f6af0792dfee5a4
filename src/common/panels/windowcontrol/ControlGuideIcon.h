// The pictures of keys in the control guide's image.
#pragma once

#include <cstdint>
#include <span>

#include "base/Geometry.h"

struct SControlGuideIcon {
    std::uint32_t key;  ///< Virtual-key code.
    POINT source;
    SIZE size;
    std::int32_t y;  ///< Of the upper edge, from the line on which text stands; negative is above it.
};

std::span<const SControlGuideIcon> ControlGuideIcons();
/// Null for a key without a picture.
const SControlGuideIcon* ControlGuideFindIcon(std::uint32_t key);
/// Of the first key that the player has given the action, a bit of namespace Button; null when there is none. While he
/// uses a pad, of its button, if that has a picture.
const SControlGuideIcon* ControlGuideFindActionIcon(std::uint64_t action);
