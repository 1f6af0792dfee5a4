// Pictures that a script puts on the stage, as the player sees them.
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "Journey.h"
#include "PictureWriter.h"
#include "WagWriter.h"
#include "text/Text.h"

namespace {

constexpr D3DCOLOR Sky{0xFF4070C0}, EveningSky{0xFF403860}, Coat{0xFFC03030}, Scarf{0xFF30A040};

std::vector<std::byte> Paint(std::uint32_t width, std::uint32_t height, D3DCOLOR color) {
    return EncodePng({width, height, [color](int, int) { return color; }});
}

TEST(Stage, FiguresComeMoveFadeAndGo) {
    Journey journey;
    const std::vector<WagEntry> backgrounds{{.picture = Paint(800, 600, Sky)}};
    const std::vector<WagEntry> figures{{.picture = Paint(200, 400, Coat)}, {.picture = Paint(200, 300, Scarf)}};
    journey.ChangeData("data/bg0000.wag", Text(MakeWag(u"bg0000.wag", backgrounds)));
    journey.ChangeData("data/bu0000.wag", Text(MakeWag(u"bu0000.wag", figures)));
    journey.TellStory(R"(
        object-create 1, 1, 1, 0, 0, 0, 0, 0, 0, 255, 0xFFFFFF, 1
        object-image 1, 1, 1, 1, 0
        object-create 2, 1, 2, 2, 200, 600, 0, 0, 0, 255, 0xFFFFFF, 1
        object-align 2, 1, 1, 2
        object-image 2, 1, 2, 1, 0
        object-create 2, 2, 2, 1, 600, 600, 0, 0, 0, 255, 0xFFFFFF, 1
        object-align 2, 2, 1, 2
        object-image 2, 2, 2, 2, 0
        object-image-wait 0, 0, 0
        wait 1000, 0
        object-move 2, 1, 1, 3000, 0, 500, 600       # in front of the other
        object-fade 2, 2, 1, 3000, 0, 128
        object-motion-wait 2, 1, 1, 0
        object-color 1, 1, 0x8080FF                  # evening
        wait 1000, 0
        object-delete 2, 1
        wait 60000, 0
    )");
    ASSERT_EQ(journey.Run(ToStory + "+50 screenshot there.png\n"
                                    "+125 screenshot moving.png\n"
                                    "+125 screenshot evening.png\n"
                                    "+63 screenshot alone.png\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());

    Screenshot screen = journey.GetScreenshot("there.png");
    EXPECT_EQ(screen.At(10, 10), Sky);
    EXPECT_EQ(screen.At(200, 500), Coat);
    EXPECT_EQ(screen.At(600, 500), Scarf);
    screen = journey.GetScreenshot("moving.png");
    EXPECT_EQ(screen.At(105, 500), Sky);
    EXPECT_EQ(screen.At(350, 500), Coat);
    EXPECT_NE(screen.At(680, 500), Scarf);
    EXPECT_NE(screen.At(680, 500), Sky);
    screen = journey.GetScreenshot("evening.png");
    EXPECT_EQ(screen.At(10, 10), EveningSky);
    EXPECT_EQ(screen.At(590, 500), Coat);
    screen = journey.GetScreenshot("alone.png");
    EXPECT_EQ(screen.At(450, 500), EveningSky);
    EXPECT_NE(screen.At(600, 500), EveningSky);
}

/// Turns the sample's demonstration page by page, and takes a picture before the turns that have a name.
std::string WatchDemonstration(const std::map<int, std::string>& pictures) {
    constexpr int Turns = 38;
    std::string script = "until title\n+40 click 600 348\nuntil story\n+60 press Enter\n";
    for (int turn = 0; turn < Turns; ++turn) {
        const auto picture = pictures.find(turn);
        script += "+60 " + (picture != pictures.end() ? "screenshot " + picture->second + ".png" : "move 600 100") +
                  "\n+1 press Enter\n";
    }
    return script + "until title\n+1 quit\n";
}

/// How much of the upper half differs, in thousandths.
int CompareStages(const Screenshot& a, const Screenshot& b) {
    constexpr std::size_t Top = 30, Bottom = 200;  // notices stand above
    int different = 0;
    for (std::size_t at = a.width * Top; at < a.width * Bottom; ++at) {
        different += a.pixels[at] != b.pixels[at] ? 1 : 0;
    }
    return different * 1000 / static_cast<int>(a.width * (Bottom - Top));
}

TEST(Stage, TheSampleShowsAllThatCanHappenOnIt) {
    Journey journey;
    ASSERT_EQ(journey.Run(DrawEverything + WatchDemonstration({{5, "lamp-room"},
                                                               {7, "figures"},
                                                               {15, "still"},
                                                               {16, "slide"},
                                                               {18, "flash"},
                                                               {20, "vibrate"},
                                                               {21, "shake"},
                                                               {22, "lines"},
                                                               {23, "blur"},
                                                               {24, "petals"},
                                                               {27, "message"},
                                                               {30, "question"},
                                                               {34, "grey"}}),
                          "cheat"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());

    EXPECT_GT(journey.GetScreenshot("lamp-room.png").At(400, 250).Red(), 180) << "the lamp";
    const Screenshot figures = journey.GetScreenshot("figures.png");
    EXPECT_GT(figures.At(240, 400).Blue(), figures.At(240, 400).Red() + 50);
    EXPECT_GT(figures.At(570, 400).Red(), figures.At(570, 400).Blue() + 20);
    EXPECT_EQ(journey.GetScreenshot("grey.png").At(400, 200), D3DCOLOR{0xFF808080});

    const Screenshot still = journey.GetScreenshot("still.png");
    for (const char* const effect : {"slide", "flash", "vibrate", "shake", "lines", "blur", "petals"}) {
        EXPECT_GT(CompareStages(journey.GetScreenshot(std::string(effect) + ".png"), still), 10) << effect;
    }
    EXPECT_EQ(CompareStages(journey.GetScreenshot("message.png"), still), 0) << "all effects have ended";
    EXPECT_NE(journey.GetScreenshot("message.png").At(400, 300), still.At(400, 300));
    EXPECT_NE(journey.GetScreenshot("question.png").At(400, 300), still.At(400, 300));

    // Whoever fast-forwards is held up by questions alone, and no effect stays behind.
    ASSERT_EQ(journey.Run("until title\n+40 click 600 348\nuntil story\n+60 press Enter\n+20 hold Ctrl\n"
                          "+150 screenshot skipped.png\n+1 press Enter\n"  // the message
                          "+40 press Enter\n"                              // the click
                          "+40 press Enter\n"                              // the question
                          "until title\n+1 quit\n",
                          "cheat"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(CompareStages(journey.GetScreenshot("skipped.png"), still), 0);
}

/// Where a white field with a straight edge ends.
std::uint32_t FindEdge(const Screenshot& screen, bool below) {
    std::uint32_t at = 150;
    while (at < 550 && screen.At(below ? 100 : at, below ? at : 100).Blue() > 128) {
        ++at;
    }
    return at;
}

TEST(Stage, EndlessEffectsGoOnAfterLoading) {
    Journey journey;
    journey.TellStory(
        "background-color 1, 1, 0, 0x000000\n"
        "object-create 1, 5, 1, 1, 0, 0, 400, 300, 0, 255, 0xFFFFFF, 1\n"
        "object-image 1, 5, 1, 3, 0\n"
        "object-image-wait 1, 5, 1\n"
        "vibrate 0, 10, 0, 40\n"
        "shake 40, 0, 700, 0, 0, 0\n"
        "focus-lines 0, 8, 400, 300, 0x00FF00, 0, 0\n"
        "blur-custom 0, 0, 0, 5, 3, 255\n"
        "海風帶著鹽味。\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 press F2\n+40 press Enter\n+60 press Escape\n+20 quit\n"), 0)
        << journey.Output();
    std::string script =
        "until title\n+40 click 600 414\n+40 press Enter\n+30 press Enter\n"
        "until story\n+70 move 600 100\n";
    constexpr int Shots = 6;
    for (int shot = 0; shot < Shots; ++shot) {
        script += "+9 screenshot " + std::to_string(shot) + ".png\n";
    }
    ASSERT_EQ(journey.Run(script + "+1 quit\n"), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());

    std::set<std::uint32_t> right, bottom;
    bool hasLines = false, isBlurred = false;
    for (int shot = 0; shot < Shots; ++shot) {
        const Screenshot screen = journey.GetScreenshot(std::to_string(shot) + ".png");
        right.insert(FindEdge(screen, false));
        bottom.insert(FindEdge(screen, true));
        for (std::uint32_t x = 0; x < screen.width; ++x) {
            const D3DCOLOR pixel = screen.At(x, 20);
            hasLines |= pixel.Green() > pixel.Red() + 50;
            isBlurred |= pixel.Red() > 100 && pixel.Red() < 150;
        }
    }
    EXPECT_GT(*right.rbegin(), *right.begin() + 10) << "it shakes";
    EXPECT_GT(*bottom.rbegin(), *bottom.begin() + 5) << "it vibrates";
    EXPECT_TRUE(hasLines);
    EXPECT_TRUE(isBlurred);
}

TEST(Stage, WhoFastForwardsLosesAnEndlessEffectAsEverybodyElse) {
    Journey journey;
    journey.TellStory(
        "background-color 1, 1, 0, 0x000000\n"
        "focus-lines 0, 8, 400, 300, 0x00FF00, 0, 0\n"
        "第一頁。\n\n"
        "focus-lines 100, 8, 400, 300, 0x00FF00, 0, 0\n"
        "第二頁。\n\n"
        "choose \"好\"\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 screenshot endless.png\n+1 hold Ctrl\n+60 screenshot over.png\n+1 quit\n"), 0)
        << journey.Output();
    const auto hasLines = [](const Screenshot& screen) {
        return std::ranges::any_of(screen.pixels, [](D3DCOLOR pixel) { return pixel.Green() > pixel.Red() + 100; });
    };
    EXPECT_TRUE(hasLines(journey.GetScreenshot("endless.png")));
    EXPECT_FALSE(hasLines(journey.GetScreenshot("over.png")));
}

TEST(Stage, AClickThatWasWaitedForCutsNoFadeShort) {
    Journey journey;
    journey.TellStory(
        "background-color 1, 1, 0, 0x000000\nclick-wait 0\nfade-color 2000, 0xFFFFFF\nclick-wait 0\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 click 400 300\n+60 screenshot fading.png\n+1 quit\n"), 0) << journey.Output();
    const std::uint32_t brightness = journey.GetScreenshot("fading.png").At(400, 300).Red();
    EXPECT_GT(brightness, 50u);
    EXPECT_LT(brightness, 200u);
}

TEST(Stage, AColourCoversManyFigures) {
    Journey journey;
    std::string story = "background 0, 1, 0\nfigures 0";
    for (int figure = 1; figure <= 8; ++figure) {
        const std::string number = std::to_string(figure);
        story += ", 1, " + number + ", 1, " + number + ", " + std::to_string(90 * figure) + ", 600";
    }
    journey.TellStory(story + "\nbackground-color 9, 4, 0, 0xFF0000\nclick-wait 0\nto-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 screenshot covered.png\n+1 quit\n"), 0) << journey.Output();
    EXPECT_EQ(journey.GetScreenshot("covered.png").At(400, 300), D3DCOLOR{0xFF0000FF});
}

TEST(Stage, IsDrawnAnewWhenTheComputerWakesAndTheLostPictureOfTheOldSceneGoes) {
    Journey journey;
    journey.TellStory(
        "background-color 1, 1, 0, 0x00FF00\n第一頁。\n\n"
        "transition 0, 10000, 0, 0, 9000\nbackground-color 1, 1, 0, 0xFF0000\ntransition-wait\n第二頁。\n\n");
    ASSERT_EQ(journey.Run(ToStory + "+60 press Enter\n+60 screenshot both.png\n+1 wake\n+2 screenshot new.png\n"), 0)
        << journey.Output();
    EXPECT_GT(journey.GetScreenshot("both.png").At(400, 200).Green(), 100);
    EXPECT_EQ(journey.GetScreenshot("new.png").At(400, 200), D3DCOLOR{0xFF0000FF});
}

TEST(Stage, WrongValuesHoldNobodyUp) {
    Journey journey;
    journey.TellStory(
        "background 0, 999, 0\n"
        "background-set 11, 0, 0, 1, 0, 0\n"
        "transition 9, 0, 40, 0, 100\n"
        "transition-wait\n"
        "vibrate 100, 0x7FFFFFFF, 5, 5\n"
        "vibrate 0, 0, 5, 5\n"
        "vibrate-stop\n"
        "vibrate-stop\n"
        "flash-custom 0, 0, 0, 100, 0, 0, 0, 255, 0xFFFFFF\n"
        "surprise 100, 9\n"
        "shake 5, 5, 100, 0, 0, 0\n"
        "shake-stop 0\n"
        "focus-lines 100, 12, 400, 300, 0xFFFFFF, 0, 0\n"
        "focus-lines-custom 0, 0, 0, 400, 300, 0, 1000, 0, 0, 0, 1, 1, 255, 0, 0, 0\n"
        "animation \"nothing\", 0\n"
        "blur 5, 0, 0\n"
        "battle 0, 0, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Nobody\", 0, a, -1\n"
        "message-with 7, \"%s %d\", 5\n"
        "to-title\n");
    ASSERT_EQ(journey.Run(ToStory + "+200 press Enter\nuntil title\n+1 quit\n"), 0) << journey.Output();
    // Without the characters that the log's code page lacks.
    for (const std::u16string_view told :
         {u" 999 は存在していません。", u" bg 番", u"レイヤー番", u"プリセット番", u"レイヤー指定が不正です。",
          u" \"Nobody\" は存在していません。", u"第１引"}) {
        EXPECT_TRUE(journey.LogHas(told)) << ToUtf8(told);
    }
}

}  // namespace
