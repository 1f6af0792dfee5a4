// From the story into the shop, and back.
#include <gtest/gtest.h>

#include "Journey.h"

namespace {

constexpr D3DCOLOR Green{0xFF00FF00};

constexpr std::string_view Story =
    "heroines-create\nparty-join 0\n"
    "item-give \"舊筆記\", 3\n"
    "shop-name \"nowhere\"\nshop 0\n"
    "shop-name \"港口雜貨店\"\nshop 0\n"
    "fade-color 0, 0x00FF00\nclick-wait 0\nto-title\n";

}  // namespace

TEST(Shop, IsVisitedByKeysAndByMouse) {
    constexpr std::string_view visits[] = {
        "+1 press Down\n+3 press Enter\n+10 press Enter\n+20 press Up\n+3 press Right\n+3 press Enter\n+20 press "
        "Escape\n"
        "+5 press Up\n+3 press Enter\n+10 press Enter\n+20 press PageUp\n+3 press Right\n+3 press Enter\n"
        "+20 screenshot bought.png\n+1 press Escape\n+5 press Escape\n+3 press Escape\n",
        "+1 click 80 116\n+10 click 400 80\n+20 click 460 240\n+3 click 370 285\n+20 click 400 80 right\n"
        "+5 click 80 76\n+10 click 400 80\n+20 click 370 285\n"
        "+20 screenshot bought.png\n+1 click 400 80 right\n+5 click 80 396\n",
    };
    for (const std::string_view visit : visits) {
        SCOPED_TRACE(visit);
        Journey journey;
        journey.TellStory(Story);
        ASSERT_EQ(journey.Run(ToStory + "+100 screenshot shop.png\n" + std::string(visit) +
                              "+60 screenshot story.png\n+1 quit\n"),
                  0)
            << journey.Output();
        EXPECT_TRUE(journey.LogHas(u"there is no shop"));
        EXPECT_EQ(journey.GetScreenshot("story.png").At(400, 300), Green);
    }
}

TEST(Shop, ItsMenuLeadsToASaveAndToTheTitle) {
    Journey journey;
    journey.TellStory(
        "heroines-create\nparty-join 0\nbackground-color 1, 1, 0, 0xFF0000\n海風帶著鹽味。\n\n"
        "shop-name \"港口雜貨店\"\nshop 0\nto-title\n");
    const std::string toMenu = "+100 press Up\n+3 press Up\n+3 press Enter\n+100 press Left\n";
    ASSERT_EQ(journey.Run(
                  ToStory + "+100 press F2\n+40 press Enter\n+60 press Escape\n+60 press Enter\n" + toMenu +
                  "+40 press Down\n+3 press Enter\n+60 press Enter\n+30 press Left\n+3 press Enter\n"
                  "+200 screenshot loaded.png\n+1 press Enter\n" +
                  toMenu +
                  "+40 press Up\n+3 press Up\n+3 press Enter\n+40 press Left\n+3 press Enter\nuntil title\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(journey.GetScreenshot("loaded.png").At(400, 300), D3DCOLOR{0xFF0000FF});
}
