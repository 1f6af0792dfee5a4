#include <cstring>

#include "directgraphics/Texture.h"

#include "TestGraphics.h"
#include "directgraphics/GsCopy.h"
#include "directgraphics/LockedPixels.h"

namespace {

using TextureTest = GraphicsFixture;

D3DCOLOR Grey(std::uint32_t x, std::uint32_t y) {
    return D3DCOLOR::Argb(255, static_cast<std::uint8_t>(x), static_cast<std::uint8_t>(x),
                          static_cast<std::uint8_t>(y));
}

}  // namespace

TEST_F(TextureTest, LinksOnlyWhatFits) {
    CSTexture image, other, wrong;
    PaintTexture(image, 64, Grey);
    ASSERT_EQ(other.CreateSystemMemory(TheGraphics, 64, D3DFMT_A8R8G8B8), S_OK);
    ASSERT_EQ(wrong.CreateSystemMemory(TheGraphics, 64, D3DFMT_A4R4G4B4), S_OK);
    EXPECT_EQ(image.GetMemorySize(), 64u * 64 * 4);

    std::unique_ptr<CVTexture> first, second;
    ASSERT_EQ(TheGraphics.CreateVTextureFromImage(first, image), S_OK);
    ASSERT_EQ(TheGraphics.CreateVTextureFromImage(second, image), S_OK);
    EXPECT_EQ(first->SetSource(&wrong), E_INVALID_DATA);
    EXPECT_EQ(first->SetSource(nullptr), E_INVALIDARG);
    EXPECT_EQ(first->GetSource(), &image);

    EXPECT_EQ(first->SetSource(&other), S_OK);
    EXPECT_EQ(image.GetLinkedVTexture(0), second.get());
    EXPECT_EQ(image.UnlinkVTexture(*first), E_NOT_FOUND);
    image.Release();
    EXPECT_EQ(second->GetSource(), nullptr);
    EXPECT_EQ(second->Update(), S_FALSE);
}

TEST_F(TextureTest, UpdatesWhatChangedAndNothingWhileLocked) {
    CSTexture image;
    PaintTexture(image, 64, Grey);
    std::unique_ptr<CVTexture> texture;
    ASSERT_EQ(TheGraphics.CreateVTextureFromImage(texture, image), S_OK);
    EXPECT_EQ(ReadPixels(*texture).At(40, 50), Grey(40, 50));
    {
        const RECT corner{0, 0, 2, 2};
        const LockedPixels pixels(image, &corner);
        std::memset(pixels.Bits(), 0xFF, 8);
        EXPECT_EQ(texture->Update(), S_FALSE);
    }
    EXPECT_EQ(ReadPixels(*texture).At(1, 0), Grey(1, 0));
    EXPECT_EQ(texture->Update(), S_OK);
    EXPECT_EQ(ReadPixels(*texture).At(1, 0), D3DCOLOR{0xFFFFFFFF});
    EXPECT_EQ(ReadPixels(*texture).At(1, 1), Grey(1, 1));
}

TEST_F(TextureTest, CopiesBetweenPicturesOfAnyFormat) {
    CSTexture image, small;
    PaintTexture(image, 64, Grey);
    ASSERT_EQ(small.CreateSystemMemory(TheGraphics, 64, D3DFMT_A4R4G4B4), S_OK);
    ASSERT_EQ(GsFillTextureRect(small, Black, 0, RECT{-10, -10, 5000, 5000}), S_OK);
    ASSERT_EQ(GsCopyFromTextureLevel(small, 3, 4, image, RECT{16, 32, 20, 36}), S_OK);
    const Pixels copied = ReadPixels(small);
    EXPECT_EQ(copied.At(3, 4), D3DCOLOR{0xFF111122});
    EXPECT_EQ(copied.At(7, 4), D3DCOLOR{0});

    EXPECT_EQ(GsCopyFromTextureLevel(small, 0, 0, image, RECT{16, 32, 16, 36}), E_INVALIDARG);
    EXPECT_TRUE(Failed(GsCopyFromTextureLevel(small, 62, 0, image, RECT{0, 0, 4, 4}))) << "Leaves the picture";
    EXPECT_EQ(GsFillTextureRect(small, White, 255, RECT{100, 100, 200, 200}), S_OK);
    EXPECT_EQ(GsFillTextureRect(CSTexture(), White, 255), E_INVALIDARG);
}

TEST_F(TextureTest, FillsAndCapturesSurfaces) {
    CSSurface surface;
    ASSERT_EQ(surface.CreateSystemMemory(TheGraphics, 400, 300, D3DFMT_A8R8G8B8), S_OK);
    ASSERT_EQ(surface.FillRGB({0x0000FF}, 0x80), S_OK);
    EXPECT_EQ(ReadPixels(surface.GetSurface()).At(399, 299), D3DCOLOR{0x80FF0000});

    std::unique_ptr<CVSurface> video;
    ASSERT_EQ(TheGraphics.CreateVSurface(video, 100, 50, BackBufferFormat, true, false), S_OK);
    ASSERT_EQ(video->FillRGB({0x0000FF}, 255), S_OK);
    EXPECT_EQ(ReadPixels(video->GetSurface()).At(99, 49), D3DCOLOR{0xFFFF0000});
    ASSERT_EQ(TheGraphics.ChangeDisplayMode(DisplayMode::Window, true), S_OK);
    EXPECT_EQ(ReadPixels(video->GetSurface()).At(99, 49).Red(), 0);

    BeginOn({0x00FF00});
    EndAndRead();
    CSTexture capture;
    ASSERT_EQ(capture.CreateSystemMemory(TheGraphics, 1024), S_OK);
    ASSERT_EQ(GsCopyFromBackBuffer(capture, 10, 10, TheGraphics, RECT{0, 0, 800, 600}), S_OK);
    EXPECT_EQ(ReadPixels(capture).At(809, 609), D3DCOLOR{0xFF00FF00});
    std::unique_ptr<CVTexture> target;
    ASSERT_EQ(TheGraphics.CreateVTexture(target, 1024, 1, BackBufferFormat, true), S_OK);
    ASSERT_EQ(TheGraphics.CaptureBackBufferToTexture(*target), S_OK);
    EXPECT_EQ(ReadPixels(*target).At(799, 599), D3DCOLOR{0xFF00FF00});
}
