// From the story to the map, and where the player's choice leads.
#include <gtest/gtest.h>

#include "Journey.h"

namespace {

constexpr D3DCOLOR Red{0xFFFF0000}, Green{0xFF00FF00}, Blue{0xFF0000FF};

/// Each event fills the screen with a colour of its own. The list: 燈塔, 小屋, 港口.
constexpr std::string_view Story =
    "map \"town\"\n"
    "map-title \"Town\"\n"
    "map-event \"碼頭\", 1, 0, \"綠色\", green\n"
    "map-event \"港口\", 1, 1, \"藍色\", blue\n"
    "map-event \"燈塔\", 1, 2, \"紅色\", red\n"
    "map-event \"市集\", 1, 2, \"藏起來\", red\n"
    "map-place-shown \"市集\", 0\n"
    "map-place-event \"小屋\", \"紅色\", red\n"
    "map-place-event \"燈塔\", \"看不到\", green\n"
    "field-map\n"
    "field-map-return \"again\"\n"
    "label red\nfade-color 0, 0x0000FF\nclick-wait 0\nto-title\n"
    "label green\nfade-color 0, 0x00FF00\nclick-wait 0\nto-title\n"
    "label blue\nfade-color 0, 0xFF0000\nclick-wait 0\nto-title\n";

std::string MapOf(std::string_view actions) {
    return ToStory + "+120 screenshot map.png\n" + std::string(actions) + "+100 screenshot scene.png\n+1 quit\n";
}

}  // namespace

TEST(FieldMap, LeadsToTheChosenEvent) {
    const struct {
        std::string_view actions;
        D3DCOLOR scene;
    } cases[] = {
        {"+1 press Down\n+3 press Down\n+3 press Enter\n+40 press Right\n+3 press Enter\n", Blue},
        {"+1 press Up\n+3 press Enter\n+40 press Enter\n", Green},
        {"+1 press Enter\n+40 press Escape\n+40 press Down\n+3 press Enter\n+40 press Enter\n", Red},
        // With the mouse: the list's third row and an event; back from there, and a face on the map itself; the name
        // plate of a place with one event, and of one with two.
        {"+1 click 680 180\n+40 click 435 310\n", Blue},
        {"+1 click 680 180\n+40 click 365 310 right\n+40 click 460 486\n", Green},
        {"+1 click 440 112\n", Red},
        {"+1 click 540 458\n+40 click 435 310\n", Blue},
    };
    Journey journey;
    journey.TellStory(Story);
    for (const auto& [actions, scene] : cases) {
        SCOPED_TRACE(actions);
        ASSERT_EQ(journey.Run(MapOf(actions)), 0) << journey.Output();
        EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
        EXPECT_EQ(journey.GetScreenshot("scene.png").At(400, 500), scene);
    }
    EXPECT_NE(journey.ReadSave("101"), "") << "it saves before the event";
}

TEST(FieldMap, OpensAgainFromASaveAndEvenWithoutItsDefinition) {
    Journey journey;
    journey.TellStory(Story);
    ASSERT_EQ(journey.Run(DrawEverything + MapOf("+1 press F2\n+40 press Enter\n+60 press Escape\n")), 0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    ExpectSameScreen(journey, "map.png", "scene.png");

    // The title's first choice leads to where the program was closed.
    ASSERT_EQ(journey.Run("until title\n+60 press Enter\nuntil story\n+250 screenshot closed.png\n+1 quit\n"), 0)
        << journey.Output();
    ExpectSameScreen(journey, "map.png", "closed.png");

    const std::string load = "until title\n+40 click 600 414\n+40 press Enter\n+30 press Enter\nuntil story\n";
    ASSERT_EQ(journey.Run(load + "+250 screenshot loaded.png\n+1 press Up\n+3 press Enter\n+40 press Enter\n"
                                 "+100 screenshot scene.png\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    ExpectSameScreen(journey, "map.png", "loaded.png");
    EXPECT_EQ(journey.GetScreenshot("scene.png").At(400, 500), Green);

    journey.ChangeData("data/fm/town.dtax", std::nullopt);
    ASSERT_EQ(journey.Run(load + "+250 press F3\n+40 screenshot saves.png\n+1 press Escape\n+40 quit\n"), 0)
        << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"the map \"town\" can't be read"));
    EXPECT_NE(journey.GetScreenshot("saves.png").At(400, 300), journey.GetScreenshot("map.png").At(400, 300));
}

TEST(FieldMap, LeadsOnBehindAShopThatWasOpenedThere) {
    Journey journey;
    journey.TellStory(
        "map \"town\"\nmap-event \"碼頭\", 1, 0, \"綠色\", green\nshop-name \"港口雜貨店\"\nfield-map\nshop 0\n"
        "field-map-return \"green\"\nlabel green\nfade-color 0, 0x00FF00\nclick-wait 0\nto-title\n");
    const std::string chooseGreen = "+60 press Enter\n+40 press Enter\n";
    ASSERT_EQ(journey.Run(MapOf("+60 press Escape\n+20 press Enter\n" + chooseGreen)), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(journey.GetScreenshot("scene.png").At(400, 500), Green);

    // Whoever ends the program on the map finds himself there, not in the shop.
    ASSERT_EQ(journey.Run(ToStory + "+180 press Escape\n+20 press Enter\n+60 kill\n"), 0) << journey.Output();
    ASSERT_EQ(journey.Run("until title\n+60 press Enter\nuntil story\n+120 move 1 1\n" + chooseGreen +
                          "+100 screenshot scene.png\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.GetScreenshot("scene.png").At(400, 500), Green);
}

/// Scripts run on beside the map, and may come to the command that opened it.
TEST(FieldMap, OpensOnlyOnce) {
    Journey journey;
    journey.TellStory(
        "map \"town\"\nmap-event \"碼頭\", 1, 0, \"綠色\", green\nlabel green\nfield-map\nfield-map\n"
        "field-map-return \"green\"\n");
    ASSERT_EQ(journey.Run(ToStory + "+200 say Still here.\n+1 quit\n"), 0) << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"移動マップは既に起動しています。"));
}

/// Speech may go on beside it, but then the player needs something to choose.
TEST(FieldMap, IsPassedOverWhenNothingWaitsThere) {
    Journey journey;
    journey.TellStory(
        "map \"town\"\nmap-event \"市集\", 1, 2, \"藏起來\", blue\nmap-place-shown \"市集\", 0\n"
        "field-map\n這裡沒有人。\n\nfield-map-return \"blue\"\n"
        "fade-color 0, 0x0000FF\nclick-wait 0\nlabel blue\nfade-color 0, 0xFF0000\nclick-wait 0\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+120 screenshot speech.png\n+1 press Enter\n"
                                    "+100 screenshot scene.png\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"nothing waits on the field map"));
    EXPECT_NE(journey.GetScreenshot("speech.png").At(400, 500), Red);
    EXPECT_EQ(journey.GetScreenshot("scene.png").At(400, 500), Red);
}

/// The sign of fast-forwarding goes with the speech.
TEST(FieldMap, LooksTheSameAfterHurriedSpeech) {
    Journey journey;
    journey.TellStory(
        "label start\nmap \"town\"\nmap-event \"燈塔\", 1, 2, \"紅色\", start\nfield-map\n出發吧。\n\ntext-hide\n"
        "field-map-return \"start\"\n");
    ASSERT_EQ(journey.Run(ToStory + "+120 press Enter\n+60 screenshot read.png\n+1 press Enter\n+40 press Enter\n"
                                    "+200 hold Ctrl\n+60 release Ctrl\n+200 screenshot hurried.png\n+1 quit\n"),
              0)
        << journey.Output();
    ExpectSameScreen(journey, "read.png", "hurried.png");
}

TEST(FieldMap, LeadsToTheRecoveryPointWhenAnUpdateTookTheScene) {
    Journey journey;
    journey.ChangeScript("side", "label scene\nto-title\n");
    journey.BeginStory(
        "recovery-point \"start\"\nlabel start\nask-setting 7\nmap \"town\"\n"
        "map-event \"燈塔\", 1, 2, \"紅色\", scene in side\nfield-map\nfield-map-return \"start\"\n");
    ASSERT_EQ(journey.Run(ToStory + "+120 close\n+20 press Left\n+2 press Enter\n"), 0) << journey.Output();
    journey.ChangeScript("side", "label other\nto-title\n");
    ASSERT_EQ(
        journey.Run(
            "until title\n+60 press Enter\nuntil story\n+250 press Enter\n+40 press Enter\nuntil log val=7\n+1 quit\n"),
        0)
        << journey.Output();
}
