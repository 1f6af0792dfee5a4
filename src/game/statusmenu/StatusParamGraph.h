// The values of a member as a line, which glides when they change.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "directgraphics/GsSprite.h"
#include "windowcontrol/PolyWindow.h"

struct SCharGrowth;

class CStatusParamGraph {
public:
    static constexpr std::size_t PointCount = 9;
    static constexpr float Base = 5, Length = 276,
                           Maximum = 9999;  ///< Where 0 lies, and how far the maximum is from it.
    using Values = std::array<std::int32_t, PointCount>;

    static constexpr float GetY(std::size_t point) { return 41.5f + 34 * static_cast<float>(point); }

    /// A glide that still runs ends: the new one begins where it would have led.
    void Show(const Values& values);
    void Update(std::uint32_t elapsed);
    float GetX(std::size_t point) const { return Base + m_points[point].current / Maximum * Length; }
    /// Values beyond the maximum lie outside. The batch has no texture.
    HRESULT Draw(CGsSprite& sprites, POINT corner, COLORREF colour) const;

private:
    struct SPoint {
        float start = 0, target = 0, current = 0;
    };
    std::array<SPoint, PointCount> m_points;
    std::uint32_t m_duration = 0, m_elapsed = 0;  // ms
};

/// Attack and defence; the other places are still free.
CStatusParamGraph::Values GetMemberParams(const SCharGrowth& status);

/// A framed window with several of them.
class CStatusParamGraphWindowA {
public:
    static constexpr SIZE Size{287, 361};

    HRESULT Create(const CVTexture& common, POINT corner, std::vector<COLORREF> colours);
    void Show(std::size_t graph, const CStatusParamGraph::Values& values) { m_graphs[graph].Show(values); }
    void Update(std::uint32_t elapsed);
    HRESULT Draw(CGsSprite& sprites);

private:
    POINT m_corner;
    CPolyWindow m_frame;
    std::vector<COLORREF> m_colours;
    std::vector<CStatusParamGraph> m_graphs;
};
