// From the start to the end of the sample game's story, and back; and what happens when its data is not as it should
// be.
#include <gtest/gtest.h>

#include "Journey.h"
#include "text/Text.h"

namespace {

TEST(Story, PlaysToItsEndAndReturnsToTheTitle) {
    Journey journey;
    ASSERT_EQ(journey.Run("15 screenshot wait.png\n"
                          "60 screenshot logo.png\n"
                          "+1 click 400 300\n"
                          "until title\n"
                          "+40 move 600 100\n"
                          "+10 screenshot title.png\n"
                          "+1 click 600 410\n"
                          "until story\n"
                          "+200 press Enter\n"  // the page as a whole, and then the next one
                          "+2 press Enter\n"
                          "+200 screenshot harbour.png\n"
                          "+1 hold Ctrl\n"  // fast-forwards
                          "until title\n"
                          "+1 release Ctrl\n"
                          "+40 move 600 100\n"
                          "+10 screenshot again.png\n"
                          "+1 press Down\n"
                          "+2 press Down\n"
                          "+2 press Down\n"
                          "+2 press Enter\n"
                          "+10 press Left\n"
                          "+2 press Enter\n"
                          "+60 say Still here.\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(ReadAll(journey.File("title.png")), ReadAll(journey.File("again.png")));
    EXPECT_EQ(journey.Output().find("Still here."), std::string::npos) << "the last button quits";

    const D3DCOLOR dress = journey.GetScreenshot("harbour.png").At(240, 400);
    EXPECT_GT(dress.Blue(), dress.Red() + 50) << "she stands at the left";
    const D3DCOLOR plate = journey.GetScreenshot("harbour.png").At(50, 425);
    EXPECT_GT(plate.Red(), plate.Blue() + 30) << "her name stands above the text";
}

TEST(Story, SaysWhatIsWrongWithItsData) {
    const std::u16string Damaged = u"安裝的檔案可能錯誤或破損，請重新安裝。\n\"";
    constexpr int Fine = 0, Failed = 1;
    const std::optional<std::string> missing, empty = "", damaged = std::string(3000, 'x');
    const auto half = [](const char* file) {
        const std::string whole = ReadAll(FromUtf8(std::string(KESTROVA_SAMPLE_GAME "/") + file));
        return whole.substr(0, whole.size() / 2);
    };
    const struct {
        const char* file;
        std::optional<std::string> content;
        int exitCode;
        std::u16string told;
    } cases[] = {
        {"data/tev.arc", missing, Failed, Damaged + u"tev.arc/"},
        {"data/tev.arc", empty, Failed, Damaged + u"tev.arc/"},
        {"data/tev.arc", half("data/tev.arc"), Failed, Damaged + u"tev.arc/"},
        {"data/tev.arc", damaged, Failed, Damaged + u"tev.arc/"},
        {"data/gd/logo.png", missing, Failed, Damaged + u"gd.arc/logo.png"},
        {"data/gd/logo.png", half("data/gd/logo.png"), Failed, Damaged + u"gd.arc/logo.png"},
        {"data/gd/titlemenu.png", empty, Failed, Damaged + u"gd.arc/titlemenu.png"},
        {"data/skin.dtax", damaged, Failed, Damaged},
        {"data/wnd/normal.wag", empty, Failed, Damaged + u"wnd.arc/normal.wag"},
        {"data/bg0000.wag", missing, Failed, Damaged + u"bg0000.wag"},
        {"data/bg0000.wag", empty, Failed, Damaged + u"bg0000.wag"},
        {"data/bu0000.wag", half("data/bu0000.wag"), Failed, Damaged + u"bu0000.wag"},
        {"data/bu0000.wag", damaged, Failed, Damaged + u"bu0000.wag"},
        {"data/bgm0000.bin", missing, Fine, u"BGM"},
        {"data/se0000.bin", damaged, Fine, u"load failed : static se 0"},
    };
    // Past the first page, so that the figures are wanted, too.
    const std::string script = ToStory + "+150 press Enter\n+20 press Enter\n+20 press Enter\n+60 quit\n";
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
