// What the player has highlighted stays so while he is asked whether to quit.
#include <gtest/gtest.h>

#include <cmath>

#include "Journey.h"

namespace {

const std::string Party = "heroines-create\nparty-join 0\n";
const std::string Page = "background 0, 1, 0\n海風帶著鹽味。\n\n沒有人回答。\nto-title\n";

/// `way` leads from the story's start to something with a highlight, which `key` moves.
struct Place {
    const char* name;
    std::string story;
    std::string way, key;
};
const Place Places[] = {
    {"Choice", "background 0, 1, 0\nchoose \"一\", \"二\", \"三\"\n" + Page, "+50", "Down"},
    {"Question", Page, "+50 press F8\n+30 press Enter\n+30 press F9\n+30", "Left"},
    {"SaveScreen", Page, "+50 press F2\n+30", "Down"},
    {"History", "background 0, 1, 0\nchoose \"一\", \"二\"\n" + Page, "+50 wheel 1\n+60", "Up"},
    {"StatusMenu", Party + Page, "+50 press Space\n+30", "Down"},
    {"Shop", Party + "shop-name \"港口雜貨店\"\nshop 0\nto-title\n", "+50", "Down"},
    {"Battle", Party + "set a, 50\nbattle 0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"Rats in the Reeds\", 1, a, -1\n",
     "+10 hold Ctrl\nuntil log EM_MenuOpen@BtlCom\n+1 release Ctrl\n+30 press Enter\nuntil log EM_CMDMenuOpen\n+30",
     "Down"},
    {"FieldMap",
     "map \"town\"\nmap-title \"Town\"\nmap-event \"碼頭\", 1, 0, \"一\", on\nmap-event \"燈塔\", 1, 1, \"二\", on\n"
     "field-map\nfield-map-return \"on\"\nlabel on\nto-title\n",
     "+100", "Down"},
};

/// Pixels that look quite different: more than what glitters in the background.
std::size_t CountChanges(const Screenshot& before, const Screenshot& after) {
    constexpr int Glitter = 60;
    std::size_t count = 0;
    for (std::size_t at = 0; at < before.pixels.size(); ++at) {
        const D3DCOLOR a = before.pixels[at], b = after.pixels.at(at);
        count +=
            std::abs(a.Red() - b.Red()) + std::abs(a.Green() - b.Green()) + std::abs(a.Blue() - b.Blue()) > Glitter;
    }
    return count;
}

class Focus : public testing::TestWithParam<Place> {};

TEST_P(Focus, StaysWhereItWasWhenThePlayerDoesNotQuit) {
    const auto& [name, story, way, key] = GetParam();
    Journey journey;
    journey.TellStory(story);
    ASSERT_EQ(journey.Run(ToStory + way + " screenshot first.png\n+1 press " + key +
                          "\n+10 screenshot moved.png\n"
                          "+1 close\n"
                          "+20 press Escape\n"
                          "+40 screenshot back.png\n"
                          "+1 press Enter\n"
                          "+30 screenshot chosen.png\n"
                          "+1 quit\n"),
              0)
        << journey.Output();
    const Screenshot moved = journey.GetScreenshot("moved.png"), back = journey.GetScreenshot("back.png");
    const std::size_t highlight = CountChanges(journey.GetScreenshot("first.png"), moved);
    EXPECT_LT(CountChanges(moved, back), highlight / 4);
    EXPECT_GT(CountChanges(back, journey.GetScreenshot("chosen.png")), highlight / 4);
}

INSTANTIATE_TEST_SUITE_P(All, Focus, testing::ValuesIn(Places), [](const auto& each) { return each.param.name; });

}  // namespace
