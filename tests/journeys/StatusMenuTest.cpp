// The status menu over the story, by keys and by mouse.
#include <gtest/gtest.h>

#include "Journey.h"

namespace {

constexpr std::string_view Party =
    "heroines-create\nparty-join 0\nparty-join 1\nparty-join 2\n"
    "background 0, 1, 0\n「海上最黑的地方，\n不是沒有星星的地方。」\n\n"
    "沒有人回答。\nto-title\n";

}  // namespace

TEST(StatusMenu, ShowsTheMembersAndLeavesTheStoryAsItWas) {
    Journey journey;
    journey.TellStory(Party);
    ASSERT_EQ(journey.Run(ToStory + "+200 screenshot text.png\n"
                                    "+1 press Space\n"
                                    "+60 screenshot menu.png\n"
                                    "+1 press Down\n"
                                    "+3 press Enter\n"  // whose status?
                                    "+30 press Right\n"
                                    "+3 screenshot choice.png\n"
                                    "+1 press Enter\n"
                                    "+30 screenshot status.png\n"
                                    "+1 press Right\n"
                                    "+3 screenshot next.png\n"
                                    "+1 press Escape\n"
                                    "+30 press Escape\n"
                                    "+60 screenshot back.png\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    ExpectSameScreen(journey, "text.png", "back.png");
    const Screenshot status = journey.GetScreenshot("status.png"), next = journey.GetScreenshot("next.png");
    EXPECT_NE(status.pixels, journey.GetScreenshot("choice.png").pixels);
    EXPECT_NE(status.pixels, next.pixels);
}

TEST(StatusMenu, SwapsMembersSavesAndLoads) {
    Journey journey;
    journey.TellStory(Party);
    ASSERT_EQ(journey.Run(ToStory + "+200 press Space\n"
                                    "+60 screenshot before.png\n"
                                    "+1 click 690 237\n"  // the party's order
                                    "+30 click 150 150\n"
                                    "+3 screenshot picked.png\n"
                                    "+3 click 450 150\n"
                                    "+3 click 450 450 right\n"
                                    "+30 screenshot swapped.png\n"
                                    "+1 press Left\n"
                                    "+30 screenshot system.png\n"
                                    "+1 press Enter\n"  // save
                                    "+60 press Enter\n"
                                    "+60 press Escape\n"
                                    "+60 screenshot saved.png\n"
                                    "+1 press Down\n"
                                    "+3 press Enter\n"  // load
                                    "+60 press Enter\n"
                                    "+30 press Left\n"
                                    "+3 press Enter\n"
                                    "until story\n"
                                    "+200 press Space\n"
                                    "+60 screenshot loaded.png\n"
                                    "+1 press Left\n"
                                    "+30 press Enter\n"
                                    "+60 quit\n"),  // in the middle of saving
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    // Each heroine has a colour of her own, and it goes with her.
    const Screenshot before = journey.GetScreenshot("before.png");
    const D3DCOLOR first = before.At(10, 20), second = before.At(310, 20);
    EXPECT_NE(first, second);
    for (const std::string_view after : {"swapped.png", "saved.png", "loaded.png"}) {
        const Screenshot screen = journey.GetScreenshot(after);
        EXPECT_EQ(screen.At(10, 20), second) << after;
        EXPECT_EQ(screen.At(310, 20), first) << after;
    }
}

/// By keys, and each page is left the way it was entered.
TEST(StatusMenu, EveryPageOpensAndCloses) {
    Journey journey;
    journey.TellStory("item-give \"帆布斗篷\", 1\nskill-add \"FoundAlicia\", 0\n" + std::string(Party));
    std::string tour = DrawEverything + ToStory +
                       "+200 screenshot text.png\n+1 press Space\n"
                       "+60 screenshot menu.png\n+1 press Enter\n"
                       "+40 screenshot items.png\n"
                       "+1 press Escape\n"  // to the tabs
                       "+10 press Escape\n";
    for (const char* const page : {"status", "skills", "abilities", "equipment"}) {
        tour += "+40 press Down\n+3 press Enter\n+40 press Enter\n+40 screenshot " + std::string(page) +
                ".png\n+1 press Escape\n";
    }
    tour +=
        "+40 press Down\n+3 press Down\n+3 press Enter\n+40 screenshot quests.png\n"
        "+1 press Escape\n+40 press Escape\n+60 screenshot back.png\n+1 quit\n";
    ASSERT_EQ(journey.Run(tour), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    std::vector<D3DCOLOR> before = journey.GetScreenshot("menu.png").pixels;
    for (const char* const page : {"items", "status", "skills", "abilities", "equipment", "quests"}) {
        const std::vector<D3DCOLOR> shown = journey.GetScreenshot(std::string(page) + ".png").pixels;
        EXPECT_NE(shown, before) << page;
        before = shown;
    }
    ExpectSameScreen(journey, "text.png", "back.png");
}
