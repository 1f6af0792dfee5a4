// The picture of the page with the party's items.
#include <algorithm>

#include "ItemWindow.h"
#include "directgraphics/Graphics.h"

HRESULT CItemWindow::Update(std::uint32_t elapsed) {
    m_mainFrame.Update(elapsed);
    m_bottomFrame.Update(elapsed);
    m_newMark.Advance(elapsed);
    return m_list.Update();
}

HRESULT CItemWindow::Draw() {
    for (CSmBaseWindow* const frame : {&m_mainFrame, &m_bottomFrame}) {
        if (frame->IsVisible()) {
            TRY(m_menu.background.Draw(frame->GetRect()));
        }
    }
    if (m_isVisible) {
        TRY(DrawContent());
    }
    TRY(m_mainFrame.Draw());
    TRY(m_bottomFrame.Draw());
    return DrawLines();
}

HRESULT CItemWindow::DrawContent() {
    TRY(DrawChecked());
    TRY(m_list.Draw(m_sprites));
    m_sprites.SetTexture(&m_menu.resource.GetCommon());
    TRY(m_buttons.Draw(m_sprites));
    TRY(DrawCounter());
    TRY(DrawBadges());
    TRY(m_sprites.FlushTo(TheGraphics));
    return m_explanation.Draw();
}

HRESULT CItemWindow::DrawChecked() {
    constexpr COLORREF Light{0x482028};
    constexpr SIZE Size{294, 27};
    if (m_checked.empty()) {
        return S_OK;
    }
    TRY(m_sprites.SetBlend(GsBlendAdd));
    for (std::size_t row = 0; row < m_rows.size(); ++row) {
        const std::optional<POINT> place = m_list.GetRowPlace(row);
        if (place && m_checked.contains(m_rows[row].item)) {
            TRY(m_sprites.AddQuad(place->x, place->y, Size.cx, Size.cy, RECT{0, 0, 1, 1}, Light));
        }
    }
    return m_sprites.FlushTo(TheGraphics);
}

HRESULT CItemWindow::DrawRow(CGsSprite& sprites, std::size_t row, POINT at) {
    namespace Art = StatusMenuArt::Items;
    constexpr std::uint16_t ShadowAlpha = 200;
    const SItemRow& shown = m_rows[row];
    const CItemInfo& item = *shown.item;
    TRY(sprites.AddSimple(at.x + 6, at.y + 3, GetItemIcon(item)));
    if (m_list.GetLook(row) != SmRowLook::Calm && HasDetails(row)) {
        TRY(sprites.AddSimple(at.x + 230, at.y + 4, m_isDetailsLit ? Art::DetailsLit : Art::Details));
    }
    if (CanChooseItemCount(item, item.count)) {
        const COLORREF color = GetRowColor(row, m_list.GetLook(row));
        TRY(sprites.AddQuad(at.x + 249, at.y + 11, Art::Times.Width(), Art::Times.Height(), Art::Times, Black,
                            ShadowAlpha));
        TRY(sprites.AddQuad(at.x + 248, at.y + 10, Art::Times.Width(), Art::Times.Height(), Art::Times, color));
        TRY(GsSpriteDrawNumber(sprites, at.x + 281, at.y + 6, Black, ShadowAlpha, Art::CountDigits, GsNumberRight,
                               item.count));
        TRY(GsSpriteDrawNumber(sprites, at.x + 280, at.y + 5, color, 255, Art::CountDigits, GsNumberRight, item.count));
    }
    if (shown.isNew) {
        TRY(sprites.AddSimple(at.x - 2, at.y - 8, Art::New, m_newMark.GetValue()));
    }
    if (item.equippedCount > 0) {
        TRY(sprites.AddSimple(at.x - 1, at.y + 14, Art::Worn));
    }
    return S_OK;
}

/// How many stacks there are, and how many there may be.
HRESULT CItemWindow::DrawCounter() {
    namespace Art = StatusMenuArt::Items;
    using StatusMenuArt::Common::SmallDigits;
    constexpr COLORREF TooMany{0x8080FF};
    TRY(m_sprites.AddSimple(51, 8, Art::Containers[m_isStorage ? 1 : 0]));
    TRY(GsSpriteDrawNumber(m_sprites, 78, 44, m_used > m_capacity ? TooMany : White, 255, SmallDigits, GsNumberRight,
                           m_used));
    TRY(m_sprites.AddSimple(82, 51, Art::Slash));
    return GsSpriteDrawNumber(m_sprites, 92, 51, White, 255, Art::CountDigits, GsNumberLeft, m_capacity);
}

HRESULT CItemWindow::DrawBadges() {
    namespace Art = StatusMenuArt::Items;
    constexpr std::int32_t Left = 459, Distance = 80, Top = BottomArea.top + 60, WornTop = Top + 32;
    for (std::size_t place = 0; place < m_badges.size(); ++place) {
        const SBadge& badge = m_badges[place];
        if (badge.heroine < 0) {
            continue;
        }
        const std::int32_t x = Left + Distance * static_cast<std::int32_t>(place);
        const std::array<RECT, 2>& pieces = Art::MemberBadges[static_cast<std::size_t>(badge.heroine)];
        TRY(m_sprites.AddSimple(x, Top, pieces[badge.canWear ? 0 : 1]));
        for (std::int32_t n = 0; n < badge.worn; ++n) {
            TRY(m_sprites.AddSimple(x + n * (Art::Worn.Width() + 2), WornTop, Art::Worn));
        }
    }
    return S_OK;
}

/// Between the parts of the main frame, as soon as it has grown past them.
HRESULT CItemWindow::DrawLines() {
    constexpr std::int32_t Column = 144, Rows[] = {68, 340};
    const RECT frame = m_mainFrame.GetRect();
    const RECT& piece = StatusMenuArt::Common::BarLine;
    m_sprites.SetTexture(&m_menu.resource.GetCommon());
    TRY(m_sprites.SetBlend(GsBlendNormal));
    if (frame.Width() > Column) {
        TRY(m_sprites.AddQuad(frame.left + Column, frame.top, 2, frame.Height(), piece));
    }
    for (const std::int32_t row : Rows) {
        if (frame.Height() > row) {
            TRY(m_sprites.AddQuad(frame.left, frame.top + row, std::min(frame.Width(), Column), 2, piece));
        }
    }
    return m_sprites.FlushTo(TheGraphics);
}
