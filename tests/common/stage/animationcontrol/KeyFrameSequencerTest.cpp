#include "animationcontrol/KeyFrameSequencer.h"

#include <gtest/gtest.h>

#include "animationcontrol/CircularBlinkMotion.h"

namespace {

using Times = std::vector<std::int32_t>;

/// Frame, next frame and fraction in percent.
struct At {
    std::int32_t elapsed;
    std::size_t current, next;
    int percent;
    bool atEnd;
};

}  // namespace

TEST(KeyFrameSequencer, WalksTheFramesAsThePlayModeSays) {
    const struct {
        const char* what;
        Times times;
        KeyFramePlay play;
        std::vector<At> steps;
    } cases[] = {
        {"one key holds for its segment",
         {1000},
         KeyFramePlay::Once,
         {{999, 0, 0, 99, false}, {1, 0, 0, 0, true}, {500, 0, 0, 0, true}}},
        {"two keys", {1000, 500}, KeyFramePlay::Once, {{250, 0, 1, 50, false}, {250, 1, 1, 0, true}}},
        {"a motion without time ends with its first frame", {1000, 1}, KeyFramePlay::Once, {{16, 1, 1, 0, true}}},
        {"three keys end at the last one",
         {1000, 100, 300},
         KeyFramePlay::Once,
         {{50, 0, 1, 50, false}, {150, 1, 2, 50, false}, {99, 1, 2, 99, false}, {1, 2, 2, 0, true}}},
        {"a loop leads back through key 0's time",
         {1000, 100, 300},
         KeyFramePlay::Loop,
         {{300, 2, 0, 0, false}, {500, 2, 0, 50, false}, {550, 0, 1, 50, false}}},
        {"a repetition begins at once",
         {1000, 100, 300},
         KeyFramePlay::Repeat,
         {{299, 1, 2, 99, false}, {51, 0, 1, 50, false}}},
        {"a loop of one key", {100}, KeyFramePlay::Loop, {{350, 0, 0, 50, false}}},
    };
    for (const auto& row : cases) {
        CKeyFrameSequence sequence;
        CKeyFrameSequencer sequencer;
        ASSERT_TRUE(sequence.Set(row.times, KeyFrameTimes::Positions, row.play)) << row.what;
        ASSERT_TRUE(sequencer.Start(sequence));
        for (const At& step : row.steps) {
            ASSERT_TRUE(sequencer.Advance(step.elapsed));
            const SKeyFrameWindow window = sequencer.GetWindow();
            EXPECT_EQ(window.current.index, step.current) << row.what;
            EXPECT_EQ(window.next.index, step.next) << row.what;
            EXPECT_EQ(window.fraction * 100 / 0x10000, step.percent) << row.what;
            EXPECT_EQ(sequencer.IsAtEnd(), step.atEnd) << row.what;
        }
    }
}

TEST(KeyFrameSequencer, ACurveSeesTheFramesAround) {
    CKeyFrameSequence sequence;
    CKeyFrameSequencer sequencer;
    EXPECT_FALSE(sequencer.Start(sequence));
    EXPECT_FALSE(sequencer.Advance(1));
    ASSERT_TRUE(sequence.Set(Times{10, 20, 30, 40}, KeyFrameTimes::Lengths, KeyFramePlay::Once));
    ASSERT_TRUE(sequencer.Start(sequence));
    const std::size_t expected[][4] = {{0, 0, 1, 2}, {0, 1, 2, 3}, {1, 2, 3, 3}, {3, 3, 3, 3}};
    for (const auto& indexes : expected) {
        const SKeyFrameWindow window = sequencer.GetWindow();
        EXPECT_EQ(window.previous.index, indexes[0]);
        EXPECT_EQ(window.current.index, indexes[1]);
        EXPECT_EQ(window.next.index, indexes[2]);
        EXPECT_EQ(window.after.index, indexes[3]);
        EXPECT_EQ(sequencer.GetPosition(), window.current.endTime);
        sequencer.Advance(window.next.duration);
    }
}

TEST(KeyFrameSequence, RefusesSegmentsWithoutLengthAndTooLongOnes) {
    const struct {
        Times times;
        KeyFrameTimes meaning;
        bool good;
    } cases[] = {
        {{}, KeyFrameTimes::Lengths, false},
        {{0, 5}, KeyFrameTimes::Positions, false},
        {{1, 0x7FFF, 0xFFFE}, KeyFrameTimes::Positions, true},
        {{1, 0x8000}, KeyFrameTimes::Positions, false},
        {{1, 5, 5}, KeyFrameTimes::Positions, false},
        {{1, 5, 5}, KeyFrameTimes::Lengths, true},
        {{1, 5, -5}, KeyFrameTimes::Lengths, false},
        {{1, 5, 0x8005}, KeyFrameTimes::Positions, false},
    };
    CKeyFrameSequence sequence;
    ASSERT_TRUE(sequence.Set(Times{7}, KeyFrameTimes::Lengths, KeyFramePlay::Loop));
    for (const auto& row : cases) {
        CKeyFrameSequence tried = sequence;
        EXPECT_EQ(tried.Set(row.times, row.meaning, KeyFramePlay::Once), row.good) << testing::PrintToString(row.times);
        EXPECT_EQ(tried.GetFrames().size(), row.good ? row.times.size() : 1);
    }
}

TEST(CircularBlinkMotion, SwingsOnceInItsPeriod) {
    CCircularBlinkMotion blink;
    EXPECT_EQ(blink.GetValue(), 0);
    EXPECT_EQ(blink.Advance(250), 127);
    EXPECT_EQ(blink.Advance(250), 255);
    EXPECT_EQ(blink.Advance(250), 127);
    blink.SetPeriod(40000);
    EXPECT_EQ(blink.Advance(15000), 255);
    blink.SetPeriod(0);
    EXPECT_EQ(blink.Advance(77), 0);
    blink.SetPeriod(1000);
    blink.SetPhase(1.5f);
    EXPECT_EQ(blink.GetValue(), 255);
}
