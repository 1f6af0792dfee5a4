#include "StatusMenuScrollBar.h"

#include "StatusMenuArt.h"

using GsUIF::ItemEvent, GsUIF::ScrollPart;

namespace Art = StatusMenuArt::Common;

HRESULT CSmScrollBar::Create(GsUIF::CItem* parent, std::uint16_t id, POINT at, std::int32_t height) {
    using namespace GsUIF;
    constexpr SIZE Piece{Art::BarArrow.Width(), Art::BarArrow.Height()};
    TRY(TheUIControl.CreateScrollBar(
        parent,
        {.id = id,
         .flags = ItemFlag::Selectable | ItemFlag::SkippedByKeys,
         .x = at.x,
         .y = at.y,
         .width = Piece.cx,
         .height = height},
        {.arrowSize = Piece.cy, .thumbLength = Piece.cy, .stopsAtLastPage = true, .ignoresKeys = true}, m_form));
    m_item = parent->FindChild(id);
    m_lit = ScrollPart::None;
    return S_OK;
}

void CSmScrollBar::SetRange(std::int32_t total, std::int32_t visible) {
    m_form->SetRange({.max = total, .page = visible});
    m_item->Enable(total > visible);
}

std::optional<std::int32_t> CSmScrollBar::OnNotify(const GsUIF::SItemNotify& notify) {
    switch (notify.event) {
        case ItemEvent::PartEntered:
        case ItemEvent::PartPressed:
            m_lit = static_cast<ScrollPart>(notify.value);
            break;
        case ItemEvent::PartDraggedOff:
        case ItemEvent::PartLeft:
        case ItemEvent::FocusLost:
            m_lit = ScrollPart::None;
            break;
        case ItemEvent::ValueChanged:
            return notify.value;
        default:
            break;
    }
    return std::nullopt;
}

HRESULT CSmScrollBar::Draw(CGsSprite& sprites) const {
    constexpr std::int32_t LineOffset = -3;
    const RECT whole = m_item->GetScreenRect();
    if (whole.Height() == 0) {
        return S_OK;
    }
    TRY(sprites.AddQuad(whole.left + LineOffset, whole.top, Art::BarLine.Width(), whole.Height(), Art::BarLine));
    for (const ScrollPart part : {ScrollPart::Back, ScrollPart::Forward, ScrollPart::Thumb}) {
        const bool isThumb = part == ScrollPart::Thumb;
        if (isThumb && m_item->IsUnusable()) {
            continue;
        }
        const RECT place = m_form->GetPartRect(part);
        const RECT& piece =
            part == m_lit ? (isThumb ? Art::BarThumbLit : Art::BarArrowLit) : (isThumb ? Art::BarThumb : Art::BarArrow);
        TRY(sprites.AddSimple(place.left, place.top, piece));
    }
    return S_OK;
}
