#include "userinterface/UIFScrollBar.h"

#include <gtest/gtest.h>

#include <string>

#include "app/InputPlus.h"
#include "threads/Clock.h"
#include "userinterface/UIFControl.h"

using namespace GsUIF;

namespace {

/// A bar of 120 pixels at (100, 100) with arrows and thumb of 10, so that the thumb travels 90, over 100 lines in pages
/// of 10.
class UIFScrollBar : public testing::Test, public IItemHandler {
protected:
    UIFScrollBar() {
        Clock::StartStepping();
        control.ResetRoot();
        control.CreateItem(items, nullptr, {.id = 1}, *this);
        input.SetClientSize(800, 600);
        Create({.arrowSize = 10, .thumbLength = 10, .stopsAtLastPage = true});
    }
    ~UIFScrollBar() override { Clock::StopStepping(); }

    void Create(const SScrollBarOptions& options) {
        items->DestroyChildren();
        ASSERT_EQ(
            control.CreateScrollBar(
                items.Get(), {.id = 2, .flags = ItemFlag::Selectable, .x = 100, .y = 100, .width = 20, .height = 120},
                options, bar),
            S_OK);
        ASSERT_TRUE(bar->SetRange({.max = 100, .page = 10}));
        heard.clear();
    }

    bool OnNotify(CItem& /*item*/, const SItemNotify& notify) override {
        if (notify.event >= ItemEvent::PartEntered) {
            heard += std::to_string(static_cast<int>(notify.event)) + ":" + std::to_string(notify.value) + " ";
        }
        return false;
    }

    struct Input {
        std::int32_t y = 0;  ///< Of the mouse; 0 leaves it.
        std::uint64_t held = 0, pushed = 0;
        std::int32_t wheel = 0;
        std::int32_t x = 110;
    };
    void Frame(const Input& now) {
        if (now.y != 0) {
            input.SetMousePos({now.x, now.y});
        } else {
            Clock::Advance(16);
        }
        input.UpdateIdleTime();
        input.ClearState();
        input.Update({.keys = std::array<std::uint8_t, 256>{}});
        input.AddButtons(now.held, now.pushed, now.pushed, heldBefore & ~now.held);
        heldBefore = now.held;
        control.Update(input, now.wheel, false);
    }

    CControl control;
    CItemOwner items;
    CScrollBarForm* bar = nullptr;
    CInputPlus input;
    std::uint64_t heldBefore = 0;
    std::string heard;
};

}  // namespace

TEST_F(UIFScrollBar, AnswersMouseWheelAndKeys) {
    constexpr std::uint64_t Left = Button::MouseLeft, Down = Button::Down, Up = Button::Up, Decide = Button::Confirm;
    const struct {
        const char* what;
        std::vector<Input> inputs;
        std::string heard;
        std::int32_t value;
    } cases[] = {
        {"over the thumb", {{115}}, "16:2 ", 0},
        {"click on the lower arrow", {{215}, {215, Left, Left}, {215}}, "16:0 17:0 20:1 16:0 ", 1},
        {"held", {{215}, {215, Left, Left}, {0, Left, Left}}, "16:0 17:0 20:1 20:2 ", 2},
        {"the upper arrow at the start", {{105}, {105, Left, Left}}, "16:1 17:1 ", 0},
        {"left while pressed", {{215}, {215, Left, Left}, {150, Left}, {150}}, "16:0 17:0 20:1 18:0 19:0 16:3 ", 1},
        {"click on the track", {{180}, {180, Left, Left}}, "16:3 17:3 20:10 ", 10},
        {"drag to the end", {{115}, {115, Left, Left}, {300, Left}}, "16:2 17:2 18:2 ", 0},
        {"drag", {{115}, {115, Left, Left}, {160, Left}}, "16:2 17:2 20:45 ", 45},
        {"drag too far aside",
         {{115}, {115, Left, Left}, {160, Left}, {160, Left, 0, 0, 200}},
         "16:2 17:2 20:45 18:2 20:0 ",
         0},
        {"and back",
         {{115}, {115, Left, Left}, {160, Left, 0, 0, 200}, {205, Left}, {205}},
         "16:2 17:2 18:2 17:2 20:90 16:2 ",
         90},
        {"wheel", {{115}, {0, 0, 0, -1}}, "16:2 20:3 ", 3},
        {"keys", {{115}, {0, Down, Down}, {0, Down, Down}, {0, Down}, {0}}, "16:2 19:2 17:0 20:1 20:2 19:0 ", 2},
        {"a page by key", {{115}, {0, Down | Decide, Down}, {0, Up, Up}}, "16:2 19:2 17:0 20:10 19:0 17:1 20:9 ", 9},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Frame({500});
        Create({.arrowSize = 10, .thumbLength = 10, .stopsAtLastPage = true});
        for (const Input& now : c.inputs) {
            Frame(now);
        }
        EXPECT_EQ(heard, c.heard);
        EXPECT_EQ(bar->GetValue(), c.value);
    }
}

TEST_F(UIFScrollBar, TheThumbShowsPageAndValueAndNeverLeavesItsTrack) {
    bar->SetValue(90);
    EXPECT_EQ(bar->GetPartRect(ScrollPart::Thumb), (RECT{100, 200, 120, 210}));
    bar->SetValue(1000);
    EXPECT_EQ(bar->GetPartRect(ScrollPart::Thumb), (RECT{100, 200, 120, 210}));
    EXPECT_FALSE(bar->SetRange({.max = 100, .step = 0}));

    Create({.arrowSize = 10});
    EXPECT_EQ(bar->GetPartRect(ScrollPart::Thumb), (RECT{100, 110, 120, 120}));
    Create({.arrowSize = 10, .thumbLength = 500});
    EXPECT_EQ(bar->GetPartRect(ScrollPart::Thumb), (RECT{100, 110, 120, 210}));
}
