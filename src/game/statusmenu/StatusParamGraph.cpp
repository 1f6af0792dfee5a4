#include "StatusParamGraph.h"

#include <cmath>

#include "GameTables.h"
#include "StatusMenuArt.h"
#include "charinfo/CharGrowth.h"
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

}  // namespace

void CStatusParamGraph::Show(const Values& values) {
    constexpr std::uint32_t GlideTime = 100;
    for (std::size_t n = 0; n < m_points.size(); ++n) {
        m_points[n].start = m_points[n].target;
        m_points[n].target = static_cast<float>(values[n]);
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

HRESULT CStatusParamGraph::Draw(CGsSprite& sprites, POINT corner, COLORREF colour) const {
    constexpr float Thickness = 2;
    const auto left = static_cast<float>(corner.x), top = static_cast<float>(corner.y);
    for (std::size_t n = 1; n < m_points.size(); ++n) {
        const float x = GetX(n - 1), y = GetY(n - 1);
        const float dx = GetX(n) - x, dy = GetY(n) - y;
        TRY(sprites.AddSpriteF(left + x, top + y, SGsRectF{0, 0, std::hypot(dx, dy), Thickness},
                               {.pivotY = Thickness / 2, .rotation = std::atan2(dy, dx)}, colour));
    }
    return S_OK;
}

CStatusParamGraph::Values GetMemberParams(const SCharGrowth& status) {
    return {status.attack1, status.attack2, status.defence1, status.defence2, status.amplifier};
}

std::int32_t FindHighestMemberParam() {
    const SGameTables& tables = TheGameTables();
    std::int32_t highest = 1;
    for (const auto& [key, character] : tables.charDefines.ByName()) {
        const CCharGrowthTable* const growth =
            character->charIndex < SCharDefineData::Heroines ? tables.charGrowths.Find(character->growthName) : nullptr;
        if (growth && !growth->empty()) {
            highest = std::max(highest, std::ranges::max(GetMemberParams(growth->back())));
        }
    }
    return highest;
}

HRESULT CStatusParamGraphWindowA::Create(const CVTexture& common, POINT corner, std::vector<COLORREF> colours) {
    m_corner = corner;
    m_colours = std::move(colours);
    m_graphs.assign(m_colours.size(), CStatusParamGraph(FindHighestMemberParam()));
    TRY(m_frame.SetSkin(GraphSkin(common)));
    m_frame.SetPosition(corner);
    m_frame.SetSize(Size);
    return S_OK;
}

void CStatusParamGraphWindowA::Update(std::uint32_t elapsed) {
    for (CStatusParamGraph& graph : m_graphs) {
        graph.Update(elapsed);
    }
}

HRESULT CStatusParamGraphWindowA::Draw(CGsSprite& sprites) {
    TRY(m_frame.Draw(TheGraphics));
    sprites.SetTexture(nullptr);
    TRY(sprites.SetBlend(GsBlendNormal));
    for (std::size_t n = 0; n < m_graphs.size(); ++n) {
        TRY(m_graphs[n].Draw(sprites, m_corner, m_colours[n]));
    }
    return sprites.FlushTo(TheGraphics);
}
