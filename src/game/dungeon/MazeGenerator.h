// Rooms and corridors of a random floor. The floor is cut into areas, alternately in both directions. Each area has one
// room inside, and corridors run to the lines between the areas and along them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "DungeonDraws.h"
#include "base/Geometry.h"

class MazeGenerator {
public:
    /// Cells of a side. Areas are cut only from 14 on.
    MazeGenerator(const CDraws& draws, std::int32_t size) : m_draws(draws), m_size(size) {}

    /// Returns the rooms and corridors: all cells without a wall.
    std::vector<RECT> Generate();

private:
    enum class Beyond { Below, Right };
    /// The lines x1 and y1 belong to it, too: neighbours share the line between them.
    struct Area {
        std::int32_t x0, y0, x1, y1;
        bool noSplitY = false;
        bool noSplitX = false;
        RECT room{};
    };
    struct Link {
        Beyond beyond;
        std::size_t near;
        std::size_t far;
    };

    void SplitArea(std::size_t near);
    void AddLink(Beyond beyond, std::size_t near, std::size_t far);
    void MakeRooms();
    void AddExtraLinks();
    void AddExtraLink(Beyond beyond, std::size_t near, std::size_t far);
    void DigLink(const Link& link, std::vector<RECT>& open);

    const CDraws& m_draws;
    std::int32_t m_size;
    std::vector<Area> m_areas;
    std::vector<Link> m_links;
};
