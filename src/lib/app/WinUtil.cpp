#include "app/WinUtil.h"

#include <algorithm>

#include "app/Log.h"
#include "window/GameWindow.h"

namespace {

std::int32_t MoveInside(std::int32_t start, std::int32_t length, std::int32_t low, std::int32_t high) {
    return std::max(low, std::min(start, high - length));
}

}  // namespace

POINT CenterInRect(SIZE size, const RECT& rect, const std::optional<RECT>& bounds) {
    POINT corner{rect.left + (rect.Width() - size.cx) / 2, rect.top + (rect.Height() - size.cy) / 2};
    if (bounds) {
        corner.x = MoveInside(corner.x, size.cx, bounds->left, bounds->right);
        corner.y = MoveInside(corner.y, size.cy, bounds->top, bounds->bottom);
    }
    return corner;
}

HRESULT GetMonitorInfo(std::uint32_t monitor, RECT& workArea) {
    const std::optional<RECT> area = GetMonitorWorkArea(monitor);
    if (!area) {
        return LogFail(E_INVALIDARG);
    }
    workArea = *area;
    return S_OK;
}
