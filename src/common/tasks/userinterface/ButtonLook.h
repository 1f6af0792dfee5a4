// Which look a button has, for screens that draw their buttons themselves.
#pragma once

#include <optional>

#include "userinterface/UIFItem.h"

namespace GsUIF {

enum class ButtonLook : std::uint8_t { Normal, Focused, Pressed };

/// How a button looks after what it told its parent. Nothing for events that leave it as it is.
std::optional<ButtonLook> ButtonLookAfter(ItemEvent event);

}  // namespace GsUIF
