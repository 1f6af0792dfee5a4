#include "direct3d/DirtyRegion.h"

#include <algorithm>
#include <cstdint>

namespace direct3d {

namespace {

constexpr std::size_t MostAreas = 8;

std::int64_t Size(const RECT& area) {
    return std::int64_t{area.Width()} * area.Height();
}

}  // namespace

void DirtyRegion::Add(const RECT& area) {
    if (area.IsEmpty()) {
        return;
    }
    // Joined where that costs nothing, as with a line of glyphs or an area that lies in another.
    const auto growth = [&](const RECT& other) { return Size(RectUnion(area, other)) - Size(other) - Size(area); };
    const auto nearest = std::ranges::min_element(m_areas, {}, growth);
    if (nearest == m_areas.end() || (growth(*nearest) > 0 && m_areas.size() < MostAreas)) {
        m_areas.push_back(area);
        return;
    }
    *nearest = RectUnion(*nearest, area);
}

}  // namespace direct3d
