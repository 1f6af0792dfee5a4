// Start-up, the window and the way out, as a player meets them.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <filesystem>

#include "Journey.h"
#include "text/Text.h"

namespace {

std::string Joined(const std::vector<std::u16string>& lines) {
    std::string all;
    for (const std::u16string& line : lines) {
        all += ToUtf8(line) + '\n';
    }
    return all;
}

TEST(Start, RunsSwitchesToFullScreenAndEnds) {
    Journey journey;
    ASSERT_EQ(journey.Run(DrawEverything + "until title\n"
                                           "+40 fullscreen\n"
                                           "+20 fullscreen\n"
                                           "+40 screenshot screen.png\n"
                                           "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(Joined(journey.Errors()), "");
    EXPECT_EQ(journey.Log().back().text, u"GameMain leave");
    const Screenshot screen = journey.GetScreenshot("screen.png");
    EXPECT_EQ(screen.width, 800u);
    EXPECT_EQ(screen.height, 600u);
    EXPECT_TRUE(FileExists(journey.File("SaveData/SarvelSys.bin")));
    EXPECT_TRUE(FileExists(journey.File("SaveData/Sarvel000.bin")));
}

TEST(Start, TheSameScriptGivesTheSameRun) {
    Journey journey;
    const std::string script = "until title\n+5 move 600 414\n+30 press Enter\n+50 screenshot screen.png\n";
    std::string screens[2];
    std::vector<LogLine> logs[2];
    ASSERT_EQ(journey.Run(""), 0);  // the first start makes the settings
    for (int run = 0; run < 2; ++run) {
        ASSERT_EQ(journey.Run(script), 0) << journey.Output();
        screens[run] = ReadAll(journey.File("screen.png"));
        logs[run] = journey.Log();
    }
    EXPECT_EQ(screens[0], screens[1]);
    ASSERT_EQ(logs[0].size(), logs[1].size());
    for (std::size_t n = 0; n < logs[0].size(); ++n) {
        EXPECT_EQ(std::memcmp(&logs[0][n].time, &logs[1][n].time, sizeof(SYSTEMTIME)), 0) << ToUtf8(logs[0][n].text);
    }
}

TEST(Start, ClosesWhileItIsStillLoading) {
    for (const char* const script : {"0 close\n", "2 close\n"}) {
        Journey journey;
        EXPECT_EQ(journey.Run(script), 0) << journey.Output();
        EXPECT_EQ(Joined(journey.Errors()), "");
    }
}

TEST(Start, KeysOfTheWindowChooseNothingInTheGame) {
    Journey journey;
    ASSERT_EQ(journey.Run("until title\n"
                          "+40 press Down\n"  // the first button has the focus from the start
                          "+2 press Down\n"
                          "+2 press Down\n"
                          "+2 hold Alt\n"
                          "+1 press Enter\n"
                          "+3 release Alt\n"
                          "+10 say Still here.\n"
                          "+1 press Enter\n"  // the button with the focus quits
                          "+10 press Left\n"
                          "+2 press Enter\n"
                          "+60 say Not any more.\n"),
              0)
        << journey.Output();
    EXPECT_NE(journey.Output().find("Still here."), std::string::npos);
    EXPECT_EQ(journey.Output().find("Not any more."), std::string::npos);
}

TEST(Start, GoesOnWhenThePlayerDoesNotWantToQuit) {
    Journey journey;
    ASSERT_EQ(journey.Run("until title\n"
                          "+99 screenshot before.png\n"
                          "+1 close\n"
                          "+20 screenshot question.png\n"
                          "+1 press Escape\n"
                          "+30 screenshot after.png\n"
                          "+1 hold Alt\n"
                          "+1 press F4\n"
                          "+2 release Alt\n"
                          "+10 click 348 348\n"
                          "+60 say Not any more.\n"),
              0)
        << journey.Output();
    constexpr std::uint32_t X = 100, Y = 560;
    const D3DCOLOR before = journey.GetScreenshot("before.png").At(X, Y);
    const D3DCOLOR dim = journey.GetScreenshot("question.png").At(X, Y);
    EXPECT_NEAR(dim.Blue(), before.Blue() / 2, 1);
    EXPECT_EQ(journey.GetScreenshot("after.png").At(X, Y), before);
    EXPECT_EQ(journey.Output().find("Not any more."), std::string::npos) << "a click said yes";
    EXPECT_EQ(Joined(journey.Errors()), "");
}

TEST(Start, ClosesFromTheTaskbarWhileItIsMinimised) {
    Journey journey;
    EXPECT_EQ(journey.Run("until title\n+20 minimise\n+5 close\n+20 press Left\n+2 press Enter\n+60 say Still here."),
              0);
    EXPECT_EQ(journey.Output().find("Still here."), std::string::npos);
}

TEST(Start, SavesWhenTheSessionEndsIt) {
    Journey journey;
    const std::string endIt =
        "{ (until grep -qs Ready output || ! kill -0 $$; do sleep 0.1; done; kill $$) & } && exec env";
    ASSERT_EQ(journey.Run("until title\n+5 fullscreen\n+20 say Ready\n+100000 quit\n", "", endIt), 0);
    EXPECT_EQ(journey.Log().back().text, u"GameMain leave");
    ASSERT_EQ(journey.Run(""), 0);
    EXPECT_FALSE(journey.LogHas(u"screen=0,"));
}

TEST(Start, FullScreenStaysChosenWhenAStartFails) {
    Journey journey;
    ASSERT_EQ(journey.Run("20 fullscreen\n"), 0) << journey.Output();
    journey.ChangeData("data/eudd.dtax", std::nullopt);
    EXPECT_EQ(journey.Run(""), 1) << journey.Output();
    journey.ChangeData("data/eudd.dtax", "# nothing\n");
    ASSERT_EQ(journey.Run(""), 0) << journey.Output();
    EXPECT_FALSE(journey.LogHas(u"screen=0,"));
}

TEST(Start, ADamagedTableEndsTheStartAndIsNamed) {
    Journey journey;
    journey.ChangeData("data/dc/ItemData003.bin", "not a table at all, though long enough for a header");
    EXPECT_EQ(journey.Run("until title\n"), 1) << journey.Output();
    EXPECT_TRUE(journey.LogHas(u" - DataLoad Error. (dc.arc - ItemData003.bin)"));
}

TEST(Start, AsksBeforeItReplacesDamagedSettings) {
    struct Case {
        const char* file;
        const char* answer;
        bool replaced;
    };
    const Case cases[] = {
        {"SaveData/SarvelSys.bin", "answer yes", true},
        {"SaveData/Sarvel000.bin", "answer no", false},
    };
    for (const Case& c : cases) {
        Journey journey;
        journey.Folder().Put(c.file, "damaged");
        EXPECT_EQ(journey.Run(c.answer), 0) << journey.Output();
        EXPECT_EQ(ReadAll(journey.File(c.file)) != "damaged", c.replaced) << c.file << ' ' << c.answer;
    }
}

TEST(Start, AsksAgainForAsLongAsSettingsCanNotBeSaved) {
    Journey journey;
    ASSERT_EQ(journey.Run("5 fullscreen"), 0);
    const Path settings = journey.File("SaveData/SarvelSys.bin");
    const std::string before = ReadAll(settings);
    std::filesystem::permissions(std::filesystem::path(settings), std::filesystem::perms::owner_read);
    EXPECT_EQ(journey.Run("answer yes\nanswer no\n5 fullscreen"), 0) << journey.Output();
    const std::vector<LogLine> log = journey.Log();
    EXPECT_EQ(
        std::ranges::count_if(log, [](const LogLine& line) { return line.text.starts_with(u"系統設定檔案修改失敗"); }),
        2);
    EXPECT_EQ(ReadAll(settings), before);
}

TEST(Start, TellsThePlayerWhatIsWrongWithTheInstallation) {
    struct Case {
        const char* store;
        std::u16string_view told;
    };
    const Case cases[] = {
        {"", u"安裝可能發生錯誤，請重新安裝。"},
        {"[Software\\Brex\\Sarvel]\nInstall=/\nData=/\nVoice=/\n", u"安裝可能發生錯誤，請重新安裝。"},
        {"[Software\\Brex\\Sarvel]\nInstall=/nowhere/\nData=/\nVoice=/\nPatch=0\nMultiUser=0\n", u"並不存在"},
    };
    for (const Case& c : cases) {
        Journey journey;
        journey.Folder().Put("store.ini", c.store);
        EXPECT_EQ(journey.Run(""), 1) << journey.Output();
        EXPECT_TRUE(journey.LogHas(c.told)) << ToUtf8(c.told);
    }
}

TEST(Start, NamesTheFileThatStandsWhereTheSavesBelong) {
    Journey journey;
    const std::string home = ToUtf8(journey.File(""));
    journey.Folder().Put("store.ini", "[Software\\Brex\\Sarvel]\nInstall=" + home + "\nData=/\nVoice=/\nPatch=0\n");
    journey.Folder().Put("Documents/Brex", "a file");
    EXPECT_EQ(journey.Run("", "", "HOME='" + home + "' XDG_CONFIG_HOME="), 1) << journey.Output();
    EXPECT_TRUE(journey.LogHas(u"已有與資料夾同名的檔案存在"));
    EXPECT_TRUE(journey.LogHas(u"Documents/Brex\""));
}

TEST(Start, FoldersMayBeNamedWithoutASeparatorAtTheEnd) {
    Journey journey;
    std::string store = ReadAll(journey.File("store.ini"));
    for (std::size_t at = store.find("/\n"); at != store.npos; at = store.find("/\n")) {
        store.erase(at, 1);
    }
    journey.Folder().Put("store.ini", store);
    EXPECT_EQ(journey.Run("until title\n+1 quit\n"), 0) << journey.Output();
    EXPECT_TRUE(FileExists(journey.File("SaveData/SarvelSys.bin")));
}

TEST(Start, GoesOnWhenItsFilesReachASizeLimit) {
    Journey journey;
    EXPECT_EQ(journey.Run("answer no\nanswer no\n5 quit\n", "", "ulimit -f 1;"), 0) << journey.Output();
}

TEST(Start, OptionsAreTakenAsTheyAreWritten) {
    Journey journey;
    EXPECT_EQ(journey.Run("", "setting"), 0);
    EXPECT_FALSE(journey.LogHas(u"window was created."));
    EXPECT_TRUE(FileExists(journey.File("SaveData/SarvelSys.bin")));
    EXPECT_EQ(journey.Run("", "Setting"), 0);
    EXPECT_TRUE(journey.LogHas(u"window was created."));
}

}  // namespace
