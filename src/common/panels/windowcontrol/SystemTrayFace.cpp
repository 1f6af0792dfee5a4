#include "windowcontrol/SystemTrayFace.h"

#include <algorithm>

#include "app/Log.h"
#include "directgraphics/Scene.h"
#include "systemoption/SystemInf.h"
#include "windowcontrol/SystemTrayPicture.h"

namespace {

namespace Art = SystemTrayArt;

SPolyWindowSkin MakeStrip(const Art::Strip& strip) {
    using PolyPartMode::Stretch;
    constexpr SPolyWindowPart None{0, 0, PolyPartMode::Hidden};
    const auto part = [&strip](std::int32_t x) { return SPolyWindowPart{strip.place.x + x, strip.place.y, Stretch}; };
    return {
        .borders = {strip.border, strip.height, strip.border, 0},
        .centre = {strip.middle, 0},
        .parts = {{part(0), part(strip.border + strip.middle), None, None, part(strip.border), None, None, None, None}},
        .cells = {},
        .minSize = {0, 0},
        .insets = {},
        .texture = TheSystemTrayPicture.GetTexture()};
}

}  // namespace

HRESULT CSystemTrayFace::Init() {
    if (!TheSystemTrayPicture.GetTexture()) {
        return LogFail(E_NOT_INITIALISED);
    }
    TRY(m_ground.SetSkin(MakeStrip(Art::Ground)));
    TRY(m_trim.SetSkin(MakeStrip(Art::Trim)));
    TRY(m_wideFocus.SetSkin(MakeStrip(Art::WideFocus)));
    TRY(m_smallFocus.SetSkin(MakeStrip(Art::SmallFocus)));
    for (CPolyWindow* const glow : {&m_wideFocus, &m_smallFocus}) {
        TRY(glow->SetBlend(GsBlendAdd));
    }
    return m_sprite.Allocate(Art::Buttons.size());
}

void CSystemTrayFace::Draw(std::uint8_t alpha, std::span<const STrayButtonLook> buttons, const GsUIF::CItem* focus) {
    if (alpha == 0 || TheSystemTrayPicture.GetTexture()->IsTemporarilyReleased()) {
        return;
    }
    const CScene scene;
    if (!scene) {
        return;
    }
    const std::uint32_t opacity = std::min<std::uint32_t>(TheSystemInf.GetWindowOpacity(), 255);
    for (CPolyWindow* const frame : {&m_ground, &m_trim}) {
        frame->SetPosition(Place);
        frame->SetSize(Art::Tray);
        frame->SetAlpha(frame == &m_ground ? static_cast<std::uint8_t>(alpha * opacity / 255) : alpha);
        MayFail(frame->Draw(TheGraphics));
    }
    DrawButtons(alpha, buttons);
    if (focus) {
        DrawFocus(alpha, *focus);
    }
}

void CSystemTrayFace::DrawButtons(std::uint32_t alpha, std::span<const STrayButtonLook> buttons) {
    m_sprite.SetTexture(TheSystemTrayPicture.GetTexture());
    for (std::size_t id = 0; id < buttons.size(); ++id) {
        const STrayButtonLook& button = buttons[id];
        if (!button.isDrawn) {
            continue;
        }
        const Art::Button& art = Art::Buttons.at(id);
        const std::int32_t top = Art::FirstLookY + static_cast<std::int32_t>(button.look) * Art::LookDistance;
        MayFail(m_sprite.AddSimple(Place.x + art.place.x, Place.y + art.place.y, RectAt({art.artX, top}, art.size),
                                   static_cast<std::uint16_t>(button.isDim ? alpha / 2 : alpha)));
    }
    MayFail(m_sprite.FlushTo(TheGraphics));
}

/// The two small buttons have a glow of their own size.
void CSystemTrayFace::DrawFocus(std::uint8_t alpha, const GsUIF::CItem& focus) {
    const POINT place = focus.GetScreenPosition();
    const SIZE size = focus.GetSize();
    const bool isSmall = size.cy == Art::SmallFocus.height;
    CPolyWindow& glow = isSmall ? m_smallFocus : m_wideFocus;
    glow.SetPosition(isSmall ? place : POINT{place.x - 5, place.y + 1});
    glow.SetSize(isSmall ? size : SIZE{size.cx + 5, size.cy - 1});
    glow.SetAlpha(alpha);
    MayFail(glow.Draw(TheGraphics));
}
