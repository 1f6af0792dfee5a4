#include "userinterface/UIFRadioButton.h"

#include <gtest/gtest.h>

#include <string>
#include <utility>

#include "app/InputPlus.h"
#include "userinterface/UIFControl.h"

using namespace GsUIF;

namespace {

/// Four options of 20 x 20 below each other at (100, 100); the third can't be chosen.
class UIFRadioButton : public testing::Test, public IItemHandler {
protected:
    UIFRadioButton() {
        control.ResetRoot();
        control.CreateItem(items, nullptr, {.id = 1}, *this);
        SRadioOptions options{.isVertical = true, .takesWheel = true};
        for (std::int32_t y = 0; y < 80; y += 20) {
            options.options.push_back({{0, y, 20, y + 20}, y == 40});
        }
        auto form = std::make_unique<CRadioButtonForm>(options);
        radio = form.get();
        control.CreateItem(items.Get(),
                           {.id = 2, .flags = ItemFlag::Selectable, .x = 100, .y = 100, .width = 20, .height = 80},
                           std::move(form), &item);
    }
    bool OnNotify(CItem& /*item*/, const SItemNotify& notify) override {
        if (notify.event >= ItemEvent::OptionEntered) {
            heard += std::to_string(static_cast<int>(notify.event)) + ":" + std::to_string(notify.value) + " ";
        }
        return false;
    }
    std::string Take() { return std::exchange(heard, {}); }
    void Mouse(std::int32_t y) { radio->OnMouse(*item, {110, y}, true); }
    void Keys(std::uint64_t held, std::uint64_t pushed) {
        radio->OnKey(*item, {.held = held, .pushed = pushed, .repeated = pushed});
    }

    CControl control;
    CItemOwner items;
    CItem* item = nullptr;
    CRadioButtonForm* radio = nullptr;
    std::string heard;
};

}  // namespace

TEST_F(UIFRadioButton, IsClicked) {
    item->SetFocus(true);
    Mouse(130);
    EXPECT_EQ(Take(), "22:1 ");
    Keys(Button::MouseLeft, Button::MouseLeft);
    Mouse(105);
    Mouse(130);
    EXPECT_EQ(Take(), "23:1 24:1 23:1 ");
    Keys(0, 0);
    EXPECT_EQ(Take(), "26:1 22:1 ");
    EXPECT_EQ(radio->GetSelected(), 1u);

    Keys(Button::MouseLeft, Button::MouseLeft);
    Mouse(165);
    Keys(0, 0);
    EXPECT_EQ(Take(), "23:1 24:1 25:1 22:3 ");
    EXPECT_EQ(radio->GetSelected(), 1u) << "let go beside it";
    Mouse(150);
    EXPECT_EQ(radio->GetCurrent(), std::nullopt) << "it can't be chosen";
}

TEST_F(UIFRadioButton, KeysAndWheelPassOverWhatCantBeChosen) {
    radio->Select(1);
    item->SetFocus(false);
    EXPECT_EQ(radio->GetCurrent(), 1u);
    Keys(Button::Down, Button::Down);
    EXPECT_EQ(Take(), "25:1 22:3 22:3 ");
    Keys(Button::Confirm, Button::Confirm);
    EXPECT_EQ(Take(), "27:3 ");
    Keys(Button::Down, Button::Down);
    EXPECT_EQ(radio->GetCurrent(), 0u) << "from the last to the first";
    radio->OnWheel(*item, 2, 3);
    EXPECT_EQ(radio->GetCurrent(), 1u) << "back over the last one";
    EXPECT_EQ(radio->GetSelected(), 3u);
    item->KillFocus();
    EXPECT_EQ(radio->GetCurrent(), std::nullopt);
}
