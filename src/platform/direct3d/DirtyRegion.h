// The areas of a picture that changed since they were last copied: a few rectangles, joined when there are too many.
#pragma once

#include <span>
#include <vector>

#include "base/Geometry.h"

namespace direct3d {

class DirtyRegion {
public:
    void Add(const RECT& area);
    void Clear() { m_areas.clear(); }
    bool IsEmpty() const { return m_areas.empty(); }
    std::span<const RECT> Areas() const { return m_areas; }

private:
    std::vector<RECT> m_areas;
};

}  // namespace direct3d
