// The settings, changed from the start-up window, from the title and in the story.
#include <gtest/gtest.h>

#include "Journey.h"
#include "systemoption/AnalogKeySetting.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"

namespace {

const std::string OpenSettings = "until title\n+40 click 600 480\n";

CSystemInf StoredSettings(const Journey& journey) {
    CSystemInf settings;
    CKeyAssignInfo keys;
    CAnalogKeySettingPack analog;
    EXPECT_EQ(SystemInfReadFile(journey.File("SaveData/SarvelSys.bin"), settings, keys, analog), S_OK);
    return settings;
}

TEST(Settings, ChosenFromTheTitleHoldAtTheNextStart) {
    Journey journey;
    const std::string edit =
        "dialog 170 choose 1142 0\n"
        "dialog 170 scroll 1026 55\n"
        "dialog 170 choose 1142 2\n"
        "dialog 170 scroll 1034 7\n";
    // Left open, the dialog closes with the game, and nothing has happened.
    ASSERT_EQ(journey.Run(edit + OpenSettings + "+10 quit\n"), 0) << journey.Output();
    EXPECT_EQ(StoredSettings(journey).GetVolume(SoundChannel::Bgm), 153u);
    EXPECT_EQ(StoredSettings(journey).GetTextSpeed(), 20);

    ASSERT_EQ(
        journey.Run("answer yes\n" + edit + "dialog 170 click 1\n" + OpenSettings + "+10 click 600 348\nuntil story\n"),
        0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    ASSERT_EQ(journey.Run(""), 0) << journey.Output();
    EXPECT_EQ(StoredSettings(journey).GetVolume(SoundChannel::Bgm), 200u);
    EXPECT_EQ(StoredSettings(journey).GetTextSpeed(), 70);
}

TEST(Settings, TheWindowComesBackWhenItsScreenHasGone) {
    Journey journey;
    ASSERT_EQ(journey.Run(""), 0) << journey.Output();
    CSystemInf settings = StoredSettings(journey);
    const POINT middle = settings.GetWindowPos();
    settings.SetWindowPos(5000, 100);
    ASSERT_EQ(SystemInfWriteFile(journey.File("SaveData/SarvelSys.bin"), settings, {}, {}), S_OK);
    ASSERT_EQ(journey.Run(""), 0) << journey.Output();
    EXPECT_EQ(StoredSettings(journey).GetWindowPos(), middle);
}

TEST(Settings, TheStartUpWindowStaysAwayWhenOtherSettingsAreChangedFromIt) {
    Journey journey;
    ASSERT_EQ(journey.Run("answer yes\n"
                          "dialog 205 click 1292\n"
                          "dialog 205 click 1289\n"
                          "dialog 170 choose 1142 2\n"
                          "dialog 170 scroll 1034 7\n"
                          "dialog 170 click 1\n"
                          "dialog 205 click 1\n"),
              0)
        << journey.Output();
    EXPECT_EQ(StoredSettings(journey).GetTextSpeed(), 70);
    EXPECT_FALSE(StoredSettings(journey).IsShowBootDialog());
}

TEST(Settings, UnreadTextCanBeSkippedFromThePageOnWhereThatWasAllowed) {
    Journey journey;
    journey.TellStory("燈塔的光不見了。\n\n沒有人回答。\nto-title\n");
    EXPECT_EQ(journey.Run("answer yes\n"
                          "dialog 170 choose 1142 2\n"
                          "dialog 170 click 1095\n"
                          "dialog 170 click 1\n" +
                          ToStory + "+60 press F1\n+20 press F7\nuntil title\n+1 quit\n"),
              0)
        << journey.Output();
}

}  // namespace
