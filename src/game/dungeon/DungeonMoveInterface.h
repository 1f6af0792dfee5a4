// What the player wants to do while the party stands still: from the buttons of the cockpit, or from the keys.
#pragma once

#include <array>
#include <cstdint>

#include "base/Geometry.h"

class CInputPlus;

enum class DungeonMoveCommand : std::int32_t {
    None = 0,
    Forward = 1,
    TurnRight = 2,
    TurnLeft = 3,
    Back = 4,
    Items = 5,
    Menu = 6,
    StepRight = 7,  ///< Without turning.
    StepLeft = 8,
};

class CDungeonMoveInterface {
public:
    /// The buttons 1 to 6, each for the command of its number.
    static constexpr std::array<RECT, 6> Buttons{{{669, 368, 740, 388},
                                                  {718, 389, 789, 409},
                                                  {618, 389, 689, 409},
                                                  {669, 411, 740, 431},
                                                  {628, 328, 699, 348},
                                                  {712, 328, 783, 348}}};

    /// Once per frame.
    void Update(const CInputPlus& input);

    DungeonMoveCommand GetCommand() const { return m_command; }
    /// The button under the mouse; None for none.
    DungeonMoveCommand GetHovered() const { return m_hovered; }

private:
    DungeonMoveCommand m_command = DungeonMoveCommand::None;
    DungeonMoveCommand m_hovered = DungeonMoveCommand::None;
};
