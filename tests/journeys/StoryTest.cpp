// From the start to the end of the sample game's story, and back; and what happens when its data is not as it should
// be.
#include <gtest/gtest.h>

#include "Journey.h"
#include "systemoption/AnalogKeySetting.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"
#include "text/Text.h"

namespace {

// Fast-forwards to where the story asks, and chooses.
const std::string ToFork = "+20 hold Ctrl\nuntil log 直接去燈塔\n+10 release Ctrl\n";
// On the way there is a fight, in which Enter alone gives all orders.
const std::string ToLamp =
    "+5 hold Ctrl\nuntil log Battle : turn\n+15 press Enter\n+1 again\nuntil log Battle : ends with 0\n"
    "until log 到燈塔底下找鑰匙\n+10 release Ctrl\n+30 press Down\n+2 press Enter\n"
    "+5 hold Ctrl\nuntil log 把最珍貴的回憶\n+10 release Ctrl\n";
const std::string ToEnd = "+5 hold Ctrl\nuntil log 破關記錄\n+10 release Ctrl\n";
const std::string First = "+30 press Enter\n";
const std::string Second = "+30 press Down\n+2 press Enter\n";
// Whether to save the finished game. The staff roll follows.
const std::string SaveIt =
    "+30 press Enter\n+60 press Down\n+3 press Enter\n+60 press Escape\n+100 press Enter\n"
    "until title\n";
const std::string DoNotSaveIt = "+30 press Right\n+2 press Enter\n+200 press Enter\nuntil title\n";
const std::string Continue = "+40 click 600 282\n";
/// Once a finished game is saved, the title starts with the epilogue highlighted.
const std::string Epilogue = "+40 press Enter\n";

/// The lamps below the title: one burns for each ending that the player has seen.
std::string GetLamps(const Screenshot& title) {
    std::string lamps;
    for (const std::uint32_t x : {54u, 98u}) {
        lamps += title.At(x, 558).Red() > 200 ? '*' : '-';
    }
    return lamps;
}

TEST(Story, HasTwoEndingsWhichTheTitleRemembersAndAnEpilogue) {
    Journey journey;
    ASSERT_EQ(journey.Run("until title\n+40 screenshot title.png\n+1 click 600 348\nuntil story\n" + ToFork + Second +
                          ToLamp + "+20 press F2\n+40 press Enter\n+60 press Escape\n+30 press Enter\n" + First +
                          ToEnd + "+20 screenshot dawn.png\n" + DoNotSaveIt +
                          "+40 screenshot first.png\n+1 click 600 216\n+60 screenshot still.png\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(GetLamps(journey.GetScreenshot("title.png")), "--");
    EXPECT_EQ(GetLamps(journey.GetScreenshot("first.png")), "*-");
    EXPECT_EQ(journey.GetScreenshot("first.png").At(100, 100), journey.GetScreenshot("still.png").At(100, 100))
        << "no epilogue without a finished game";
    EXPECT_GT(journey.GetScreenshot("dawn.png").At(400, 20).Red(), 100) << "it ends in the morning";

    // Again from before the second choice, and then the epilogue of the finished game.
    ASSERT_EQ(
        journey.Run("until title\n+40 click 600 414\n+40 press Enter\n+30 press Enter\n"
                    "until story\n+60 press Down\n" +
                    Second + ToEnd + "+20 screenshot lights.png\n" + SaveIt + "+40 screenshot second.png\n" + Epilogue +
                    "+60 press Enter\n+30 press Enter\n"
                    "until story\n+20 hold Ctrl\nuntil title\n+1 release Ctrl\n+1 quit\n"),
        0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(GetLamps(journey.GetScreenshot("second.png")), "**");
    EXPECT_LT(journey.GetScreenshot("lights.png").At(400, 20).Red(), 60) << "it ends at night";
    EXPECT_TRUE(journey.LogHas(u"name=\"root.final\""));
}

TEST(Story, GoesOnWhereItWasSavedLast) {
    Journey journey;
    ASSERT_EQ(journey.Run(ToStory + "+400 press F2\n+40 press Enter\n+60 press Escape\n+60 screenshot saved.png\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    ASSERT_EQ(journey.Run("until title\n" + Continue + "until story\n+400 screenshot continued.png\n+1 quit\n"), 0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    ExpectSameScreen(journey, "saved.png", "continued.png");

    journey.Folder().Put("SaveData/Sarvel121.bin", "damaged");
    ASSERT_EQ(journey.Run("until title\n" + Continue + "+40 say Still here.\n+1 quit\n"), 0) << journey.Output();
    EXPECT_NE(journey.Output().find("file=121"), std::string::npos) << "the player is told";
    EXPECT_NE(journey.Output().find("Still here."), std::string::npos);
}

/// As the player would in the settings; keys and mouse work all the same.
void ChoosePad(const Journey& journey) {
    CSystemInf settings;
    settings.SetControllerType(CSystemInf::PadController);
    CKeyAssignInfo keys;
    ASSERT_TRUE(SystemInfSetDefaultKeyMap(keys));
    journey.Folder().Put("SaveData/SarvelSys.bin", "");  // makes the folder
    ASSERT_EQ(SystemInfWriteFile(journey.File("SaveData/SarvelSys.bin"), settings, keys, {}), S_OK);
}

TEST(Story, IsPlayedByKeysAloneByAPadAloneAndByTheMouseAlone) {
    // How to begin, to turn a page, to take the second choice, and to say no.
    const struct {
        std::string start, read, second, no;
    } hands[] = {
        {"press Enter", "press Enter", "press Down\n+3 press Enter", "press Right\n+3 press Enter"},
        {"pad A", "pad A", "pad Down\n+10 pad A", "pad Right\n+10 pad A"},
        {"click 600 348", "click 400 200", "click 400 325", "click 430 343"},
    };
    for (const auto& hand : hands) {
        SCOPED_TRACE(hand.start);
        Journey journey;
        journey.TellStory(
            "label ask\n海風帶著鹽味。\n\nchoose \"等一等\", \"現在就出發\"\nif rv == 1 jump ask\n"
            "沒有人回答。\n\ngame-clear\nstaff-roll 1\nto-title\n");
        ChoosePad(journey);
        ASSERT_EQ(
            journey.Run("until title\n+60 " + hand.start + "\nuntil story\n+200 " + hand.read +
                        "\nuntil log choice\n+40 " + hand.second + "\n+150 " + hand.read +
                        "\nuntil log question\n+40 " + hand.no + "\n+150 " + hand.read + "\nuntil title\n+1 quit\n"),
            0)
            << journey.Output();
        EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    }
}

TEST(Story, IsSavedByPadWithoutADialogThatThePadCannotAnswer) {
    Journey journey;
    journey.TellStory("海風帶著鹽味。\n\nto-title\n");
    ChoosePad(journey);
    ASSERT_EQ(journey.Run("dialog 163 type 1025 mine\ndialog 163 click 1\ndialog 163 click 2\n" + ToStory +
                          "+200 press F2\n+60 press Enter\n+60 pad Down\n+10 pad A\n+100 quit\n"),
              0)
        << journey.Output();
    const auto getComment = [&](const char* slot) { return journey.ReadSave(slot).substr(101, 8); };
    EXPECT_EQ(getComment("001"), std::string("m\0i\0n\0e\0", 8));
    EXPECT_EQ(getComment("002"), std::string(8, '\0')) << "another save's comment";
}

TEST(Story, ItsPanelsSurviveASwitchOfTheScreenMode) {
    Journey journey;
    ASSERT_EQ(journey.Run("until title\n"
                          "+40 click 600 348\n"
                          "until story\n"
                          "+200 move 600 100\n"
                          "+40 screenshot text.png\n"
                          "+1 fullscreen\n"
                          "+1 fullscreen\n"
                          "+6 screenshot text2.png\n"
                          "+1 wheel 1\n"
                          "+30 screenshot backlog.png\n"
                          "+1 fullscreen\n"
                          "+1 fullscreen\n"
                          "+6 screenshot backlog2.png\n"
                          "+1 press Escape\n"
                          "+20 hold Ctrl\nuntil log 直接去燈塔\n+10 release Ctrl\n"
                          "+30 screenshot choice.png\n"
                          "+1 fullscreen\n"
                          "+1 fullscreen\n"
                          "+6 screenshot choice2.png\n"
                          "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    const struct {
        std::string panel;
        std::uint32_t y;  // of a line that belongs to it; the scene moves
    } lines[] = {{"text", 434}, {"backlog", 40}, {"choice", 254}};
    for (const auto& line : lines) {
        const D3DCOLOR before = journey.GetScreenshot(line.panel + ".png").At(400, line.y);
        EXPECT_GT(before.Red(), 150) << line.panel;
        EXPECT_NEAR(journey.GetScreenshot(line.panel + "2.png").At(400, line.y).Red(), before.Red(), 8) << line.panel;
    }
}

TEST(Story, SaysWhatIsWrongWithItsData) {
    const std::u16string Damaged = u"安裝的檔案可能錯誤或破損，請重新安裝。\n\"";
    const std::u16string NoPicture = u"は存在していません。", NoFigure = u"破損しています。";
    constexpr int Fine = 0, Failed = 1;
    const std::optional<std::string> missing, empty = "", damaged = std::string(3000, 'x');
    const auto cut = [](const char* file) {
        return ReadAll(FromUtf8(std::string(KESTROVA_SAMPLE_GAME "/") + file)).substr(0, 1000);
    };
    struct Damage {
        const char* file;
        std::optional<std::string> content;
        std::u16string told;
    };
    // The story does without some of its files, also when several are gone.
    const std::pair<int, std::vector<Damage>> cases[] = {
        {Failed, {{"data/tev.arc", missing, Damaged + u"tev.arc/"}}},
        {Failed, {{"data/tev.arc", empty, Damaged + u"tev.arc/"}}},
        {Failed, {{"data/tev.arc", cut("data/tev.arc"), Damaged + u"tev.arc/"}}},
        {Failed, {{"data/tev.arc", damaged, Damaged + u"tev.arc/"}}},
        {Failed, {{"data/gd/logo.png", missing, Damaged + u"gd.arc/logo.png"}}},
        {Failed, {{"data/gd/logo.png", cut("data/gd/logo.png"), Damaged + u"gd.arc/logo.png"}}},
        {Failed, {{"data/gd/titlemenu.png", empty, Damaged + u"gd.arc/titlemenu.png"}}},
        {Failed, {{"data/skin.dtax", damaged, Damaged}}},
        {Failed, {{"data/wnd/normal.wag", empty, Damaged + u"wnd.arc/normal.wag"}}},
        {Fine, {{"data/bu0000.wag", cut("data/bu0000.wag"), NoFigure}}},
        {Fine, {{"data/bu0000.wag", damaged, NoFigure}}},
        {Fine, {{"data/bg0000.wag", missing, NoPicture}, {"data/bgm0000.bin", missing, u"BGM"}}},
        {Fine, {{"data/bg0000.wag", empty, NoPicture}, {"data/se0000.bin", damaged, u"load failed : static se 0"}}},
    };
    // Fast-forwards until the figures are wanted, too.
    const std::string script = ToStory + "+1 hold Ctrl\n+250 quit\n";
    for (const auto& [exitCode, damages] : cases) {
        SCOPED_TRACE(std::string(damages[0].file) + (damages[0].content ? " damaged" : " missing"));
        Journey journey;
        for (const Damage& damage : damages) {
            journey.ChangeData(damage.file, damage.content);
        }
        EXPECT_EQ(journey.Run(script), exitCode) << journey.Output();
        for (const Damage& damage : damages) {
            EXPECT_TRUE(journey.LogHas(damage.told)) << damage.file;
        }
        EXPECT_EQ(journey.Log().back().text, u"GameMain leave");
    }
}

}  // namespace
