// How many pieces: the dialog keeps within its limits.
#include "StatusMenuItemTransfer.h"

#include "ItemTransferArt.h"
#include "PanelTest.h"

TEST_F(PanelTest, TheQuantityStaysWithinItsLimits) {
    constexpr auto Edge = static_cast<std::uint32_t>(ItemTransferArt::Edge);
    const WagEntry sheet{.picture = EncodePng({Edge, Edge, [](int, int) { return Plate; }})};
    m_folder.Put("gd/ItemTransfer.wag", MakeWag(u"ItemTransfer.wag", {&sheet, 1}));
    Wait(200);  // until then the mouse counts as used

    using Button::Cancel, Button::Down, Button::Left, Button::NextPage, Button::PreviousPage, Button::Up;
    constexpr std::uint64_t Decide = Button::Confirm;
    const struct {
        std::int32_t minimum, maximum, count;
        std::vector<std::uint64_t> keys;
        std::int32_t result;
    } cases[] = {
        {1, 150, 150, {Up, PreviousPage, Decide}, 99},
        {1, 30, 5, {Up, NextPage, Decide}, 1},
        {1, 30, 5, {PreviousPage, Down, Decide}, 14},
        {1, 30, 5, {PreviousPage, Left, Decide}, SItemTransfer::Cancelled},
        {1, 30, 5, {Up, Cancel}, SItemTransfer::Cancelled},
        {0, 0, 0, {Left, Decide}, SItemTransfer::Cancelled},
    };
    for (const auto& test : cases) {
        TaskSlot dialog;
        std::int32_t count = 0;
        bool byMouse = false;
        ASSERT_EQ(OpenItemTransfer(dialog, TheTaskController->GetFirstRoot(),
                                   {.purpose = SItemTransfer::Purpose::Buy,
                                    .minimum = test.minimum,
                                    .maximum = test.maximum,
                                    .count = test.count,
                                    .fitting = 3,
                                    .name = u"Potion"},
                                   count, byMouse),
                  S_OK);
        Wait(200);
        for (const std::uint64_t key : test.keys) {
            Press(key);
            Frame();
            Frame();
        }
        Wait(300);
        EXPECT_EQ(dialog.Get(), nullptr);
        EXPECT_EQ(count, test.result) << test.minimum << " to " << test.maximum << " from " << test.count;
    }
}
