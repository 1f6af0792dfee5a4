// From the start to the end of the sample game's story, and back; and what happens when its data is not as it should
// be.
#include <gtest/gtest.h>

#include "Journey.h"
#include "text/Text.h"

namespace {

TEST(Story, PlaysToItsEndAndReturnsToTheTitle) {
    Journey journey;
    ASSERT_EQ(journey.Run("until title\n"
                          "+40 click 600 348\n"
                          "until story\n"
                          "+200 press Enter\n"  // the page as a whole, and then the next one
                          "+2 press Enter\n"
                          "+200 screenshot harbour.png\n"
                          "+1 hold Ctrl\n"  // fast-forwards to the choice
                          "+200 screenshot choice.png\n"
                          "+1 press Enter\n"
                          "until title\n"
                          "+1 release Ctrl\n"
                          "+200 move 600 100\n"  // the notice of the automatic save has gone
                          "+10 press Up\n"
                          "+10 press Enter\n"
                          "+10 press Left\n"
                          "+2 press Enter\n"
                          "+60 say Still here.\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(journey.Output().find("Still here."), std::string::npos) << "the last button quits";

    const D3DCOLOR dress = journey.GetScreenshot("harbour.png").At(240, 400);
    EXPECT_GT(dress.Blue(), dress.Red() + 50) << "she stands at the left";
    const Screenshot choice = journey.GetScreenshot("choice.png");
    EXPECT_GT(choice.At(600, 240).Red(), choice.At(600, 290).Red() + 50) << "the first choice is lit";
    const D3DCOLOR plate = journey.GetScreenshot("harbour.png").At(50, 425);
    EXPECT_GT(plate.Red(), plate.Blue() + 30) << "her name stands above the text";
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
                          "+20 hold Ctrl\n"  // fast-forwards to the choice
                          "+200 release Ctrl\n"
                          "+1 screenshot choice.png\n"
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
    } lines[] = {{"text", 438}, {"backlog", 40}, {"choice", 229}};
    for (const auto& line : lines) {
        const D3DCOLOR before = journey.GetScreenshot(line.panel + ".png").At(400, line.y);
        EXPECT_GT(before.Red(), 180) << line.panel;
        EXPECT_NEAR(journey.GetScreenshot(line.panel + "2.png").At(400, line.y).Red(), before.Red(), 8) << line.panel;
    }
}

TEST(Story, SaysWhatIsWrongWithItsData) {
    const std::u16string Damaged = u"安裝的檔案可能錯誤或破損，請重新安裝。\n\"";
    constexpr int Fine = 0, Failed = 1;
    const std::optional<std::string> missing, empty = "", damaged = std::string(3000, 'x');
    const auto cut = [](const char* file) {
        return ReadAll(FromUtf8(std::string(KESTROVA_SAMPLE_GAME "/") + file)).substr(0, 1000);
    };
    const struct {
        const char* file;
        std::optional<std::string> content;
        int exitCode;
        std::u16string told;
    } cases[] = {
        {"data/tev.arc", missing, Failed, Damaged + u"tev.arc/"},
        {"data/tev.arc", empty, Failed, Damaged + u"tev.arc/"},
        {"data/tev.arc", cut("data/tev.arc"), Failed, Damaged + u"tev.arc/"},
        {"data/tev.arc", damaged, Failed, Damaged + u"tev.arc/"},
        {"data/gd/logo.png", missing, Failed, Damaged + u"gd.arc/logo.png"},
        {"data/gd/logo.png", cut("data/gd/logo.png"), Failed, Damaged + u"gd.arc/logo.png"},
        {"data/gd/titlemenu.png", empty, Failed, Damaged + u"gd.arc/titlemenu.png"},
        {"data/skin.dtax", damaged, Failed, Damaged},
        {"data/wnd/normal.wag", empty, Failed, Damaged + u"wnd.arc/normal.wag"},
        {"data/bg0000.wag", missing, Failed, Damaged + u"bg0000.wag"},
        {"data/bg0000.wag", empty, Failed, Damaged + u"bg0000.wag"},
        {"data/bu0000.wag", cut("data/bu0000.wag"), Failed, Damaged + u"bu0000.wag"},
        {"data/bu0000.wag", damaged, Failed, Damaged + u"bu0000.wag"},
        {"data/bgm0000.bin", missing, Fine, u"BGM"},
        {"data/se0000.bin", damaged, Fine, u"load failed : static se 0"},
    };
    // Fast-forwards until the figures are wanted, too.
    const std::string script = ToStory + "+1 hold Ctrl\n+250 quit\n";
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.file) + (c.content ? " damaged" : " missing"));
        Journey journey;
        journey.ChangeData(c.file, c.content);
        EXPECT_EQ(journey.Run(script), c.exitCode) << journey.Output();
        EXPECT_TRUE(journey.LogHas(c.told));
        EXPECT_EQ(journey.Log().back().text, u"GameMain leave");
    }
}

}  // namespace
