#include "dx/JoyStick.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "VirtualJoystick.h"

namespace {

using Inputs = IInputDevice::Inputs;

/// The joystick among those that are connected.
bool SetupVirtual(CJoyStick& stick) {
    CDI list;
    list.Create();
    for (std::uint32_t i = 0; i < list.GetDeviceCount(); ++i) {
        if (list.GetDevice(i)->name == VirtualJoystick::Name) {
            return stick.Setup(*list.GetDevice(i));
        }
    }
    return false;
}

std::vector<int> Down(const Inputs& inputs) {
    std::vector<int> list;
    for (std::size_t i = 0; i < inputs.down.size(); ++i) {
        if (inputs.down[i]) {
            list.push_back(static_cast<int>(i));
        }
    }
    return list;
}

}  // namespace

TEST(JoyStick, TurnsAxesHatsAndButtonsIntoInputs) {
    VirtualJoystick joystick(VirtualJoystick::Kind::Other);
    CJoyStick stick;
    ASSERT_TRUE(SetupVirtual(stick));
    Inputs inputs;
    struct Case {
        std::int16_t x, y;
        std::uint8_t hat;
        std::vector<int> down;
        std::uint8_t levelOfX;
    };
    const Case cases[] = {
        {0, 0, 0, {}, 0},
        {32767, 0, 0, {0}, 255},
        {-32768, 0, 0, {1}, 255},
        {0, 32767, 0, {2}, 0},
        {8000, 0, 0, {}, 15},  // 1000 of 4096: felt, not pressed
        {0, 0, SDL_HAT_LEFTUP, {16, 28}, 0},
        {0, 0, SDL_HAT_DOWN, {24}, 0},
        {0, 0, SDL_HAT_RIGHTDOWN, {20, 24}, 0},
    };
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const Case& test = cases[i];
        joystick.SetAxis(0, test.x);
        joystick.SetAxis(1, test.y);
        joystick.SetHat(test.hat);
        stick.Poll(inputs);  // takes the events of the change
        ASSERT_TRUE(stick.Poll(inputs));
        EXPECT_EQ(Down(inputs), test.down) << i;
        EXPECT_EQ(std::max(inputs.level[0], inputs.level[1]), test.levelOfX) << i;
    }
}

TEST(JoyStick, KeepsWhatCameAndWentAndForgetsAnUnpluggedStick) {
    VirtualJoystick joystick(VirtualJoystick::Kind::Other);
    CJoyStick stick;
    ASSERT_TRUE(SetupVirtual(stick));
    Inputs inputs;
    stick.Poll(inputs);
    joystick.SetButton(3, true);
    joystick.SetButton(3, false);
    joystick.SetAxis(0, -32768);
    joystick.SetAxis(0, 0);
    ASSERT_TRUE(stick.Poll(inputs));
    EXPECT_EQ(Down(inputs), (std::vector<int>{1, 35}));
    ASSERT_TRUE(stick.Poll(inputs));
    EXPECT_EQ(Down(inputs), std::vector<int>{});

    joystick.SetButton(0, true);
    ASSERT_TRUE(stick.Poll(inputs));
    joystick.Unplug();
    EXPECT_FALSE(stick.Poll(inputs));
    EXPECT_EQ(Down(inputs), std::vector<int>{});
    EXPECT_FALSE(stick.Poll(inputs));

    VirtualJoystick again(VirtualJoystick::Kind::Other);
    EXPECT_TRUE(stick.Poll(inputs)) << "it was plugged in again";
    again.SetButton(1, true);
    ASSERT_TRUE(stick.Poll(inputs));
    EXPECT_EQ(Down(inputs), (std::vector<int>{33}));
}

TEST(JoyStick, TwinsKeepTheirPlayers) {
    VirtualJoystick first(VirtualJoystick::Kind::Other), second(VirtualJoystick::Kind::Other);
    CDI list;
    list.Create();
    ASSERT_EQ(list.GetDeviceCount(), 2u);
    std::array<CJoyStick, 2> sticks;
    sticks[0].Setup(*list.GetDevice(0));
    sticks[1].Setup(*list.GetDevice(1));
    Inputs inputs;
    first.Unplug();
    EXPECT_FALSE(sticks[0].Poll(inputs)) << "the other one isn't taken in its place";
    EXPECT_TRUE(sticks[1].Poll(inputs));

    VirtualJoystick again(VirtualJoystick::Kind::Other);
    CJoyStick own;
    EXPECT_TRUE(own.Setup(*list.GetDevice(0)) && own.Poll(inputs)) << "the settings find what was plugged in again";
    EXPECT_TRUE(sticks[0].Poll(inputs));
}

TEST(JoyStick, ThresholdsAreOfEachDirection) {
    VirtualJoystick joystick(VirtualJoystick::Kind::Other);
    CJoyStick stick;
    ASSERT_TRUE(SetupVirtual(stick));
    EXPECT_EQ(stick.SetAxisThreshold(8, true, 1), E_INVALIDARG);
    EXPECT_EQ(stick.SetAxisThreshold(0, false, 5000), S_OK);
    Inputs inputs;
    joystick.SetAxis(0, -32760);
    stick.Poll(inputs);
    EXPECT_EQ(inputs.level[1], 0);
    stick.SetAxisThreshold(0, false, 0);
    stick.Poll(inputs);
    EXPECT_EQ(inputs.level[1], 254);
}

TEST(JoyStick, RestingTriggersOfKnownControllersAreNotPressed) {
    VirtualJoystick joystick(VirtualJoystick::Kind::GamePad);
    CJoyStick stick;
    ASSERT_TRUE(SetupVirtual(stick));
    Inputs inputs;
    stick.Poll(inputs);
    stick.Poll(inputs);
    EXPECT_EQ(Down(inputs), std::vector<int>{});
    joystick.SetAxis(SDL_CONTROLLER_AXIS_TRIGGERLEFT, 32767);
    joystick.SetAxis(SDL_CONTROLLER_AXIS_RIGHTX, 32767);
    stick.Poll(inputs);
    EXPECT_EQ(Down(inputs), (std::vector<int>{4, 6}));
}
