#include "directgraphics/DrawQuad.h"

#include <numbers>

#include "TestGraphics.h"
#include "directgraphics/ScreenCopy.h"

namespace {

constexpr D3DCOLOR Red{0xFFFF0000};
constexpr D3DCOLOR Nothing{0xFF000000};

class DrawQuadTest : public GraphicsFixture {
protected:
    void Make(std::unique_ptr<CVTexture>& texture, CSTexture& image, std::uint32_t edge,
              const std::function<D3DCOLOR(std::uint32_t, std::uint32_t)>& at) {
        PaintTexture(image, edge, at);
        ASSERT_EQ(TheGraphics.CreateVTextureFromImage(texture, image), S_OK);
    }
};

}  // namespace

TEST_F(DrawQuadTest, DrawsOneImage) {
    CSTexture image;
    std::unique_ptr<CVTexture> texture;
    Make(texture, image, 64, [](std::uint32_t x, std::uint32_t) { return D3DCOLOR{x == 0 ? 0x80FF0000 : 0xFFFF0000}; });
    BeginOn(Black);
    EXPECT_EQ(GsDrawTexture(TheGraphics, {}, 10, 20, texture.get(), RECT{0, 0, 64, 32}), S_OK);
    EXPECT_EQ(GsDrawTexture(TheGraphics, {}, 110, 20, texture.get(), {}, {}, White, 128, GsBlendAlphaKey), S_OK);
    EXPECT_EQ(GsDrawTexture(TheGraphics, {}, 210, 20, texture.get(), {}, {}, White, 300, GsBlendAlphaKey), S_OK);
    EXPECT_EQ(GsDrawTexture(TheGraphics, RECT{300, 0, 310, 600}, 300, 20, texture.get(), {}), S_OK);
    EXPECT_EQ(GsDrawTexture(TheGraphics, {}, 0, 0, texture.get(), {}, {.scaleX = 0}), S_FALSE);
    EXPECT_EQ(GsDrawTexture(TheGraphics, {}, 0, 0, nullptr, {}), E_INVALIDARG);
    EXPECT_EQ(GsDrawTexture(TheGraphics, {}, 0, 0, texture.get(), {}, {}, White, 255, 5), E_NOTIMPL);
    const Pixels screen = EndAndRead();
    EXPECT_EQ(screen.At(11, 20), Red);
    EXPECT_EQ(screen.At(73, 51), Red);
    EXPECT_EQ(screen.At(74, 51), Nothing);
    EXPECT_EQ(screen.At(73, 52), Nothing);
    EXPECT_EQ(screen.At(110, 30), Red) << "Alpha 128 reaches the reference of 128";
    EXPECT_EQ(screen.At(210, 30), Nothing);
    EXPECT_EQ(screen.At(309, 30), Red);
    EXPECT_EQ(screen.At(310, 30), Nothing);
}

TEST_F(DrawQuadTest, FillsRectangles) {
    const SGsTransform turned{.pivotX = 50, .pivotY = 25, .rotation = std::numbers::pi_v<float> / 2};
    BeginOn(Black);
    EXPECT_EQ(GsFillRect(TheGraphics, RECT{100, 100, 200, 150}, turned, {0x0000FF}), S_OK);
    const Pixels screen = EndAndRead();
    EXPECT_EQ(screen.At(100, 60), Red);
    EXPECT_EQ(screen.At(100, 140), Red);
    EXPECT_EQ(screen.At(60, 100), Nothing);

    BeginOn({0x0000FF});
    EXPECT_EQ(GsFillRect(TheGraphics, {}, {}, Black, 0, GsBlendMulti), S_OK);
    EXPECT_EQ(EndAndRead().At(799, 599), Red);
    BeginOn({0x0000FF});
    EXPECT_EQ(GsFillRect(TheGraphics, {}, {}, White, 255, GsBlendSub), S_OK);
    const Pixels dark = EndAndRead();
    EXPECT_EQ(dark.At(0, 0), Nothing);
    EXPECT_EQ(dark.At(799, 599), Nothing);
}

TEST_F(DrawQuadTest, FillsAShapeWithTheColoursOfAMap) {
    CSTexture shapeImage, mapImage;
    std::unique_ptr<CVTexture> shape, map;
    Make(shape, shapeImage, 64, [](std::uint32_t x, std::uint32_t) { return D3DCOLOR{x < 32 ? 0xFF123456 : 0u}; });
    // Each texel of the map tells its own place.
    Make(map, mapImage, 1024, [](std::uint32_t x, std::uint32_t y) {
        return D3DCOLOR::Argb(255, static_cast<std::uint8_t>(x / 4), static_cast<std::uint8_t>(y / 4), 9);
    });
    BeginOn(Black);
    TheGraphics.SetPointSampling(0);
    TheGraphics.SetPointSampling(1);
    EXPECT_EQ(
        GsDrawTwoTextureImages(TheGraphics, {}, 400, 200, shape.get(), {}, {}, 255, map.get(), {0, 0, 800, 600}, true),
        S_OK);
    const Pixels screen = EndAndRead();
    EXPECT_EQ(screen.At(410, 210), (D3DCOLOR::Argb(255, 102, 52, 9)));
    EXPECT_EQ(screen.At(440, 210), Nothing);
}

TEST_F(DrawQuadTest, DrawsASoftCopyOfTheScreen) {
    ASSERT_EQ(GsCreateScreenCopyTexture(TheGraphics), S_OK);
    CGsSprite sprite;
    sprite.Allocate(1);
    BeginOn(Black);
    GsFillRect(TheGraphics, RECT{0, 0, 400, 600}, {}, {0x0000FF});
    ASSERT_EQ(GsDrawBlurredScreen(sprite, {0, 0, 800, 600}, 200), S_OK);
    const Pixels screen = EndAndRead();
    EXPECT_EQ(screen.At(390, 300), Red);
    EXPECT_EQ(screen.At(410, 300), Nothing);
    TheScreenCopyTexture.reset();
    EXPECT_EQ(GsDrawBlurredScreen(sprite, {0, 0, 800, 600}, 200), S_FALSE);
}
