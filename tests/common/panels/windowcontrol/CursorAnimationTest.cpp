#include <gtest/gtest.h>

#include "windowcontrol/CursorAnimation.h"

TEST(CursorAnimation, ASmallPulseEndsBeforeABigOneBegins) {
    using State = CCursorAnimation::State;
    CCursorAnimation cursor;
    EXPECT_EQ(cursor.SetState(State{4}), E_INVALIDARG);
    cursor.SetState(State::SmallPulse);
    cursor.Update(150);
    EXPECT_EQ(cursor.GetValue(), 50);
    cursor.SetState(State::BigPulse);
    cursor.Update(10);
    EXPECT_LE(cursor.GetValue(), 50);
    cursor.Update(299);
    EXPECT_EQ(cursor.GetValue(), 0);
    cursor.Update(300);
    EXPECT_EQ(cursor.GetValue(), 100);
    cursor.SetState(State::Fade);
    cursor.Update(100);
    EXPECT_EQ(cursor.GetValue(), 250);
    cursor.Update(100);
    cursor.Update(1);
    EXPECT_EQ(cursor.GetValue(), 0);
    cursor.SetState(State::Fade);  // it is idle again by itself
    cursor.Update(100);
    EXPECT_EQ(cursor.GetValue(), 250);
}
