#include "DungeonMoveInterface.h"

#include <gtest/gtest.h>

#include "app/InputPlus.h"

TEST(DungeonMoveInterface, ReadsOneCommandAFrame) {
    using enum DungeonMoveCommand;
    using Button::MouseLeft, Button::MouseRight, Button::Strafe, Button::Up, Button::Down, Button::Left, Button::Right;
    constexpr POINT Elsewhere{10, 10}, OnForward{669, 368}, BelowForward{740, 388}, OnRight{730, 400},
        OnItems{630, 330}, OnMenu{712, 328};
    const struct {
        const char* what;
        POINT mouse;
        std::uint64_t held, pushed, released;
        DungeonMoveCommand command, hovered;
    } cases[] = {
        {"nothing", Elsewhere, 0, 0, 0, None, None},
        {"over a button", OnForward, 0, 0, 0, None, Forward},
        {"its far corner is outside", BelowForward, MouseLeft, 0, 0, None, None},
        {"held there", OnForward, MouseLeft, 0, 0, Forward, Forward},
        {"a menu button held", OnItems, MouseLeft, 0, 0, None, Items},
        {"a menu button released", OnItems, 0, 0, MouseLeft, Items, Items},
        {"the other one", OnMenu, 0, 0, MouseLeft, Menu, Menu},
        {"a movement button released", OnForward, 0, 0, MouseLeft, None, Forward},
        {"menu key", Elsewhere, Button::Menu, Button::Menu, 0, Menu, None},
        {"menu key, with the mouse held elsewhere", Elsewhere, MouseLeft, Button::Menu, 0, None, None},
        {"menu key, with the mouse held on a button", OnRight, MouseLeft, Button::Menu, 0, TurnRight, TurnRight},
        {"right click", OnForward, MouseLeft, 0, MouseRight, Menu, Forward},
        {"strafing by mouse", OnRight, MouseLeft | Strafe, 0, 0, StepRight, TurnRight},
        {"strafing by key", Elsewhere, Left | Strafe, 0, 0, StepLeft, None},
        {"forward is forward", Elsewhere, Up | Strafe, 0, 0, Forward, None},
        {"right before left", Elsewhere, Right | Left | Up, 0, 0, TurnRight, None},
        {"up before down", Elsewhere, Up | Down, 0, 0, Forward, None},
        {"back", Elsewhere, Down, 0, 0, Back, None},
    };
    for (const auto& row : cases) {
        CInputPlus input;
        input.SetClientSize(800, 600);
        input.AddButtons(row.held, row.pushed, 0, row.released);
        input.SetMousePos(row.mouse);
        CDungeonMoveInterface moves;
        moves.Update(input);
        EXPECT_EQ(moves.GetCommand(), row.command) << row.what;
        EXPECT_EQ(moves.GetHovered(), row.hovered) << row.what;
    }
}
