// The values of a member as a line, which glides when they change.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

#include "directgraphics/GsSprite.h"
#include "windowcontrol/PolyWindow.h"

struct SCharGrowth;

class CStatusParamGraph {
public:
    static constexpr std::size_t PointCount = 5;
    static constexpr float Base = 190, Length = 90;  ///< Where 0 lies, and how far the maximum is from it.
    using Values = std::array<std::int32_t, PointCount>;

    static constexpr float GetY(std::size_t point) { return 21.5f + 34 * static_cast<float>(point); }

    explicit CStatusParamGraph(std::int32_t maximum) : m_maximum(static_cast<float>(maximum)) {}
    /// A glide that still runs ends: the new one begins where it would have led.
    void Show(const Values& values);
    void Update(std::uint32_t elapsed);
    /// Values beyond the maximum lie on it.
    float GetX(std::size_t point) const { return Base + std::min(m_points[point].current / m_maximum, 1.0f) * Length; }
    /// The batch has no texture.
    HRESULT Draw(CGsSprite& sprites, POINT corner, COLORREF colour) const;

private:
    struct SPoint {
        float start = 0, target = 0, current = 0;
    };
    float m_maximum;
    std::array<SPoint, PointCount> m_points;
    std::uint32_t m_duration = 0, m_elapsed = 0;  // ms
};

/// Attack, defence and amplifier.
CStatusParamGraph::Values GetMemberParams(const SCharGrowth& status);
/// The highest of them that a heroine grows up to.
std::int32_t FindHighestMemberParam();

/// A framed window with several of them.
class CStatusParamGraphWindowA {
public:
    static constexpr SIZE Size{287, 226};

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
