#include "MazeGenerator.h"

#include <algorithm>

namespace {

constexpr std::int32_t WholeArea = 12;  ///< An area of this length or less isn't cut.
constexpr std::int32_t LeastPart = 6;

/// A straight corridor with both its ends.
RECT Corridor(std::int32_t xa, std::int32_t ya, std::int32_t xb, std::int32_t yb) {
    return {std::min(xa, xb), std::min(ya, yb), std::max(xa, xb) + 1, std::max(ya, yb) + 1};
}

}  // namespace

std::vector<RECT> MazeGenerator::Generate() {
    if (m_size - 1 <= WholeArea) {
        return {{1, 1, m_size - 1, m_size - 1}};
    }
    m_areas = {{0, 0, m_size - 1, m_size - 1}};
    SplitArea(0);
    MakeRooms();
    AddExtraLinks();
    std::vector<RECT> open;
    for (const Area& area : m_areas) {
        open.push_back(area.room);
    }
    for (const Link& link : m_links) {
        DigLink(link, open);
    }
    return open;
}

void MazeGenerator::SplitArea(std::size_t near) {
    while (true) {
        Area& area = m_areas[near];
        area.noSplitX = area.noSplitX || area.x1 - area.x0 <= WholeArea;
        area.noSplitY = area.noSplitY || area.y1 - area.y0 <= WholeArea;
        if (area.noSplitX && area.noSplitY) {
            return;
        }
        Area rest = area;
        const Beyond beyond = area.noSplitY ? Beyond::Right : Beyond::Below;
        if (beyond == Beyond::Below) {
            area.y1 = rest.y0 = RandRange(m_draws, area.y0 + LeastPart, area.y1 - LeastPart);
        } else {
            area.x1 = rest.x0 = RandRange(m_draws, area.x0 + LeastPart, area.x1 - LeastPart);
        }
        // The next cut goes the other way.
        area.noSplitY = rest.noSplitY = beyond == Beyond::Below;
        area.noSplitX = rest.noSplitX = beyond == Beyond::Right;
        const std::size_t far = m_areas.size();
        m_areas.push_back(rest);
        AddLink(beyond, near, far);
        SplitArea(near);
        near = far;
    }
}

void MazeGenerator::AddLink(Beyond beyond, std::size_t near, std::size_t far) {
    Link added{beyond, near, far};
    const auto old =
        std::ranges::find_if(m_links, [&](const Link& link) { return link.near == near && link.beyond == beyond; });
    if (old != m_links.end()) {
        // What lay beyond the whole area now lies beyond its far part.
        const Area& part = m_areas[far];
        const Area& next = m_areas[old->far];
        if (beyond == Beyond::Right ? part.x1 == next.x0 : part.y1 == next.y0) {
            added = {beyond, far, old->far};
            old->far = far;
        }
    }
    m_links.push_back(added);
}

void MazeGenerator::MakeRooms() {
    for (Area& area : m_areas) {
        const std::int32_t width = RandRange(m_draws, 2, area.x1 - area.x0 - 3);
        const std::int32_t height = RandRange(m_draws, 2, area.y1 - area.y0 - 3);
        const std::int32_t x = RandRange(m_draws, area.x0 + 2, area.x1 - width - 1);
        const std::int32_t y = RandRange(m_draws, area.y0 + 2, area.y1 - height - 1);
        area.room = {x, y, x + width + 1, y + height + 1};
    }
}

/// Loops: wherever two areas touch, there may be another corridor.
void MazeGenerator::AddExtraLinks() {
    const auto side = static_cast<std::size_t>(m_size);
    std::vector<std::size_t> areaAt(side * side);
    for (std::size_t i = 0; i < m_areas.size(); ++i) {
        const Area& area = m_areas[i];
        for (std::int32_t x = area.x0; x < area.x1; ++x) {
            std::fill_n(areaAt.begin() + x * m_size + area.y0, area.y1 - area.y0, i);
        }
    }
    for (std::size_t x = 0; x + 2 < side; ++x) {
        for (std::size_t y = 0; y + 2 < side; ++y) {
            const std::size_t here = areaAt[x * side + y];
            AddExtraLink(Beyond::Below, here, areaAt[x * side + y + 1]);
            AddExtraLink(Beyond::Right, here, areaAt[(x + 1) * side + y]);
        }
    }
}

void MazeGenerator::AddExtraLink(Beyond beyond, std::size_t near, std::size_t far) {
    constexpr int OneIn = 32;
    if (near == far || RandRange(m_draws, 0, OneIn) != 0) {
        return;
    }
    const bool areLinked = std::ranges::any_of(m_links, [&](const Link& link) {
        return (link.near == near && link.far == far) || (link.near == far && link.far == near);
    });
    if (!areLinked) {
        AddLink(beyond, near, far);
    }
}

/// From both rooms to the line between them, and along it. Corridors leave a room between its corners.
void MazeGenerator::DigLink(const Link& link, std::vector<RECT>& open) {
    const Area& near = m_areas[link.near];
    const Area& far = m_areas[link.far];
    if (link.beyond == Beyond::Below) {
        const std::int32_t from = RandRange(m_draws, near.room.left + 1, near.room.right - 1);
        const std::int32_t to = RandRange(m_draws, far.room.left + 1, far.room.right - 1);
        open.push_back(Corridor(from, near.y1, to, far.y0));
        open.push_back(Corridor(from, near.room.bottom - 1, from, near.y1));
        open.push_back(Corridor(to, far.room.top, to, far.y0));
    } else {
        const std::int32_t from = RandRange(m_draws, near.room.top + 1, near.room.bottom - 1);
        const std::int32_t to = RandRange(m_draws, far.room.top + 1, far.room.bottom - 1);
        open.push_back(Corridor(near.x1, from, far.x0, to));
        open.push_back(Corridor(near.room.right - 1, from, near.x1, from));
        open.push_back(Corridor(far.room.left, to, far.x0, to));
    }
}
