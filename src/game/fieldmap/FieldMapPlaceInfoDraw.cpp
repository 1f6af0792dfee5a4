#include "FieldMapPlaceInfoDraw.h"

#include <algorithm>

#include "FieldMapArt.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "systemoption/SystemInf.h"

namespace {

namespace Art = FieldMapArt;

constexpr POINT ExpandedCentre{400, 250};  // of the plate's upper edge
constexpr std::int32_t NarrowestName = 110, PlateMargin = 40, IconDistance = 4;
constexpr float SmallIcon = 0.5f;
constexpr std::int32_t ScreenWidth = 800;

std::int32_t Between(std::int32_t from, std::int32_t to, float share) {
    return from + static_cast<std::int32_t>(static_cast<float>(to - from) * share);
}
POINT Between(POINT from, POINT to, float share) {
    return {Between(from.x, to.x, share), Between(from.y, to.y, share)};
}

std::int32_t GetTextWidth(CTextField& text) {
    RECT area;
    return Succeeded(text.GetLayoutRect(area, false)) ? area.Width() : 0;
}

std::uint16_t Opacity(std::int32_t alpha) {
    return static_cast<std::uint16_t>(alpha);
}

}  // namespace

void CFieldMapPlaceInfoDraw::Init(const SParam& param) {
    m_atlas = &param.atlas;
    m_place = param.position;
    m_large = &param.largeLabel;
    m_small = &param.smallLabel;
    m_titleGlyphs = &param.titleGlyphs;
    m_placeButton = param.placeButton;
    m_plate = &param.plate;
    MeasureWidths();
}

HRESULT CFieldMapPlaceInfoDraw::AddEvent(GsUIF::CItem& parent, const SFieldMapEvent& event, std::optional<POINT> face,
                                         std::uint16_t buttonId) {
    using namespace GsUIF;
    SIcon& icon = m_icons.emplace_back();
    icon.event = event;
    icon.face = face;
    TRY(icon.title.Init(TheGraphics));
    TRY(m_titleGlyphs->Attach(icon.title));
    TRY(TheUIControl.CreateButton(
        &parent, {.id = buttonId, .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst, .width = 0, .height = 0},
        {}, &icon.button));
    MeasureWidths();
    return S_OK;
}

void CFieldMapPlaceInfoDraw::MeasureWidths() {
    const auto count = static_cast<std::int32_t>(m_icons.size());
    const std::int32_t row = count * (Art::Face.cx + IconDistance);
    const auto smallRow = static_cast<std::int32_t>(static_cast<float>(count * Art::Face.cx) * SmallIcon);
    m_normalWidth = std::max(GetTextWidth(*m_small), NarrowestName) + PlateMargin;
    m_expandedWidth = std::max({GetTextWidth(*m_large), NarrowestName, row}) + PlateMargin;
    m_focusedWidth = std::max(smallRow + count * IconDistance + PlateMargin, m_normalWidth);
}

CFieldMapPlaceInfoDraw::SIcon* CFieldMapPlaceInfoDraw::FindIcon(std::uint16_t buttonId) {
    if (m_icons.size() == 1 && buttonId == m_plate->GetId()) {
        return &m_icons.front();
    }
    const auto found = std::ranges::find(m_icons, buttonId, [](const SIcon& icon) { return icon.button->GetId(); });
    return found == m_icons.end() ? nullptr : &*found;
}

void CFieldMapPlaceInfoDraw::EnableIcons(bool enable) {
    for (const SIcon& icon : m_icons) {
        icon.button->Enable(enable);
    }
}

// Modes.

CFieldMapPlaceInfoDraw::SShape CFieldMapPlaceInfoDraw::MakeShape(Mode mode) const {
    switch (mode) {
        case Mode::Normal:
        case Mode::Focused: {
            const bool isLit = mode == Mode::Focused;
            return {.position = m_place,
                    .width = isLit ? m_focusedWidth : m_normalWidth,
                    .plainAlpha = isLit ? 0 : 255,
                    .litAlpha = isLit ? 255 : 0,
                    .label = {12, 3},
                    .smallAlpha = 255,
                    .icons = {12, 22},
                    .iconAlpha = 255,
                    .iconScale = SmallIcon};
        }
        case Mode::Expanded:
            return {.position = {ExpandedCentre.x - m_expandedWidth / 2, ExpandedCentre.y},
                    .width = m_expandedWidth,
                    .litAlpha = 255,
                    .label = {12, 6},
                    .largeAlpha = 255,
                    .icons = {4, 33},
                    .iconAlpha = 255,
                    .iconScale = 1};
        default: {
            SShape faded = m_now;
            faded.plainAlpha = faded.litAlpha = faded.smallAlpha = faded.largeAlpha = faded.iconAlpha = 0;
            return faded;
        }
    }
}

HRESULT CFieldMapPlaceInfoDraw::SetMode(Mode mode) {
    if (mode == m_mode) {
        return S_FALSE;
    }
    m_mode = mode;
    m_from = m_now;
    m_to = MakeShape(mode);
    m_time = 0;
    LinkIcons();
    return S_OK;
}

void CFieldMapPlaceInfoDraw::Appear() {
    m_now = {};
    m_mode = Mode::Hidden;
    MayFail(SetMode(Mode::Normal));
    m_from.position = m_now.position = m_to.position;
    PlaceIcons();
}

/// On the map every face leads to the list; in the expanded plate to the next one.
void CFieldMapPlaceInfoDraw::LinkIcons() {
    using GsUIF::ItemLink::Stay;
    const std::size_t count = m_icons.size();
    for (std::size_t n = 0; n < count && m_mode != Mode::Hidden; ++n) {
        const bool isRow = m_mode == Mode::Expanded;
        const std::uint32_t left = isRow ? m_icons[(n + count - 1) % count].button->GetId() : m_placeButton;
        const std::uint32_t right = isRow ? m_icons[(n + 1) % count].button->GetId() : m_placeButton;
        const std::uint32_t away = isRow ? std::uint32_t{Stay} : m_placeButton;
        m_icons[n].button->SetLinks({.up = away, .down = away, .left = left, .right = right});
    }
}

void CFieldMapPlaceInfoDraw::Update(std::uint32_t elapsed) {
    if (m_time < MoveTime) {
        m_time = std::min(m_time + elapsed, MoveTime);
        Interpolate();
        PlaceIcons();
    }
    const float step = static_cast<float>(elapsed) * 255 / static_cast<float>(MoveTime);
    for (SIcon& icon : m_icons) {
        icon.glow = std::clamp(icon.glow + (icon.look == FieldMapLook::Calm ? -step : step), 0.0f, 255.0f);
        if (icon.glow == 0 && icon.titleWidth != 0) {
            icon.title.Clear();  // only what is read needs room for its glyphs
            icon.titleWidth = 0;
        }
    }
}

void CFieldMapPlaceInfoDraw::Interpolate() {
    const float share = static_cast<float>(m_time) / static_cast<float>(MoveTime);
    m_now.position = Between(m_from.position, m_to.position, share);
    m_now.label = Between(m_from.label, m_to.label, share);
    m_now.icons = Between(m_from.icons, m_to.icons, share);
    for (const auto value : {&SShape::width, &SShape::plainAlpha, &SShape::litAlpha, &SShape::smallAlpha,
                             &SShape::largeAlpha, &SShape::iconAlpha}) {
        m_now.*value = Between(m_from.*value, m_to.*value, share);
    }
    m_now.iconScale = m_from.iconScale + (m_to.iconScale - m_from.iconScale) * share;
}

void CFieldMapPlaceInfoDraw::PlaceIcons() {
    constexpr std::int32_t ButtonMargin = 2;
    const auto width = static_cast<std::int32_t>(m_now.iconScale * static_cast<float>(Art::Face.cx));
    const auto height = static_cast<std::int32_t>(m_now.iconScale * static_cast<float>(Art::Face.cy));
    POINT corner{m_now.position.x + m_now.icons.x, m_now.position.y + m_now.icons.y};
    for (SIcon& icon : m_icons) {
        icon.area = {corner.x, corner.y, corner.x + width, corner.y + height};
        icon.button->SetPosition(corner.x - ButtonMargin, corner.y);
        icon.button->SetSize(width + 2 * ButtonMargin, height);
        corner.x += width + IconDistance;
    }
    // On the map the plates lie below the faces of all places, so that none covers another one's face.
    GsUIF::CItem& whole = m_icons.size() == 1 && m_mode == Mode::Expanded ? *m_icons.front().button : *m_plate;
    whole.SetPosition(m_now.position.x, m_now.position.y);
    whole.SetSize(m_now.width, std::max(m_now.icons.y + height, Art::PlateLit.start.height));
}

// The picture.

HRESULT CFieldMapPlaceInfoDraw::Draw(CGsSprite& sprites, std::uint16_t blink) {
    TRY(DrawPlate(sprites));
    TRY(DrawFaces(sprites, blink));
    for (SIcon& icon : m_icons) {
        if (icon.glow > 0) {
            TRY(DrawTitle(sprites, icon));
        }
    }
    return S_OK;
}

HRESULT CFieldMapPlaceInfoDraw::DrawPlate(CGsSprite& sprites) {
    const auto [x, y] = m_now.position;
    sprites.SetTexture(m_atlas);
    TRY(sprites.SetBlend(GsBlendNormal));
    GsSpriteDrawHFrame(sprites, x, y, m_now.width, White, Opacity(m_now.plainAlpha), Art::PlatePlain);
    GsSpriteDrawHFrame(sprites, x, y, m_now.width, White, Opacity(m_now.litAlpha), Art::PlateLit);
    TRY(sprites.FlushTo(TheGraphics));
    const std::pair<CTextField*, std::int32_t> labels[] = {{m_small, m_now.smallAlpha}, {m_large, m_now.largeAlpha}};
    for (const auto& [label, alpha] : labels) {
        if (alpha > 0) {
            label->SetPosition(x + m_now.label.x, y + m_now.label.y);
            TRY(label->Draw(static_cast<std::uint32_t>(alpha)));
        }
    }
    return S_OK;
}

HRESULT CFieldMapPlaceInfoDraw::DrawFaces(CGsSprite& sprites, std::uint16_t blink) const {
    const std::uint16_t alpha = Opacity(m_now.iconAlpha), glow = Opacity(blink * m_now.iconAlpha / 255);
    const auto draw = [&](bool isFrame, bool isGlow) -> HRESULT {
        sprites.SetTexture(m_atlas);
        TRY(sprites.SetBlend(isGlow ? GsBlendAdd : GsBlendNormal));
        for (const SIcon& icon : m_icons) {
            if (isGlow && icon.look == FieldMapLook::Calm) {
                continue;
            }
            const POINT face = icon.face.value_or(Art::NoFace);
            const RECT source = isFrame ? Art::FaceFrame : RectAt(face, Art::Face);
            TRY(sprites.AddQuad(icon.area.left, icon.area.top, icon.area.Width(), icon.area.Height(), source, White,
                                isGlow ? glow : alpha));
        }
        return sprites.FlushTo(TheGraphics);
    };
    TRY(TheGraphics.SetConfiguredSampling(0));
    TRY(draw(false, false));
    TRY(TheGraphics.SetPointSampling(0));
    TRY(draw(true, false));
    return draw(true, true);  // only the frames glow: faces would bleach
}

HRESULT CFieldMapPlaceInfoDraw::MeasureTitle(SIcon& icon) {
    constexpr SIZE Box{400, 40};
    constexpr std::int32_t Margin = 45;
    TRY(icon.title.SetSize(Box.cx, Box.cy));
    TRY(icon.title.SetText(
        {.text = icon.event.title, .size = 22, .style = {.quality = TheSystemInf.GetTextQuality()}}));
    TRY(icon.title.KeepToOneLine());
    icon.titleWidth = GetTextWidth(icon.title) + Margin;
    return S_OK;
}

/// What the event is called, below its face.
HRESULT CFieldMapPlaceInfoDraw::DrawTitle(CGsSprite& sprites, SIcon& icon) {
    constexpr POINT Below{0, 4}, Text{15, 2};
    constexpr std::int32_t PlateAlpha = 200;
    if (icon.titleWidth == 0) {
        TRY(MeasureTitle(icon));
    }
    const auto glow = static_cast<std::int32_t>(icon.glow);
    const std::int32_t centred = icon.area.left + icon.area.Width() / 2 - icon.titleWidth / 2;
    const POINT corner{std::clamp(centred, 0, std::max(ScreenWidth - icon.titleWidth, 0)), icon.area.bottom + Below.y};
    sprites.SetTexture(m_atlas);
    TRY(sprites.SetBlend(GsBlendNormal));
    GsSpriteDrawHFrame(sprites, corner.x, corner.y, icon.titleWidth, White, Opacity(glow * PlateAlpha / 255),
                       Art::EventTitle);
    TRY(sprites.FlushTo(TheGraphics));
    icon.title.SetPosition(corner.x + Text.x, corner.y + Text.y);
    return icon.title.Draw(static_cast<std::uint32_t>(glow));
}
