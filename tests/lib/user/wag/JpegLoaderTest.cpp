#include "user/wag/JpegLoader.h"

#include <gtest/gtest.h>

#include "MemoryImageSource.h"
#include "PictureWriter.h"

namespace {

constexpr std::uint32_t Edge = 16;

struct Argb {
    std::array<std::uint32_t, Edge * Edge> pixels{};

    SImageTarget Target() {
        return {.base = reinterpret_cast<std::byte*>(pixels.data()),
                .pitch = Edge * 4,
                .bytesPerPixel = 4,
                .redMask = 0xFF0000,
                .greenMask = 0xFF00,
                .blueMask = 0xFF,
                .alphaMask = 0xFF000000};
    }
};

Picture Plain(D3DCOLOR color) {
    return {Edge, Edge, [color](int, int) { return color; }};
}

}  // namespace

TEST(JpegLoader, DecodesColorAndGrey) {
    Argb picture;
    MemoryImageSource grey(EncodeJpeg(Plain({0xFF808080}), true));
    CJpegLoader loader;
    ASSERT_EQ(loader.Init(&grey), ImageResult::Ok);
    ASSERT_EQ(loader.ReadHeader(), ImageResult::Ok);
    EXPECT_EQ(loader.GetWidth(), Edge);
    EXPECT_EQ(loader.GetColorSpace(), JpegColorSpace::Grey);
    ASSERT_EQ(loader.DecodeToSurface(std::array{picture.Target()}, {}), ImageResult::Ok);
    EXPECT_EQ(picture.pixels[0], 0xFF808080);

    // Only the alpha bits, and 16-bit pixels that keep the top bits of each channel.
    picture.pixels.fill(0x00112233);
    SImageTarget alpha = picture.Target();
    alpha.redMask = alpha.greenMask = alpha.blueMask = 0;
    alpha.channelSource = 0;
    std::array<std::uint16_t, Edge * Edge> words{};
    const SImageTarget small{.base = reinterpret_cast<std::byte*>(words.data()),
                             .pitch = Edge * 2,
                             .bytesPerPixel = 2,
                             .redMask = 0xF800,
                             .greenMask = 0x07E0,
                             .blueMask = 0x001F};
    ASSERT_EQ(loader.DecodeToSurface(std::array{alpha, small}, {}), ImageResult::Ok);
    EXPECT_EQ(picture.pixels.back(), 0x80112233);
    EXPECT_EQ(words.back(), 0x8410);

    MemoryImageSource color(EncodeJpeg(Plain({0xFFFF0000})));
    loader.Init(&color);
    ASSERT_EQ(loader.DecodeToSurface(std::array{picture.Target()}, {}), ImageResult::Ok);
    EXPECT_GE(D3DCOLOR{picture.pixels.back()}.Red(), 250);
    EXPECT_LE(D3DCOLOR{picture.pixels.back()}.Blue(), 5);
}

TEST(JpegLoader, ShowsACutStreamAsFarAsItGoes) {
    Argb picture;
    std::vector<std::byte> file = EncodeJpeg(Plain({0xFF808080}), true);
    file.resize(file.size() - 4);
    MemoryImageSource cut(file);
    CJpegLoader loader;
    loader.Init(&cut);
    EXPECT_EQ(loader.DecodeToSurface(std::array{picture.Target()}, {}), ImageResult::Ok);

    MemoryImageSource empty({});
    loader.Init(&empty);
    EXPECT_EQ(loader.DecodeToSurface(std::array{picture.Target()}, {}), ImageResult::JpegError);
    EXPECT_EQ(loader.ReadHeader(), ImageResult::JpegError);
}

TEST(JpegLoader, RefusesBadTargetsAndStopsWhenAsked) {
    Argb picture;
    MemoryImageSource source(EncodeJpeg(Plain({0xFF808080})));
    CJpegLoader loader;
    EXPECT_EQ(loader.Init(nullptr), ImageResult::BadArgument);
    EXPECT_EQ(loader.ReadHeader(), ImageResult::NotInitialised);
    loader.Init(&source);
    SImageTarget target = picture.Target();
    EXPECT_EQ(loader.DecodeToSurface(std::array{target}, [] { return true; }), ImageResult::Cancelled);
    EXPECT_EQ(picture.pixels, Argb{}.pixels);
    target.format = ImageFormat::PaletteColors;
    EXPECT_EQ(loader.DecodeToSurface(std::array{target}, {}), ImageResult::BadValue);
    target = picture.Target();
    target.bytesPerPixel = 5;
    EXPECT_EQ(loader.DecodeToSurface(std::array{target}, {}), ImageResult::BadValue);
}
