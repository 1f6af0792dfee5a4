// Where windows stand on the desktop.
#pragma once

#include <cstdint>
#include <optional>

#include "base/Geometry.h"
#include "base/Result.h"

/// The corner at which something of this size stands in the middle of the rectangle. Inside the bounds, if there are
/// any; what is larger than them starts at their left and top edges.
POINT CenterInRect(SIZE size, const RECT& rect, const std::optional<RECT>& bounds = std::nullopt);

/// The part of a monitor's desktop that its bars leave free. Monitors have the numbers of their drawing adapters.
/// E_INVALIDARG beyond the last one.
HRESULT GetMonitorInfo(std::uint32_t monitor, RECT& workArea);
