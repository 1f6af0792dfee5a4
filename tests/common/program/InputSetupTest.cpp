#include "InputSetup.h"

#include <gtest/gtest.h>

#include "VirtualJoystick.h"
#include "dx/JoyStick.h"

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
