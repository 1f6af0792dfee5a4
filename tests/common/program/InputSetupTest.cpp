#include "InputSetup.h"

#include <gtest/gtest.h>

#include "MainWindow.h"
#include "VirtualJoystick.h"
#include "dx/JoyStick.h"
#include "pads/GamePad.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"
#include "window/KeyCodes.h"

namespace {

/// One frame with these keys held.
void ReadInput(std::initializer_list<VirtualKey> held = {}) {
    std::array<std::uint8_t, 256> keys{};
    for (const VirtualKey key : held) {
        keys[key] = 0x80;
    }
    AppUpdatePad(16, false);
    SInputFrame frame{keys};
    frame.readJoysticks = true;
    TheInput.Update(frame);
    AppAddPadButtons();
}

}  // namespace

TEST(InputSetup, JoysticksUsedForAnotherProgramDontReachTheGame) {
    VirtualJoystick joystick(VirtualJoystick::Kind::Other);
    ASSERT_EQ(AppStartInput(), S_OK);
    const auto press = [&joystick] {
        joystick.SetButton(2, true);
        joystick.SetButton(2, false);
    };
    const auto isPressed = [] {
        IInputDevice::Inputs inputs;
        return TheJoysticks[0].Poll(inputs) && inputs.down[34];
    };
    press();
    AppUpdatePad(16, false);
    EXPECT_TRUE(isPressed());
    press();
    AppUpdatePad(16, true);  // the game came back to the front
    EXPECT_FALSE(isPressed());
    AppResetInput();
}

TEST(InputSetup, ThePadIsHeardOnlyWhileTheGameHasTheFocus) {
    TheSystemInf.SetControllerType(CSystemInf::PadController);
    ASSERT_TRUE(SystemInfSetDefaultKeyMap(TheKeyAssign));
    ASSERT_EQ(AppStartInput(), S_OK);
    InjectPadButtons(PadButton::A);
    for (const bool isFocused : {false, true}) {
        TheAppState.windowFocused = isFocused;
        ReadInput();
        EXPECT_EQ(TheInput.IsButtonDown(Button::Confirm), isFocused);
    }
    InjectPadButtons(0);
    AppResetInput();
    TheAppState.windowFocused = false;
    TheSystemInf.SetControllerType(CSystemInf::NoController);
}

TEST(InputSetup, WhatNoButtonStandsForPutsNoControllerInThePlayersHand) {
    VirtualJoystick joystick(VirtualJoystick::Kind::Other);
    ASSERT_EQ(AppStartInput(), S_OK);
    TheInput.ClearKeyMap();
    TheInput.AddKeyMap(Button::Confirm, 0, VK_RETURN);
    TheInput.AddKeyMap(Button::Confirm, 1, 34);
    joystick.SetButton(2, true);
    ReadInput();
    EXPECT_TRUE(AppIsControllerInHand());
    ReadInput({VK_RETURN});
    EXPECT_FALSE(AppIsControllerInHand());
    joystick.SetButton(3, true);
    ReadInput();
    EXPECT_FALSE(AppIsControllerInHand());
    AppResetInput();
}
