#include "directgraphics/GsSprite.h"

#include <numbers>

#include "TestGraphics.h"

namespace {

constexpr D3DCOLOR Red{0xFFFF0000};
constexpr D3DCOLOR Green{0xFF00FF00};
constexpr D3DCOLOR Blue{0xFF0000FF};
constexpr D3DCOLOR Yellow{0xFFFFFF00};
constexpr D3DCOLOR Nothing{0xFF000000};
constexpr float QuarterTurn = std::numbers::pi_v<float> / 2;

/// 32 x 32 texels in four colours, in the corner of a texture of 256.
D3DCOLOR FourColors(std::uint32_t x, std::uint32_t y) {
    return x < 16 ? (y < 16 ? Red : Blue) : (y < 16 ? Green : Yellow);
}

class GsSpriteTest : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        PaintTexture(m_image, 256, FourColors);
        ASSERT_EQ(TheGraphics.CreateVTextureFromImage(m_texture, m_image), S_OK);
        ASSERT_EQ(m_sprite.Allocate(10), S_OK);
        m_sprite.SetTexture(m_texture.get());
    }

    static constexpr RECT Whole{0, 0, 32, 32};
    CSTexture m_image;
    std::unique_ptr<CVTexture> m_texture;
    CGsSprite m_sprite;
};

}  // namespace

TEST_F(GsSpriteTest, PlacesQuadsHalfAPixelOffTheirTexels) {
    ASSERT_EQ(m_sprite.AddQuad(10, 20, 32, 16, RECT{32, 0, 64, 16}), S_OK);
    ASSERT_EQ(m_sprite.AddSprite(100, 100, Whole, {.pivotX = 16, .pivotY = 16, .scaleX = 2, .scaleY = 2}), S_OK);
    ASSERT_EQ(m_sprite.AddSpriteF(100.25f, 50.75f, Whole), S_OK);
    const auto quads = m_sprite.GetQuads();

    EXPECT_EQ(quads[0][0].x, 9.5f);
    EXPECT_EQ(quads[0][0].y, 19.5f);
    EXPECT_EQ(quads[0][0].u, 0.125f);
    EXPECT_EQ(quads[0][4].x, 41.5f);
    EXPECT_EQ(quads[0][4].v, 0.0625f);
    EXPECT_EQ(quads[1][0].x, 67.5f);
    EXPECT_EQ(quads[1][4].y, 131.5f);
    EXPECT_EQ(quads[2][0].x, 100.25f);
    EXPECT_EQ(quads[2][0].y, 50.75f);
}

TEST_F(GsSpriteTest, DrawsEveryTexelOnItsPixel) {
    PaintTexture(m_image, 256, [](std::uint32_t x, std::uint32_t y) {
        return D3DCOLOR::Argb(255, static_cast<std::uint8_t>(x), static_cast<std::uint8_t>(y), 7);
    });
    m_texture->SetSource(&m_image);
    m_texture->Update();

    BeginOn(Black);
    m_sprite.AddSimple(300, 200, RECT{10, 20, 110, 70});
    ASSERT_EQ(m_sprite.FlushTo(TheGraphics), S_OK);
    const Pixels screen = EndAndRead();
    int wrong = 0;
    for (std::int32_t y = 0; y < 50; ++y) {
        for (std::int32_t x = 0; x < 100; ++x) {
            const D3DCOLOR texel =
                D3DCOLOR::Argb(255, static_cast<std::uint8_t>(x + 10), static_cast<std::uint8_t>(y + 20), 7);
            wrong += screen.At(300 + x, 200 + y) != texel;
        }
    }
    EXPECT_EQ(wrong, 0);
    EXPECT_EQ(screen.At(299, 200), Nothing);
    EXPECT_EQ(screen.At(400, 249), Nothing);
    EXPECT_EQ(screen.At(399, 250), Nothing);
}

TEST_F(GsSpriteTest, TurnsScalesAndMirrorsAboutThePivot) {
    struct Case {
        const char* name;
        SGsTransform transform;
        D3DCOLOR topLeft, topRight, bottomLeft, bottomRight;  // 8 pixels off (400, 300) in each direction.
        D3DCOLOR farRight;                                    // 24 pixels to the right, 8 up.
    };
    const SGsTransform centred{.pivotX = 16, .pivotY = 16};
    auto mirrored = centred, turned = centred, wide = centred;
    mirrored.scaleX = -1;
    turned.rotation = QuarterTurn;
    wide.scaleX = 2;
    const Case cases[] = {
        {"plain", centred, Red, Green, Blue, Yellow, Nothing},
        {"mirrored", mirrored, Green, Red, Yellow, Blue, Nothing},
        {"turned clockwise", turned, Blue, Red, Yellow, Green, Nothing},
        {"wide", wide, Red, Green, Blue, Yellow, Green},
        {"corner pivot", {}, Nothing, Nothing, Nothing, Red, Nothing},
    };
    for (const Case& row : cases) {
        BeginOn(Black);
        m_sprite.SetTexture(m_texture.get());
        ASSERT_EQ(m_sprite.AddSprite(400, 300, Whole, row.transform), S_OK);
        ASSERT_EQ(m_sprite.FlushTo(TheGraphics), S_OK);
        const Pixels screen = EndAndRead();
        EXPECT_EQ(screen.At(392, 292), row.topLeft) << row.name;
        EXPECT_EQ(screen.At(408, 292), row.topRight) << row.name;
        EXPECT_EQ(screen.At(392, 308), row.bottomLeft) << row.name;
        EXPECT_EQ(screen.At(408, 308), row.bottomRight) << row.name;
        EXPECT_EQ(screen.At(424, 292), row.farRight) << row.name;
    }
}

TEST_F(GsSpriteTest, BlendsAsTheModeSays) {
    struct Case {
        std::uint32_t blend;
        std::uint16_t alpha;
        D3DCOLOR expected;
    };
    // A texel of (200, 100, 0), coloured white, over (100, 100, 100).
    const Case cases[] = {
        {GsBlendNormal, 255, {0xFFC86400}}, {GsBlendNormal, 0, {0xFF646464}},  {GsBlendAdd, 255, {0xFFFFC864}},
        {GsBlendSub, 255, {0xFF000064}},    {GsBlendMulti, 255, {0xFF4E2700}}, {GsBlendMulti, 0, {0xFF4E2700}},
        {GsBlendAlphaKey, 0, {0xFFC86400}},
    };
    PaintTexture(m_image, 256, [](std::uint32_t, std::uint32_t) { return D3DCOLOR{0xFFC86400}; });
    m_texture->SetSource(&m_image);
    m_texture->Update();
    for (const Case& row : cases) {
        BeginOn(COLORREF::Rgb(100, 100, 100));
        m_sprite.SetTexture(m_texture.get());
        ASSERT_EQ(m_sprite.SetBlend(row.blend), S_OK);
        m_sprite.AddSimple(0, 0, Whole, row.alpha);
        m_sprite.FlushTo(TheGraphics);
        const D3DCOLOR pixel = EndAndRead().At(5, 5);
        // A device may round either way.
        EXPECT_NEAR(pixel.Red(), row.expected.Red(), 1) << row.blend << " alpha " << row.alpha;
        EXPECT_NEAR(pixel.Green(), row.expected.Green(), 1) << row.blend;
        EXPECT_NEAR(pixel.Blue(), row.expected.Blue(), 1) << row.blend;
    }
}

TEST_F(GsSpriteTest, AlphaKeyDrawsOpaqueTexelsOnly) {
    PaintTexture(m_image, 256,
                 [](std::uint32_t x, std::uint32_t) { return D3DCOLOR{x < 4 ? 0xFEFF0000 : 0xFF00FF00}; });
    m_texture->SetSource(&m_image);
    m_texture->Update();
    BeginOn(Black);
    m_sprite.SetBlend(GsBlendAlphaKey);
    m_sprite.AddSimple(0, 0, Whole);
    m_sprite.FlushTo(TheGraphics);
    const Pixels screen = EndAndRead();
    EXPECT_EQ(screen.At(3, 0), Nothing);
    EXPECT_EQ(screen.At(4, 0), Green);
}

TEST_F(GsSpriteTest, ClipsAndDrawsWithoutTexture) {
    BeginOn(Black);
    m_sprite.SetTexture(nullptr);
    EXPECT_EQ(m_sprite.AddQuad(0, 0, 100, 100, std::nullopt), E_INVALIDARG);
    m_sprite.AddQuad(0, 0, 100, 100, RECT{}, COLORREF::Rgb(0, 0, 255));
    EXPECT_EQ(m_sprite.FlushTo(TheGraphics, RECT{10, 20, 50, 60}), S_OK);
    const Pixels screen = EndAndRead();
    EXPECT_EQ(screen.At(9, 30), Nothing);
    EXPECT_EQ(screen.At(10, 20), Blue);
    EXPECT_EQ(screen.At(49, 59), Blue);
    EXPECT_EQ(screen.At(50, 30), Nothing);
}

TEST_F(GsSpriteTest, KeepsItsLimits) {
    CGsSprite sprite;
    EXPECT_EQ(sprite.AddQuad(0, 0, 1, 1, Whole), E_NOT_INITIALISED);
    EXPECT_EQ(sprite.Flush(TheGraphics.GetDevice()), E_NOT_INITIALISED);
    EXPECT_EQ(sprite.Allocate(0), E_INVALIDARG);
    EXPECT_EQ(sprite.Allocate(1001), E_INVALIDARG);
    ASSERT_EQ(sprite.Allocate(1), S_OK);
    EXPECT_EQ(sprite.SetBlend(4), E_NOTIMPL);
    EXPECT_EQ(sprite.AddSprite(0, 0, Whole, {.scaleX = -0.00005f}), S_FALSE);
    EXPECT_EQ(sprite.GetCount(), 0u);
    EXPECT_EQ(sprite.AddSprite(0, 0, Whole, {.scaleX = 0.0001f}), S_OK);
    EXPECT_EQ(sprite.AddSprite(0, 0, Whole), E_NO_MORE_ITEMS);
    EXPECT_EQ(sprite.AddQuad(0, 0, 1, 1, Whole), E_FAIL);
}

TEST_F(GsSpriteTest, AFlushEmptiesTheBatchUnlessToldOtherwise) {
    BeginOn(Black);
    m_sprite.AddSimple(0, 0, Whole);
    m_sprite.SetAutoReset(false);
    EXPECT_EQ(m_sprite.Flush(TheGraphics.GetDevice()), S_OK);
    EXPECT_EQ(m_sprite.GetCount(), 1u);
    m_sprite.SetAutoReset(true);

    m_texture->ReleaseTemporarily();
    EXPECT_EQ(m_sprite.Flush(TheGraphics.GetDevice()), E_WRONG_STATE);
    EXPECT_EQ(m_sprite.GetCount(), 1u);
    m_texture->RestoreTemporaryRelease();
    EXPECT_EQ(m_sprite.Flush(TheGraphics.GetDevice()), S_OK);
    EXPECT_EQ(m_sprite.Flush(TheGraphics.GetDevice()), S_FALSE);
    EXPECT_EQ(EndAndRead().At(5, 5), Red);
}
