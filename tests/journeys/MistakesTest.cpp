// What authors of stories get wrong.
#include <gtest/gtest.h>

#include "Journey.h"

namespace {

TEST(Mistakes, AreToldWithTheirPlaceAndTheStoryGoesOn) {
    const struct {
        std::string command, told;
    } cases[] = {
        {"return", "nothing was called"},
        {"jump start in nowhere", "\"start\" in \"nowhere\""},
        {"battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Nobody\", 1, a, -1", "Nobody"},
        {"battle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"False Lights\", 1, a, -1", "nobody is in the party"},
        {"dungeon \"after\"\nlabel after", "nobody is in the party"},
        {"character-create 99", "preset 99"},
        {"heroines-create\nparty-join 0\nparty-join 9", "角色番号が不正です。"},
        {"battle 0, 20, 0, 999, 0, 100, 100, 25, 25, 25, 25, \"False Lights\", 1, a, -1", "there is no battle"},
        {"battle 0, 20, 0, -1, 0, 100, 100, 25, 25, 25, 25, \"False Lights\", 1, a, -1", "there is no battle"},
        {"battle-with-partner 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"False Lights\", 1, a, -1, 0, 0",
         "there is no battle"},
        {"dungeon \"nowhere\"", "no label \"nowhere\""},
        {"item-give \"藥草水\", 1", "藥草水"},
        {"choose-if \"a\", 1, \"b\", 2", "nothing to choose"},
        {"figures 0, 1, 101, 1, 0, 400, 600", "1 ～ 100"},
        {"background 0, 999, 0", "指定された画像"},
        {"background-color 11, 1, 0, 0", "bg 番号"},
        {"object-create 1, 0, 1, 0, 0, 0, 800, 600, 0, 255, 0xFFFFFF, 1", "id=0"},
        {"object-fade 2, 0, 1, 500, 0, 0", "ID の指定が不正です。"},
        {"space-eye 0, 0, 0", "there is no space"},
        {"space-animation \"nosuch\", 0", "nosuch"},
        {"music 999, 0, 256", "no such sound"},
        {"voice 300099", "no such sound"},
        {"animation \"nosuch\", 1", "the effect"},
        {"theater-open\ntheater-play 0, \"nosuch\"\ntheater-close", "nosuch"},
    };
    std::string story;
    for (const auto& mistake : cases) {
        story += mistake.command + "\n";
    }
    Journey journey;
    journey.TellStory(story + "to-title\n");
    ASSERT_EQ(journey.Run(ToStory + "until title\n+1 quit\n"), 0) << journey.Output();
    std::size_t at = 0;
    const std::string output = journey.Output();
    for (const auto& mistake : cases) {
        at = output.find("main2, 0x", at);
        const std::size_t told = output.find(mistake.told, at);
        ASSERT_NE(told, output.npos) << mistake.command << "\n" << output;
        at = told;
    }
}

TEST(Mistakes, DoNotGetIntoSaves) {
    Journey journey;
    journey.TellStory(
        "background 0, 1, 0\n"
        "object-move 1, 1, 1, 40000, 0, 0, 0\n"  // longer than a motion can be
        "object-fade 1, 1, 2, 40000, 0, 0\n"
        "object-image 1, 1, 1, 999, 0\n"
        "difficulty 3\n"
        "第一頁。\n\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 press F2\n+40 press Enter\n+60 press Escape\n+300 screenshot saved.png\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    ASSERT_EQ(journey.Run("until title\n+40 click 600 414\n+40 press Enter\n+30 press Enter\n"
                          "until story\n+300 screenshot loaded.png\n+1 quit\n"),
              0)
        << journey.Output();
    ExpectSameScreen(journey, "saved.png", "loaded.png", {140, 440, 190, 490});
}

TEST(Mistakes, AStoryThatNeverWaitsLeadsToTheTitle) {
    Journey journey;
    journey.TellStory("label loop\nadd a, 1\njump loop\n");
    ASSERT_EQ(journey.Run(ToStory + "until title\n+1 quit\n"), 0) << journey.Output();
    EXPECT_NE(journey.Output().find("main2, 0x"), std::string::npos) << journey.Output();
}

}  // namespace
