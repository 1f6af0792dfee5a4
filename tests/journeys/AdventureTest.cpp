// What the player opens over the story, by the system buttons and their keys.
#include <gtest/gtest.h>

#include <algorithm>

#include "Journey.h"
#include "text/Text.h"

namespace {

TEST(Adventure, ScreensOverTheTextLeaveItAsItWas) {
    Journey journey;
    ASSERT_EQ(journey.Run("dialog 170 click 1\n" + ToStory +
                          "+1000 screenshot text.png\n"
                          "+1 press F8\n"  // a quick save
                          "+40 press Enter\n"
                          "+40 screenshot saved.png\n"
                          "+1 press F1\n"  // the settings
                          "+20 screenshot settings.png\n"
                          "+1 press F4\n"  // the stage alone
                          "+10 screenshot stage.png\n"
                          "+1 click 400 300\n"
                          "+10 screenshot back.png\n"
                          "+1 press Backspace\n"
                          "+20 screenshot backlog.png\n"
                          "+1 press Escape\n"
                          "+30 press F9\n"  // the quick save again
                          "+20 press Left\n"
                          "+2 press Enter\n"
                          "until story\n"
                          "+1000 screenshot loaded.png\n"
                          "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    for (const std::string_view after : {"saved.png", "settings.png", "back.png", "loaded.png"}) {
        ExpectSameScreen(journey, "text.png", after);
    }
    EXPECT_NE(journey.GetScreenshot("stage.png").At(400, 438), journey.GetScreenshot("text.png").At(400, 438));
    EXPECT_NE(journey.GetScreenshot("backlog.png").At(400, 40), journey.GetScreenshot("text.png").At(400, 40));
}

TEST(Adventure, AChoiceStaysAsItWasAfterSavingAndLoading) {
    Journey journey;
    journey.TellStory(
        "background 0, 1, 0\n海風帶著鹽味。\n\nchoose \"現在就出發\", \"先在港口等一等\"\n沒有人回答。\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+100 hold Ctrl\n"  // fast-forwards to the choice
                                    "+200 release Ctrl\n"
                                    "+800 press Down\n"
                                    "+30 screenshot choice.png\n"
                                    "+1 press F8\n"  // a quick save
                                    "+40 press Enter\n"
                                    "+60 screenshot saved.png\n"
                                    "+1 press F2\n"
                                    "+40 press Enter\n"
                                    "+60 press Escape\n"
                                    "+60 screenshot again.png\n"
                                    "+1 press F3\n"
                                    "+40 press Enter\n"  // the same save
                                    "+30 press Left\n"
                                    "+3 press Enter\n"
                                    "+200 screenshot reloaded.png\n"
                                    "+1 press F3\n"
                                    "+40 click 650 584\n"  // to the title
                                    "+40 click 348 348\n"
                                    "until title\n"
                                    "+40 click 600 414\n"  // load
                                    "+40 press Enter\n"
                                    "+30 press Enter\n"
                                    "until story\n"
                                    "+1000 press Down\n"
                                    "+30 screenshot loaded.png\n"
                                    "+1 press Enter\n"
                                    "+10 hold Ctrl\n"
                                    "until title\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    ExpectSameScreen(journey, "choice.png", "saved.png");
    ExpectSameScreen(journey, "choice.png", "again.png");
    ExpectSameScreen(journey, "choice.png", "loaded.png");
}

TEST(Adventure, TheNextLineFollowsTheSettings) {
    Journey journey;
    journey.TellStory("沒有人回答。\n\n海風帶著鹽味，遠處有一艘船慢慢地回來了，船上的人在唱歌。\nto-title\n");
    ASSERT_EQ(journey.Run("answer yes\n"
                          "dialog 170 choose 1142 2\n"
                          "dialog 170 scroll 1034 0\n"  // the text is there at once
                          "dialog 170 click 1\n" +
                          ToStory +
                          "+100 press F1\n"
                          "+20 press Enter\n"
                          "+3 screenshot line.png\n"
                          "+200 screenshot whole.png\n"
                          "+1 quit\n"),
              0)
        << journey.Output();
    const Screenshot line = journey.GetScreenshot("line.png"), whole = journey.GetScreenshot("whole.png");
    for (std::uint32_t y = 465; y < 495; ++y) {  // the first line of the text
        for (std::uint32_t x = 30; x < 600; ++x) {
            ASSERT_EQ(line.At(x, y), whole.At(x, y)) << x << ", " << y;
        }
    }
}

/// A key or a click for the system buttons is theirs alone, whatever the story does. So is the answer whether to quit.
TEST(Adventure, SystemButtonsNeitherCutAWaitShortNorCancelThemselves) {
    Journey journey;
    journey.TellStory(R"(
        海風帶著鹽味。

        ask-setting 4
        wait 4000, 1
        background 0, 1, 0
        沒有人回答。

        ask-setting 5
        to-title
    )");
    ASSERT_EQ(journey.Run(ToStory + "+60 press F6\n"  // automatic reading
                                    "until log 設定番号が不正です。: val=4\n"
                                    "+10 close\n"
                                    "+30 press Escape\n"
                                    "+40 press F6\n"
                                    "+40 screenshot waiting.png\n"
                                    "+1500 screenshot reading.png\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_NE(journey.GetScreenshot("waiting.png").At(400, 100), journey.GetScreenshot("reading.png").At(400, 100));
    EXPECT_FALSE(journey.LogHas(u": val=5"));
}

TEST(Adventure, GoesOnWhereTheProgramWasClosed) {
    Journey journey;
    journey.TellStory("海風帶著鹽味。\n\nask-setting 5\n沒有人回答。\n\nask-setting 6\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 press Enter\n+5 press Enter\nuntil log : val=5\n+60 quit\n"), 0)
        << journey.Output();
    ASSERT_EQ(journey.Run("until title\n+60 press Enter\nuntil story\n+100 press Enter\n+5 press Enter\nuntil title\n"),
              0)
        << journey.Output();
    EXPECT_FALSE(journey.LogHas(u": val=5"));
    EXPECT_TRUE(journey.LogHas(u": val=6"));
}

// Recovery points. What a script's author is told in the log shows where it went.

constexpr std::string_view SaveAgain =
    "+60 press F2\n+40 press Enter\n+30 press Left\n+3 press Enter\n+60 press Escape\n+20 quit\n";
constexpr std::string_view Save = "+60 press F2\n+40 press Enter\n+60 press Escape\n+20 quit\n";
constexpr std::string_view LoadSave = "until title\n+40 click 600 414\n+40 press Enter\n+30 press Enter\n";
constexpr std::u16string_view Changed = u"腳本檔案已經更新。";

TEST(Adventure, AChangedScriptGoesBackToItsRecoveryPointAndTellsItOnce) {
    const std::string head = "label start\n", page = "海風帶著鹽味。\n\n", rest = "to-title\n";
    Journey journey;
    journey.TellStory("recovery-point \"start\"\n" + head + page + page + rest);
    ASSERT_EQ(journey.Run(ToStory + "+60 press Enter\n+5 press Enter\n" + std::string(Save)), 0) << journey.Output();

    journey.TellStory("recovery-point \"start\"\n" + head + "ask-setting 7\n" + page + rest);
    ASSERT_EQ(journey.Run(std::string(LoadSave) + "until log 設定番号が不正です。: val=7\n" + std::string(SaveAgain)),
              0)
        << journey.Output();
    EXPECT_NE(journey.Output().find(ToUtf8(Changed)), std::string::npos);

    ASSERT_EQ(journey.Run(std::string(LoadSave) + "until story\n+100 press Enter\n+5 press Enter\nuntil title\n"), 0)
        << journey.Output();
    EXPECT_EQ(journey.Output().find(ToUtf8(Changed)), std::string::npos);
}

TEST(Adventure, AScriptThatIsGoneGoesBackToTheRecoveryPoint) {
    Journey journey;
    journey.BeginStory(
        "recovery-point \"start\"\nlabel start\nask-setting 7\n海風帶著鹽味。\n\njump start in meadow\n");
    journey.ChangeScript("meadow", "label start\nask-setting 8\n沒有人回答。\n\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 press Enter\n+5 press Enter\nuntil log val=8\n+60 quit\n"), 0)
        << journey.Output();
    journey.ChangeData("data/tev/meadow.bin", {});
    ASSERT_EQ(journey.Run("until title\n+60 press Enter\nuntil log val=7\n+1 quit\n"), 0) << journey.Output();
    EXPECT_NE(journey.Output().find(ToUtf8(Changed)), std::string::npos);
}

/// The story has left a function with a jump, so that its call stays open.
TEST(Adventure, AChangeOfWhatTheStoryHasLeftBehindSendsNobodyBack) {
    const std::string rest = "do leave\nto-title\nfunction leave\njump start in meadow\nend\n";
    Journey journey;
    journey.BeginStory("label start\n" + rest);
    journey.ChangeScript("meadow",
                         "label start\nrecovery-point \"here\"\nlabel here\nask-setting 8\n海風帶著鹽味。\n\n"
                         "ask-setting 9\n沒有人回答。\n\nask-setting 10\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 press Enter\n+5 press Enter\nuntil log val=9\n+60 quit\n"), 0)
        << journey.Output();
    journey.BeginStory("label start\nlabel later\n" + rest);
    ASSERT_EQ(journey.Run("until title\n+60 press Enter\nuntil story\n+100 press Enter\n+5 press Enter\n"
                          "until log val=10\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_FALSE(journey.LogHas(u"val=8"));
}

TEST(Adventure, NobodyIsPromisedARecoveryPointThatIsGoneWithItsScript) {
    Journey journey;
    journey.BeginStory("jump start in meadow\n");
    journey.ChangeScript("meadow",
                         "label start\nrecovery-point \"here\"\nlabel here\nask-setting 8\n沒有人回答。\n\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 quit\n"), 0) << journey.Output();
    journey.ChangeData("data/tev/meadow.bin", {});
    ASSERT_EQ(journey.Run("until title\n+60 press Enter\n+60 quit\n"), 0) << journey.Output();
    EXPECT_NE(journey.Output().find(ToUtf8(u"無法從這個儲存進度繼續遊戲。")), std::string::npos);
    EXPECT_EQ(journey.Output().find(ToUtf8(Changed)), std::string::npos);
}

TEST(Adventure, WithoutAStoredPointAChangedScriptGoesOnWhereItWas) {
    Journey journey;
    journey.TellStory("retry-point \"start\"\nlabel start\n海風帶著鹽味。\nrecover\nask-setting 6\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + std::string(Save)), 0) << journey.Output();
    journey.TellStory("retry-point \"start\"\nlabel start\n沒有人回答。\nrecover\nask-setting 7\nto-title\n");
    ASSERT_EQ(journey.Run(std::string(LoadSave) + "until story\n+100 press Enter\n+5 press Enter\nuntil title\n"), 0)
        << journey.Output();
    EXPECT_EQ(journey.Output().find(ToUtf8(Changed)), std::string::npos);
    EXPECT_TRUE(journey.LogHas(u"there is no recovery point to go back to"));
    EXPECT_TRUE(journey.LogHas(u": val=7"));
}

TEST(Adventure, ARecoveryPointKeepsTheParametersOfItsCalls) {
    Journey journey;
    journey.TellStory(R"(
        do first with 5
        do second with 9
        to-title

        function first number
        recovery-point "again"
        label again
        ask-setting number
        add a, 1
        end

        function second number
        if a > 1 jump enough
        recover
        label enough
        end
    )");
    ASSERT_EQ(journey.Run(ToStory + "until title\n"), 0) << journey.Output();
    const auto count = [log = journey.Log()](std::u16string_view text) {
        return std::ranges::count_if(log, [text](const LogLine& line) { return line.text.ends_with(text); });
    };
    EXPECT_EQ(count(u": val=5"), 2);
    EXPECT_EQ(count(u": val=9"), 0);
}

}  // namespace
