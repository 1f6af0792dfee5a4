#include "SmButtons.h"

#include <algorithm>

using GsUIF::ButtonLook;
using GsUIF::ItemEvent;

HRESULT CSmButtons::Add(GsUIF::CItem* parent, const SButton& button) {
    SState state{button};
    TRY(GsUIF::TheUIControl.CreateButton(parent,
                                         {.id = button.id,
                                          .flags = button.flags,
                                          .x = button.place.left,
                                          .y = button.place.top,
                                          .width = button.place.Width(),
                                          .height = button.place.Height(),
                                          .links = button.links},
                                         {}, &state.item));
    m_buttons.push_back(state);
    return S_OK;
}

const CSmButtons::SState& CSmButtons::Find(std::uint16_t id) const {
    return *std::ranges::find(m_buttons, id, &SState::id);
}

void CSmButtons::Show(std::uint16_t id, bool show) {
    SState& button = Find(id);
    button.isShown = show;
    button.item->Enable(show && button.isUsable);
}

void CSmButtons::SetUsable(std::uint16_t id, bool usable) {
    SState& button = Find(id);
    button.isUsable = usable;
    button.item->Enable(usable && button.isShown);
}

bool CSmButtons::IsUsable(std::uint16_t id) const {
    const auto found = std::ranges::find(m_buttons, id, &SState::id);
    return found != m_buttons.end() && found->isShown && found->isUsable;
}

bool CSmButtons::OnNotify(const GsUIF::SItemNotify& notify) {
    const auto found = std::ranges::find(m_buttons, notify.item, &SState::item);
    if (found == m_buttons.end()) {
        return false;
    }
    found->look = ButtonLookAfter(notify.event).value_or(found->look);
    return notify.event == ItemEvent::Clicked || notify.event == ItemEvent::Decided;
}

HRESULT CSmButtons::Draw(CGsSprite& sprites, std::uint16_t alpha) const {
    constexpr COLORREF Ground = COLORREF::Rgb(0xB0, 0xB8, 0xE0), Lit = COLORREF::Rgb(0xFF, 0xE0, 0xA0);
    constexpr std::uint32_t DimFrame = 128, DimCaption = 70;
    namespace Art = StatusMenuArt::Items;
    for (const SState& button : m_buttons) {
        if (!button.isShown) {
            continue;
        }
        const auto part = [&](std::uint32_t dim) {
            return static_cast<std::uint16_t>(button.isUsable ? alpha : alpha * dim / 255);
        };
        const RECT place = button.item->GetScreenRect();
        const SIZE caption{button.caption.Width(), button.caption.Height()};
        const bool isLit = button.look != ButtonLook::Normal;
        TRY(AddFramedQuad(sprites, place, isLit ? Art::LitButton(m_frame) : m_frame, Art::ButtonBorder,
                          isLit ? White : Ground, part(DimFrame)));
        TRY(sprites.AddQuad(place.left + (place.Width() - caption.cx) / 2,
                            place.top + (place.Height() - caption.cy) / 2, caption.cx, caption.cy, button.caption,
                            button.isChosen || button.look == ButtonLook::Pressed ? Lit : White, part(DimCaption)));
    }
    return S_OK;
}

HRESULT AddFramedQuad(CGsSprite& sprites, const RECT& place, const RECT& piece, std::int32_t border, COLORREF color,
                      std::uint16_t alpha) {
    const std::int32_t columns[] = {place.left, place.left + border, place.right - border, place.right};
    const std::int32_t rows[] = {place.top, place.top + border, place.bottom - border, place.bottom};
    const std::int32_t sourceColumns[] = {piece.left, piece.left + border, piece.right - border, piece.right};
    const std::int32_t sourceRows[] = {piece.top, piece.top + border, piece.bottom - border, piece.bottom};
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t column = 0; column < 3; ++column) {
            TRY(sprites.AddQuad(
                columns[column], rows[row], columns[column + 1] - columns[column], rows[row + 1] - rows[row],
                RECT{sourceColumns[column], sourceRows[row], sourceColumns[column + 1], sourceRows[row + 1]}, color,
                alpha));
        }
    }
    return S_OK;
}
