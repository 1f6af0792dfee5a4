#include "battlecommon/BattleScrollList.h"

#include <algorithm>

#include "MainWindow.h"
#include "app/InputPlus.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleMenuArt.h"
#include "battlecommon/BattleSe.h"

namespace {

constexpr float SlideTime = 0.25f;
constexpr std::array<SBtlButtonWays, 7> Ways{
    {{1, 1, 1, 1}, {0, 1, 0, 0}, {0, 2, 1, 1}, {1, 3, 2, 2}, {2, 4, 3, 3}, {3, 5, 4, 4}, {4, 5, 5, 5}}};

SBtlButtonLooks MakeArrow(std::int32_t x, std::int32_t y, std::int32_t number) {
    const auto look = [&](bool isLit) { return BattlePiece(x, y, MenuButtonArt::Arrow(number, isLit)); };
    return {look(false), look(true), look(true), look(false)};
}

}  // namespace

CBattleScrollList::CBattleScrollList(const SPlace& place) : m_place(place) {
    constexpr std::int32_t upY = 447, downY = 574, width = 274, height = 24;
    m_buttons.SetWays(Ways);
    m_buttons.SetLooks(UpArrow, MakeArrow(place.arrowX, upY, 0));
    m_buttons.SetLooks(DownArrow, MakeArrow(place.arrowX, downY, 1));
    for (std::int32_t row = 0; row < RowCount; ++row) {
        m_buttons.SetLooks(static_cast<std::size_t>(FirstRow + row),
                           SBtlButtonLooks::Area({place.rowX, RowTop(row), width, height, {}, 0, 0}));
    }
}

HRESULT CBattleScrollList::Open(std::vector<SEntry> entries, std::int32_t first) {
    m_entries = std::move(entries);
    m_isOpen = true;
    m_top = 0;
    m_slide.Set(SlideTime, m_place.away, 0);
    for (CBattleTextLabel& text : m_texts) {
        TRY(text.Create(128, {.size = 20, .shadowAlpha = 224, .lineWidth = m_place.arrowX - m_place.rowX}));
    }
    Lock();
    ScrollTo(first);
    return S_OK;
}

void CBattleScrollList::Close() {
    if (m_isOpen && m_slide.Target() == 0) {
        m_slide.Set(SlideTime, m_slide.Value(), m_place.away);
        Lock();
    }
}

bool CBattleScrollList::Slide() {
    if (StepAll(m_slide)) {
        return true;
    }
    if (m_isOpen && m_slide.Target() != 0) {
        m_isOpen = false;
        m_entries.clear();
        for (CBattleTextLabel& text : m_texts) {
            text.Release();
        }
    }
    return false;
}

void CBattleScrollList::Lock() {
    m_buttons.ClearStates();
    m_buttons.SetHidden(UpArrow, true);
    m_buttons.SetHidden(DownArrow, true);
}

void CBattleScrollList::Unlock(std::int32_t entry) {
    const std::int32_t button = FirstRow + entry - m_top;
    m_row = EntryOf(button) < 0 ? -1 : button;
    SetupButtons(m_row);
}

std::int32_t CBattleScrollList::EntryOf(std::int32_t button) const {
    const std::int32_t entry = m_top + button - FirstRow;
    return button >= FirstRow && button < DownArrow && entry < Count() ? entry : -1;
}

/// An arrow that leads nowhere is grey and takes no focus from the rows.
void CBattleScrollList::SetupButtons(std::int32_t focus) {
    m_buttons.ClearStates();
    for (const auto& [arrow, isAtEnd] : {std::pair(UpArrow, m_top < 1), {DownArrow, m_top + RowCount >= Count()}}) {
        m_buttons.SetGreyed(arrow, isAtEnd);
        m_buttons.SetDisabled(arrow, isAtEnd);
        focus = isAtEnd && focus == arrow ? m_row : focus;
    }
    for (std::int32_t button = FirstRow; button < DownArrow; ++button) {
        const std::int32_t entry = EntryOf(button);
        const auto row = static_cast<std::size_t>(button);
        if (entry < 0) {
            m_buttons.SetDisabled(row, true);
        } else {
            m_buttons.SetGreyed(row, !m_entries[static_cast<std::size_t>(entry)].isUsable);
        }
    }
    m_buttons.RestoreHovered(focus);
}

bool CBattleScrollList::ScrollTo(std::int32_t top) {
    const std::int32_t before = m_top;
    m_top = std::clamp(top, 0, std::max(Count() - RowCount, 0));
    for (std::int32_t row = 0; row < std::min(Count(), RowCount); ++row) {
        LogHr(m_texts[static_cast<std::size_t>(row)].SetText(m_entries[static_cast<std::size_t>(m_top + row)].text));
    }
    return m_top != before;
}

/// A key that leads from a row to an arrow scrolls, and the row keeps the focus.
bool CBattleScrollList::ScrollByArrow() {
    const std::int32_t arrow = m_buttons.GetHovered();
    const bool byKey = m_buttons.HasMoved();
    const bool isArrow = arrow == UpArrow || arrow == DownArrow;
    if (!isArrow || (!byKey && m_buttons.GetDecided() != arrow)) {
        return false;
    }
    ScrollTo(m_top + (arrow == UpArrow ? -1 : 1));
    SetupButtons(!byKey ? arrow : arrow == UpArrow ? FirstRow : LastRowButton());
    return true;
}

bool CBattleScrollList::ScrollByWheelOrPage() {
    const std::int64_t lines = std::int64_t{GetMouseWheelNotches()} * GetWheelScrollLines();
    const std::int32_t rows = lines != 0                                      ? (lines > 0 ? -1 : 1)
                              : TheInput.IsButtonRepeat(Button::PreviousPage) ? -RowCount
                              : TheInput.IsButtonRepeat(Button::NextPage)     ? RowCount
                                                                              : 0;
    if (rows == 0) {
        return false;
    }
    PlaySystemSe(SystemSe::Decide);
    const std::int32_t focus = m_buttons.GetHovered();
    ScrollTo(m_top + rows);
    SetupButtons(std::min(focus, std::max(LastRowButton(), 0)));
    return true;
}

CBattleScrollList::Change CBattleScrollList::Update() {
    const std::int32_t before = m_buttons.GetHovered();
    const bool isDecided = m_buttons.Update();
    if (m_buttons.GetHovered() < 0) {
        m_buttons.RestoreHovered(m_row);  // the mouse has left rows and arrows: Enter goes on working
    }
    const bool hasScrolled = ScrollByArrow() || ScrollByWheelOrPage();
    m_row = GetFocused() >= 0 ? m_buttons.GetHovered() : m_row;
    if (isDecided && !hasScrolled && GetDecided() >= 0) {
        return Change::Decided;
    }
    return hasScrolled || m_buttons.GetHovered() != before ? Change::Focus : Change::None;
}

HRESULT CBattleScrollList::DrawTexts(std::int32_t shiftY) {
    constexpr COLORREF grey = COLORREF::Rgb(0x80, 0x80, 0x80);
    for (std::int32_t row = 0; row < RowCount && m_top + row < Count(); ++row) {
        const bool isUsable = m_entries[static_cast<std::size_t>(m_top + row)].isUsable;
        TRY(m_texts[static_cast<std::size_t>(row)].Draw(m_place.rowX, RowTop(row) + shiftY, 255,
                                                        isUsable ? White : grey));
    }
    return S_OK;
}
