#include "dx/360Controller.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <chrono>

#include "VirtualJoystick.h"
#include "app/InputPlus.h"

namespace {

class Controller360 : public testing::Test {
protected:
    VirtualJoystick joystick{VirtualJoystick::Kind::GamePad};
    C360Controller pad;
};

}  // namespace

TEST_F(Controller360, EachInputHasItsButton) {
    struct Case {
        int axis;
        std::int16_t value;
        std::uint32_t button;
        std::uint8_t level;
    };
    const Case cases[] = {
        {SDL_CONTROLLER_AXIS_LEFTX, -32768, 16, 255},  {SDL_CONTROLLER_AXIS_LEFTX, 32767, 17, 255},
        {SDL_CONTROLLER_AXIS_LEFTY, -32768, 18, 255},  {SDL_CONTROLLER_AXIS_LEFTY, 32767, 19, 255},
        {SDL_CONTROLLER_AXIS_RIGHTX, -32768, 20, 255}, {SDL_CONTROLLER_AXIS_RIGHTX, 32767, 21, 255},
        {SDL_CONTROLLER_AXIS_RIGHTY, -32768, 22, 255}, {SDL_CONTROLLER_AXIS_RIGHTY, 32767, 23, 255},
        {SDL_CONTROLLER_AXIS_LEFTX, -6553, 24, 0},     {SDL_CONTROLLER_AXIS_LEFTX, 12849, 24, 61},
    };
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const Case& test = cases[i];
        joystick.SetAxis(test.axis, test.value);
        pad.Update(16, false);
        EXPECT_EQ(pad.GetHeld(), C360ButtonMask(test.button)) << i;
        EXPECT_EQ(*std::max_element(pad.GetLevels().begin(), pad.GetLevels().end()), test.level) << i;
        joystick.SetAxis(test.axis, 0);
    }
    joystick.SetAxis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 32767);
    joystick.SetButton(SDL_CONTROLLER_BUTTON_Y, true);
    joystick.SetButton(SDL_CONTROLLER_BUTTON_DPAD_LEFT, true);
    pad.Update(16, false);
    EXPECT_EQ(pad.GetHeld(), C360ButtonMask(15) | C360ButtonMask(13) | C360ButtonMask(2));

    joystick.Unplug();
    pad.Update(16, false);
    EXPECT_EQ(pad.GetHeld(), 0u);
    EXPECT_EQ(pad.GetReleased(), C360ButtonMask(15) | C360ButtonMask(13) | C360ButtonMask(2));
}

TEST_F(Controller360, HeldButtonsRepeatAndReachTheInput) {
    constexpr std::uint32_t A = PadButton::A;
    pad.SetKeyRepeat(400, 33);
    C360KeyMap keys;
    keys.Add(Button::Confirm, A);
    joystick.SetButton(SDL_CONTROLLER_BUTTON_A, true);
    std::vector<std::uint32_t> repeats;
    std::uint32_t time = 0;
    for (; time <= 500; time += 10) {
        pad.Update(10, false);
        if ((pad.GetRepeat() & A) != 0) {
            repeats.push_back(time);
        }
        CInputPlus input;
        keys.Apply(input, pad);
        EXPECT_TRUE(input.IsButtonDown(Button::Confirm));
        EXPECT_EQ(input.IsButtonPushed(Button::Confirm), time == 0);
    }
    EXPECT_EQ(repeats, (std::vector<std::uint32_t>{0, 400, 440, 480}));
}

TEST_F(Controller360, TheThreadKeepsShortPresses) {
    ASSERT_EQ(pad.StartThread(), S_OK);
    const auto pressBriefly = [this] {
        joystick.SetButton(SDL_CONTROLLER_BUTTON_B, true);
        std::this_thread::sleep_for(std::chrono::milliseconds(50));  // the thread reads every 5 ms
        joystick.SetButton(SDL_CONTROLLER_BUTTON_B, false);
    };
    constexpr int Tries = 1000;  // a busy machine may keep the thread away from a press
    for (int i = 0; i < Tries && pad.GetPressed() == 0; ++i) {
        pressBriefly();
        pad.Update(16, false);
    }
    EXPECT_EQ(pad.GetPressed(), PadButton::B);
    pad.Update(16, false);
    EXPECT_EQ(pad.GetReleased(), PadButton::B);

    pressBriefly();
    pad.Update(16, true);  // while the game was in the background
    EXPECT_EQ(pad.GetPressed(), 0u);
    joystick.SetButton(SDL_CONTROLLER_BUTTON_B, true);
    for (const bool isFirst : {true, false}) {
        pad.Update(16, isFirst);
        EXPECT_EQ(pad.GetPressed(), 0u);
        EXPECT_EQ(pad.GetHeld(), PadButton::B);
    }
    pad.StopThread();
}

/// Else quick presses would be one long press where a frame takes long.
TEST_F(Controller360, AButtonThatWasUpSinceTheLastFrameIsUp) {
    ASSERT_EQ(pad.StartThread(), S_OK);
    joystick.SetButton(SDL_CONTROLLER_BUTTON_B, true);
    pad.Update(66, false);
    constexpr int Tries = 1000;  // a busy machine may keep the thread away from the moment
    for (int i = 0; i < Tries && pad.GetReleased() == 0; ++i) {
        joystick.SetButton(SDL_CONTROLLER_BUTTON_B, false);
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        joystick.SetButton(SDL_CONTROLLER_BUTTON_B, true);
        pad.Update(66, false);
    }
    EXPECT_EQ(pad.GetReleased(), PadButton::B);
    pad.Update(66, false);
    EXPECT_EQ(pad.GetPressed(), PadButton::B);
    pad.StopThread();
}
