// The scene on the pier, which the theater plays in the middle of the story. Fast-forwarding through it is a part of
// the story's own journey.
#include <gtest/gtest.h>

#include "Journey.h"
#include "text/Text.h"

namespace {

/// Alicia stands at the left on the pier, in a blue dress; behind the harbour's pages there is the evening sun.
bool IsOnPier(const Screenshot& screen) {
    const D3DCOLOR dress = screen.At(270, 420), sky = screen.At(400, 20);
    return dress.Blue() > dress.Red() + 80 && sky.Blue() < 90;
}

TEST(Theater, PlaysItsSceneBetweenThePagesOfTheStory) {
    Journey journey;
    const std::string saved = "+300 press F2\n+40 press Enter\n+60 press Escape\n";
    const std::string toTheater =
        "+20 hold Ctrl\nuntil log 直接去燈塔\n+10 release Ctrl\n+30 press Enter\n+20 hold Ctrl\n"
        "until log theater : pier-scene\n+1 release Ctrl\n+300";
    ASSERT_EQ(journey.Run(ToStory + saved + toTheater +
                          " screenshot pier.png\n"
                          "+1 press F2\n"  // nothing can be saved now
                          "+40 press Enter\n"
                          "+1 fullscreen\n+1 fullscreen\n"
                          "+40 screenshot switched.png\n"
                          "+60 press F3\n+40 press Enter\n+30 press Left\n+3 press Enter\n"  // back to the harbour
                          "until story\n+200 screenshot harbour.png\n" +
                          toTheater + " screenshot again.png\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_TRUE(IsOnPier(journey.GetScreenshot("pier.png")));
    EXPECT_TRUE(IsOnPier(journey.GetScreenshot("switched.png")));
    EXPECT_FALSE(IsOnPier(journey.GetScreenshot("harbour.png")));
    EXPECT_TRUE(IsOnPier(journey.GetScreenshot("again.png")));
}

TEST(Theater, EndsWhenABattleBegins) {
    Journey journey;
    journey.BeginStory(
        "heroines-create\nparty-join 0\n"
        "theater-open\ntheater-play 0, \"pier-scene\"\ntheater-anchor 0, 1\ntheater-anchor 0, 2\n"
        "jump false-lights in falselights\n");
    ASSERT_EQ(journey.Run(ToStory + "+10 hold Ctrl\nuntil log EM_MenuOpen@BtlCom\n+1 release Ctrl\n"
                                    "+60 screenshot battle.png\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    const D3DCOLOR audience = journey.GetScreenshot("battle.png").At(700, 20);
    EXPECT_GT(audience.Blue(), audience.Red() + 50) << "its bar hangs where the evening sky was";
}

TEST(Space, ItsCameraSurvivesEverySave) {
    Journey journey;
    journey.TellStory("space 0, 0, \"harbour\", 0\nspace-eye 7, 8, 9\n> ...");
    ASSERT_EQ(journey.Run(ToStory + "+300 press F2\n+40 press Enter\n+60 press Escape\n"
                                    "+30 press F3\n+40 press Enter\n+30 press Left\n+3 press Enter\n"
                                    "until story\n+300 press F2\n+40 press Down\n+3 press Enter\n+60 press Escape\n"
                                    "+30 quit\n"),
              0)
        << journey.Output();
    const auto readBlock = [&journey](const char* slot) {
        const std::string save = journey.ReadSave(slot);
        return save.substr(std::min(save.find("AdWO"), save.size()), 75);
    };
    const std::string block = readBlock("001");
    ASSERT_EQ(block.size(), 75u);
    EXPECT_EQ(ToHex(Bytes(block.substr(8, 12))), "00 00 E0 40 00 00 00 41 00 00 10 41");
    EXPECT_EQ(readBlock("002"), block);
}

}  // namespace
