// The status menu's item page in the real program, by keys and by mouse.
#include <gtest/gtest.h>

#include "Journey.h"

namespace {

const std::string Items =
    "heroines-create\nparty-join 0\nparty-join 1\nparty-heal -50\n"
    "item-give \"藥水\", 1\nitem-give \"帆布斗篷\", 1\nitem-give \"燈罩碎片\", 12\n";
const std::string Page = "background 0, 1, 0\n「海上最黑的地方。」\n\n沒有人回答。\nto-title\n";

/// What the icon of a row tells by its colour.
enum class Icon { None, Used, Worn, Material };
Icon GetIcon(const Journey& journey, std::string_view name, std::uint32_t row) {
    const D3DCOLOR colour = journey.GetScreenshot(name).At(162 + row % 2 * 297, 28 + row / 2 * 27);
    const int red = colour.Red(), green = colour.Green(), blue = colour.Blue();
    if (red > blue && red > green) {
        return Icon::Used;
    }
    return green > blue ? Icon::Material : green > red + 30 ? Icon::Worn : Icon::None;
}

}  // namespace

TEST(ItemPage, ByKeysWhatIsUsedUpOrDiscardedGoes) {
    Journey journey;
    journey.TellStory(Items + Page);
    ASSERT_EQ(journey.Run(ToStory + "+200 press Space\n"
                                    "+60 press Enter\n"
                                    "+40 screenshot all.png\n"
                                    "+1 press Enter\n"    // the potion
                                    "+30 press Enter\n"   // is used
                                    "+20 move 700 450\n"  // a touch of the mouse changes nothing
                                    "+10 press Enter\n"
                                    "+30 press Enter\n"
                                    "+60 screenshot used.png\n"
                                    "+1 press Enter\n"  // the cloak
                                    "+30 press Right\n"
                                    "+3 press Enter\n"  // is discarded
                                    "+30 press Right\n"
                                    "+3 press Enter\n"
                                    "+60 screenshot discarded.png\n"
                                    "+1 press Escape\n"
                                    "+5 press Escape\n"
                                    "+40 press Escape\n"
                                    "+60 press Space\n"
                                    "+60 press Enter\n"
                                    "+40 press Enter\n"
                                    "+30 quit\n"),  // while a dialog points at the last stack
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(GetIcon(journey, "all.png", 0), Icon::Used);
    EXPECT_EQ(GetIcon(journey, "all.png", 1), Icon::Worn);
    EXPECT_EQ(GetIcon(journey, "all.png", 2), Icon::Material);
    EXPECT_EQ(GetIcon(journey, "used.png", 0), Icon::Worn);
    EXPECT_EQ(GetIcon(journey, "used.png", 1), Icon::Material);
    EXPECT_EQ(GetIcon(journey, "discarded.png", 0), Icon::Material);
    EXPECT_EQ(GetIcon(journey, "discarded.png", 1), Icon::None);
}

TEST(ItemPage, WhoSwitchesTheQuestionOffDiscardsAtOnce) {
    Journey journey;
    journey.TellStory("heroines-create\nparty-join 0\nitem-give \"漂流木\", 3\nitem-give \"燈罩碎片\", 12\n" + Page);
    const std::string discard = "+60 press Enter\n+30 press Right\n+3 press Enter\n";
    ASSERT_EQ(journey.Run(ToStory + "+200 press Space\n+60 press Enter\n" + discard +
                          "+30 press Up\n+3 press Enter\n"  // for the last time
                          "+3 press Left\n+3 press Enter\n+60 screenshot asked.png\n" +
                          discard + "+60 screenshot unasked.png\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(GetIcon(journey, "asked.png", 0), Icon::Material);
    EXPECT_EQ(GetIcon(journey, "asked.png", 1), Icon::None);
    EXPECT_EQ(GetIcon(journey, "unasked.png", 0), Icon::None);
}

TEST(ItemPage, ByMouseStacksMoveAndMergeInTheStorage) {
    Journey journey;
    journey.TellStory(Items + "item-storage 0\n" + Page);
    ASSERT_EQ(journey.Run(ToStory + "+100 click 129 22\n"  // the bag
                                    "+10 click 300 57\n"   // its material
                                    "+30 click 239 350\n"  // is moved:
                                    "+30 click 545 264\n"  // one less than all
                                    "+10 click 358 286\n"
                                    "+60 screenshot parted.png\n"
                                    "+1 click 300 57\n"
                                    "+30 click 239 350\n"
                                    "+30 click 358 286\n"
                                    "+60 screenshot bag.png\n"
                                    "+1 click 129 22\n"
                                    "+10 screenshot storage.png\n"
                                    "+1 click 74 372\n"   // discard
                                    "+10 click 74 372\n"  // everything
                                    "+10 click 74 460\n"
                                    "+30 click 350 340\n"
                                    "+60 screenshot empty.png\n"
                                    "+1 click 400 300 right\n"
                                    "+10 click 400 300 right\n"
                                    "+30 click 350 340\n"
                                    "+60 screenshot story.png\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(GetIcon(journey, "parted.png", 2), Icon::Material);
    EXPECT_EQ(GetIcon(journey, "bag.png", 1), Icon::Worn);
    EXPECT_EQ(GetIcon(journey, "bag.png", 2), Icon::None);
    EXPECT_EQ(GetIcon(journey, "storage.png", 0), Icon::Material);
    EXPECT_EQ(GetIcon(journey, "storage.png", 1), Icon::None) << "one stack";
    EXPECT_EQ(GetIcon(journey, "empty.png", 0), Icon::None);
}

TEST(ItemPage, EnterWorksWhereverTheMouseHasBeen) {
    Journey journey;
    journey.TellStory(Items + "item-storage 0\n" + Page);
    ASSERT_EQ(journey.Run(ToStory + "+100 click 129 22\n"  // from the empty storage to the bag
                                    "+10 move 400 560\n"
                                    "+5 press Enter\n"   // into the list
                                    "+5 press Enter\n"   // the potion
                                    "+30 press Enter\n"  // is moved
                                    "+30 press Enter\n"
                                    "+60 screenshot moved.png\n"
                                    "+1 click 74 372\n"          // discard,
                                    "+10 click 400 560 right\n"  // or not:
                                    "+10 press Enter\n"          // the cloak is moved, too
                                    "+30 press Enter\n"
                                    "+60 screenshot both.png\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(GetIcon(journey, "moved.png", 0), Icon::Worn);
    EXPECT_EQ(GetIcon(journey, "both.png", 0), Icon::Material);
}
