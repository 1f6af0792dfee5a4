// The pictures of keys in the control guide's image.
#pragma once

#include <cstdint>
#include <span>

#include "base/Geometry.h"

struct SControlGuideIcon {
    std::uint32_t key;  ///< Virtual-key code.
    POINT source;
    SIZE size;
    std::int32_t y;  ///< Above the line of text.
};

std::span<const SControlGuideIcon> ControlGuideIcons();
/// Null for a key without a picture.
const SControlGuideIcon* ControlGuideFindIcon(std::uint32_t key);
/// Of the first key that the player has given the action, a bit of namespace Button; null when there is none. While a
/// pad is in his hands, of its button.
const SControlGuideIcon* ControlGuideFindActionIcon(std::uint64_t action);
