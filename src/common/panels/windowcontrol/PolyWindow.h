// Window frames cut from one texture in nine parts: corners, edges and a centre, which stay, stretch or repeat as the
// window grows.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "base/Geometry.h"
#include "directgraphics/BlendFunc.h"
#include "directgraphics/SpriteVertex.h"
#include "windowcontrol/PolyWindowPart.h"

class CGraphics;
class CTexture;

struct SPolyWindowSkin {
    static constexpr SIZE Automatic{-1, -1};

    RECT borders;  ///< How wide each border is.
    SIZE centre;   ///< Of the centre's image, and so the length of the edges' images.
    PolyWindowParts parts{};
    std::span<const POINT> cells;  ///< Each moves all parts to another look in the texture. The window copies them.
    SIZE minSize = Automatic;      ///< Automatic: every part once.
    SIZE maxSize = Automatic;      ///< Automatic: the screen, or the least size where that is larger.
    RECT insets;                   ///< How far the frame stays inside the window on each side.
    const CTexture* texture = nullptr;
};

/// For a frame that lies in the image as it is drawn. Its edges and its centre are stretched, and it can be of any size
/// up to the screen's.
SPolyWindowSkin PolyWindowCutFrame(POINT corner, SIZE border, SIZE centre, const CTexture* texture);

/// How much of a frame's width and height the first border, the centre and the last border fill.
struct SPolyWindowBands {
    std::array<std::int32_t, 3> columns{};
    std::array<std::int32_t, 3> rows{};
    bool operator==(const SPolyWindowBands&) const = default;
};
/// A frame too small for its borders is shared by them in halves.
SPolyWindowBands PolyWindowSplitSize(const SPolyWindowSkin& skin, SIZE size);
/// How many quads the largest frame takes.
std::size_t PolyWindowCountQuads(const SPolyWindowSkin& skin);

/// Changes take effect with the next Update or Draw.
class CPolyWindow {
public:
    /// A refused skin leaves the old one in place. The texture must live as long as the window is drawn.
    HRESULT SetSkin(const SPolyWindowSkin& skin);
    /// The window can't be drawn until it gets a skin again.
    void FreeBuffers();

    /// Where the origin lies on the screen.
    void SetPosition(POINT position) { Change(m_position, position); }
    /// Kept within the limits of the skin.
    void SetSize(SIZE size);
    void SetInsets(const RECT& insets) { Change(m_skin.insets, insets); }
    void SetAlpha(std::uint8_t alpha) { Change(m_alpha, alpha); }
    void SetColor(COLORREF color) { Change(m_color, color); }
    HRESULT SetBlend(std::uint32_t blend);
    /// The point of the window that lies on its position and about which it scales; whole pixels.
    void SetOrigin(float x, float y);
    void SetScale(float x, float y);
    /// Refused for a skin without that cell.
    HRESULT SetCell(std::uint32_t cell);
    /// Fills the frame's shape, behind the frame, with the picture of the screen that lies in `area` of the texture.
    HRESULT SetMask(const CTexture* texture, const std::optional<RECT>& area = {}, std::uint8_t alpha = 255);

    POINT GetPosition() const { return m_position; }
    SIZE GetSize() const { return m_size; }
    SGsRectF GetScreenRect() const;

    HRESULT Update();
    /// Resets the device to its default states first. A clip rectangle stays set as the viewport afterwards.
    HRESULT Draw(CGraphics& graphics, const std::optional<RECT>& clip = {});

private:
    template <typename Value>
    void Change(Value& value, const Value& changed) {
        m_changed = m_changed || !(value == changed);
        value = changed;
    }

    HRESULT Build();
    void AddPart(std::size_t part, const SPolyWindowBands& bands, const GsBlendFunc& blend);
    SGsRectF ToScreen(const SGsRectF& inWindow) const;
    HRESULT DrawMask(CGraphics& graphics, const std::optional<RECT>& clip) const;
    HRESULT DrawFrame(CGraphics& graphics, const std::optional<RECT>& clip) const;

    SPolyWindowSkin m_skin;  ///< With its limits resolved and its cells moved to the list below.
    std::vector<POINT> m_cells;
    std::uint32_t m_cell = 0;

    POINT m_position;
    SIZE m_size;
    float m_originX = 0, m_originY = 0;
    float m_scaleX = 1, m_scaleY = 1;
    std::uint32_t m_blend = GsBlendNormal;
    COLORREF m_color = White;
    std::uint8_t m_alpha = 255;

    const CTexture* m_mask = nullptr;
    RECT m_maskArea;
    std::uint8_t m_maskAlpha = 255;

    bool m_changed = false;
    std::vector<GsQuad<SGsSpriteVertex>> m_quads;
    std::vector<GsQuad<SGsSpriteVertex2>> m_maskQuads;
};
