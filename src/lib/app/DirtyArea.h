#pragma once

#include <cstddef>
#include <vector>

#include "base/Geometry.h"

/// The changed part of a picture, as a few rectangles that don't overlap. Once there are as many as it was made for,
/// but at least two, the whole picture counts as changed.
class CDirtyArea {
public:
    explicit CDirtyArea(std::size_t maxRects = 0) : m_maxRects(maxRects) {}

    /// Everything counts as changed then. False for a negative size.
    bool SetSize(SIZE size);
    /// Nothing counts as changed then.
    void Reset();
    void AddRect(const RECT& rect);
    void AddWhole();

    bool IsWhole() const { return m_whole; }
    bool IsEmpty() const { return !m_whole && m_rects.empty(); }
    /// From top to bottom; empty when the whole picture is changed.
    const std::vector<RECT>& GetRects() const { return m_rects; }
    const RECT& GetBounds() const { return m_bounds; }
    SIZE GetSize() const { return m_size; }

private:
    void Merge(RECT rect);
    void Insert(const RECT& rect);
    void Coalesce();

    std::size_t m_maxRects;
    SIZE m_size;
    std::vector<RECT> m_rects;
    RECT m_bounds;
    bool m_whole = false;
};
