#pragma once

#include <cstdint>

#include "base/Geometry.h"

/// Where a window of a menu is and how clear.
struct SGcWindowLayout {
    POINT position;
    SIZE size;
    std::int32_t opacity = 0;
    bool operator==(const SGcWindowLayout&) const = default;
};

/// Moves, resizes and fades a window to its next place in a fixed time.
class CGcWindowMotion {
public:
    /// 1 to 30000 ms; what lies outside becomes the nearest of the two.
    void SetMoveTime(std::uint32_t milliseconds);

    /// Starts a move. One that is still running ends first.
    void MoveTo(const SGcWindowLayout& target);
    // At once; every move ends.
    void SetPosition(POINT position);
    void SetSize(SIZE size);
    void SetOpacity(std::uint32_t opacity);

    /// Whether the layout may have changed.
    bool Update(std::uint32_t elapsed);
    bool IsMoving() const { return m_elapsed < m_duration; }
    SGcWindowLayout GetLayout() const;

private:
    void Finish();

    SGcWindowLayout m_start;
    SGcWindowLayout m_target;
    std::uint32_t m_moveTime = 100;
    std::uint32_t m_duration = 0;  ///< Of the running move.
    std::uint32_t m_elapsed = 0;
};
