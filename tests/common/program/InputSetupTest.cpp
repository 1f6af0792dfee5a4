#include "InputSetup.h"

#include <gtest/gtest.h>

#include "MainWindow.h"
#include "VirtualJoystick.h"
#include "dx/JoyStick.h"
#include "pads/GamePad.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"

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
    constexpr std::array<std::uint8_t, 256> NoKeys{};
    for (const bool isFocused : {false, true}) {
        TheAppState.windowFocused = isFocused;
        AppUpdatePad(16, false);
        TheInput.Update(SInputFrame{NoKeys});
        AppAddPadButtons();
        EXPECT_EQ(TheInput.IsButtonDown(Button::Confirm), isFocused);
    }
    InjectPadButtons(0);
    AppResetInput();
    TheAppState.windowFocused = false;
    TheSystemInf.SetControllerType(CSystemInf::NoController);
}
