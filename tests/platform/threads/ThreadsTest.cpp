#include <gtest/gtest.h>

#include <thread>

#include "SyncEvent.h"
#include "threads/Clock.h"
#include "threads/SingleInstance.h"

TEST(SyncEvent, AutomaticLetsOneThroughAndManualStaysSet) {
    SyncEvent automatic(SyncEvent::Reset::Automatic);
    SyncEvent manual(SyncEvent::Reset::Manual);
    EXPECT_EQ(SyncEvent::WaitAny({&automatic, &manual}, 0), -1);
    std::thread other([&] { manual.Set(); });
    EXPECT_EQ(SyncEvent::WaitAny({&automatic, &manual}), 1);
    other.join();
    automatic.Set();
    EXPECT_EQ(SyncEvent::WaitAny({&automatic, &manual}), 0);
    EXPECT_FALSE(automatic.Wait(0));
    EXPECT_TRUE(manual.Wait(0));
    manual.Clear();
    EXPECT_FALSE(manual.Wait(1));
}

TEST(Clock, MovesOnlyByHandWhileStepping) {
    Clock::StartStepping();
    const std::uint32_t start = Clock::Now();
    const SYSTEMTIME time = Clock::LocalTime();
    Clock::Sleep(100'000);
    Clock::Advance(5);
    EXPECT_EQ(Clock::Now() - start, 100'005u);
    EXPECT_EQ(time.year, 2023);
    EXPECT_EQ(time.month, 11);
    Clock::StopStepping();
}

TEST(SingleInstance, SecondStartAsksTheFirstToTheFront) {
    const SingleInstance first(u"test of one instance");
    ASSERT_TRUE(first.IsFirst());
    EXPECT_FALSE(first.TakeFrontRequest());
    {
        const SingleInstance second(u"test of one instance");
        ASSERT_FALSE(second.IsFirst());
        second.AskToFront();
    }
    EXPECT_TRUE(first.TakeFrontRequest());
    EXPECT_FALSE(first.TakeFrontRequest());
}
