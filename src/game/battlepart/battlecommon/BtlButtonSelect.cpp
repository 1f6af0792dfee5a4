#include "battlecommon/BtlButtonSelect.h"

#include <algorithm>

#include "app/InputPlus.h"
#include "app/Log.h"
#include "battlecommon/BattleSe.h"

namespace {

constexpr std::uint32_t GreyedColor = 0x707070;

struct SDirection {
    std::uint64_t button;
    std::int8_t SBtlButtonWays::*way;
};
constexpr SDirection Directions[] = {{Button::Up, &SBtlButtonWays::up},
                                     {Button::Down, &SBtlButtonWays::down},
                                     {Button::Left, &SBtlButtonWays::left},
                                     {Button::Right, &SBtlButtonWays::right}};

}  // namespace

const SBattleSprite* CBtlButtonSelect::GetLook() const {
    return Has(Hidden)     ? nullptr
           : Has(Disabled) ? &looks.disabled
           : Has(Pressed)  ? &looks.pressed
           : Has(Hovered)  ? &looks.hover
                           : &looks.normal;
}

void CBtlButtonSelect::Update() {
    const SBattleSprite* const look = GetLook();
    if (!CanHaveFocus()) {
        return;
    }
    const RECT area{look->x, look->y, look->x + look->width, look->y + look->height};
    const std::uint8_t before = state;
    state &= Greyed;
    if (!area.Contains(TheInput.GetMousePos())) {
        return;
    }
    state |= Hovered;
    if (TheInput.IsButtonDown(Button::MouseLeft)) {
        state |= Pressed;
    } else if (!TheInput.IsButtonReleased(Button::MouseLeft) || (before & Pressed) == 0) {
        if ((before & Hovered) == 0) {
            PlaySystemSe(SystemSe::FocusMoved);
        }
    } else if (Has(Greyed)) {
        PlaySystemSe(BattleSe::Refused);
    } else {
        PlaySystemSe(SystemSe::Decide);
        state |= Decided | Pressed;
    }
}

HRESULT CBtlButtonSelect::Draw(const CTexture* texture) const {
    const SBattleSprite* const look = GetLook();
    if (!look) {
        return S_OK;
    }
    SBattleSprite sprite = *look;
    if (Has(Greyed)) {
        sprite.rgb = GreyedColor;
    }
    return BattleDrawSprites(texture, {&sprite, 1});
}

void CBtlButtonSelectList::SetLooks(std::size_t button, const SBtlButtonLooks& looks, POINT offset) {
    SBtlButtonLooks& own = m_buttons.at(button).looks;
    own = looks;
    for (SBattleSprite* const look : {&own.normal, &own.hover, &own.pressed, &own.disabled}) {
        look->x += offset.x;
        look->y += offset.y;
    }
}

void CBtlButtonSelectList::SetState(std::size_t button, std::uint8_t flag, bool on) {
    std::uint8_t& state = m_buttons.at(button).state;
    state &= CBtlButtonSelect::Greyed;
    state = static_cast<std::uint8_t>(on ? state | flag : state & ~flag);
}

void CBtlButtonSelectList::ClearStates() {
    for (CBtlButtonSelect& button : m_buttons) {
        button.state = 0;
    }
}

std::int32_t CBtlButtonSelectList::Find(std::uint8_t state) const {
    const auto found =
        std::ranges::find_if(m_buttons, [state](const CBtlButtonSelect& button) { return button.Has(state); });
    return found == m_buttons.end() ? -1 : static_cast<std::int32_t>(found - m_buttons.begin());
}

void CBtlButtonSelectList::SetHovered(std::int32_t button) {
    for (CBtlButtonSelect& each : m_buttons) {
        each.state &= static_cast<std::uint8_t>(~(CBtlButtonSelect::Hovered | CBtlButtonSelect::Pressed));
    }
    RestoreHovered(button);
}

void CBtlButtonSelectList::RestoreHovered(std::int32_t button) {
    if (IsButton(button)) {
        At(button).state |= CBtlButtonSelect::Hovered;
    }
}

/// Past those that can't have the focus. Without any that can it stays where it was.
std::int32_t CBtlButtonSelectList::Walk(std::int32_t from, std::int8_t SBtlButtonWays::*direction) const {
    std::int32_t at = from;
    for (std::size_t tried = 0; tried <= m_buttons.size(); ++tried) {
        const auto way = static_cast<std::size_t>(at + 1);
        at = way < m_ways.size() ? m_ways[way].*direction : -1;
        if (!IsButton(at)) {
            return -1;
        }
        if (m_buttons[static_cast<std::size_t>(at)].CanHaveFocus()) {
            return at;
        }
    }
    return from;
}

void CBtlButtonSelectList::UpdateKeys() {
    for (CBtlButtonSelect& button : m_buttons) {
        button.state &= static_cast<std::uint8_t>(~CBtlButtonSelect::Decided);
    }
    m_keyButton = GetHovered();
    const auto direction =
        std::ranges::find_if(Directions, [](const SDirection& each) { return TheInput.IsButtonRepeat(each.button); });
    m_moved = direction != std::end(Directions);
    if (m_moved) {
        m_keyButton = Walk(m_keyButton, direction->way);
        SetHovered(m_keyButton);
    }
    if (!IsButton(m_keyButton)) {
        return;
    }
    if (m_moved) {
        PlaySystemSe(SystemSe::FocusMoved);
    }
    if (TheInput.IsButtonPushed(Button::Confirm)) {
        CBtlButtonSelect& button = At(m_keyButton);
        const bool isRefused = button.Has(CBtlButtonSelect::Greyed) || !button.CanHaveFocus();
        PlaySystemSe(isRefused ? BattleSe::Refused : SystemSe::Decide);
        if (!isRefused) {
            button.state |= CBtlButtonSelect::Decided;
        }
    }
}

/// The button on which a press began has the mouse until it is let go.
void CBtlButtonSelectList::UpdateMouse() {
    if (m_captured >= 0) {
        At(m_captured).Update();
        if (!TheInput.IsButtonDown(Button::MouseLeft)) {
            m_captured = -1;
        }
        return;
    }
    for (std::size_t i = 0; i < m_buttons.size(); ++i) {
        m_buttons[i].Update();
        if (m_buttons[i].CanHaveFocus() && m_buttons[i].Has(CBtlButtonSelect::Pressed) &&
            !m_buttons[i].Has(CBtlButtonSelect::Decided)) {
            m_captured = static_cast<std::int32_t>(i);
        }
    }
}

bool CBtlButtonSelectList::Update() {
    constexpr std::uint64_t AnyDirection = Button::Up | Button::Down | Button::Left | Button::Right;
    if (TheInput.GetIdleTime() == 0) {
        m_followsMouse = true;
    } else if (TheInput.IsButtonRepeat(AnyDirection)) {
        m_followsMouse = false;
    }
    if (TheInput.IsButtonPushed(Button::Confirm)) {
        m_followsMouse = false;  // Enter is for what has the focus, also while the mouse moves
    }
    if (m_followsMouse) {
        m_moved = false;
        UpdateMouse();
    } else {
        UpdateKeys();
    }
    return GetDecided() >= 0;
}

bool CBtlButtonSelectList::UpdateKeepingFocus() {
    const std::int32_t before = GetHovered();
    const bool isDecided = Update();
    if (GetHovered() < 0) {
        RestoreHovered(before);
    }
    return isDecided;
}

HRESULT CBtlButtonSelectList::DrawAll(const CTexture* texture) const {
    for (const CBtlButtonSelect& button : m_buttons) {
        TRY(button.Draw(texture));
    }
    return S_OK;
}
