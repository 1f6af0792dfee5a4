// What the player opens over the story, by the system buttons and their keys.
#include <gtest/gtest.h>

#include "Journey.h"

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

TEST(Adventure, AChoiceStaysOpenUnderTheSaveScreenAndAfterLoading) {
    Journey journey;
    ASSERT_EQ(journey.Run(ToStory + "+100 hold Ctrl\n"  // fast-forwards to the choice
                                    "+200 release Ctrl\n"
                                    "+800 press Down\n"
                                    "+30 screenshot choice.png\n"
                                    "+1 press F2\n"
                                    "+40 press Enter\n"
                                    "+60 press Escape\n"
                                    "+60 screenshot again.png\n"
                                    "+1 press F3\n"
                                    "+40 click 650 584\n"  // to the title
                                    "+40 click 348 348\n"
                                    "until title\n"
                                    "+40 click 600 414\n"  // load
                                    "+40 press Enter\n"
                                    "+30 press Left\n"
                                    "+3 press Enter\n"
                                    "until story\n"
                                    "+1000 press Down\n"
                                    "+30 screenshot loaded.png\n"
                                    "+1 press Enter\n"
                                    "+10 hold Ctrl\n"
                          "until title\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    ExpectSameScreen(journey, "choice.png", "again.png");
    ExpectSameScreen(journey, "choice.png", "loaded.png");
}

}  // namespace
