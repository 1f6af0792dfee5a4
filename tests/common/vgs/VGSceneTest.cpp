// What scenes look like when they are drawn.
#include "VGScene.h"

#include <bit>
#include <cmath>

#include "BloomTexture.h"
#include "SceneTest.h"
#include "direct3d/Direct3DX.h"

namespace {

/// A square in the middle that faces the camera, 300 pixels to each side.
const std::string Square = "mesh square\n box paint size 40 40 0 color 255 128 64\nobject square\n";

testing::AssertionResult IsClose(D3DCOLOR color, COLORREF expected, int tolerance = 2) {
    const auto differs = [tolerance](int a, int b) { return std::abs(a - b) > tolerance; };
    if (differs(color.Red(), expected.Red()) || differs(color.Green(), expected.Green()) ||
        differs(color.Blue(), expected.Blue())) {
        return testing::AssertionFailure()
               << testing::PrintToString(color) << " is not " << testing::PrintToString(D3DCOLOR::From(expected, 255));
    }
    return testing::AssertionSuccess();
}

/// The first and the last column of the row that aren't black.
std::pair<int, int> Extent(const Pixels& pixels, int row) {
    std::pair<int, int> extent{-1, -1};
    for (int x = 0; x < static_cast<int>(pixels.width); ++x) {
        if ((pixels.At(x, row).value & 0xFFFFFF) != 0) {
            extent = {extent.first < 0 ? x : extent.first, x};
        }
    }
    return extent;
}

class VGScene : public SceneFixture {
protected:
    Pixels DrawText(const std::string& text,
                    std::initializer_list<std::pair<const char16_t*, D3DCOLOR>> pictures = {}) {
        CVGSSVScene scene;
        EXPECT_EQ(scene.Load(u"", Put(text, pictures), true), S_OK);
        EXPECT_EQ(scene.CreateTextures(), S_OK);
        return Draw(scene);
    }
};

}  // namespace

TEST_F(VGScene, PutsTexturesAndColorsTogether) {
    struct Case {
        const char* looks;
        COLORREF expected;
    };
    const Case cases[] = {
        {"", COLORREF::Rgb(200, 50, 13)},
        {"transparent", COLORREF::Rgb(120, 65, 66)},
        {"transparent alpha 129", COLORREF::Rgb(40, 80, 120)},
        {"add", COLORREF::Rgb(140, 105, 126)},
        {"multiply", COLORREF::Rgb(31, 16, 6)},
        {"addcolor", COLORREF::Rgb(168, 144, 152)},
        {"multiplycolor", COLORREF::Rgb(40, 40, 30)},
        {"second b.png", COLORREF::Rgb(100, 200, 50)},
        {"second b.png blend2", COLORREF::Rgb(175, 88, 22)},
        {"second b.png add2", COLORREF::Rgb(255, 250, 63)},
        {"second b.png multiply2", COLORREF::Rgb(78, 39, 2)},
        {"second b.png addcolor2", COLORREF::Rgb(255, 178, 76)},
        {"second b.png multiplycolor2", COLORREF::Rgb(200, 25, 3)},
        {"second b.png transparent", COLORREF::Rgb(70, 140, 85)},  // The first texture's alpha counts.
        {"wire", COLORREF::Rgb(40, 80, 120)},
    };
    for (const auto& [looks, expected] : cases) {
        const Pixels picture =
            DrawText("background ground color 40 80 120\nmaterial paint picture a.png unlit " + std::string(looks) +
                         "\n" + Square,
                     {{u"a.png", D3DCOLOR::Argb(128, 200, 100, 50)}, {u"b.png", D3DCOLOR::Argb(64, 100, 200, 50)}});
        EXPECT_TRUE(IsClose(picture.At(390, 340), expected)) << looks;
        EXPECT_TRUE(IsClose(picture.At(20, 20), COLORREF::Rgb(40, 80, 120))) << looks;
    }
}

TEST_F(VGScene, IsLitByVertexColorsAndMaterials) {
    struct Case {
        const char* light;
        COLORREF expected;
    };
    const Case cases[] = {
        {"", COLORREF::Rgb(255, 128, 64)},  // Without a light colours are plain.
        {"light sun direction 0 0 1 diffuse 128 128 128 ambient 0 0 0", COLORREF::Rgb(138, 74, 42)},
        {"light sun direction 0 0 -1 diffuse 128 128 128 ambient 51 51 51", COLORREF::Rgb(30, 30, 30)},
    };
    for (const auto& [light, expected] : cases) {
        const std::string material = "\nmaterial paint ambient 100 100 100 emissive 10 10 10\n";
        EXPECT_TRUE(IsClose(DrawText(light + material + Square).At(400, 300), expected)) << light;
    }
    // Normals grow with what they stand on: a scaled object is lit more weakly the larger it is.
    const std::string scaled =
        "light sun direction 0 0 1 diffuse 128 128 128 ambient 0 0 0\nmaterial paint emissive "
        "0 0 0\nmesh square\n box paint size 40 40 0\nobject square scale 2 2 2\n";
    EXPECT_TRUE(IsClose(DrawText(scaled).At(400, 300), COLORREF::Rgb(64, 64, 64)));
}

TEST_F(VGScene, HidesDistantThingsInFog) {
    for (const auto& [depth, share] : {std::pair("0", 255), {"50", 128}, {"110", 0}}) {
        const std::string text =
            "fog haze start 100 end 200 color 0 0 255\nmaterial paint unlit\nmesh square\n box "
            "paint size 40 40 0 color 255 0 0\nobject square at 0 0 ";
        EXPECT_TRUE(IsClose(DrawText(text + depth).At(400, 300),
                            COLORREF::Rgb(static_cast<std::uint8_t>(share), 0, static_cast<std::uint8_t>(255 - share))))
            << depth;
    }
}

TEST_F(VGScene, ShowsOneSideOfTriangles) {
    struct Case {
        const char* looks;
        const char* object;
        bool isSeen;
    };
    for (const auto& [looks, object, isSeen] : {Case{"", "", true},
                                                {"inside", "", false},
                                                {"inside", "twosided", true},
                                                {"inside twosided", "", true},
                                                {"", "hidden", false},
                                                {"hidden", "", false}}) {
        // One side alone: the upper one, turned to the camera.
        const Pixels picture =
            DrawText("material paint unlit " + std::string(looks) +
                     "\nmesh square\n plane paint size 40 0 40\nobject square turn -90 0 0 " + object + "\n");
        EXPECT_EQ(picture.At(400, 300) == D3DCOLOR::From(White, 255), isSeen) << looks << ", " << object;
    }
}

TEST_F(VGScene, RepeatsItselfOnBothSides) {
    CVGSSVScene scene;
    const std::string text = "material paint unlit\nmesh square\n box paint size 10 10 0\nobject square\n";
    ASSERT_EQ(scene.Load(u"", Put(text), true), S_OK);
    scene.SetRepeat(3, 1, 1);
    const std::pair<int, int> once = Extent(Draw(scene), 300);
    scene.UpdateMeshes();
    scene.SetRepeat(3, 1, 1);
    const std::pair<int, int> repeated = Extent(Draw(scene), 300);
    const int width = once.second - once.first + 1;
    EXPECT_NEAR(width, 75, 1);
    EXPECT_NEAR(repeated.first, once.first - 2 * width, 2);
    EXPECT_NEAR(repeated.second, once.second + 2 * width, 2);

    const D3DMATRIX parent = D3DXMatrixTranslation(10, 0, 0);
    EXPECT_NEAR(Extent(Draw(scene, Black, &parent), 300).first, repeated.first + width, 2);
}

TEST_F(VGScene, DrawsInTheOrderOfItsObjects) {
    const std::string text = R"(
material red unlit nodepth
material green unlit nodepth
material blue unlit nodepth
mesh b
 box red size 10 10 0 color 255 0 0
mesh a
 box green size 30 30 0 color 0 255 0
mesh c
 box blue size 20 20 0 color 0 0 255
object b order 5
object a order 1
object c order 5
)";
    EXPECT_EQ(DrawText(text).At(400, 300), D3DCOLOR::Argb(255, 0, 0, 255));
}

TEST_F(VGScene, ChoosesWhatIsInUse) {
    CVGSSVScene scene;
    ASSERT_EQ(scene.Load(u"", Put("light b\nlight a\ncamera eye\n"), true), S_OK);
    EXPECT_EQ(scene.GetLight(-1)->name, u"b");
    EXPECT_EQ(scene.GetLight(0)->name, u"a");
    EXPECT_EQ(scene.GetLight(2), nullptr);
    EXPECT_EQ(scene.SelectLight(7), S_OK);
    EXPECT_EQ(scene.GetLight(-1)->name, u"b");
    EXPECT_EQ(scene.SelectLight(0), S_OK);
    EXPECT_EQ(scene.GetLight(-1)->name, u"a");
    EXPECT_EQ(scene.SelectFog(0), S_FALSE);
    scene.GetLight(0)->flags = 0;
    EXPECT_EQ(scene.SelectLight(-1), S_FALSE);
}

TEST_F(VGScene, GlowsEvenlyAroundBrightThings) {
    const std::string text =
        "glow soft blur 4 power 255 shade 0\nmaterial paint unlit\nmesh square\n box paint size 10 "
        "10 0\nobject square\n";
    for (const std::uint32_t samples : {0u, 4u}) {
        CloseScreen();
        m_window = GameWindow::Create(u"Test", {0, 0});
        m_direct3d = Direct3DCreate9();
        SGraphicsSettings settings = TestGraphicsSettings(*m_window);
        settings.multiSampleType = static_cast<D3DMULTISAMPLE_TYPE>(samples);
        ASSERT_EQ(TheGraphics.Create(*m_direct3d, *m_window, settings), S_OK);
        for (CBloomTexture& texture : TheBloomTextures) {
            ASSERT_EQ(texture.Create(TheGraphics), S_OK);
        }
        CVGSSVScene scene;
        ASSERT_EQ(scene.Load(u"", Put(text), true), S_OK);
        const std::pair<int, int> plain = Extent(Draw(scene), 300);
        scene.SetBloomTarget(&TheBloomTextures[0], &TheBloomTextures[1]);
        const Pixels first = Draw(scene);
        const auto [left, right] = Extent(first, 300);
        EXPECT_LT(left, plain.first - 5) << samples;
        EXPECT_GT(right, plain.second + 5) << samples;
        EXPECT_GT(left, plain.first - 40) << samples;
        EXPECT_LT(right, plain.second + 40) << samples;
        EXPECT_TRUE(IsClose(first.At(10, 10), Black)) << samples;
        // It neither drifts nor piles up, and outlives a change of the screen mode.
        ASSERT_EQ(TheGraphics.ChangeDisplayMode(DisplayMode::FullScreen, false), S_OK);
        EXPECT_EQ(Draw(scene).colors, first.colors) << samples;
        for (CBloomTexture& texture : TheBloomTextures) {
            texture.Release();
        }
    }
}

TEST_F(VGScene, IsDrawnWithoutGlowWhenItsTexturesAreMissing) {
    CVGSSVScene scene;
    ASSERT_EQ(scene.Load(u"", Put("glow soft\n"), true), S_OK);
    const CBloomTexture missing;
    scene.SetBloomTarget(&missing, &missing);
    BeginOn(Black);
    EXPECT_EQ(scene.Render(true), S_OK);
    EndAndRead();
}

TEST_F(VGScene, FailedGlowLeavesTheScreenAsTarget) {
    CVGSSVScene scene;
    ASSERT_EQ(scene.Load(u"", Put("glow soft\n"), true), S_OK);
    /// Can't be drawn into.
    struct Plain : CVGSTexture {
        std::shared_ptr<IDirect3DTexture9> GetTexture() const override { return texture; }
        std::shared_ptr<IDirect3DTexture9> texture;
    } plain;
    ASSERT_EQ(TheGraphics.GetDevice()->CreateTexture(16, 16, 1, 0, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT, plain.texture),
              S_OK);
    scene.SetBloomTarget(&plain, &plain);
    BeginOn(Black);
    EXPECT_TRUE(Failed(scene.Render(true)));
    const Pixels screen = EndAndRead();
    EXPECT_EQ(screen.width, 800u);
}
