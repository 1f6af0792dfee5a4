#include "app/InputPlus.h"

#include <gtest/gtest.h>

#include "threads/Clock.h"
#include "window/KeyCodes.h"

namespace {

constexpr std::uint32_t FrameTime = 16;

struct TestStick : IInputDevice {
    bool Poll(Inputs& to) override {
        to = inputs;
        return works;
    }
    Inputs inputs;
    bool works = true;
};

class InputPlusTest : public testing::Test {
protected:
    void SetUp() override {
        m_input.SetClientSize(800, 600);
        m_input.SetKeyRepeat(400, 33);
        m_input.AddKeyMap(Button::MouseLeft, 0, VK_LBUTTON);
        m_input.AddKeyMap(Button::Confirm, 0, VK_RETURN);
        m_input.AddKeyMap(Button::Confirm, 1, 32);
        m_input.AddKeyMap(Button::Up, 1, 3);
        m_input.AddKeyMap(Button::Down, 1, 12);
    }
    void Frame(std::uint32_t elapsed = FrameTime) {
        SInputFrame frame{m_keys};
        frame.elapsed = elapsed;
        frame.justActivated = m_activated;
        frame.readJoysticks = true;
        m_input.Update(frame);
    }

    std::array<std::uint8_t, 256> m_keys{};
    bool m_activated = false;
    CInputPlus m_input;
};

TEST_F(InputPlusTest, AKeyPressedBetweenTwoFramesIsSeen) {
    m_input.OnKeyDown(VK_RETURN);
    Frame();
    EXPECT_TRUE(m_input.IsButtonDown(Button::Confirm));
    EXPECT_TRUE(m_input.IsButtonPushed(Button::Confirm));
    m_input.ClearState();
    EXPECT_FALSE(m_input.IsButtonPushed(Button::Confirm));
    Frame();
    EXPECT_FALSE(m_input.IsButtonDown(Button::Confirm));
    EXPECT_TRUE(m_input.IsButtonReleased(Button::Confirm));
}

TEST_F(InputPlusTest, AHeldKeyRepeats) {
    m_keys[VK_RETURN] = 0x80;
    std::vector<int> repeats;
    for (int frame = 0; frame <= 31; ++frame) {
        Frame();
        if (m_input.IsButtonRepeat(Button::Confirm)) {
            repeats.push_back(frame);
        }
    }
    EXPECT_EQ(repeats, (std::vector<int>{0, 25, 28, 31}));
    Frame(5000);  // one repeat for a long frame
    EXPECT_TRUE(m_input.IsButtonRepeat(Button::Confirm));
    Frame();
    EXPECT_FALSE(m_input.IsButtonRepeat(Button::Confirm));
}

TEST_F(InputPlusTest, TheMouseCountsInsideThePictureAndStaysThereWhileHeld) {
    m_keys[VK_LBUTTON] = 0x80;
    m_input.SetMousePos({-1, 50});
    Frame();
    EXPECT_EQ(m_input.GetMousePos(), (POINT{-1, 50}));
    EXPECT_FALSE(m_input.IsButtonDown(Button::MouseLeft));

    m_input.SetMousePos({5, 50});
    m_activated = true;  // this click only brings the window to the front
    Frame();
    EXPECT_TRUE(m_input.IsButtonDown(Button::MouseLeft));
    EXPECT_FALSE(m_input.IsButtonPushed(Button::MouseLeft));
    EXPECT_FALSE(m_input.IsButtonRepeat(Button::MouseLeft));
    m_input.SetMousePos({-20, 700});
    EXPECT_EQ(m_input.GetMousePos(), (POINT{0, 599}));
}

TEST_F(InputPlusTest, JoysticksGiveButtonsAndLevels) {
    TestStick stick;
    stick.inputs.down[3] = stick.inputs.down[12] = stick.inputs.down[32] = true;
    stick.inputs.level[3] = 90;
    stick.inputs.level[32] = 255;
    ASSERT_TRUE(m_input.SetJoystick(0, &stick));
    Frame();
    EXPECT_EQ(m_input.GetHeld(), Button::Confirm | Button::Up);  // the slider doesn't count
    EXPECT_EQ(m_input.GetButtonValue(Button::Up | Button::Confirm), 90);
    stick.works = false;
    Frame();
    EXPECT_EQ(m_input.GetHeld(), 0u);
    EXPECT_EQ(m_input.GetReleased(), Button::Confirm | Button::Up);

    stick.works = m_activated = true;  // pushed before the game came to the front
    Frame();
    EXPECT_EQ(m_input.GetHeld(), Button::Confirm | Button::Up);
    EXPECT_EQ(m_input.GetPushed() | m_input.GetRepeat(), 0u);
}

TEST_F(InputPlusTest, LockKeysAreHeldWhileSwitchedOn) {
    m_input.AddKeyMap(Button::Auto, 0, VK_CAPITAL);
    m_keys[VK_CAPITAL] = 0x01;
    SInputFrame frame{m_keys};
    frame.readDevices = false;
    m_input.Update(frame);
    EXPECT_TRUE(m_input.IsButtonDown(Button::Auto));
    m_keys[VK_CAPITAL] = 0x80;
    Frame();
    EXPECT_FALSE(m_input.IsButtonDown(Button::Auto));
}

TEST_F(InputPlusTest, RefusesWhatItHasNoPlaceFor) {
    TestStick stick;
    EXPECT_FALSE(m_input.SetJoystick(32, &stick));
    EXPECT_FALSE(m_input.SetJoystick(0, nullptr));
    EXPECT_TRUE(m_input.AddKeyMap(1, 36, 0));
    EXPECT_FALSE(m_input.AddKeyMap(1, 37, 0));
    EXPECT_FALSE(m_input.SetClientSize(-1, 600));
}

TEST_F(InputPlusTest, IdleTimeEndsWithTheMouse) {
    Clock::StartStepping();
    m_input.UpdateIdleTime();
    Clock::Advance(700);
    m_input.UpdateIdleTime();
    m_input.SetMousePos({0, 0});
    EXPECT_EQ(m_input.GetIdleTime(), 700u);
    m_input.SetMousePos({1, 0});
    EXPECT_EQ(m_input.GetIdleTime(), 0u);
    Clock::Advance(60000);
    m_activated = true;  // the player was away
    Frame();
    Clock::Advance(16);
    m_input.UpdateIdleTime();
    EXPECT_EQ(m_input.GetIdleTime(), 16u);
    Clock::StopStepping();
}

}  // namespace
