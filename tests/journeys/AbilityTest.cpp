// The ability page of the status menu, by keys and by mouse. The story tells afterwards what Alicia has learned.
#include <gtest/gtest.h>

#include "Journey.h"

namespace {

/// Two who can learn something, and one who can't yet.
constexpr std::string_view Party =
    "character-create 5\ncharacter-create 6\ncharacter-create 4\nparty-join 0\nparty-join 1\nparty-join 3\n"
    "background 0, 1, 0\n「海上最黑的地方，\n不是沒有星星的地方。」\n\n"
    "ability-learned a, 0, \"CH001:sa013\"\nadd a, 20\nask-setting a\nto-title\n";
/// "ask-setting" knows no such number and logs it: 20, or 21 if the ability is learned.
constexpr std::string_view StoryGoesOn = "until log 設定番号が不正です。: val=21\n";

std::string Repeat(std::string_view line, int times) {
    std::string lines;
    for (; times > 0; --times) {
        lines += line;
    }
    return lines;
}

}  // namespace

TEST(Abilities, AreRaisedByKeys) {
    Journey journey;
    journey.TellStory(Party);
    ASSERT_EQ(journey.Run(ToStory + "+200 press Space\n+60 press Down\n" + Repeat("+3 press Down\n", 2) +
                          "+3 press Enter\n"  // whose abilities?
                          "+30 press Enter\n+60 screenshot tree.png\n" +
                          Repeat("+9 press Left\n", 3) + Repeat("+9 press Up\n", 3) +
                          "+9 press Enter\n+30 screenshot question.png\n"
                          "+1 press Left\n+3 press Enter\n" +
                          Repeat("+40 press Enter\n", 6) +  // her level, her weapon, what is unlocked
                          "+40 screenshot raised.png\n"
                          "+1 press Space\n+20 screenshot small.png\n"
                          "+1 press PageDown\n+20 screenshot next.png\n"
                          "+1 press Escape\n+40 press Escape\n+40 press Enter\n+5 press Enter\n" +
                          std::string(StoryGoesOn) + "+1 quit\n"),
              0)
        << journey.Output();
    const Screenshot tree = journey.GetScreenshot("tree.png"), small = journey.GetScreenshot("small.png");
    EXPECT_NE(tree.pixels, small.pixels);
    EXPECT_NE(small.pixels, journey.GetScreenshot("next.png").pixels);
}

TEST(Abilities, AreRaisedByMouse) {
    Journey journey;
    journey.TellStory(Party);
    ASSERT_EQ(journey.Run(ToStory +
                          "+200 press Space\n+60 click 690 157\n+30 click 150 150\n"
                          "+60 click 60 95\n+30 screenshot question.png\n+1 click 349 340\n" +
                          Repeat("+40 click 400 300\n", 6) +
                          "+40 click 404 28\n+20 screenshot wide.png\n"
                          "+1 move 770 200\n+60 screenshot scrolled.png\n"
                          "+1 press Left\n+10 screenshot focused.png\n"
                          "+1 click 404 28\n+20 move 60 100\n+5 screenshot poor.png\n"
                          "+1 click 60 100\n+40 screenshot refused.png\n+1 click 400 300\n"
                          "+40 click 400 300 right\n+40 click 400 300 right\n+60 press Enter\n+5 press Enter\n" +
                          std::string(StoryGoesOn) + "+1 quit\n"),
              0)
        << journey.Output();
    constexpr D3DCOLOR Focus{0xFFFFFFFF};
    EXPECT_NE(journey.GetScreenshot("scrolled.png").At(477, 195), Focus);
    EXPECT_EQ(journey.GetScreenshot("focused.png").At(477, 195), Focus);
}

/// One of the clicks meets the frame between the answer and what follows it.
TEST(Abilities, AreHersThoughThePlayerHurriesToTheNextHeroine) {
    for (const std::string_view first : {"+1 move 404 28\n", "+2 move 404 28\n"}) {
        Journey journey;
        journey.TellStory(Party);
        EXPECT_EQ(journey.Run(ToStory + "+200 press Space\n+60 click 690 157\n+30 click 150 150\n+60 click 60 95\n" +
                              "+30 press Left\n+3 press Enter\n" + std::string(first) + Repeat("+2 click 404 28\n", 8) +
                              Repeat("+40 click 400 300\n", 6) +
                              "+40 click 400 300 right\n+40 click 400 300 right\n+60 press Enter\n+5 press Enter\n" +
                              std::string(StoryGoesOn) + "+1 quit\n"),
                  0)
            << journey.Output();
    }
}

TEST(Abilities, OfAFoundSkillAreMarkedEvenWithoutTheirIcons) {
    Journey journey;
    journey.TellStory("skill-add \"FoundAlicia\", 0\n" + std::string(Party));
    journey.ChangeData("data/gd/StatusAbilityIcon.wag", std::nullopt);
    ASSERT_EQ(journey.Run(ToStory + "+200 press Space\n" + Repeat("+60 press Down\n", 2) +
                          "+3 press Enter\n+30 press Enter\n"
                          "+60 press Enter\n"  // a place for the skill
                          "+25 press Space\n+40 screenshot details.png\n"
                          "+1 press Right\n+5 screenshot page.png\n+1 press Escape\n"
                          "+40 press Enter\n+40 press Left\n+5 press Enter\n+60 screenshot marked.png\n"
                          "+1 click 60 95\n+20 screenshot question.png\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"StatusAbilityIcon.wag"));
    EXPECT_NE(journey.GetScreenshot("details.png").pixels, journey.GetScreenshot("page.png").pixels);
    constexpr D3DCOLOR Mark{0xFFF060A0};
    const Screenshot marked = journey.GetScreenshot("marked.png");
    EXPECT_EQ(marked.At(74, 82), Mark);
    EXPECT_NE(marked.At(173, 82), Mark);
}
