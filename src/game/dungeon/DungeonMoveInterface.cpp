#include "DungeonMoveInterface.h"

#include <algorithm>

#include "app/InputPlus.h"

namespace {

using enum DungeonMoveCommand;

DungeonMoveCommand FindButton(POINT mouse) {
    const auto& buttons = CDungeonMoveInterface::Buttons;
    const auto found = std::ranges::find_if(buttons, [mouse](const RECT& area) { return area.Contains(mouse); });
    return found == buttons.end() ? None : static_cast<DungeonMoveCommand>(found - buttons.begin() + 1);
}

/// A movement button acts while it is held, a menu button when it is released. A button held elsewhere keeps the menu
/// key from working.
DungeonMoveCommand GetMouseCommand(const CInputPlus& input, DungeonMoveCommand hovered) {
    const bool isMenuButton = hovered == Items || hovered == Menu;
    DungeonMoveCommand command = input.IsButtonPushed(Button::Menu) ? Menu : None;
    if (input.IsButtonDown(Button::MouseLeft) && !isMenuButton) {
        command = hovered;
    }
    if (input.IsButtonReleased(Button::MouseLeft) && isMenuButton) {
        command = hovered;
    }
    return input.IsButtonReleased(Button::MouseRight) ? Menu : command;
}

DungeonMoveCommand GetKeyCommand(const CInputPlus& input) {
    constexpr std::pair<std::uint64_t, DungeonMoveCommand> Keys[] = {
        {Button::Right, TurnRight}, {Button::Left, TurnLeft}, {Button::Up, Forward}, {Button::Down, Back}};
    const auto held = std::ranges::find_if(Keys, [&](const auto& key) { return input.IsButtonDown(key.first); });
    return held == std::end(Keys) ? None : held->second;
}

DungeonMoveCommand WithoutTurning(DungeonMoveCommand command) {
    return command == TurnRight ? StepRight : command == TurnLeft ? StepLeft : command;
}

}  // namespace

void CDungeonMoveInterface::Update(const CInputPlus& input) {
    m_hovered = FindButton(input.GetMousePos());
    m_command = GetMouseCommand(input, m_hovered);
    if (m_command == None) {
        m_command = GetKeyCommand(input);
    }
    if (input.IsButtonDown(Button::Strafe)) {
        m_command = WithoutTurning(m_command);
    }
}
