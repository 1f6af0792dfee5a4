#include "windowcontrol/PolyWindow.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/QuadStates.h"
#include "window/GameWindow.h"

namespace {

constexpr float Depth = 0.5f;

enum Band : std::uint8_t { First, Centre, Last };

struct PartPlace {
    Band column, row;
};
constexpr std::array<PartPlace, std::tuple_size_v<PolyWindowParts>> PartPlaces{{{First, First},
                                                                                {Last, First},
                                                                                {First, Last},
                                                                                {Last, Last},
                                                                                {Centre, First},
                                                                                {Centre, Last},
                                                                                {First, Centre},
                                                                                {Last, Centre},
                                                                                {Centre, Centre}}};

/// One direction of a part: how its image fills its band.
struct PartAxis {
    static constexpr std::int32_t ModeMask = 3;
    static constexpr std::int32_t DownShift = 4;

    std::int32_t mode;  ///< One of the modes across.
    Band band;
    std::int32_t bandStart;
    std::int32_t bandSize;
    std::int32_t imageStart;
    std::int32_t imageSize;

    struct Tile {
        float start, end;
        float imageStart, imageEnd;
    };

    std::size_t CountTiles() const {
        if (bandSize <= 0 || imageSize <= 0 || mode == PolyPartMode::NoneAcross) {
            return 0;
        }
        return mode == PolyPartMode::RepeatAcross ? (std::size_t(bandSize) + std::size_t(imageSize) - 1) / imageSize
                                                  : 1;
    }

    Tile GetTile(std::size_t n) const {
        if (mode == PolyPartMode::StretchAcross) {
            return MakeTile(0, bandSize, 0, imageSize);
        }
        const std::int32_t start = static_cast<std::int32_t>(n) * imageSize;
        const std::int32_t size = std::min(imageSize, bandSize - start);
        // A cut border keeps the edge of the art at the edge of the window.
        return MakeTile(start, size, band == Last ? imageSize - size : 0, size);
    }

private:
    Tile MakeTile(std::int32_t start, std::int32_t size, std::int32_t image, std::int32_t imagePart) const {
        const auto sum = [](std::int32_t a, std::int32_t b) { return static_cast<float>(a) + static_cast<float>(b); };
        return {sum(bandStart, start), sum(bandStart, start + size), sum(imageStart, image),
                sum(imageStart, image + imagePart)};
    }
};

struct PartAxes {
    PartAxis across, down;

    std::size_t CountTiles() const { return across.CountTiles() * down.CountTiles(); }
};

std::int32_t BandStart(const std::array<std::int32_t, 3>& bands, Band band) {
    return band == First ? 0 : band == Centre ? bands[First] : bands[First] + bands[Centre];
}

/// Measured from the frame's corner.
PartAxes GetPartAxes(const SPolyWindowSkin& skin, std::size_t part, const SPolyWindowBands& bands, POINT cell) {
    const auto& [x, y, mode] = skin.parts[part];
    const auto& [column, row] = PartPlaces[part];
    const std::int32_t widths[] = {skin.borders.left, skin.centre.cx, skin.borders.right};
    const std::int32_t heights[] = {skin.borders.top, skin.centre.cy, skin.borders.bottom};
    return {{mode & PartAxis::ModeMask, column, BandStart(bands.columns, column), bands.columns[column], x + cell.x,
             widths[column]},
            {mode >> PartAxis::DownShift & PartAxis::ModeMask, row, BandStart(bands.rows, row), bands.rows[row],
             y + cell.y, heights[row]}};
}

std::array<std::int32_t, 3> Split(std::int32_t size, std::int32_t first, std::int32_t last) {
    if (size < first + last) {
        return {size / 2, 0, size - size / 2};
    }
    return {first, size - first - last, last};
}

bool IsUsable(const SPolyWindowSkin& skin) {
    const RECT& borders = skin.borders;
    const std::int32_t sizes[] = {borders.left,   borders.top,    borders.right,
                                  borders.bottom, skin.centre.cx, skin.centre.cy};
    const auto sumFits = [](std::int64_t a, std::int64_t b, std::int64_t c) {
        return a + b + c <= std::numeric_limits<std::int32_t>::max();
    };
    return skin.texture && std::ranges::none_of(sizes, [](std::int32_t size) { return size < 0; }) &&
           std::ranges::none_of(skin.parts, [](const SPolyWindowPart& part) { return part.x < 0 || part.y < 0; }) &&
           sumFits(borders.left, borders.right, skin.centre.cx) && sumFits(borders.top, borders.bottom, skin.centre.cy);
}

void ResolveLimits(SPolyWindowSkin& skin) {
    const auto resolve = [](std::int32_t& least, std::int32_t& most, std::int32_t natural, std::int32_t screen) {
        least = least < 0 ? natural : least;
        most = most < 0 ? std::max(least, screen) : most;
    };
    resolve(skin.minSize.cx, skin.maxSize.cx, skin.borders.left + skin.borders.right + skin.centre.cx,
            GameWindow::ClientWidth);
    resolve(skin.minSize.cy, skin.maxSize.cy, skin.borders.top + skin.borders.bottom + skin.centre.cy,
            GameWindow::ClientHeight);
}

}  // namespace

SPolyWindowSkin PolyWindowCutFrame(POINT corner, SIZE border, SIZE centre, const CTexture* texture) {
    using PolyPartMode::Stretch;
    const std::int32_t left = corner.x, middle = left + border.cx, right = middle + centre.cx;
    const std::int32_t top = corner.y, inside = top + border.cy, bottom = inside + centre.cy;
    SPolyWindowSkin skin;
    skin.borders = {border.cx, border.cy, border.cx, border.cy};
    skin.centre = centre;
    skin.parts = {{{left, top},
                   {right, top},
                   {left, bottom},
                   {right, bottom},
                   {middle, top, Stretch},
                   {middle, bottom, Stretch},
                   {left, inside, Stretch},
                   {right, inside, Stretch},
                   {middle, inside, Stretch}}};
    skin.minSize = {0, 0};
    skin.texture = texture;
    return skin;
}

SPolyWindowBands PolyWindowSplitSize(const SPolyWindowSkin& skin, SIZE size) {
    return {Split(size.cx, skin.borders.left, skin.borders.right),
            Split(size.cy, skin.borders.top, skin.borders.bottom)};
}

std::size_t PolyWindowCountQuads(const SPolyWindowSkin& skin) {
    const SPolyWindowBands bands = PolyWindowSplitSize(skin, skin.maxSize);
    std::size_t quads = 0;
    for (std::size_t part = 0; part < skin.parts.size(); ++part) {
        quads += GetPartAxes(skin, part, bands, {}).CountTiles();
    }
    return quads;
}

HRESULT CPolyWindow::SetSkin(const SPolyWindowSkin& skin) {
    if (!IsUsable(skin)) {
        return LogFail(E_INVALIDARG);
    }
    SPolyWindowSkin resolved = skin;
    ResolveLimits(resolved);
    if (resolved.maxSize.cx < resolved.minSize.cx || resolved.maxSize.cy < resolved.minSize.cy) {
        return LogFail(E_INVALIDARG);
    }
    try {
        std::vector<POINT> cells(skin.cells.begin(), skin.cells.end());
        m_quads.reserve(PolyWindowCountQuads(resolved));
        m_cells = std::move(cells);
    } catch (const std::bad_alloc&) {
        return LogFail(E_OUTOFMEMORY);
    } catch (const std::length_error&) {
        return LogFail(E_OUTOFMEMORY);
    }
    m_skin = resolved;
    m_skin.cells = {};
    m_cell = 0;
    m_changed = true;
    SetSize(m_size);
    return S_OK;
}

void CPolyWindow::FreeBuffers() {
    m_skin.texture = nullptr;
    m_cells = {};
    m_quads = {};
    m_maskQuads = {};
}

void CPolyWindow::SetSize(SIZE size) {
    if (m_skin.texture) {
        size = {std::clamp(size.cx, m_skin.minSize.cx, m_skin.maxSize.cx),
                std::clamp(size.cy, m_skin.minSize.cy, m_skin.maxSize.cy)};
    }
    Change(m_size, size);
}

HRESULT CPolyWindow::SetBlend(std::uint32_t blend) {
    if (blend >= GsBlendCount) {
        return LogFail(E_INVALIDARG);
    }
    Change(m_blend, blend);
    return S_OK;
}

void CPolyWindow::SetOrigin(float x, float y) {
    Change(m_originX, std::floor(x));
    Change(m_originY, std::floor(y));
}

void CPolyWindow::SetScale(float x, float y) {
    Change(m_scaleX, x);
    Change(m_scaleY, y);
}

HRESULT CPolyWindow::SetCell(std::uint32_t cell) {
    if (cell >= m_cells.size()) {
        return LogFail(E_INVALIDARG);
    }
    Change(m_cell, cell);
    return S_OK;
}

HRESULT CPolyWindow::SetMask(const CTexture* texture, const std::optional<RECT>& area, std::uint8_t alpha) {
    if (texture && !area) {
        return LogFail(E_INVALIDARG);
    }
    Change(m_mask, texture);
    Change(m_maskArea, area.value_or(RECT{}));
    Change(m_maskAlpha, alpha);
    return S_OK;
}

SGsRectF CPolyWindow::ToScreen(const SGsRectF& inWindow) const {
    const auto x = [this](float value) { return static_cast<float>(m_position.x) + (value - m_originX) * m_scaleX; };
    const auto y = [this](float value) { return static_cast<float>(m_position.y) + (value - m_originY) * m_scaleY; };
    return {x(inWindow.left), y(inWindow.top), x(inWindow.right), y(inWindow.bottom)};
}

SGsRectF CPolyWindow::GetScreenRect() const {
    return ToScreen(RECT{0, 0, m_size.cx, m_size.cy});
}

HRESULT CPolyWindow::Update() {
    if (!m_skin.texture || !m_skin.texture->IsCreated()) {
        return LogFail(E_NOT_INITIALISED);
    }
    if (!m_changed) {
        return S_OK;
    }
    TRY(Build());
    m_changed = false;
    return S_OK;
}

HRESULT CPolyWindow::Build() {
    const GsBlendFunc* blend = GsGetBlendFunc(m_blend);
    if (!blend) {
        return LogFail(E_FAIL);
    }
    const RECT& insets = m_skin.insets;
    const SPolyWindowBands bands =
        PolyWindowSplitSize(m_skin, {m_size.cx - insets.left - insets.right, m_size.cy - insets.top - insets.bottom});
    m_quads.clear();
    for (std::size_t part = 0; part < m_skin.parts.size(); ++part) {
        if (!(m_skin.parts[part].mode & PolyPartMode::Hidden)) {
            AddPart(part, bands, *blend);
        }
    }
    m_maskQuads.clear();
    if (m_mask) {
        const D3DCOLOR color = D3DCOLOR::From(White, m_maskAlpha);
        std::ranges::transform(m_quads, std::back_inserter(m_maskQuads), [&](const GsQuad<SGsSpriteVertex>& quad) {
            return GsAddMapCoordinates(quad, color, m_maskArea, m_mask->GetEdge());
        });
    }
    return S_OK;
}

void CPolyWindow::AddPart(std::size_t part, const SPolyWindowBands& bands, const GsBlendFunc& blend) {
    const auto [across, down] = GetPartAxes(m_skin, part, bands, m_cells.empty() ? POINT{} : m_cells[m_cell]);
    const float texel = 1 / static_cast<float>(m_skin.texture->GetEdge());
    const D3DCOLOR color = blend.PackColor(m_color, m_alpha);
    const float left = static_cast<float>(m_skin.insets.left);
    const float top = static_cast<float>(m_skin.insets.top);
    for (std::size_t row = 0; row < down.CountTiles(); ++row) {
        const PartAxis::Tile y = down.GetTile(row);
        for (std::size_t column = 0; column < across.CountTiles(); ++column) {
            const PartAxis::Tile x = across.GetTile(column);
            const SGsRectF corners = ToScreen(SGsRectF{x.start, y.start, x.end, y.end}.Moved(left, top));
            const SGsRectF image{x.imageStart, y.imageStart, x.imageEnd, y.imageEnd};
            m_quads.push_back(GsMakeQuad<SGsSpriteVertex>(corners.Moved(GsPixelShift, GsPixelShift),
                                                          image.Scaled(texel), color, Depth));
        }
    }
}

HRESULT CPolyWindow::Draw(CGraphics& graphics, const std::optional<RECT>& clip) {
    if (!graphics.GetDevice()) {
        return LogFail(E_INVALIDARG);
    }
    TRY(Update());
    if (m_quads.empty()) {
        return S_OK;
    }
    if (m_mask && m_mask->IsCreated()) {
        TRY(DrawMask(graphics, clip));
    }
    return DrawFrame(graphics, clip);
}

HRESULT CPolyWindow::DrawMask(CGraphics& graphics, const std::optional<RECT>& clip) const {
    graphics.ApplyDefaultStates();
    TRY(graphics.SetConfiguredSampling(0));
    TRY(graphics.SetConfiguredSampling(1));
    return GsDrawMappedQuads(*graphics.GetDevice(), clip, m_maskQuads, m_skin.texture->GetTexture(),
                             m_mask->GetTexture());
}

HRESULT CPolyWindow::DrawFrame(CGraphics& graphics, const std::optional<RECT>& clip) const {
    graphics.ApplyDefaultStates();
    TRY(graphics.SetConfiguredSampling(0));
    return GsDrawQuads(*graphics.GetDevice(), clip, m_quads, m_skin.texture->GetTexture(), *GsGetBlendFunc(m_blend),
                       m_alpha);
}
