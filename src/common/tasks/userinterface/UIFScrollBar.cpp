#include "userinterface/UIFScrollBar.h"

#include <algorithm>
#include <cmath>

#include "app/InputPlus.h"
#include "app/Log.h"

namespace GsUIF {

namespace {

constexpr std::int32_t DragMargin = 32;  // how far the mouse may leave the track while it drags

constexpr RECT Grown(const RECT& rect, std::int32_t by) {
    return {rect.left - by, rect.top - by, rect.right + by, rect.bottom + by};
}
std::int32_t Share(std::int32_t part, std::int32_t of, std::int32_t whole) {
    return of == 0 ? 0 : static_cast<std::int32_t>(std::floor(static_cast<double>(part) / of * whole + 0.5));
}

}  // namespace

bool CScrollBarForm::SetRange(const SScrollRange& range) {
    if (range.step <= 0) {
        LogFail(E_INVALIDARG);
        return false;
    }
    m_range = range;
    m_count = std::clamp((range.max - range.min) / range.step, 1, MaxCount);
    m_page = std::clamp(range.page, 1, m_count);
    m_value = std::min(m_value, m_count);
    return true;
}

void CScrollBarForm::SetValue(std::int32_t value) {
    value = std::max(std::min(value, m_range.max) - m_range.min, 0) / m_range.step;
    m_value = std::min(value, m_count);
}

// Geometry.

RECT CScrollBarForm::GetTrack() const {
    RECT track = m_item->GetScreenRect();
    std::int32_t& start = m_options.isHorizontal ? track.left : track.top;
    std::int32_t& end = m_options.isHorizontal ? track.right : track.bottom;
    start += m_options.arrowSize;
    end = std::max(end - m_options.arrowSize, start);
    return track;
}

std::int32_t CScrollBarForm::GetTrackLength() const {
    const RECT track = GetTrack();
    return m_options.isHorizontal ? track.Width() : track.Height();
}

std::int32_t CScrollBarForm::GetThumbLength() const {
    const std::int32_t track = GetTrackLength();
    const auto share = static_cast<std::int32_t>(std::int64_t{m_page} * track / m_count);
    return std::min(m_options.thumbLength > 0 ? m_options.thumbLength : std::max(share, 1), track);
}

std::int32_t CScrollBarForm::GetThumbPlace() const {
    return m_dragPlace >= 0 ? m_dragPlace : Share(std::min(GetLastValue(), m_value), GetLastValue(), GetTravel());
}

std::int32_t CScrollBarForm::ValueAt(std::int32_t place) const {
    return Share(place, GetTravel(), GetLastValue());
}

RECT CScrollBarForm::GetPartRect(ScrollPart part) const {
    const RECT whole = m_item->GetScreenRect();
    const RECT track = GetTrack();
    const std::int32_t thumb = Along({track.left, track.top}) + GetThumbPlace();
    const auto slice = [&](std::int32_t from, std::int32_t to) {
        return m_options.isHorizontal ? RECT{from, whole.top, to, whole.bottom}
                                      : RECT{whole.left, from, whole.right, to};
    };
    const POINT start{whole.left, whole.top}, end{whole.right, whole.bottom};
    switch (part) {
        case ScrollPart::Forward:
            return slice(Along(end) - m_options.arrowSize, Along(end));
        case ScrollPart::Back:
            return slice(Along(start), Along(start) + m_options.arrowSize);
        case ScrollPart::Thumb:
            return slice(thumb, thumb + GetThumbLength());
        case ScrollPart::After:
            return slice(thumb + GetThumbLength(), Along({track.right, track.bottom}));
        case ScrollPart::Before:
            return slice(Along({track.left, track.top}), thumb);
        case ScrollPart::None:
            break;
    }
    return {};
}

ScrollPart CScrollBarForm::FindPart(POINT position) const {
    using enum ScrollPart;
    for (const ScrollPart part : {Forward, Back, Thumb, After, Before}) {
        if (GetPartRect(part).Contains(position)) {
            return m_options.jumpsToMouse && (part == After || part == Before) ? Thumb : part;
        }
    }
    return None;
}

bool CScrollBarForm::HitTest(const CItem& item, POINT position) {
    return m_options.onlyParts ? FindPart(position) != ScrollPart::None : IItemHandler::HitTest(item, position);
}

// What the owner hears.

void CScrollBarForm::Notify(ItemEvent event, ScrollPart part, bool byMouse) {
    if (part != ScrollPart::None) {
        m_item->NotifyParent(
            {.event = event, .item = m_item, .value = static_cast<std::int32_t>(part), .byMouse = byMouse});
    }
}

void CScrollBarForm::EnterPart(ScrollPart part) {
    if (part != m_part) {
        Notify(ItemEvent::PartLeft, m_part);
        m_part = part;
        Notify(ItemEvent::PartEntered, m_part);
    }
}

void CScrollBarForm::ChangeValue(std::int32_t value, bool byMouse) {
    if (value != m_value) {
        m_value = value;
        m_item->NotifyParent({.event = ItemEvent::ValueChanged, .item = m_item, .value = value, .byMouse = byMouse});
    }
}

void CScrollBarForm::Scroll(std::int32_t steps, bool toLastPage, bool byMouse) {
    ChangeValue(std::clamp(m_value + steps, 0, toLastPage ? m_count - m_page : m_count), byMouse);
}

// The mouse.

void CScrollBarForm::OnMouse(CItem& /*item*/, POINT position, bool /*inside*/) {
    m_mouse = position;
    switch (m_state) {
        case State::Idle:
            EnterPart(FindPart(position));
            break;
        case State::Pressed:
            if (FindPart(position) != m_part) {
                m_state = State::PressedOutside;
                Notify(ItemEvent::PartDraggedOff, m_part);
            }
            break;
        case State::PressedOutside:
            if (FindPart(position) == m_part) {
                m_state = State::Pressed;
                Notify(ItemEvent::PartPressed, m_part);
            }
            break;
        case State::Dragged:
        case State::DraggedOutside:
            Drag();
            break;
        case State::ScrolledByKey:
            break;
    }
}

/// Too far beside the track the thumb goes back to where it was taken.
void CScrollBarForm::Drag() {
    const bool isInside = Grown(GetTrack(), DragMargin).Contains(m_mouse);
    if (isInside != (m_state == State::Dragged)) {
        m_state = isInside ? State::Dragged : State::DraggedOutside;
        Notify(isInside ? ItemEvent::PartPressed : ItemEvent::PartDraggedOff, m_part);
    }
    if (!isInside) {
        m_dragPlace = m_grabPlace;
        ChangeValue(m_grabValue, true);
        return;
    }
    m_dragPlace = std::clamp(m_grabPlace + Along(m_mouse) - m_grabMouse, 0, GetTravel());
    ChangeValue(ValueAt(m_dragPlace), true);
    if (m_options.snaps) {
        m_dragPlace = -1;
    }
}

void CScrollBarForm::Press(bool byPage) {
    Notify(ItemEvent::PartPressed, m_part);
    if (m_part != ScrollPart::Thumb) {
        m_state = State::Pressed;
        ScrollByPart(byPage);
        return;
    }
    m_state = State::Dragged;
    m_grabValue = m_value;
    m_grabPlace = GetThumbPlace();
    m_grabMouse = Along(m_mouse);
    if (m_options.jumpsToMouse) {
        const RECT thumb = GetPartRect(ScrollPart::Thumb);
        m_grabMouse = Along({(thumb.left + thumb.right) / 2, (thumb.top + thumb.bottom) / 2});
        Drag();
    }
}

void CScrollBarForm::ScrollByPart(bool byPage) {
    const std::int32_t arrowStep = byPage ? m_page : 1;
    switch (m_part) {
        case ScrollPart::Forward:
            return Scroll(arrowStep, m_options.stopsAtLastPage, true);
        case ScrollPart::Back:
            return Scroll(-arrowStep, m_options.stopsAtLastPage, true);
        case ScrollPart::After:
            return Scroll(m_page, true, true);
        case ScrollPart::Before:
            return Scroll(-m_page, true, true);
        default:
            return;
    }
}

void CScrollBarForm::Release(CItem& item) {
    m_state = State::Idle;
    m_dragPlace = -1;
    item.EndCapture();
    item.InvalidateHover();
    const ScrollPart part = FindPart(m_mouse);
    if (part == m_part) {
        Notify(ItemEvent::PartEntered, m_part);
    } else {
        EnterPart(part);
    }
}

void CScrollBarForm::OnWheel(CItem& /*item*/, std::int32_t notches, std::int32_t scrollLines) {
    if (m_state == State::Idle) {
        Scroll(-notches * scrollLines, m_options.stopsAtLastPage, true);
    }
}

// Keys, the mouse's buttons among them.

void CScrollBarForm::OnKey(CItem& item, const SItemKeys& keys) {
    const bool byPage = (keys.held & Button::Confirm) != 0;
    switch (m_state) {
        case State::Idle:
            if (ScrollByKey(item, keys, keys.pushed)) {
                return;
            }
            if ((keys.held & Button::MouseLeft) && m_part != ScrollPart::None) {
                item.BeginCapture();
                Press(byPage);
                return;
            }
            return IItemHandler::OnKey(item, keys);
        case State::Pressed:
            if (!(keys.held & Button::MouseLeft)) {
                Release(item);
            } else if (keys.repeated & Button::MouseLeft) {
                ScrollByPart(byPage);
            }
            return;
        case State::PressedOutside:
        case State::Dragged:
        case State::DraggedOutside:
            if (!(keys.held & Button::MouseLeft)) {
                Release(item);
            }
            return;
        case State::ScrolledByKey:
            if (!ScrollByKey(item, keys, keys.pushed | keys.repeated) &&
                !(keys.held & (m_options.isHorizontal ? Button::Left | Button::Right : Button::Up | Button::Down))) {
                Notify(ItemEvent::PartLeft, m_part, false);
                m_part = ScrollPart::None;
                m_state = State::Idle;
                item.EndCapture();
            }
            return;
    }
}

bool CScrollBarForm::ScrollByKey(CItem& item, const SItemKeys& keys, std::uint64_t wanted) {
    const bool isBack = (wanted & (m_options.isHorizontal ? Button::Left : Button::Up)) != 0;
    const bool isForward = (wanted & (m_options.isHorizontal ? Button::Right : Button::Down)) != 0;
    if (m_options.ignoresKeys || (!isBack && !isForward)) {
        return false;
    }
    const ScrollPart arrow = isBack ? ScrollPart::Back : ScrollPart::Forward;
    if (m_state != State::ScrolledByKey || arrow != m_part) {
        if (arrow != m_part) {
            Notify(ItemEvent::PartLeft, m_part, false);
        }
        m_part = arrow;
        Notify(ItemEvent::PartPressed, m_part, false);
        m_state = State::ScrolledByKey;
        item.BeginCapture();
    }
    const std::int32_t step = (keys.held & Button::Confirm) ? m_page : 1;
    Scroll(isBack ? -step : step, m_options.stopsAtLastPage, false);
    return true;
}

// The focus.

bool CScrollBarForm::OnFocusGained(CItem& item, CItem* /*previous*/, bool byMouse) {
    m_state = State::Idle;
    m_part = ScrollPart::None;
    item.NotifyParent({.event = byMouse ? ItemEvent::FocusByMouse : ItemEvent::FocusByKeys, .item = &item});
    return false;
}

bool CScrollBarForm::OnFocusLost(CItem& item, CItem* /*next*/) {
    Notify(ItemEvent::PartLeft, m_part);
    m_part = ScrollPart::None;
    m_state = State::Idle;
    m_dragPlace = -1;
    item.NotifyParent({.event = ItemEvent::FocusLost, .item = &item});
    return false;
}

}  // namespace GsUIF
