#include "user/PadVibration.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "VirtualJoystick.h"
#include "dx/360Controller.h"
#include "dx/JoyStick.h"

namespace {

using Motors = std::array<std::uint16_t, 2>;

}  // namespace

TEST(PadVibration, TheStrongestRequestOfEachMotorCounts) {
    VirtualJoystick joystick(VirtualJoystick::Kind::GamePad);
    C360Controller pad;
    CPadVibManager manager;
    manager.SetPad(&pad);
    manager.Enable(true);
    CPadVibration weak, strong;
    manager.Register(weak);
    manager.Register(strong);
    EXPECT_EQ(manager.Register(weak), E_FAIL);
    EXPECT_EQ(weak.Set(2, 1, 1), E_INVALIDARG);
    weak.Set(0, 30000, CPadVibration::Forever);
    strong.Set(0, 50000, 20);
    strong.Set(1, 65535, 500);

    const SVibrationFactors full{.pad = 1}, half{.pad = 0.5F};
    manager.Update(10, full);
    EXPECT_EQ(joystick.motors, (Motors{50000, 65535}));
    manager.Update(10, half);
    EXPECT_EQ(joystick.motors, (Motors{15000, 32767}));

    manager.Enable(false);
    EXPECT_EQ(joystick.motors, (Motors{0, 0}));
    manager.Update(400, full);
    manager.Enable(true);
    manager.SetPad(&pad);  // as after each look at the settings
    EXPECT_EQ(joystick.motors, (Motors{30000, 65535}));
    manager.Update(80, full);
    EXPECT_EQ(joystick.motors, (Motors{30000, 0}));
    weak.Set(0, 1000, 0);
    manager.Update(10, full);
    EXPECT_EQ(joystick.motors, (Motors{0, 0}));
}

TEST(PadVibration, RestsWhileTheGameStandsStillAndGoesOnWithIt) {
    using namespace std::chrono_literals;
    VirtualJoystick joystick(VirtualJoystick::Kind::GamePad);
    C360Controller pad;
    CPadVibManager manager;
    manager.SetPad(&pad);
    manager.Enable(true);
    CPadVibration endless;
    manager.Register(endless);
    endless.Set(0, 30000, CPadVibration::Forever);
    for (int round = 0; round < 2; ++round) {
        manager.Update(10, {.pad = 1});
        EXPECT_EQ(joystick.motors, (Motors{30000, 0}));
        std::this_thread::sleep_for(500ms);
        pad.Update(0, false);
        EXPECT_EQ(joystick.motors, (Motors{0, 0}));
    }
}

TEST(PadVibration, JoysticksThatOnlyShakeDoThat) {
    VirtualJoystick joystick(VirtualJoystick::Kind::Other);
    CJoyStick stick;
    ASSERT_TRUE(stick.Setup(ListJoysticks(1).front()));
    stick.SetVibration(6000, -8000, 1000);
    stick.SetForceAxes(ForceAxis::ConstantX, ForceAxis::ConstantY);
    EXPECT_EQ(joystick.motors, (Motors{65535, 65535}));
    stick.SetForceAxes(ForceAxis::ConstantX, ForceAxis::None);
    EXPECT_EQ(joystick.motors[0], 39321);
    stick.StopForce();
    EXPECT_EQ(joystick.motors, (Motors{0, 0}));
    EXPECT_EQ(stick.SetForceAxes(static_cast<ForceAxis>(3), ForceAxis::None), E_INVALIDARG);
}
