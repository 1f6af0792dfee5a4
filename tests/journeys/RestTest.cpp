// However a game ends, "continue" leads back to where it rested last.
#include <gtest/gtest.h>

#include "Journey.h"

namespace {

constexpr std::string_view Continue = "until title\n+40 press Enter\nuntil story\n";
constexpr std::string_view Picture = " screenshot rest.png\n";

// Ends of a game. The status menu's second list leads to the title; the shop has a row for that menu.
const std::string Kill = "+1 kill\n";
const std::string Close = "+1 close\n+20 press Left\n+2 press Enter\n";
const std::string MenuToTitle =
    "+100 press Left\n+40 press Up\n+3 press Up\n+3 press Enter\n+40 press Left\n+3 press Enter\n";
const std::string ToTitle = "+1 press Space\n" + MenuToTitle;
const std::string ShopToTitle = "+1 press Up\n+3 press Up\n+3 press Enter\n" + MenuToTitle;

/// The first page is green, the second one blue.
const std::string FirstPage = "background-color 1, 1, 0, 0x00FF00\n第一頁。\n\n";
const std::string SecondPage = "background-color 1, 1, 0, 0xFF0000\n第二頁。\n\n";
const std::string Party = "heroines-create\nparty-join 0\n";

struct Place {
    std::string_view name;
    std::string story;
    std::string way;   ///< From the first page on, with a picture of the last rest.
    std::string back;  ///< Until that can be seen again.
    std::vector<std::string> ends{Kill};
};

std::string Look(std::string_view turns) {
    return std::string(turns) + std::string(Picture);
}

/// The last rest of each game is a place of its own, or the first page.
std::vector<Place> Places() {
    const std::string turnPage = "+1 press Enter\n";
    return {
        {"FeedingText", FirstPage + SecondPage, Look("+60") + turnPage + "+5 move 1 1\n", "+100"},
        {"Page", FirstPage + SecondPage, "+60 press Enter\n" + Look("+60"), "+100", {Kill, Close, ToTitle}},
        {"Transition", FirstPage + "text-hide\ntransition 0, 10000, 0, 0, 9000\ntransition-wait\n" + SecondPage,
         Look("+60") + turnPage + "+60 move 1 1\n", "+100"},
        {"Choice", FirstPage + "background-color 1, 1, 0, 0xFF0000\nchoose \"一\", \"二\"\n" + FirstPage,
         "+60 press Enter\n" + Look("+60"), "+100"},
        {"Theater", FirstPage + "jump meet in pier\n", Look("+60") + turnPage + "+400 move 1 1\n", "+100"},
        {"FieldMap", FirstPage + "jump start in maps\n", "+60 press Enter\n" + Look("+150"), "+200"},
        {"Shop",
         FirstPage + Party + "shop-name \"港口雜貨店\"\nshop 0\n",
         "+60 press Enter\n" + Look("+100"),
         "+200",
         {Kill, Close, ShopToTitle}},
        {"Storage", FirstPage + Party + "item-storage 0\n", "+60 press Enter\n" + Look("+100"), "+200"},
        {"Battle", FirstPage + Party + "jump false-lights in falselights\n",
         "+60 press Enter\nuntil log Battle : turn\n" + Look("+60"), "until log Battle : turn\n+60"},
        {"Dungeon",
         FirstPage + "jump start in dungeon\n",
         "+60 press Enter\n+60 press Down\n+5 press Enter\nuntil log floor 1\n" + Look("+150"),
         "until log floor 1\n+150",
         {Kill, Close, ToTitle}},
    };
}

/// Compares two screens, but for the panels at the bottom and what moves.
bool LooksAlike(const Screenshot& first, const Screenshot& second) {
    constexpr std::size_t Top = 800 * 430;
    std::size_t different = 0;
    for (std::size_t at = 0; at < Top; ++at) {
        different += first.pixels[at] == second.pixels[at] ? 0 : 1;
    }
    return different < Top / 10;
}

class RestOf : public testing::TestWithParam<Place> {};

}  // namespace

TEST_P(RestOf, IsWhereTheGameGoesOn) {
    const Place& place = GetParam();
    Journey journey;
    journey.BeginStory(place.story);
    for (const std::string& end : place.ends) {
        SCOPED_TRACE(end);
        ASSERT_EQ(journey.Run(ToStory + place.way + end), 0) << journey.Output();
        EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
        ASSERT_EQ(journey.Run(std::string(Continue) + place.back + " screenshot after.png\n+1 kill\n"), 0)
            << journey.Output();
        EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
        EXPECT_TRUE(LooksAlike(journey.GetScreenshot("rest.png"), journey.GetScreenshot("after.png")));
    }
}
INSTANTIATE_TEST_SUITE_P(, RestOf, testing::ValuesIn(Places()),
                         [](const testing::TestParamInfo<Place>& place) { return std::string(place.param.name); });

namespace {

/// For a player who is reading a page of the story.
const std::string LoadNewestAutomaticSave =
    "+60 press F3\n+40 press PageUp\n+3 press PageUp\n+20 press Enter\n+30 press Left\n+3 press Enter\n"
    "+200 screenshot after.png\n";

}  // namespace

TEST(Rest, ComesBehindEachTrade) {
    const auto purse = [](const Screenshot& shop) {
        std::vector<bool> isWhite;  // as its figures are
        for (std::uint32_t y = 0; y < 50; ++y) {
            for (std::uint32_t x = 500; x < shop.width; ++x) {
                isWhite.push_back(shop.At(x, y).Red() > 240);
            }
        }
        return isWhite;
    };
    Journey journey;
    journey.BeginStory(Party + "item-give \"舊筆記\", 3\nshop-name \"港口雜貨店\"\nshop 0\n");
    ASSERT_EQ(journey.Run(ToStory +
                          "+100 screenshot poor.png\n+1 press Down\n+3 press Enter\n+10 press Enter\n"
                          "+20 press Up\n+3 press Enter\n+30 screenshot rest.png\n" +
                          Kill),
              0)
        << journey.Output();
    ASSERT_EQ(journey.Run(std::string(Continue) + "+200 screenshot after.png\n" + Kill), 0) << journey.Output();
    EXPECT_NE(purse(journey.GetScreenshot("after.png")), purse(journey.GetScreenshot("poor.png")));
    EXPECT_EQ(purse(journey.GetScreenshot("after.png")), purse(journey.GetScreenshot("rest.png")));
}

TEST(Rest, ComesBehindAFightThatWasWonWhateverTheStoryShowsNext) {
    Journey journey;
    journey.BeginStory(
        Party + "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, rv, -1\nask \"?\"\n");
    ASSERT_EQ(
        journey.Run(ToStory +
                    "until log EM_MenuOpen\n+60 click 724 576\n+15 click 330 576\n+15 again\n"
                    "until log Battle : ends with 0\n+1 hold Ctrl\n+600 release Ctrl\n+100 screenshot rest.png\n" +
                    Kill),
        0)
        << journey.Output();
    ASSERT_EQ(journey.Run(std::string(Continue) + "+100 screenshot after.png\n" + Kill), 0) << journey.Output();
    EXPECT_TRUE(LooksAlike(journey.GetScreenshot("rest.png"), journey.GetScreenshot("after.png")));
}

TEST(Rest, KnowsWhatWasDoneInTheMenuOfTheDungeon) {
    Journey journey;
    journey.BeginStory("jump start in dungeon\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 press Down\n+5 press Enter\nuntil log floor 1\n+150 press Space\n" +
                          "+60 screenshot before.png\n+1 click 690 237\n"  // the party's order
                          "+30 click 150 150\n+6 click 450 150\n+30 move 1 1\n" +
                          Kill),
              0)
        << journey.Output();
    ASSERT_EQ(journey.Run("until title\n+40 press Enter\nuntil log floor 1\n+150 press Space\n"
                          "+60 screenshot after.png\n" +
                          Kill),
              0)
        << journey.Output();
    // Each heroine has a colour of her own.
    const Screenshot before = journey.GetScreenshot("before.png"), after = journey.GetScreenshot("after.png");
    EXPECT_NE(before.At(10, 20), before.At(310, 20));
    EXPECT_EQ(after.At(10, 20), before.At(310, 20));
    EXPECT_EQ(after.At(310, 20), before.At(10, 20));
}

/// After the chalk map the party changes its order.
TEST(Rest, LosesNoItemThatShowedAFloorOfTheDungeon) {
    Journey journey;
    journey.ChangeScript("QuestExec",
                         "label start\nget-item-count rv, \"粉筆地圖\"\nadd rv, 1000\nask-setting rv\nevent-end\n");
    journey.BeginStory(
        "heroines-create\nparty-join 0\nparty-join 1\nitem-give \"粉筆地圖\", 1\njump cellar in below\n");
    ASSERT_EQ(journey.Run(ToStory +
                          "until log floor 1\n+150 press Space\n+60 click 690 37\n+60 click 220 28\n+40 press Enter\n"
                          "+150 press Space\n+60 click 690 237\n+30 click 150 150\n+6 click 450 150\n+30 move 1 1\n" +
                          Kill),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Run("until title\n+40 press Enter\nuntil log val=1001\n+1 quit\n"), 0) << journey.Output();
}

TEST(Rest, OfAGameThatWasLeftForAnotherStandsAmongTheAutomaticSaves) {
    Journey journey;
    journey.BeginStory(FirstPage + SecondPage);
    ASSERT_EQ(journey.Run(ToStory + "+60 press Enter\n+60 screenshot rest.png\n" + Kill), 0) << journey.Output();
    const std::string left = journey.ReadSave("121");
    ASSERT_EQ(journey.Run(ToStory + LoadNewestAutomaticSave + Kill), 0) << journey.Output();
    EXPECT_EQ(journey.ReadSave("101"), left);
    EXPECT_TRUE(LooksAlike(journey.GetScreenshot("rest.png"), journey.GetScreenshot("after.png")));
}

TEST(Rest, IsNoGameOfItsOwnBesideTheSaveOfItsPage) {
    Journey journey;
    journey.BeginStory(FirstPage + SecondPage);
    ASSERT_EQ(journey.Run(ToStory + "+60 press Enter\n+60 press F2\n+40 press Enter\n+40 press Escape\n+40 kill\n"), 0)
        << journey.Output();
    for (int time = 0; time < 2; ++time) {
        ASSERT_EQ(
            journey.Run("until title\n+40 click 600 414\n+40 press Enter\n+30 press Enter\nuntil story\n+100 kill\n"),
            0)
            << journey.Output();
    }
    EXPECT_EQ(journey.ReadSave("101"), "");
}

TEST(Rest, OfAGameThatIsLeftAgainAndAgainStandsOnceAmongTheAutomaticSaves) {
    Journey journey;
    journey.BeginStory(FirstPage + SecondPage);
    for (int time = 0; time < 3; ++time) {
        ASSERT_EQ(journey.Run(ToStory + "+60 kill\n"), 0) << journey.Output();
    }
    EXPECT_NE(journey.ReadSave("101"), "");
    EXPECT_EQ(journey.ReadSave("102"), "");
}

TEST(Rest, OfTheRunningGameIsSafeWhenANewOneBeginsInAnEmptyPlace) {
    Journey journey;
    journey.BeginStory(FirstPage + SecondPage);
    ASSERT_EQ(journey.Run(ToStory +
                          "+60 press Enter\n+60 screenshot rest.png\n"
                          "+1 press F3\n+40 press Enter\n+30 press Left\n+3 press Enter\n"
                          "+200 screenshot new.png\n" +
                          LoadNewestAutomaticSave + Kill),
              0)
        << journey.Output();
    EXPECT_FALSE(LooksAlike(journey.GetScreenshot("rest.png"), journey.GetScreenshot("new.png")));
    EXPECT_TRUE(LooksAlike(journey.GetScreenshot("rest.png"), journey.GetScreenshot("after.png")));
}

/// After an update of the story, or with a file that only looks intact.
TEST(Rest, ThatCanNotBeReachedLeadsToTheTitle) {
    Journey journey;
    journey.TellStory("label old\nrecovery-point \"old\"\n第一頁。\n\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 say Saved.\n" + Kill), 0) << journey.Output();
    journey.TellStory("第一頁。\n\n");
    ASSERT_EQ(journey.Run(std::string("until title\n+40 press Enter\nuntil story\nuntil title\n+60 quit\n")), 0)
        << journey.Output();
    EXPECT_NE(journey.Output().find("返回遊戲選單"), std::string::npos) << journey.Output();
}

/// Rats that were beaten outside of the dungeon count for a quest, too.
TEST(Rest, KnowsHowFarAQuestHasCome) {
    Journey journey;
    journey.TellStory(
        "heroines-create\nparty-join 0\nquest-accept 1\nset a, 50\n"
        "battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n"
        "label again\ndungeon-defeats rv, \"沼澤鼠\"\nadd rv, 1000\nask-setting rv\n一行。\n\njump again\n");
    ASSERT_EQ(journey.Run(ToStory + "until log Battle : turn\n+1 hold Ctrl\n+20 click 724 576\n+10 click 330 576\n"
                                    "+10 again\nuntil log val=1002\n+1 release Ctrl\n+200 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Run(std::string(Continue) + "+100 press Enter\n+40 again\nuntil log val=1002\n+1 quit\n"), 0)
        << journey.Output();
}
