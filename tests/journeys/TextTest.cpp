// How the player reads: by clicks, skipping, automatically; and what becomes of a game that is saved while a page, a
// choice or a voice waits.
#include <gtest/gtest.h>

#include "Journey.h"
#include "text/Text.h"

namespace {

/// Four pages on an empty stage. When the title comes back, all of them have been read.
constexpr std::string_view ShortStory =
    "[艾莉希亞 voice 300001] 「燈塔的光不見了。」\n"
    "\n"
    "沒有人回答。\n"
    "\n"
    "[薇塔 voice 400002] 「我們去點亮它吧。」\n"
    "\n"
    "海風帶著鹽味。\n"
    "to-title\n";

std::vector<std::u16string> NoErrors() {
    return {};
}

TEST(Text, IsReadByClicksBySkippingAndAutomatically) {
    Journey journey;
    journey.TellStory(ShortStory);
    // A click shows the whole page, the next one turns it; voices fade out first.
    std::string clicks = ToStory + "+60 move 400 200\n";
    for (int page = 0; page < 4; ++page) {
        clicks += "+30 click 400 200\n+5 click 400 200\n";
    }
    ASSERT_EQ(journey.Run(clicks + "until title\n+1 quit\n"), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), NoErrors());
    // Now the player knows it all.
    ASSERT_EQ(journey.Run(ToStory + "+60 press F7\nuntil title\n+1 quit\n"), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), NoErrors());
    ASSERT_EQ(journey.Run(ToStory + "+60 press F6\nuntil title\n+1 quit\n"), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), NoErrors());
}

/// White pixels where the first line stands.
int CountText(const Screenshot& screen) {
    int count = 0;
    for (std::uint32_t y = 465; y < 495; ++y) {
        for (std::uint32_t x = 30; x < 770; ++x) {
            count += screen.At(x, y).Blue() > 240 ? 1 : 0;
        }
    }
    return count;
}

TEST(Text, AClickShowsItsEffectInTheSameFrame) {
    Journey journey;
    journey.TellStory("海風帶著鹽味，遠處有一艘船慢慢地回來了，船上的人在唱歌。\n\n沒有人回答。\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+20 screenshot feeding.png\n"
                                    "+1 press Enter\n"
                                    "+1 screenshot whole.png\n"
                                    "+5 press Enter\n"
                                    "+1 screenshot turned.png\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    const int feeding = CountText(journey.GetScreenshot("feeding.png"));
    EXPECT_GT(feeding, 0);
    EXPECT_GT(CountText(journey.GetScreenshot("whole.png")), feeding * 3 / 2);
    EXPECT_EQ(CountText(journey.GetScreenshot("turned.png")), 0);
}

TEST(Text, AKeyThatIsPushedWhileItIsWrittenHasItsEffect) {
    Journey journey;
    journey.TellStory("海風帶著鹽味，遠處有一艘船慢慢地回來了，船上的人在唱歌。\nto-title\n");
    ASSERT_EQ(
        journey.Run(ToStory + "+20 press F2\n+40 press Enter\n+40 press Escape\n+40 screenshot page.png\n+1 quit\n"), 0)
        << journey.Output();
    EXPECT_FALSE(journey.ReadSave("001").empty());
    EXPECT_GT(CountText(journey.GetScreenshot("page.png")), 0) << "the page still waits";
}

/// A question's button for yes, by the mouse.
constexpr std::string_view Agree = "+40 click 350 348\n";

TEST(Text, AnotherGameCanBeLoadedOverAPageOrAChoice) {
    Journey journey;
    journey.TellStory("沒有人回答。\n\nchoose \"去燈塔\", \"留在港口\"\nto-title\n");
    const std::string script = ToStory +
                               "+80 press F2\n+40 press Enter\n+40 press Escape\n"
                               "+40 screenshot page.png\n"
                               "+1 press Enter\n"
                               "+80 press F2\n+40 press Down\n+3 press Enter\n+40 press Escape\n"
                               "+40 screenshot choice.png\n"
                               "+1 press F3\n+40 press Enter\n" +
                               std::string(Agree) +
                               "+200 screenshot page2.png\n"
                               "+1 press F3\n+40 press Down\n+3 press Enter\n" +
                               std::string(Agree) + "+200 screenshot choice2.png\n+1 quit\n";
    ASSERT_EQ(journey.Run(script), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), NoErrors());
    const int page = CountText(journey.GetScreenshot("page.png"));
    EXPECT_GT(page, 0);
    EXPECT_EQ(CountText(journey.GetScreenshot("page2.png")), page);
    for (const char* const name : {"choice.png", "choice2.png"}) {
        const Screenshot choice = journey.GetScreenshot(name);
        EXPECT_GT(choice.At(600, 275).Red(), choice.At(600, 325).Red() + 50) << name << ": the first one has the focus";
        EXPECT_EQ(CountText(choice), 0) << name;
    }
}

/// The sample's skins, and "Letter": the standard one with measures of its own.
std::string AddSkin(const std::string& skins) {
    std::string letter = skins.substr(0, skins.find("\nSkin \"", skins.find("Skin \"Normal\"") + 1));
    for (const auto& [from, to] : std::initializer_list<std::pair<std::string_view, std::string_view>>{
             {"\"Normal\"", "\"Letter\""},
             {"DefaultPosition 0 436", "DefaultPosition 100 60"},
             {"DefaultSize 800 160", "DefaultSize 600 300"},
             {"TextFontSize 24", "TextFontSize 30"}}) {
        letter.replace(letter.find(from), from.size(), to);
    }
    return skins + letter;
}

TEST(Text, AWindowLooksTheSameAfterLoading) {
    Journey journey;
    journey.ChangeData("data/skin.dtax", AddSkin(ReadAll(u"" KESTROVA_SAMPLE_GAME "/data/skin.dtax")));
    journey.TellStory("[薇塔] 「我們去點亮它吧。」\n\ntext-skin \"Letter\"\n[薇塔] 「海風帶著鹽味。」\n");
    ASSERT_EQ(journey.Run(ToStory + "+80 press Enter\n+100 screenshot before.png\n"
                                    "+1 press F2\n+40 press Enter\n+40 press Escape\n"
                                    "+40 press F3\n+40 press Enter\n+30 press Left\n+3 press Enter\n"
                                    "until story\n+1000 screenshot after.png\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), NoErrors());
    ExpectSameScreen(journey, "before.png", "after.png", {410, 80, 460, 130});
}

TEST(Text, MistakesOfAScriptDontStopTheStory) {
    Journey journey;
    journey.TellStory(R"(
save-title-pop
ask-setting 7
unlock-scene 20
unlock-song 0
pad-vibration 2, 11, 300
allow-saving 3, 1
shop-name "nowhere"
event-end
field-map-return "nowhere"
text-window 1, 1, 0
text-select 2
text-mode 3
text-skin "none"
ruby 0, 1, 1, 1, "x", 1
ruby 1, 2, 2, 1, "ㄏㄞˇ", 4
font 99, 0xFFFFFFFE, 0xFFFFFFFE
font-face 1
font-change 1, 1, 2, 9, 0x4040FF, 0xFF000000
text-effect 9
text-line
text-feed 2
text-feed 1
font 7, 0xFF000000, 0xFF000000
[薇塔 voice 400002] 「這麼大的字，一行放不下這麼多個，所以這一頁太長了。
二
三
四」
to-title
)");
    ASSERT_EQ(journey.Run(ToStory + "until title\n+1 quit\n"), 0) << journey.Output();
    // One of each family; all others took the same way.
    for (const std::u16string_view told :
         {u"０以下の", u"出力位置指定が不正です。", u"フォント設定追加に失敗しました。", u"lines: only 4 are shown"}) {
        EXPECT_TRUE(journey.LogHas(told)) << WideToMb(told);
    }
}

}  // namespace
