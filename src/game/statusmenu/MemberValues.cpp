#include "MemberValues.h"

#include "charinfo/CharGrowth.h"
#include "directgraphics/Graphics.h"
#include "systemoption/SystemInf.h"
#include "text/Format.h"

namespace {

struct SValue {
    std::u16string_view label;
    std::int32_t SCharGrowth::*value;
};
/// All but the last are bars.
constexpr SValue Values[] = {{u"力量", &SCharGrowth::attack1},   {u"術力", &SCharGrowth::attack2},
                             {u"堅韌", &SCharGrowth::defence1},  {u"心防", &SCharGrowth::defence2},
                             {u"增幅", &SCharGrowth::amplifier}, {u"最大HP", &SCharGrowth::maxHp}};

HRESULT AddLine(CTextField& field, std::u16string_view text, COLORREF color = White) {
    constexpr std::uint16_t textSize = 18;
    constexpr std::int16_t lineHeight = 34;  // the distance of the bars
    return field.AddText({.text = std::u16string(text) + u'\n',
                          .size = textSize,
                          .style = {.color = color,
                                    .flags = TextStyleFlag::Shadow | TextStyleFlag::OwnLineExtent,
                                    .quality = TheSystemInf.GetTextQuality(),
                                    .lineExtent = lineHeight}});
}

}  // namespace

HRESULT CMemberValues::Create(const CVTexture& common, POINT corner) {
    constexpr std::uint32_t GlyphEdge = 256;
    constexpr std::int32_t Top = 12, LabelX = 8, NowX = 82, ChangedX = 124;
    TRY(m_graphs.Create(common, corner));
    TRY(m_glyphs.Init(TheGraphics, {{GlyphEdge, GlyphEdge}}));
    for (const auto& [field, x] :
         {std::pair(&m_labels, LabelX), std::pair(&m_now, NowX), std::pair(&m_changed, ChangedX)}) {
        TRY(field->Init(TheGraphics));
        TRY(m_glyphs.Attach(*field));
        TRY(field->SetSize(Size.cx, Size.cy));
        field->SetPosition(corner.x + x, corner.y + Top);
    }
    for (const SValue& value : Values) {
        TRY(AddLine(m_labels, value.label));
    }
    return S_OK;
}

HRESULT CMemberValues::Show(const StatusMenuMembers& party, const SCharGrowth& now, const SCharGrowth* changed,
                            bool isHpHidden) {
    m_graphs.Show(party, now, changed ? *changed : now);
    m_now.Clear();
    m_changed.Clear();
    for (const SValue& value : Values) {
        const std::int32_t before = now.*value.value, after = changed ? changed->*value.value : before;
        const bool isHidden = isHpHidden && value.value == &SCharGrowth::maxHp;
        TRY(AddLine(m_now, isHidden ? u"？" : Format(u"%d", before)));
        TRY(AddLine(m_changed, after == before ? u" " : Format(u"→ %d", after),
                    after > before ? CStatusParamGraphWindowA::Better : CStatusParamGraphWindowA::Worse));
    }
    return S_OK;
}

HRESULT CMemberValues::Draw(CGsSprite& sprites) {
    TRY(m_graphs.Draw(sprites));
    for (CTextField* const field : {&m_labels, &m_now, &m_changed}) {
        TRY(field->Draw());
    }
    return S_OK;
}
