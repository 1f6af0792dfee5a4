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
        "+1 press Down\n+3 press Enter\n+10 press Enter\n+20 press Up\n+3 press Right\n+3 press Enter\n"
        "+20 press Escape\n"
        "+5 press Up\n+3 press Enter\n+10 press Enter\n+20 press PageUp\n+3 press Right\n+3 press Enter\n"
        "+20 screenshot bought.png\n+1 press Escape\n+5 press Escape\n+3 press Escape\n",
        "+1 click 80 116\n+10 click 400 80\n+20 click 460 240\n+3 click 370 285\n+20 click 80 76\n"
        "+10 click 400 80\n+20 click 370 285\n"
        "+20 screenshot bought.png\n+1 click 80 396\n",
        "+1 click 80 116 right\n+10 click 81 117 right\n",
    };
    for (const std::string_view visit : visits) {
        SCOPED_TRACE(visit);
        Journey journey;
        journey.TellStory(Story);
        ASSERT_EQ(journey.Run(DrawEverything + ToStory + "+100 screenshot shop.png\n" + std::string(visit) +
                              "+60 screenshot story.png\n+1 quit\n"),
                  0)
            << journey.Output();
        EXPECT_TRUE(journey.LogHas(u"there is no shop"));
        EXPECT_EQ(journey.GetScreenshot("story.png").At(400, 300), Green);
    }
}

TEST(Shop, MarksTheGoodsThatWereClicked) {
    Journey journey;
    journey.TellStory(Story);
    ASSERT_EQ(journey.Run(ToStory + "+100 click 400 152\n+20 screenshot clicked.png\n+1 quit\n"), 0)
        << journey.Output();
    const Screenshot clicked = journey.GetScreenshot("clicked.png");
    EXPECT_NE(clicked.At(400, 152), clicked.At(400, 180));
}

TEST(Shop, ItsMenuLeadsToASaveAndToTheTitle) {
    Journey journey;
    journey.TellStory(
        "heroines-create\nparty-join 0\nbackground-color 1, 1, 0, 0xFF0000\n海風帶著鹽味。\n\n"
        "shop-name \"港口雜貨店\"\nshop 0\nto-title\n");
    const std::string toMenu = "+100 press Up\n+3 press Up\n+3 press Enter\n+100 press Left\n";
    ASSERT_EQ(journey.Run(ToStory + "+100 press F2\n+40 press Enter\n+60 press Escape\n+60 press Enter\n" + toMenu +
                          "+40 press Down\n+3 press Enter\n+60 press Enter\n+30 press Left\n+3 press Enter\n"
                          "+200 screenshot loaded.png\n+1 press Enter\n" +
                          toMenu +
                          "+40 press Up\n+3 press Up\n+3 press Enter\n+40 press Left\n+3 press Enter\n"
                          "+25 screenshot left.png\nuntil title\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(journey.GetScreenshot("loaded.png").At(400, 300), D3DCOLOR{0xFF0000FF});
    EXPECT_EQ(journey.GetScreenshot("left.png").At(400, 300), D3DCOLOR{0xFF000000}) << "the story flashes up";
}

/// Won in a battle, told by the shop, learned, and used in the next battle.
TEST(Shop, TellsWhatAFoundSkillIs) {
    const std::string battle = "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n";
    Journey journey;
    journey.TellStory("heroines-create\nparty-join 0\nset a, 50\n" + battle + "shop-name \"港口雜貨店\"\nshop 0\n" +
                      battle + "wait 1000000, 0\n");
    EXPECT_EQ(journey.Run(ToStory + "+10 hold Ctrl\n"
                                    "+20 click 724 576\n"
                                    "+10 click 330 576\n"
                                    "+10 again\n"
                                    "until log ends with 0\n"
                                    "+1 release Ctrl\n"
                                    "+60 click 80 156\n"  // what did the rats have?
                                    "+20 click 400 80\n"
                                    "+30 click 350 340\n"
                                    "+30 click 400 300\n"
                                    "+30 click 80 356\n"  // into an empty place of hers
                                    "+60 click 690 117\n"
                                    "+40 click 150 150\n"
                                    "+40 click 150 106\n"
                                    "+10 click 500 80\n"
                                    "+30 click 254 340\n"
                                    "+30 click 400 300 right\n"
                                    "+40 click 400 300 right\n"
                                    "+60 click 80 396\n"
                                    "+10 hold Ctrl\n"
                                    "until log EM_MenuOpen@BtlCom\n"
                                    "+1 release Ctrl\n"
                                    "+30 click 724 576\n"
                                    "until log EM_CMDMenuOpen\n"
                                    "+25 click 330 465\n"
                                    "+40 click 80 562\n"
                                    "+40 click 330 549\n"  // and nothing else
                                    "+30 click 330 549\n"
                                    "+30 click 330 549\n"
                                    "+10 hold Ctrl\n"
                                    "until log - 舊日教誨\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"- 舊日教誨"));
}

/// A find that has been in the storage was once lost in the next battle.
TEST(Shop, WhatItTellsOfStays) {
    const std::string battle = "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n";
    const std::string shop = "party-heal 100\nshop-name \"港口雜貨店\"\nshop 0\n";
    const std::string win = "+20 click 724 576\n+10 click 330 576\n+10 again\nuntil log ends with 0\n+1 release Ctrl\n";
    Journey journey;
    journey.TellStory("heroines-create\nparty-join 0\nset a, 50\n" + battle + shop + battle + shop);
    ASSERT_EQ(journey.Run(ToStory + "+10 hold Ctrl\n" + win +
                          "+60 click 80 276\n"  // into the storage, and back
                          "+60 press PageDown\n"
                          "+20 click 490 28\n"
                          "+40 press Enter\n"
                          "+40 click 129 22\n"
                          "+20 click 200 28\n"
                          "+40 press Enter\n"
                          "+40 click 400 300 right\n"
                          "+60 click 80 156\n"  // what is it?
                          "+20 click 400 80\n"
                          "+30 click 350 340\n"
                          "+30 click 400 300\n"
                          "+30 click 80 316\n"
                          "+60 screenshot before.png\n"
                          "+1 click 400 300 right\n"
                          "+60 click 80 396\n"
                          "+10 hold Ctrl\n"
                          "until log EM_MenuOpen@BtlCom\n" +
                          win + "+100 click 80 316\n+60 screenshot after.png\n+1 quit\n"),
              0)
        << journey.Output();
    const POINT icon{412, 80};
    EXPECT_EQ(journey.GetScreenshot("before.png").At(icon.x, icon.y),
              journey.GetScreenshot("after.png").At(icon.x, icon.y));
}
