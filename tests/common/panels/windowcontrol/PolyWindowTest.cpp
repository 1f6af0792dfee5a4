#include "windowcontrol/PolyWindow.h"

#include "TestGraphics.h"

namespace {

constexpr D3DCOLOR Nothing{0xFF000000};

/// A frame of 4 pixels around a centre of 16, cut from the corner of the texture.
SPolyWindowSkin TestSkin(const CTexture& texture) {
    using namespace PolyPartMode;
    SPolyWindowSkin skin;
    skin.borders = {4, 4, 4, 4};
    skin.centre = {16, 16};
    skin.parts = {{{0, 0},
                   {20, 0},
                   {0, 20},
                   {20, 20},
                   {4, 0, RepeatAcross},
                   {4, 20, RepeatAcross},
                   {0, 4, StretchDown},
                   {20, 4, RepeatDown},
                   {4, 4, Stretch}}};
    skin.minSize = {0, 0};
    skin.texture = &texture;
    return skin;
}

class PolyWindow : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        PaintTexture(m_image, 64, [](std::uint32_t x, std::uint32_t y) { return Texel(x, y); });
        ASSERT_EQ(TheGraphics.CreateVTextureFromImage(m_texture, m_image), S_OK);
        ASSERT_EQ(m_window.SetSkin(TestSkin(*m_texture)), S_OK);
        m_window.SetPosition({100, 100});
    }

    /// Tells its own place in the texture.
    static D3DCOLOR Texel(std::uint32_t x, std::uint32_t y) {
        return D3DCOLOR::Argb(255, static_cast<std::uint8_t>(x), static_cast<std::uint8_t>(y), 9);
    }

    Pixels Draw(const std::optional<RECT>& clip = {}) {
        BeginOn(Black);
        EXPECT_EQ(m_window.Draw(TheGraphics, clip), S_OK);
        return EndAndRead();
    }

    CSTexture m_image;
    std::unique_ptr<CVTexture> m_texture;
    CPolyWindow m_window;
};

}  // namespace

TEST_F(PolyWindow, GrowsByRepeatingAndStretching) {
    m_window.SetSize({78, 78});
    const Pixels screen = Draw();
    EXPECT_EQ(screen.At(99, 100), Nothing);
    EXPECT_EQ(screen.At(100, 100), Texel(0, 0));
    EXPECT_EQ(screen.At(177, 177), Texel(23, 23));
    EXPECT_EQ(screen.At(178, 177), Nothing);
    EXPECT_EQ(screen.At(173, 100), Texel(9, 0)) << "The last of five tiles is cut at its end";
    EXPECT_EQ(screen.At(174, 100), Texel(20, 0));
    EXPECT_EQ(screen.At(100, 173), Texel(0, 19)) << "One tile fills the whole edge";
    EXPECT_EQ(screen.At(140, 173), Texel(12, 19));
}

TEST_F(PolyWindow, TooSmallForItsBordersItKeepsTheirOuterEdges) {
    m_window.SetSize({5, 5});
    const Pixels screen = Draw();
    EXPECT_EQ(screen.At(101, 101), Texel(1, 1));
    EXPECT_EQ(screen.At(102, 102), Texel(21, 21));
    EXPECT_EQ(screen.At(104, 104), Texel(23, 23));
    EXPECT_EQ(screen.At(105, 104), Nothing);
}

TEST_F(PolyWindow, ScalesAboutItsOriginAndStaysInsideItsInsetsAndTheClip) {
    m_window.SetSize({80, 40});
    m_window.SetInsets({10, 0, 10, 0});
    m_window.SetOrigin(40.9f, 20);
    m_window.SetScale(2, 2);
    const SGsRectF rect = m_window.GetScreenRect();
    EXPECT_EQ(rect.left, 20);
    EXPECT_EQ(rect.top, 60);
    EXPECT_EQ(rect.right, 180);
    EXPECT_EQ(rect.bottom, 140);
    const Pixels screen = Draw(RECT{0, 0, 800, 100});
    EXPECT_EQ(screen.At(39, 60), Nothing);
    EXPECT_EQ(screen.At(40, 60), Texel(0, 0));
    EXPECT_EQ(screen.At(159, 60), Texel(23, 0));
    EXPECT_EQ(screen.At(40, 99), Texel(0, 11));
    EXPECT_EQ(screen.At(40, 100), Nothing) << "Clipped";
}

TEST_F(PolyWindow, ACellShowsAnotherLook) {
    EXPECT_EQ(m_window.SetCell(0), E_INVALIDARG);
    SPolyWindowSkin skin = TestSkin(*m_texture);
    const std::array<POINT, 2> cells{{{0, 0}, {24, 30}}};
    skin.cells = cells;
    ASSERT_EQ(m_window.SetSkin(skin), S_OK);
    m_window.SetSize({24, 24});
    EXPECT_EQ(m_window.SetCell(2), E_INVALIDARG);
    EXPECT_EQ(Draw().At(105, 105), Texel(5, 5));
    EXPECT_EQ(m_window.SetCell(1), S_OK);
    EXPECT_EQ(Draw().At(105, 105), Texel(29, 35));
}

TEST_F(PolyWindow, BelowItLiesTheMask) {
    CSTexture mapImage;
    std::unique_ptr<CVTexture> map;
    PaintTexture(mapImage, 1024, [](std::uint32_t x, std::uint32_t y) { return Texel(x / 4, y / 4); });
    ASSERT_EQ(TheGraphics.CreateVTextureFromImage(map, mapImage), S_OK);
    m_window.SetSize({24, 24});
    m_window.SetAlpha(0);
    EXPECT_EQ(m_window.SetMask(map.get()), E_INVALIDARG);
    ASSERT_EQ(m_window.SetMask(map.get(), RECT{0, 0, 400, 300}), S_OK);
    EXPECT_EQ(Draw().At(112, 104), Texel(56 / 4, 52 / 4));
    ASSERT_EQ(m_window.SetMask(map.get(), RECT{0, 0, 400, 300}, 0), S_OK);
    EXPECT_EQ(Draw().At(112, 104), Nothing) << "A new opacity is seen at once";
}

TEST_F(PolyWindow, RefusesWhatItCannotDraw) {
    const std::pair<const char*, void (*)(SPolyWindowSkin&)> faults[] = {
        {"no texture", [](SPolyWindowSkin& skin) { skin.texture = nullptr; }},
        {"negative border", [](SPolyWindowSkin& skin) { skin.borders.right = -1; }},
        {"negative place", [](SPolyWindowSkin& skin) { skin.parts[8].y = -1; }},
        {"sizes too large to add", [](SPolyWindowSkin& skin) { skin.borders.left = skin.centre.cx = 0x7FFFFFFF; }},
        {"largest below least", [](SPolyWindowSkin& skin) { skin.minSize.cx = 800, skin.maxSize.cx = 700; }},
    };
    for (const auto& [fault, spoil] : faults) {
        SPolyWindowSkin skin = TestSkin(*m_texture);
        spoil(skin);
        EXPECT_EQ(m_window.SetSkin(skin), E_INVALIDARG) << fault;
    }
    m_window.SetSize({24, 24});
    EXPECT_EQ(Draw().At(100, 100), Texel(0, 0)) << "The old skin stays";
    EXPECT_EQ(m_window.SetBlend(GsBlendCount), E_INVALIDARG);
    m_window.FreeBuffers();
    EXPECT_EQ(m_window.Draw(TheGraphics), E_NOT_INITIALISED);
}

TEST(PolyWindowSkin, LimitsTheSize) {
    const CSTexture texture;
    SPolyWindowSkin skin = TestSkin(texture);
    skin.minSize = {900, SPolyWindowSkin::Automatic.cy};
    CPolyWindow window;
    ASSERT_EQ(window.SetSkin(skin), S_OK);
    EXPECT_EQ(window.GetSize(), (SIZE{900, 24}));
    window.SetSize({1000, 1000});
    EXPECT_EQ(window.GetSize(), (SIZE{900, 600}));
}
