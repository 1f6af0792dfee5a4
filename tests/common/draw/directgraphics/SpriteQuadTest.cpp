#include "directgraphics/SpriteQuad.h"

#include "TestGraphics.h"
#include "directgraphics/NumberSprite.h"

namespace {

constexpr D3DCOLOR Nothing{0xFF000000};

/// Every texel has a colour of its own: 16 columns in red, 16 rows in green.
class SpriteQuadTest : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        PaintTexture(m_image, 16, At);
        ASSERT_EQ(TheGraphics.CreateVTextureFromImage(m_texture, m_image), S_OK);
    }
    void TearDown() override {
        m_texture.reset();
        m_image.Release();
        GraphicsFixture::TearDown();
    }
    static D3DCOLOR At(std::uint32_t x, std::uint32_t y) {
        return D3DCOLOR::Argb(255, static_cast<std::uint8_t>(x * 16), static_cast<std::uint8_t>(y * 16), 200);
    }
    void Begin() {
        BeginOn(Black);
        m_quad.Init(TheGraphics.GetDevice());
    }

    CSTexture m_image;
    std::unique_ptr<CVTexture> m_texture;
    CSpriteQuad m_quad;
};

}  // namespace

TEST_F(SpriteQuadTest, DrawsEachTexelOnItsPixel) {
    Begin();
    const RECT source{2, 4, 10, 8};
    EXPECT_EQ(m_quad.Draw(100, 50, m_texture.get(), source), S_OK);
    EXPECT_EQ(m_quad.Draw(200, 50, m_texture.get(), source, -1), S_OK);
    EXPECT_EQ(m_quad.Draw(300, 50, m_texture.get(), source, 1, 1, 90), S_OK);
    EXPECT_EQ(m_quad.DrawCentered(400, 50, m_texture.get(), source), S_OK);
    EXPECT_EQ(m_quad.DrawRect({500, 50, 532, 82}, m_texture.get(), {}), S_OK);
    const Pixels screen = EndAndRead();
    EXPECT_EQ(screen.At(100, 50), At(2, 4));
    EXPECT_EQ(screen.At(107, 53), At(9, 7));
    EXPECT_EQ(screen.At(99, 50), Nothing);
    EXPECT_EQ(screen.At(108, 50), Nothing);
    EXPECT_EQ(screen.At(100, 49), Nothing);
    EXPECT_EQ(screen.At(100, 54), Nothing);
    EXPECT_EQ(screen.At(200, 50).Green(), At(9, 4).Green());
    EXPECT_GT(screen.At(201, 50).Red(), screen.At(206, 50).Red()) << "mirrored";
    EXPECT_EQ(screen.At(208, 50), Nothing);
    EXPECT_NE(screen.At(298, 56), Nothing) << "turned clockwise about its corner";
    EXPECT_EQ(screen.At(302, 51), Nothing);
    EXPECT_EQ(screen.At(396, 48), At(2, 4));
    EXPECT_EQ(screen.At(403, 51), At(9, 7));
    EXPECT_NE(screen.At(531, 81), Nothing);
    EXPECT_EQ(screen.At(532, 81), Nothing);
}

TEST_F(SpriteQuadTest, MixesWithItsColours) {
    Begin();
    m_quad.SetColor({0xFF0000});
    EXPECT_EQ(m_quad.DrawRect({0, 0, 10, 10}, nullptr, {}, 5, 5, 45), S_OK);
    m_quad.SetAdditiveBlend();
    m_quad.SetColor({0x00FF00});
    EXPECT_EQ(m_quad.DrawRect({5, 0, 10, 10}, nullptr, {}), S_OK);
    const Pixels screen = EndAndRead();
    EXPECT_EQ(screen.At(0, 0), D3DCOLOR{0xFFFF0000});
    EXPECT_EQ(screen.At(9, 9), D3DCOLOR{0xFFFFFF00});
    EXPECT_EQ(screen.At(10, 9), Nothing);
}

/// Digits are one texel wide and as red as their number, with three pixels from one to the next.
TEST_F(SpriteQuadTest, WritesNumbers) {
    CNumberSprite::Glyphs glyphs;
    for (std::int32_t i = 0; i < CNumberSprite::GlyphCount; ++i) {
        glyphs[static_cast<std::size_t>(i)] = {{i, 0, i + 1, 1}, 3};
    }
    CNumberSprite sprite;
    sprite.SetGlyphs(glyphs);

    struct Case {
        std::function<HRESULT(const SNumberPlace& place)> draw;
        NumberAlign align;
        std::int32_t left;
        std::vector<std::uint8_t> glyphs;
    };
    const CTexture* const texture = m_texture.get();
    const Case cases[] = {
        {[&](auto& at) { return sprite.DrawNumber(m_quad, texture, at, 0); }, NumberAlign::Left, 0, {0}},
        {[&](auto& at) { return sprite.DrawNumber(m_quad, texture, at, -25); }, NumberAlign::Right, -6, {2, 5}},
        {[&](auto& at) { return sprite.DrawSignedNumber(m_quad, texture, at, 0, false); },
         NumberAlign::Left,
         0,
         {14, 0}},
        {[&](auto& at) { return sprite.DrawSignedNumber(m_quad, texture, at, -7, true); },
         NumberAlign::Centre,
         -4,
         {15, 7, 13}},
        {[&](auto& at) { return sprite.DrawSignedNumberEx(m_quad, texture, at, 1234567, true); },
         NumberAlign::Right,
         -30,
         {14, 1, 11, 2, 3, 4, 11, 5, 6, 7}},
        {[&](auto& at) { return sprite.DrawNumberScaled(m_quad, texture, at, 9, 1); },
         NumberAlign::Centre,
         -3,
         {9, 13}},
        {[&](auto& at) { return sprite.DrawPlaceholder(m_quad, texture, at); }, NumberAlign::Left, 0, {15, 15, 15}},
    };
    for (const Case& row : cases) {
        Begin();
        EXPECT_EQ(row.draw({.x = 100, .y = 20, .align = row.align}), S_OK);
        const Pixels screen = EndAndRead();
        for (std::size_t i = 0; i < row.glyphs.size(); ++i) {
            const std::uint32_t x = static_cast<std::uint32_t>(100 + row.left) + static_cast<std::uint32_t>(i) * 3;
            EXPECT_EQ(screen.At(x, 20), At(row.glyphs[i], 0)) << &row - cases << ", glyph " << i;
        }
    }
    EXPECT_EQ(sprite.DrawNumber(m_quad, nullptr, {}, 1), E_FAIL);
}
