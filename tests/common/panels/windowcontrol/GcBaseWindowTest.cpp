#include "windowcontrol/GcBaseWindow.h"

#include "TestGraphics.h"

namespace {

SPolyWindowSkin PlainSkin() {
    SPolyWindowSkin skin;
    skin.centre = {8, 8};
    skin.parts[8].mode = PolyPartMode::Stretch;
    skin.minSize = {0, 0};
    return skin;
}

using GcBaseWindowPicture = GraphicsFixture;

}  // namespace

TEST(GcBaseWindow, EachMoveBeginsWhereTheLastOneWasToEnd) {
    const CSTexture texture;
    CGcBaseWindowB window;
    ASSERT_EQ(window.Create(texture, PlainSkin()), S_OK);
    window.SetPosition({10, 20});
    window.MoveTo({10, 20}, {0, 0}, 0);
    EXPECT_FALSE(window.IsMoving());
    window.MoveTo({110, 0}, {200, 100}, 999);
    window.Update(25);
    EXPECT_EQ(window.GetLayout(), (SGcWindowLayout{{35, 15}, {50, 25}, 63}));
    window.MoveToRect({0, 0, 200, 100}, 255);
    EXPECT_EQ(window.GetLayout(), (SGcWindowLayout{{110, 0}, {200, 100}, 255}));
    for (int step = 0; step < 99; ++step) {
        window.Update(1);
    }
    EXPECT_TRUE(window.IsMoving());
    window.Update(1);
    EXPECT_EQ(window.GetLayout(), (SGcWindowLayout{{0, 0}, {200, 100}, 255}));
    EXPECT_FALSE(window.IsMoving());
}

TEST_F(GcBaseWindowPicture, ShowsTwoFramesOneInTheOther) {
    constexpr D3DCOLOR red{0xFFFF0000}, green{0xFF00FF00}, nothing{0xFF000000};
    CSTexture image;
    std::unique_ptr<CVTexture> texture;
    PaintTexture(image, 16, [&](std::uint32_t x, std::uint32_t) { return x < 8 ? red : green; });
    ASSERT_EQ(TheGraphics.CreateVTextureFromImage(texture, image), S_OK);
    SPolyWindowSkin inner = PlainSkin();
    inner.parts[8].x = 8;

    CGcBaseWindowB window;
    ASSERT_EQ(window.Create(*texture, PlainSkin(), &inner), S_OK);
    window.SetFrameArea2({10, 10, 10, 10});
    window.MoveToRect({100, 100, 200, 200}, 255);
    window.Update(100);
    BeginOn(Black);
    EXPECT_EQ(window.DrawFrame(TheGraphics), S_OK);
    EXPECT_EQ(window.DrawFrame2(TheGraphics), S_OK);
    const Pixels screen = EndAndRead();
    EXPECT_EQ(screen.At(100, 100), red);
    EXPECT_EQ(screen.At(110, 110), green);
    EXPECT_EQ(screen.At(189, 189), green);
    EXPECT_EQ(screen.At(199, 199), red);
    EXPECT_EQ(screen.At(200, 199), nothing);
}
