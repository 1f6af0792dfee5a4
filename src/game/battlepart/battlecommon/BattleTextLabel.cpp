#include "battlecommon/BattleTextLabel.h"

#include <algorithm>

#include "app/Log.h"
#include "battlecommon/BattleDraw.h"
#include "systemoption/SystemInf.h"

HRESULT CBattleTextLabel::Create(std::int32_t room, const SLook& look) {
    m_look = look;
    if (Exists()) {
        return S_OK;
    }
    // Shadows need room beside their glyphs.
    const auto edge = static_cast<std::uint32_t>(2 * room);
    TRY(LogHr(m_glyphs.Init(TheGraphics, {{edge}})));
    TRY(LogHr(m_field.Init(TheGraphics)));
    TRY(LogHr(m_glyphs.Attach(m_field)));
    m_room = room;
    return S_OK;
}

void CBattleTextLabel::Release() {
    m_field.Release();
    m_glyphs.Release();
    m_room = 0;
    m_text.clear();
}

HRESULT CBattleTextLabel::SetText(std::u16string_view text) {
    if (!Exists()) {
        return LogFail(E_FAIL);
    }
    const std::int32_t glyphsInRow = m_room / std::max<std::int32_t>(m_look.size, 1);
    const auto most = static_cast<std::size_t>(std::max(glyphsInRow * glyphsInRow - 1, 0));
    m_text = text.substr(0, m_look.lineWidth > 0 ? MostCharacters : std::min(most, MostCharacters));
    return Apply();
}

HRESULT CBattleTextLabel::SetSize(std::uint16_t size) {
    if (m_look.size == size) {
        return S_OK;
    }
    m_look.size = size;
    return Apply();
}

HRESULT CBattleTextLabel::Apply() {
    const bool isLine = m_look.lineWidth > 0;
    TRY(LogHr(m_field.SetSize(isLine ? m_look.lineWidth : 800, 600)));
    TRY(LogHr(m_field.SetText({.text = m_text,
                               .face = m_look.face,
                               .size = m_look.size,
                               .weight = 400,
                               .style = {.color = m_color,
                                         .flags = m_look.hasShadow ? TextStyleFlag::Shadow : 0,
                                         .quality = TheSystemInf.GetTextQuality(),
                                         .shadowX = static_cast<std::int16_t>(m_look.shadow.x),
                                         .shadowY = static_cast<std::int16_t>(m_look.shadow.y),
                                         .shadowAlpha = m_look.shadowAlpha}})));
    return isLine ? LogHr(m_field.KeepToOneLine()) : S_OK;
}

SIZE CBattleTextLabel::GetExtent() {
    RECT area;
    if (m_text.empty() || Failed(LogHr(m_field.GetLayoutRect(area, false)))) {
        return {};
    }
    return {area.Width(), area.Height()};
}

HRESULT CBattleTextLabel::Draw(std::int32_t x, std::int32_t y, std::uint8_t alpha, COLORREF color) {
    if (!Exists()) {
        return LogFail(E_FAIL);
    }
    if (color != m_color) {
        m_color = color;
        TRY(Apply());
    }
    if (m_text.empty()) {
        return S_OK;
    }
    m_field.SetPosition(x, y);
    TRY(LogHr(m_field.Draw(alpha)));
    TheBattleQuad.Init(TheGraphics.GetDevice());  // the text has states of its own
    return S_OK;
}
