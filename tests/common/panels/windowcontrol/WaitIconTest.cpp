#include "windowcontrol/WaitIcon.h"

#include "PanelTest.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "windowcontrol/AdvWindow.h"

TEST_F(PanelTest, TheWaitIconGoesFromCellToCellAndOutlivesItsWindow) {
    LoadSkins();
    const CAdvTextInfoPack pack;
    TaskSlot window, icon;
    ASSERT_EQ(AdvWindowCreate(window, nullptr, {.pack = &pack}), S_OK);
    ASSERT_EQ(AdvWindowSetSkinByName(window, u"Normal"), S_OK);
    SWaitIconImage image;
    std::shared_ptr<const CVTexture> texture;
    ASSERT_EQ(AdvWindowGetSkinImage(window, true, WaitIconState::Push, image, texture), S_OK);
    ASSERT_EQ(WaitIconCreate(icon, nullptr, 0, 20), S_OK);
    ASSERT_EQ(WaitIconSetImage(icon, image, std::move(texture), {50, 60}), S_OK);
    EXPECT_EQ(See().At(50, 60), Nothing) << "hidden";
    TaskShow(icon);
    for (int frame = 0; frame < 6; ++frame) {
        EXPECT_EQ(See(16).At(50, 60), Plate);
    }
    EXPECT_EQ(See(16).At(50, 60), FaceColor) << "the second cell, after 112 ms";

    TaskKill(window);
    ASSERT_EQ(WaitIconSetPosition(icon, {70, 60}), S_OK);
    EXPECT_EQ(See(16).At(70, 60), FaceColor);
}

TEST_F(PanelTest, TheWaitIconFindsItsPlace) {
    LoadSkins();
    const CAdvTextInfoPack pack;
    TaskSlot window;
    ASSERT_EQ(AdvWindowCreate(window, nullptr, {.pack = &pack}), S_OK);
    ASSERT_EQ(AdvWindowSetPlacement(window, POINT{100, 200}, SIZE{300, 100}), S_OK);
    const struct {
        std::int32_t placement;
        SSkinAnchor anchor;
        POINT expected;
    } cases[] = {
        {0x220, {SkinAlign::End, -5}, {775, 575}},
        {0x221, {SkinAlign::End, 0}, {380, 280}},
        {0x111, {SkinAlign::Center, 0}, {240, 240}},
        {0x001, {SkinAlign::Begin, 3}, {103, 203}},
    };
    for (const auto& c : cases) {
        POINT position;
        const SWaitIconImage image{.placement = c.placement, .left = c.anchor, .top = c.anchor, .size = {20, 20}};
        EXPECT_EQ(WaitIconFindPosition(image, window, position), S_OK);
        EXPECT_EQ(position, c.expected);
    }
}
