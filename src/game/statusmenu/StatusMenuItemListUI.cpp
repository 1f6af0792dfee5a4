#include "StatusMenuItemListUI.h"

#include <algorithm>

#include "MainWindow.h"
#include "StatusMenuArt.h"
#include "app/InputPlus.h"
#include "directgraphics/Graphics.h"
#include "soundcontrol/StaticSe.h"

using GsUIF::ItemEvent;

COLORREF ISmListOwner::GetRowColor(std::size_t /*row*/, SmRowLook look) const {
    return look == SmRowLook::Pressed ? SmRowColor::Pressed : White;
}

HRESULT CSmItemListUI::Create(const CVTexture& common, GsUIF::CItem* parent, const SLayout& layout, bool& byMouse) {
    using namespace GsUIF;
    namespace Art = StatusMenuArt::Common;
    m_common = &common;
    m_layout = layout;
    m_byMouse = &byMouse;
    m_isPaused = false;
    TRY(TheUIControl.CreateItem(m_item, parent, {.id = layout.id, .flags = ItemFlag::KeepsFocus}, *this));
    const SItemLinks stay{ItemLink::Stay, ItemLink::Stay, ItemLink::Stay, ItemLink::Stay};
    for (std::uint16_t cell = 0; cell < GetCellCount(); ++cell) {
        TRY(TheUIControl.CreateButton(m_item.Get(),
                                      {.id = cell,
                                       .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst,
                                       .x = layout.at.x + cell % layout.columns * (layout.size.cx + layout.gap.cx),
                                       .y = layout.at.y + cell / layout.columns * (layout.size.cy + layout.gap.cy),
                                       .width = layout.size.cx,
                                       .height = layout.size.cy,
                                       .links = stay}));
    }
    TRY(m_bar.Create(m_item.Get(), static_cast<std::uint16_t>(GetCellCount()), {layout.barX, layout.barY},
                     layout.barHeight));
    TRY(m_cursor.SetSkin(PolyWindowCutFrame({Art::Cursor.left, Art::Cursor.top}, {Art::CursorBorder, Art::CursorBorder},
                                            {Art::CursorCentre, Art::CursorCentre}, &common)));
    m_cursor.SetSize(layout.size);
    m_nameStock.Create(GetCellCount());
    m_names.clear();
    SetCount(0);
    return S_OK;
}

// The rows.

std::size_t CSmItemListUI::GetPlaceCount() const {
    return (m_names.size() + GetColumns() - 1) / GetColumns() * GetColumns();
}

std::int32_t CSmItemListUI::GetLastTop() const {
    return std::max(static_cast<std::int32_t>(GetPlaceCount() / GetColumns()) - m_layout.rows, 0);
}

/// The owner has the new rows already: it can't be asked about the old ones any more.
void CSmItemListUI::SetCount(std::size_t count) {
    for (const CItemNameStock::Slot name : m_names) {
        m_nameStock.Remove(name);
    }
    m_names.clear();
    DropFocus();
    m_names.assign(count, CItemNameStock::None);
    m_top = 0;
    m_lastCell = 0;
    UpdateView();
}

void CSmItemListUI::RemoveRow(std::size_t row) {
    if (row >= m_names.size()) {
        return;
    }
    m_nameStock.Remove(m_names[row]);
    m_names.erase(m_names.begin() + static_cast<std::ptrdiff_t>(row));
    m_focus = m_focus && *m_focus > row ? *m_focus - 1 : m_focus;
    DropFocus();  // unless it is paused
    m_top = std::min(m_top, GetLastTop());
    UpdateView();
}

void CSmItemListUI::RefreshRow(std::size_t row) {
    m_nameStock.Remove(std::exchange(m_names[row], CItemNameStock::None));
    UpdateView();
}

/// Only what is in view has a name, and cells below the last line are out of use.
void CSmItemListUI::UpdateView() {
    if (m_names.empty() && m_focus) {  // it was paused
        m_focus.reset();
        TellFocus();
    }
    const std::size_t top = GetTopRow(), end = top + GetCellCount();
    for (std::size_t row = 0; row < m_names.size(); ++row) {
        if (row < top || row >= end) {
            m_nameStock.Remove(std::exchange(m_names[row], CItemNameStock::None));
        }
    }
    for (std::size_t row = top; row < std::min(end, m_names.size()); ++row) {
        if (m_names[row] == CItemNameStock::None) {
            m_names[row] = m_nameStock.Add(m_owner.GetRowName(row), m_owner.GetRowColor(row, GetLook(row)),
                                           m_layout.size.cx - m_layout.nameAt.x - m_owner.GetRoomBehindName(row));
        }
    }
    for (std::size_t cell = 0; cell < GetCellCount(); ++cell) {
        const bool isUsed = top + cell < GetPlaceCount();
        if (GsUIF::CItem* const item = GetCell(cell); isUsed == ((item->GetFlags() & GsUIF::ItemFlag::Disabled) != 0)) {
            item->Enable(isUsed);
        }
    }
    m_bar.SetRange(static_cast<std::int32_t>(GetPlaceCount() / GetColumns()), m_layout.rows);
    m_bar.SetValue(m_top);
}

// Scrolling.

bool CSmItemListUI::ScrollTo(std::int32_t top) {
    top = std::clamp(top, 0, GetLastTop());
    if (top == m_top) {
        return false;
    }
    DropFocus();
    m_top = top;
    UpdateView();
    return true;
}

bool CSmItemListUI::ScrollBelowFocus(std::int32_t top, bool byMouse) {
    const std::size_t before = GetTopRow();
    const std::optional<std::size_t> focus = m_focus;
    if (!ScrollTo(top)) {
        return false;
    }
    *m_byMouse = byMouse;
    PlaySystemSe(SystemSe::Decide);
    if (focus) {
        FocusPlace(*focus - before + GetTopRow());
    }
    return true;
}

bool CSmItemListUI::HandleScrolling() {
    if (m_isPaused) {
        return false;
    }
    if (HasFocus() && TheInput.IsButtonRepeat(Button::PreviousPage | Button::NextPage)) {
        const bool isBack = TheInput.IsButtonRepeat(Button::PreviousPage);
        return ScrollBelowFocus(isBack ? m_top - m_layout.rows : m_top + m_layout.rows, false);
    }
    const std::int32_t notches = GetMouseWheelNotches();
    return notches != 0 && !m_bar.HasFocus() &&
           ScrollBelowFocus(m_top - notches * static_cast<std::int32_t>(GetWheelScrollLines()), true);
}

// The focus.

std::optional<std::size_t> CSmItemListUI::GetFocused() const {
    return m_focus && *m_focus < m_names.size() ? m_focus : std::nullopt;
}

bool CSmItemListUI::Focus(std::size_t row) {
    if (m_names.empty()) {
        return false;
    }
    FocusPlace(std::min(row, m_names.size() - 1));
    return m_focus.has_value();
}

/// The owner hears that no row has it now.
void CSmItemListUI::DropFocus() {
    if (!m_focus || m_isPaused) {
        return;
    }
    SetLook(SmRowLook::Calm);
    m_isMoving = true;
    if (GsUIF::CItem* const focused = GsUIF::TheUIControl.GetFocusItem();
        focused && focused->GetParent() == m_item.Get()) {
        focused->KillFocus();
    }
    m_isMoving = false;
    m_focus.reset();
    TellFocus();
}

void CSmItemListUI::FocusPlace(std::size_t place) {
    const std::int32_t line = static_cast<std::int32_t>(place / GetColumns());
    DropFocus();
    ScrollTo(std::clamp(m_top, line - m_layout.rows + 1, line));
    GetCell(place - GetTopRow())->SetFocusQuietly();
}

void CSmItemListUI::TellFocus() {
    m_owner.OnRowFocused(GetFocused());
}

void CSmItemListUI::Pause() {
    m_isPaused = true;
    m_item->Enable(false);
}

void CSmItemListUI::Resume() {
    if (!m_isPaused) {
        return;
    }
    SetLook(SmRowLook::Calm);
    const std::optional<std::size_t> focus = std::exchange(m_focus, std::nullopt);
    m_isPaused = false;
    m_item->Enable(true);
    if (*m_byMouse) {
        GsUIF::TheUIControl.InvalidateHover();
    }
    if (!focus || !Focus(*focus)) {
        TellFocus();
    }
}

void CSmItemListUI::SetLook(SmRowLook look) {
    m_look = look;
    if (const std::optional<std::size_t> row = GetFocused()) {
        MayFail(m_nameStock.SetColor(m_names[*row], m_owner.GetRowColor(*row, look)));
    }
}

void CSmItemListUI::OnNavigate(GsUIF::CItem& /*list*/, GsUIF::SItemNavigation& navigation) {
    using GsUIF::Direction;
    if (!m_focus) {  // the mouse is on the bar
        navigation.target = GetCell(m_lastCell);
        return;
    }
    const std::size_t count = GetPlaceCount(), columns = GetColumns();
    const std::size_t step = navigation.direction == Direction::Left    ? count - 1
                             : navigation.direction == Direction::Right ? 1
                             : navigation.direction == Direction::Up    ? count - columns
                                                                        : columns;
    const std::size_t target = (*m_focus + step) % count;
    if (target != *m_focus) {
        *m_byMouse = false;
        FocusPlace(target);
        PlaySystemSe(SystemSe::FocusMoved);
    }
    navigation.target = GsUIF::TheUIControl.GetFocusItem();
}

bool CSmItemListUI::OnNotify(GsUIF::CItem& /*list*/, const GsUIF::SItemNotify& notify) {
    const std::size_t cell = notify.item->GetId();
    if (cell < GetCellCount()) {
        OnCell(GetTopRow() + cell, notify);
    } else if (const std::optional<std::int32_t> top = m_bar.OnNotify(notify); top && ScrollTo(*top)) {
        *m_byMouse = true;
        PlaySystemSe(SystemSe::FocusMoved);
    }
    return false;
}

void CSmItemListUI::OnCell(std::size_t place, const GsUIF::SItemNotify& notify) {
    if (m_isPaused || m_isMoving) {
        return;
    }
    switch (notify.event) {
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            if (!GsUIF::TheUIControl.IsQuiet()) {
                *m_byMouse = notify.event == ItemEvent::FocusByMouse;
                PlaySystemSe(SystemSe::FocusMoved);
            }
            m_focus = place;
            m_lastCell = notify.item->GetId();
            SetLook(SmRowLook::Focused);
            TellFocus();
            break;
        case ItemEvent::Pressed:
            SetLook(SmRowLook::Pressed);
            break;
        case ItemEvent::DraggedOff:
            SetLook(SmRowLook::Calm);
            break;
        case ItemEvent::FocusLost:
            SetLook(SmRowLook::Calm);
            m_focus.reset();
            TellFocus();
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            *m_byMouse = notify.event == ItemEvent::Clicked;
            SetLook(SmRowLook::Focused);
            if (const std::optional<std::size_t> row = GetFocused()) {
                PlaySystemSe(SystemSe::Decide);
                m_owner.OnRowDecided(*row);
            }
            break;
        default:
            break;
    }
}

// The picture.

std::optional<POINT> CSmItemListUI::GetRowPlace(std::size_t row) const {
    const std::size_t top = GetTopRow();
    return row >= top && row < top + GetCellCount() ? std::optional(GetCell(row - top)->GetScreenPosition())
                                                    : std::nullopt;
}

std::optional<std::size_t> CSmItemListUI::FindRow(POINT at) const {
    for (std::size_t row = GetTopRow(); row < std::min(GetTopRow() + GetCellCount(), m_names.size()); ++row) {
        if (GetCell(row - GetTopRow())->GetScreenRect().Contains(at)) {
            return row;
        }
    }
    return std::nullopt;
}

HRESULT CSmItemListUI::DrawCursor() {
    if (const std::optional<POINT> place = m_focus ? GetRowPlace(*m_focus) : std::nullopt) {
        m_cursor.SetPosition(*place);
        return m_cursor.Draw(TheGraphics);
    }
    return S_OK;
}

HRESULT CSmItemListUI::Draw(CGsSprite& sprites) {
    TRY(DrawCursor());
    const std::size_t top = GetTopRow(), end = std::min(top + GetCellCount(), m_names.size());
    sprites.SetTexture(m_common);
    TRY(sprites.SetBlend(GsBlendNormal));
    for (std::size_t row = top; row < end; ++row) {
        if (m_nameStock.IsSet(m_names[row])) {
            TRY(m_owner.DrawRow(sprites, row, *GetRowPlace(row)));
        }
    }
    TRY(m_bar.Draw(sprites));
    TRY(sprites.FlushTo(TheGraphics));
    for (std::size_t row = top; row < end; ++row) {
        if (m_nameStock.IsSet(m_names[row])) {
            const POINT place = *GetRowPlace(row);
            TRY(m_nameStock.Draw(m_names[row], {place.x + m_layout.nameAt.x, place.y + m_layout.nameAt.y}));
        }
    }
    return S_OK;
}
