// The values of a member as bars, which glide when they change.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

#include "CharaInfoWindow.h"
#include "directgraphics/GsSprite.h"
#include "windowcontrol/PolyWindow.h"

struct SCharGrowth;

class CStatusParamGraph {
public:
    static constexpr std::size_t PointCount = 5;
    static constexpr float Length = 90;  ///< Of the highest value.
    using Values = std::array<std::int32_t, PointCount>;

    /// A glide that still runs ends: the new one begins where it would have led.
    void Show(const Values& values, std::int32_t highest);
    void Update(std::uint32_t elapsed);
    float GetLength(std::size_t point) const { return m_points[point].current * Length; }

private:
    /// Shares of the highest value.
    struct SPoint {
        float start = 0, target = 0, current = 0;
    };
    std::array<SPoint, PointCount> m_points;
    std::uint32_t m_duration = 0, m_elapsed = 0;  // ms
};

/// A framed window with a member's values, and what a change would add or take.
class CStatusParamGraphWindowA {
public:
    static constexpr SIZE Size{287, 226};
    static constexpr COLORREF Better{0x80FF80}, Worse{0x8080FF};

    HRESULT Create(const CVTexture& common, POINT corner);
    /// The bars are measured by the highest value in the party.
    void Show(const StatusMenuMembers& party, const SCharGrowth& now, const SCharGrowth& changed);
    void Update(std::uint32_t elapsed);
    HRESULT Draw(CGsSprite& sprites);

private:
    HRESULT DrawBar(CGsSprite& sprites, std::size_t point) const;

    POINT m_corner;
    CPolyWindow m_frame;
    CStatusParamGraph m_now, m_changed;
};
