#include "userinterface/UIFRadioButton.h"

#include <cstdlib>

#include "app/InputPlus.h"

namespace GsUIF {

CRadioButtonForm::Option CRadioButtonForm::FindOption(const CItem& item, POINT position) const {
    const POINT corner = item.GetScreenPosition();
    const POINT place{position.x - corner.x, position.y - corner.y};
    for (std::size_t option = 0; option < m_options.options.size(); ++option) {
        if (!m_options.options[option].isDisabled && m_options.options[option].rect.Contains(place)) {
            return option;
        }
    }
    return {};
}

bool CRadioButtonForm::HitTest(const CItem& item, POINT position) {
    return m_options.onlyOptions ? FindOption(item, position).has_value() : IItemHandler::HitTest(item, position);
}

void CRadioButtonForm::Notify(CItem& item, ItemEvent event, Option option, bool byMouse) {
    if (option) {
        item.NotifyParent(
            {.event = event, .item = &item, .value = static_cast<std::int32_t>(*option), .byMouse = byMouse});
    }
}

void CRadioButtonForm::SetCurrent(CItem& item, Option option, bool byMouse) {
    if (option != m_current) {
        Notify(item, ItemEvent::OptionLeft, m_current, byMouse);
        m_current = option;
        Notify(item, ItemEvent::OptionEntered, m_current, byMouse);
    }
}

// The mouse.

void CRadioButtonForm::OnMouse(CItem& item, POINT position, bool /*inside*/) {
    m_mouse = position;
    const Option below = FindOption(item, position);
    if (m_state == State::Idle) {
        SetCurrent(item, below, true);
    } else if ((below == m_current) != (m_state == State::Pressed)) {
        const bool isBack = below == m_current;
        m_state = isBack ? State::Pressed : State::PressedOutside;
        Notify(item, isBack ? ItemEvent::OptionPressed : ItemEvent::OptionDraggedOff, m_current, true);
    }
}

void CRadioButtonForm::OnWheel(CItem& item, std::int32_t notches, std::int32_t /*scrollLines*/) {
    if (m_options.takesWheel && m_state == State::Idle) {
        for (std::int32_t step = std::abs(notches); step > 0; --step) {
            Step(item, notches < 0, true);
        }
    }
}

void CRadioButtonForm::Release(CItem& item) {
    const bool isClick = m_state == State::Pressed;
    m_state = State::Idle;
    item.EndCapture();
    item.InvalidateHover();
    if (isClick && m_current != m_selected) {
        m_selected = m_current;
        Notify(item, ItemEvent::OptionClicked, m_selected, true);
    }
    const Option below = FindOption(item, m_mouse);
    if (below == m_current) {
        Notify(item, ItemEvent::OptionEntered, m_current, true);
    } else {
        SetCurrent(item, below, true);
    }
}

// Keys, the mouse's buttons among them.

bool CRadioButtonForm::Step(CItem& item, bool forward, bool byMouse) {
    const std::size_t count = m_options.options.size();
    std::size_t option = m_current.value_or(forward ? count - 1 : 0);
    for (std::size_t tries = 0; tries < count; ++tries) {
        option = (option + (forward ? 1 : count - 1)) % count;
        if (!m_options.options[option].isDisabled) {
            SetCurrent(item, option, byMouse);
            Notify(item, ItemEvent::OptionEntered, m_current, byMouse);  // also where the way led back to it
            return true;
        }
    }
    return false;
}

bool CRadioButtonForm::StepByKey(CItem& item, std::uint64_t keys) {
    const std::uint64_t back = (m_options.isVertical ? Button::Up : 0) | (m_options.isHorizontal ? Button::Left : 0);
    const std::uint64_t on = (m_options.isVertical ? Button::Down : 0) | (m_options.isHorizontal ? Button::Right : 0);
    return (keys & (back | on)) != 0 && Step(item, (keys & on) != 0, false);
}

void CRadioButtonForm::OnKey(CItem& item, const SItemKeys& keys) {
    if (m_state != State::Idle) {
        if (!(keys.held & Button::MouseLeft)) {
            Release(item);
        }
        return;
    }
    if (StepByKey(item, keys.repeated)) {
        return;
    }
    if (m_current && (keys.pushed & Button::MouseLeft)) {
        m_state = State::Pressed;
        item.BeginCapture();
        Notify(item, ItemEvent::OptionPressed, m_current, true);
        return;
    }
    if (m_current && m_current != m_selected && (keys.pushed & Button::Confirm)) {
        m_selected = m_current;
        Notify(item, ItemEvent::OptionDecided, m_selected, false);
    }
    IItemHandler::OnKey(item, keys);
}

// The focus.

bool CRadioButtonForm::OnFocusGained(CItem& item, CItem* /*previous*/, bool byMouse) {
    m_state = State::Idle;
    m_current = byMouse ? Option() : Option(m_selected.value_or(0));
    item.NotifyParent({.event = byMouse ? ItemEvent::FocusByMouse : ItemEvent::FocusByKeys, .item = &item});
    return false;
}

bool CRadioButtonForm::OnFocusLost(CItem& item, CItem* /*next*/) {
    SetCurrent(item, {}, false);
    m_state = State::Idle;
    item.NotifyParent({.event = ItemEvent::FocusLost, .item = &item});
    return false;
}

}  // namespace GsUIF
