#include "StatusParamGraph.h"

#include <cmath>

#include "StatusMenuArt.h"
#include "charinfo/CharInfo.h"
#include "directgraphics/Graphics.h"

namespace {

namespace Art = StatusMenuArt::Common;

/// Like a plain frame, but with gaps between the pieces, and with the ground in its upper border.
SPolyWindowSkin GraphSkin(const CTexture& common) {
    using PolyPartMode::Stretch;
    constexpr std::int32_t gap = 1;
    constexpr std::int32_t left = Art::Graph.left, right = Art::Graph.right - Art::GraphBorder;
    constexpr std::int32_t middle = left + Art::GraphBorder + gap;
    constexpr std::int32_t top = Art::Graph.top, bottom = Art::Graph.bottom - Art::GraphBorder;
    constexpr std::int32_t inside = top + Art::GraphTop + 3 * gap;
    SPolyWindowSkin skin;
    skin.borders = {Art::GraphBorder, Art::GraphTop, Art::GraphBorder, Art::GraphBorder};
    skin.centre = {Art::GraphCentre, Art::GraphCentre};
    skin.parts = {{{left, top},
                   {right, top},
                   {left, bottom},
                   {right, bottom},
                   {middle, top, Stretch},
                   {middle, bottom, Stretch},
                   {left, inside, Stretch},
                   {right, inside, Stretch},
                   {middle, inside, Stretch}}};
    skin.texture = &common;
    return skin;
}

CStatusParamGraph::Values GetParams(const SCharGrowth& status) {
    return {status.attack1, status.attack2, status.defence1, status.defence2, status.amplifier};
}

}  // namespace

void CStatusParamGraph::Show(const Values& values, std::int32_t highest) {
    constexpr std::uint32_t GlideTime = 100;
    for (std::size_t n = 0; n < m_points.size(); ++n) {
        m_points[n].start = m_points[n].target;
        m_points[n].target = static_cast<float>(values[n]) / static_cast<float>(highest);
    }
    m_duration = GlideTime;
    m_elapsed = 0;
}

void CStatusParamGraph::Update(std::uint32_t elapsed) {
    if (m_duration == 0) {
        return;
    }
    m_elapsed = std::min(m_elapsed + elapsed, m_duration);
    const float part = static_cast<float>(m_elapsed) / static_cast<float>(m_duration);
    for (SPoint& point : m_points) {
        point.current = std::lerp(point.start, point.target, part);
    }
    m_duration = m_elapsed == m_duration ? 0 : m_duration;
}

void CStatusParamGraphWindowA::Show(const StatusMenuMembers& party, const SCharGrowth& now,
                                    const SCharGrowth& changed) {
    const CStatusParamGraph::Values before = GetParams(now), after = GetParams(changed);
    std::int32_t highest = std::max({1, std::ranges::max(before), std::ranges::max(after)});
    for (const SStatusMenuMember& member : party) {
        if (member.character) {
            highest = std::max(highest, std::ranges::max(GetParams(member.character->status)));
        }
    }
    m_now.Show(before, highest);
    m_changed.Show(after, highest);
}

HRESULT CStatusParamGraphWindowA::Create(const CVTexture& common, POINT corner) {
    m_corner = corner;
    TRY(m_frame.SetSkin(GraphSkin(common)));
    m_frame.SetPosition(corner);
    m_frame.SetSize(Size);
    return S_OK;
}

void CStatusParamGraphWindowA::Update(std::uint32_t elapsed) {
    m_now.Update(elapsed);
    m_changed.Update(elapsed);
}

HRESULT CStatusParamGraphWindowA::DrawBar(CGsSprite& sprites, std::size_t point) const {
    constexpr POINT First{190, 18};
    constexpr float Distance = 34, Thickness = 7;
    constexpr COLORREF Color = COLORREF::Rgb(0xFF, 0xC0, 0x60);
    const float now = m_now.GetLength(point), changed = m_changed.GetLength(point), common = std::min(now, changed);
    const auto x = static_cast<float>(m_corner.x + First.x);
    const float y = static_cast<float>(m_corner.y + First.y) + Distance * static_cast<float>(point);
    TRY(sprites.AddQuadF(x, y, common, Thickness, SGsRectF{}, Color));
    return sprites.AddQuadF(x + common, y, std::abs(changed - now), Thickness, SGsRectF{},
                            changed > now ? Better : Worse);
}

HRESULT CStatusParamGraphWindowA::Draw(CGsSprite& sprites) {
    TRY(m_frame.Draw(TheGraphics));
    sprites.SetTexture(nullptr);
    TRY(sprites.SetBlend(GsBlendNormal));
    for (std::size_t point = 0; point < CStatusParamGraph::PointCount; ++point) {
        TRY(DrawBar(sprites, point));
    }
    return sprites.FlushTo(TheGraphics);
}
