#include "MainWindow.h"

#include <gtest/gtest.h>

#include "app/WinUtil.h"
#include "systemoption/SystemInf.h"
#include "window/GameWindow.h"

namespace {

TEST(MouseWheel, CountsNotchesAndForgetsTheRestAfterASecond) {
    MouseWheelTurned(150);
    EXPECT_EQ(GetMouseWheelNotches(), 1);
    MouseWheelTurned(90);  // completes the second notch, and takes the place of the first
    EXPECT_EQ(GetMouseWheelNotches(), 1);
    MouseWheelEndFrame(16);
    EXPECT_EQ(GetMouseWheelNotches(), 0);
    MouseWheelTurned(-100);
    MouseWheelEndFrame(1000);
    MouseWheelTurned(-100);
    EXPECT_EQ(GetMouseWheelNotches(), 0);
    MouseWheelEndFrame(1000);
}

TEST(MouseWheel, PartOfANotchDoesntUndoTheNotchBefore) {
    MouseWheelTurned(120);
    MouseWheelTurned(15);
    EXPECT_EQ(GetMouseWheelNotches(), 1);
    MouseWheelEndFrame(1000);
}

TEST(CursorGlide, ReachesItsTargetAndReportsTheEndOnce) {
    const std::unique_ptr<GameWindow> window = GameWindow::Create(u"Test", {0, 0});
    ASSERT_NE(window, nullptr);
    TheMainWindow = window.get();
    TheSystemInf.SetCursorAutoMove(true);
    TheSystemInf.SetCursorMoveTime(100);
    window->SetCursor({10, 100});

    CursorGlideStart(110, 50);
    EXPECT_FALSE(CursorGlideUpdate(50));
    EXPECT_EQ(window->GetCursor(), (POINT{60, 75}));
    EXPECT_TRUE(CursorGlideUpdate(70));
    EXPECT_EQ(window->GetCursor(), (POINT{110, 50}));
    EXPECT_FALSE(CursorGlideUpdate(70));

    CursorGlideStart(0, 0);
    CursorGlideCancel();
    EXPECT_FALSE(CursorGlideIsActive());
    EXPECT_TRUE(CursorGlideUpdate(10));
    EXPECT_FALSE(CursorGlideUpdate(10));

    TheSystemInf.SetCursorAutoMove(false);
    CursorGlideStart(0, 0);
    EXPECT_FALSE(CursorGlideIsActive());
    TheSystemInf.SetDefaults();
    TheMainWindow = nullptr;
}

TEST(WinUtil, CentersInsideTheBounds) {
    struct Case {
        SIZE size;
        std::optional<RECT> bounds;
        POINT corner;
    };
    const RECT parent{100, 100, 301, 200};
    const Case cases[] = {
        {{100, 50}, std::nullopt, {150, 125}},
        {{400, 50}, std::nullopt, {1, 125}},
        {{400, 50}, RECT{50, 0, 800, 140}, {50, 90}},
        {{900, 700}, RECT{50, 10, 800, 600}, {50, 10}},  // larger than the bounds
    };
    for (const Case& c : cases) {
        EXPECT_EQ(CenterInRect(c.size, parent, c.bounds), c.corner) << c.size.cx;
    }
    RECT area{1, 2, 3, 4};
    EXPECT_EQ(GetMonitorInfo(99, area), E_INVALIDARG);
}

}  // namespace
