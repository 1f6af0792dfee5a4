#include "userinterface/UIFEditBox.h"

#include <gtest/gtest.h>

#include "app/InputPlus.h"
#include "userinterface/UIFControl.h"

using namespace GsUIF;

TEST(UIFEditBox, HasACaretWhileItIsEdited) {
    CControl control;
    control.ResetRoot();
    auto form = std::make_unique<CEditBoxForm>();
    CEditBoxForm& box = *form;
    CItem* item = nullptr;
    control.CreateItem(control.GetRootItem(),
                       {.id = 1, .flags = ItemFlag::Selectable, .x = 50, .y = 60, .width = 200, .height = 30},
                       std::move(form), &item);
    item->SetFocus(false);
    EXPECT_EQ(box.GetCaret(), std::nullopt);
    for (const std::uint64_t end : {Button::Confirm, Button::MouseLeft, Button::Cancel}) {
        box.OnKey(*item, {.pushed = Button::Confirm});
        EXPECT_EQ(box.GetCaret(), (RECT{50, 60, 52, 90}));
        EXPECT_TRUE(item->HasCapture());
        box.OnKey(*item, {.pushed = Button::Down});
        EXPECT_TRUE(box.GetCaret()) << "keys are for the text now";
        box.OnKey(*item, {.pushed = end});
        EXPECT_EQ(box.GetCaret(), std::nullopt);
        EXPECT_FALSE(item->HasCapture());
    }
    box.OnKey(*item, {.pushed = Button::MouseLeft});
    item->EndCapture();
    item->KillFocus();
    EXPECT_EQ(box.GetCaret(), std::nullopt);
}
