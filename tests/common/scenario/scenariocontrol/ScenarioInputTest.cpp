#include "scenariocontrol/ScenarioInput.h"

#include <gtest/gtest.h>

#include "MainWindow.h"
#include "app/InputPlus.h"
#include "systemoption/SystemInf.h"

namespace {

class ScenarioInput : public testing::Test {
protected:
    void TearDown() override {
        Rest();
        TheSystemInf.SetDefaults();
        ClearSkipAuto();
        SetSkipState(false);
    }
    static void Rest() {
        TheInput.ClearState();
        MouseWheelEndFrame(16);
        MouseWheelEndFrame(1000);
    }
};

}  // namespace

TEST_F(ScenarioInput, WhatCountsAsAnAdvance) {
    const struct {
        const char* what;
        std::uint64_t pushed;
        int wheel;
        bool advance, any, page;
    } cases[] = {
        {"nothing", 0, 0, false, false, false},
        {"click", Button::MouseLeft, 0, true, true, true},
        {"right click", Button::MouseRight, 0, true, true, false},
        {"confirm", Button::Confirm, 0, true, true, true},
        {"arrow", Button::Up, 0, false, true, false},
        {"history", Button::Backlog, 0, true, false, false},
        {"settings", Button::Settings, 0, false, true, false},
        {"wheel towards the player", 0, -1, true, true, true},
        {"wheel away", 0, 1, true, true, false},
    };
    for (const auto& row : cases) {
        for (const bool wheelCounts : {true, false}) {
            Rest();
            TheSystemInf.SetWheelAdvancesText(wheelCounts);
            TheInput.AddButtons(0, row.pushed, 0, 0);
            MouseWheelTurned(row.wheel * 120);
            const bool counts = row.wheel == 0 || wheelCounts;
            EXPECT_EQ(ScenarioIsAdvanceInput(), row.advance && counts) << row.what;
            EXPECT_EQ(ScenarioIsAnyInput(), row.any && counts) << row.what;
            EXPECT_EQ(ScenarioIsPageAdvanceInput(), row.page && counts) << row.what;
        }
    }
}

TEST_F(ScenarioInput, ASwipeOverATouchpadReadsOnOnceAndAWheelTurnedSlowlyByEachNotch) {
    constexpr int Notches = 10;
    const struct {
        std::uint32_t frame;  ///< ms
        int framesPerNotch;
        int pages;
    } cases[] = {{16, 1, 1}, {16, 5, 1}, {66, 1, 1}, {200, 1, 1}, {16, 9, Notches}, {66, 2, Notches}};
    for (const auto& [milliseconds, frames, pages] : cases) {
        Rest();
        int turned = 0;
        for (int frame = 0; frame < Notches * frames; ++frame) {
            MouseWheelTurned(frame % frames == 0 ? -120 : 0);
            turned += ScenarioIsPageAdvanceInput() ? 1 : 0;
            MouseWheelEndFrame(milliseconds);
        }
        EXPECT_EQ(turned, pages) << frames << " frames of " << milliseconds << " ms for each notch";
    }
}

TEST_F(ScenarioInput, AClickEndsSkipModeAndTheRunningWait) {
    TheSystemInf.SetCancelSkipOnKey(true);
    TheSystemInf.SetCancelAutoOnKey(false);
    SetSkipMode(true);
    SetAutoMode(true);
    EXPECT_FALSE(ScenarioCheckSkip());
    EXPECT_TRUE(ScenarioIsSkipping());
    bool byUser = true;
    EXPECT_TRUE(ScenarioIsPageAdvanceInput(&byUser));
    EXPECT_FALSE(byUser);

    TheInput.AddButtons(0, Button::MouseLeft, 0, 0);
    EXPECT_TRUE(ScenarioCheckSkip());
    EXPECT_FALSE(IsSkipMode());
    EXPECT_TRUE(IsAutoMode());
    EXPECT_TRUE(ScenarioIsSkipping());  // the wait is marked
}
