// The player saves, quits, starts again and goes on; and whatever he finds among his saves, the running game survives.
#include <gtest/gtest.h>
#include <sys/stat.h>

#include "Journey.h"
#include "text/Text.h"

namespace {

// Where the title's buttons are.
constexpr std::string_view NewGame = "until title\n+40 click 600 348\n";
constexpr std::string_view Load = "until title\n+40 click 600 414\n+40 press Enter\n";
/// In a question: the button at the left.
constexpr std::string_view Agree = "+30 press Left\n+3 press Enter\n";

std::string Script(std::initializer_list<std::string_view> parts) {
    std::string script;
    for (const std::string_view part : parts) {
        script += part;
    }
    return script;
}

TEST(Saves, TheStoryGoesOnWhereItWasSaved) {
    Journey journey;
    ASSERT_EQ(journey.Run(Script({NewGame,
                                  "until story\n+300 press F2\n+40 press Enter\n+60 press Escape\n"
                                  "+1000 screenshot before.png\n+1 quit\n"})),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    ASSERT_NE(journey.ReadSave("001"), "");
    ASSERT_EQ(journey.Run(Script({Load, "+30 press Enter\nuntil story\n+1000 screenshot after.png\n+1 quit\n"})), 0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    ExpectSameScreen(journey, "before.png", "after.png");
}

TEST(Saves, WhoeverKeepsPressingEnterAtTheTitleGetsHisGame) {
    Journey journey;
    ASSERT_EQ(
        journey.Run(Script({NewGame, "until story\n+300 press F2\n+40 press Enter\n+60 press Escape\n+60 quit\n"})), 0);
    std::string load = Script({Load, "+30 press Enter\n"});
    for (int presses = 0; presses < 20; ++presses) {  // one of them meets the title in its last frame
        load += "+2 press Enter\n";
    }
    EXPECT_EQ(journey.Run(load + "until story\n+10 quit\n"), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
}

TEST(Saves, TheRunningGameSurvivesItsSaves) {
    Journey journey;
    ASSERT_EQ(
        journey.Run(Script({NewGame, "until story\n+200 press F2\n+40 press Enter\n+60 press Escape\n+20 quit\n"})), 0);
    const std::string first = journey.ReadSave("001");
    journey.Folder().Put("SaveData/Sarvel002.bin", first.substr(0, first.size() - 1) + "?");
    journey.Folder().Put("SaveData/Sarvel003.bin", first);

    ASSERT_EQ(journey.Run(Script({NewGame, "until story\n+1000 screenshot before.png\n",
                                  "+1 press F2\n+40 press Enter\n", Agree,                 // over the first one
                                  "+40 press F3\n+3 press Down\n+3 press Enter\n", Agree,  // the damaged one
                                  "+40 press PageDown\n+1 press PageDown\n+1 press PageUp\n+2 press PageUp\n",
                                  "+3 press PageUp\n+3 press Enter\n+30 press Escape\n",  // an empty quick save
                                  "+30 press PageDown\n+3 click 270 561\n",               // deleting
                                  "+3 click 200 265\n+30 click 350 348\n",
                                  "+40 screenshot deleted.png\n+1 press Escape\n+40 screenshot after.png\n+1 quit\n"})),
              0)
        << journey.Output();
    EXPECT_NE(journey.ReadSave("001"), first);
    EXPECT_NE(journey.Output().find("file=2"), std::string::npos) << journey.Output();
    EXPECT_FALSE(FileExists(journey.File("SaveData/Sarvel003.bin")));
    ExpectSameScreen(journey, "before.png", "after.png");
}

TEST(Saves, AFinishedGameGoesOnBehindItsEnd) {
    Journey journey;
    journey.TellStory("game-clear\n第二頁。\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 press Enter\n"  // yes, save it
                                    "+40 press Enter\n"
                                    "+40 press Escape\n"
                                    "+60 press F3\n"
                                    "+40 press Enter\n"
                                    "+40 click 350 348\n"
                                    "+200 press Enter\n"  // the page; the question would open the save screen
                                    "until title\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
}

}  // namespace
