#include "SideMenu.h"

#include <algorithm>

#include "ShopSaveData.h"
#include "StatusMenuArt.h"
#include "app/PlayTime.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "soundcontrol/StaticSe.h"
#include "window/GameWindow.h"

using GsUIF::ButtonLook;
using GsUIF::ItemEvent;

namespace {

namespace Art = StatusMenuArt::Common;

constexpr std::uint16_t RootId = 2000;
constexpr std::int32_t PanelX = 600, PanelWidth = 182, TitleX = 782;
constexpr SIZE ButtonSize{183, 34};
constexpr CGcWindowMotion::Pair Hidden{200, 18};
constexpr std::uint32_t SlideTime = 100;  // ms
constexpr COLORREF LabelColor{0xFFCBB6};

}  // namespace

HRESULT CSideMenu::Create(const CVTexture& common, bool& byMouse) {
    constexpr std::uint32_t Quads = 100;
    m_common = &common;
    m_byMouse = &byMouse;
    m_motion.SetCurrent(Hidden);
    TRY(m_sprites.Allocate(Quads));
    return GsUIF::TheUIControl.CreateItem(
        m_root, nullptr,
        {.id = RootId, .flags = GsUIF::ItemFlag::KeepsFocus, .x = PanelX, .width = GameWindow::ClientWidth - PanelX},
        *this);
}

void CSideMenu::SetItems(SideMenuTitle title, std::vector<SButton> buttons) {
    Disable();
    m_choice.reset();
    m_nextTitle = title;
    m_nextButtons = std::move(buttons);
    m_hasNext = true;
    m_motion.Set({m_nextButtons.empty() ? Hidden.a : 0, title == SideMenuTitle::None ? Hidden.b : 0}, Hidden,
                 SlideTime);
}

HRESULT CSideMenu::Update(std::uint32_t elapsed) {
    const bool isNew = m_title == SideMenuTitle::None;  // there is nothing that must slide away first
    if (m_hasNext && isNew) {
        TRY(ShowNext());
    }
    m_motion.Update(elapsed);
    return m_hasNext && !m_motion.IsMoving() ? ShowNext() : S_OK;
}

HRESULT CSideMenu::ShowNext() {
    using namespace GsUIF;
    m_hasNext = false;
    m_title = m_nextTitle;
    m_root->DestroyChildren();
    m_buttons.clear();
    for (const SButton& button : m_nextButtons) {
        const auto id = static_cast<std::uint16_t>(m_buttons.size());
        m_buttons.push_back({button});
        TRY(TheUIControl.CreateButton(
            m_root.Get(),
            {.id = id,
             .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst,
             .y = button.y,
             .width = ButtonSize.cx,
             .height = ButtonSize.cy,
             .links = {
                 .up = ItemLink::Previous, .down = ItemLink::Next, .left = ItemLink::Stay, .right = ItemLink::Stay}}));
    }
    return S_OK;
}

void CSideMenu::Enable(SideMenuEntry focus) {
    m_root->Enable(true);
    const auto found = std::ranges::find(m_buttons, focus, &SShownButton::entry);
    if (*m_byMouse || found == m_buttons.end()) {
        GsUIF::TheUIControl.InvalidateHover();
    }
    if (found != m_buttons.end()) {
        m_root->GetChildAt(static_cast<std::size_t>(found - m_buttons.begin()))->SetFocus(false);
    }
}

bool CSideMenu::OnNotify(GsUIF::CItem& /*root*/, const GsUIF::SItemNotify& notify) {
    if (notify.item->GetId() >= m_buttons.size()) {
        return false;
    }
    SShownButton& button = m_buttons[notify.item->GetId()];
    button.look = ButtonLookAfter(notify.event).value_or(button.look);
    switch (notify.event) {
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            PlayFocusSe();
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            *m_byMouse = notify.event == ItemEvent::Clicked;
            if (!button.isDisabled) {
                m_choice = button.entry;
                PlaySystemSe(SystemSe::Decide);
            }
            break;
        default:
            break;
    }
    return false;
}

// The picture.

HRESULT CSideMenu::Draw() {
    const std::int32_t left = PanelX + static_cast<std::int32_t>(m_motion.GetCurrent().a);
    m_sprites.SetTexture(m_common);
    TRY(m_sprites.SetBlend(GsBlendNormal));
    TRY(m_sprites.AddQuad(left, 0, PanelWidth, GameWindow::ClientHeight, Art::SidePanel));
    TRY(m_sprites.FlushTo(TheGraphics));
    TRY(DrawButtons(left));
    TRY(DrawPlayTime(left));
    TRY(DrawMoney(left));
    return DrawTitle();
}

HRESULT CSideMenu::DrawButtons(std::int32_t left) {
    constexpr COLORREF Light{0x3C1E28};
    constexpr std::uint16_t Dim = 128;
    for (const SShownButton& button : m_buttons) {
        if (button.look != ButtonLook::Normal) {
            TRY(GsFillRect(TheGraphics, RECT{left, button.y, left + ButtonSize.cx, button.y + ButtonSize.cy}, {}, Light,
                           255, GsBlendAdd));
        }
    }
    m_sprites.SetTexture(m_common);
    for (const SShownButton& button : m_buttons) {
        const RECT& label = Art::Labels[static_cast<std::size_t>(button.entry)];
        TRY(m_sprites.AddQuad(left, button.y, label.Width(), label.Height(), label,
                              button.look == ButtonLook::Pressed ? White : LabelColor, button.isDisabled ? Dim : 255));
    }
    return m_sprites.FlushTo(TheGraphics);
}

HRESULT CSideMenu::DrawPlayTime(std::int32_t left) {
    constexpr POINT Plate{16, 573};
    constexpr std::int32_t NumberY = 574, ColonY = 578, Colons[] = {107, 143}, Ends[] = {103, 139, 175};
    constexpr std::uint32_t Most = 99;
    const SPlayTime time = SplitPlayTime(LocalSaveCurrentHeader().playTime);
    const bool isLong = time.hours > Most;
    const std::uint32_t parts[] = {isLong ? Most : time.hours, isLong ? Most : time.minutes,
                                   isLong ? Most : time.seconds};
    m_sprites.SetTexture(m_common);
    TRY(m_sprites.AddSimple(left + Plate.x, Plate.y, Art::PlayTime));
    for (const std::int32_t x : Colons) {
        TRY(m_sprites.AddSimple(left + x, ColonY, Art::Colon));
    }
    const std::int32_t advance = Art::SideDigits.digits[0].advance;
    for (std::size_t n = 0; n < std::size(parts); ++n) {
        const std::int32_t end = left + Ends[n];
        TRY(GsSpriteDrawNumber(m_sprites, end, NumberY, White, 255, Art::SideDigits, GsNumberRight, parts[n] % 10));
        TRY(GsSpriteDrawNumber(m_sprites, end - advance, NumberY, White, 255, Art::SideDigits, GsNumberRight,
                               parts[n] / 10));
    }
    return m_sprites.FlushTo(TheGraphics);
}

HRESULT CSideMenu::DrawMoney(std::int32_t left) {
    constexpr POINT Coin{148, 540}, NumberEnd{145, 542};
    m_sprites.SetTexture(m_common);
    TRY(m_sprites.AddSimple(left + Coin.x, Coin.y, Art::Money));
    TRY(GsSpriteDrawNumber(m_sprites, left + NumberEnd.x, NumberEnd.y, White, 255, Art::SideDigits, GsNumberRight,
                           CurrentGameState().Find(ShopSavePart)->money));
    return m_sprites.FlushTo(TheGraphics);
}

HRESULT CSideMenu::DrawTitle() {
    if (m_title == SideMenuTitle::None) {
        return S_OK;
    }
    const RECT& title = Art::Titles[static_cast<std::size_t>(m_title) - 1];
    const RECT lastRow{title.left, title.bottom - 1, title.right, title.bottom};
    const std::int32_t x = TitleX + static_cast<std::int32_t>(m_motion.GetCurrent().b);
    m_sprites.SetTexture(m_common);
    TRY(m_sprites.AddSimple(x, 0, title));
    TRY(m_sprites.AddQuad(x, title.Height(), title.Width(), GameWindow::ClientHeight - title.Height(), lastRow));
    return m_sprites.FlushTo(TheGraphics);
}
