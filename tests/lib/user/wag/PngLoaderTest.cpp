#include "user/wag/PngLoader.h"

#include <gtest/gtest.h>
#include <png.h>

#include "MemoryImageSource.h"
#include "PictureWriter.h"
#include "TestFiles.h"

namespace {

/// A PNG of any kind from rows as the format stores them.
struct RawPng {
    png_uint_32 width = 2;
    int bitDepth = 8;
    int colorType = PNG_COLOR_TYPE_RGB;
    std::vector<std::uint8_t> row;
    int interlace = PNG_INTERLACE_NONE;

    std::vector<std::byte> Encode() const {
        std::vector<std::byte> file;
        png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
        png_infop info = png_create_info_struct(png);
        png_set_write_fn(
            png, &file,
            [](png_structp writer, png_bytep bytes, std::size_t count) {
                auto& out = *static_cast<std::vector<std::byte>*>(png_get_io_ptr(writer));
                const auto* first = reinterpret_cast<const std::byte*>(bytes);
                out.insert(out.end(), first, first + count);
            },
            nullptr);
        png_set_IHDR(png, info, width, 1, bitDepth, colorType, interlace, PNG_COMPRESSION_TYPE_DEFAULT,
                     PNG_FILTER_TYPE_DEFAULT);
        const png_color colors[] = {{1, 2, 3}, {0x10, 0x20, 0x30}};
        if (colorType == PNG_COLOR_TYPE_PALETTE) {
            png_set_PLTE(png, info, colors, 2);
            png_set_check_for_invalid_index(png, 0);  // newer versions refuse to write one
        }
        png_write_info(png, info);
        for (int pass = png_set_interlace_handling(png); pass > 0; --pass) {
            png_write_row(png, row.data());
        }
        png_write_end(png, info);
        png_destroy_write_struct(&png, &info);
        return file;
    }
};

SImageTarget ArgbTarget(std::span<std::uint32_t> pixels) {
    return {.base = reinterpret_cast<std::byte*>(pixels.data()),
            .pitch = static_cast<std::int32_t>(pixels.size_bytes()),
            .bytesPerPixel = 4,
            .redMask = 0xFF0000,
            .greenMask = 0xFF00,
            .blueMask = 0xFF,
            .alphaMask = 0xFF000000};
}

}  // namespace

TEST(PngLoader, DecodesEveryKindToEightBits) {
    struct Case {
        const char* name;
        RawPng png;
        std::array<std::uint32_t, 2> pixels;
    };
    const Case cases[] = {
        {"grey, 1 bit", {.bitDepth = 1, .colorType = PNG_COLOR_TYPE_GRAY, .row = {0x40}}, {0xFF000000, 0xFFFFFFFF}},
        {"palette, 4 bits, last index beyond the colours",
         {.bitDepth = 4, .colorType = PNG_COLOR_TYPE_PALETTE, .row = {0x1F}},
         {0xFF102030, 0xFF000000}},
        {"grey and alpha", {.colorType = PNG_COLOR_TYPE_GRAY_ALPHA, .row = {7, 8, 9, 10}}, {0x08070707, 0x0A090909}},
        {"RGB", {.row = {1, 2, 3, 4, 5, 6}}, {0xFF010203, 0xFF040506}},
        {"RGBA, 16 bits",
         {.bitDepth = 16, .colorType = PNG_COLOR_TYPE_RGBA, .row = {1, 9, 2, 9, 3, 9, 4, 9, 5, 9, 6, 9, 7, 9, 8, 9}},
         {0x04010203, 0x08050607}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        MemoryImageSource source(test.png.Encode());
        CPngLoader loader;
        ASSERT_EQ(loader.Init(&source), ImageResult::Ok);
        std::array<std::uint32_t, 2> pixels{};
        ASSERT_EQ(loader.DecodeToSurface(std::array{ArgbTarget(pixels)}, {}), ImageResult::Ok);
        EXPECT_EQ(pixels, test.pixels);
        EXPECT_EQ(loader.GetBitDepth(), static_cast<std::uint32_t>(test.png.bitDepth));

        std::vector<std::uint32_t> single;
        ASSERT_EQ(loader.Decode([&](const SImagePixel& pixel) {
            single.push_back(D3DCOLOR::Argb(pixel.alpha, pixel.red, pixel.green, pixel.blue).value);
        }),
                  ImageResult::Ok);
        EXPECT_TRUE(std::equal(single.begin(), single.end(), test.pixels.begin(), test.pixels.end()));
    }
}

TEST(PngLoader, FillsSeveralTargetsInOnePass) {
    MemoryImageSource source(RawPng{.colorType = PNG_COLOR_TYPE_PALETTE, .row = {1, 0}}.Encode());
    CPngLoader loader;
    loader.Init(&source);
    std::array<std::uint8_t, 2> indexes{};
    std::array<std::uint32_t, 2> colors{};
    std::array<std::uint32_t, 2> alphaOnly{0x11223344, 0x55667788};
    SImageTarget indexTarget{.base = reinterpret_cast<std::byte*>(indexes.data()),
                             .pitch = 2,
                             .format = ImageFormat::PaletteIndexes,
                             .bytesPerPixel = 1};
    SImageTarget colorTarget = ArgbTarget(colors);
    colorTarget.format = ImageFormat::PaletteColors;
    SImageTarget alphaTarget = ArgbTarget(alphaOnly);
    alphaTarget.redMask = alphaTarget.greenMask = alphaTarget.blueMask = 0;
    alphaTarget.channelSource = 4;  // modulo the three components: green

    ASSERT_EQ(loader.DecodeToSurface(std::array{indexTarget, colorTarget, alphaTarget}, {}), ImageResult::Ok);
    EXPECT_EQ(indexes, (std::array<std::uint8_t, 2>{1, 0}));
    EXPECT_EQ(colors, (std::array<std::uint32_t, 2>{0xFF010203, 0xFF102030}));
    EXPECT_EQ(alphaOnly, (std::array<std::uint32_t, 2>{0x20223344, 0x02667788}));
}

TEST(PngLoader, RefusesWhatItCantDecode) {
    const std::vector<std::byte> sound = RawPng{.row = {1, 2, 3, 4, 5, 6}}.Encode();
    const auto changed = [&sound](std::size_t at) {
        std::vector<std::byte> file = sound;
        file[at] ^= std::byte{0x40};
        return file;
    };
    const std::size_t dataStart = 8 + 25 + 8;
    struct Case {
        const char* name;
        std::vector<std::byte> file;
        ImageResult result;
    };
    const Case cases[] = {
        {"interlaced", RawPng{.row = {1, 2, 3, 4, 5, 6}, .interlace = PNG_INTERLACE_ADAM7}.Encode(),
         ImageResult::UnsupportedKind},
        {"no PNG", changed(1), ImageResult::Damaged},
        {"header CRC", changed(20), ImageResult::Damaged},
        {"compressed data", changed(dataStart + 2), ImageResult::Damaged},
        {"cut", {sound.begin(), sound.begin() + 45}, ImageResult::ReadFailed},
        {"empty", {}, ImageResult::ReadFailed},
    };
    std::array<std::uint32_t, 2> pixels{};
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        MemoryImageSource source(test.file);
        CPngLoader loader;
        loader.Init(&source);
        EXPECT_EQ(loader.DecodeToSurface(std::array{ArgbTarget(pixels)}, {}), test.result);
    }

    MemoryImageSource source(sound);
    CPngLoader loader;
    EXPECT_EQ(loader.ReadHeader(), ImageResult::NotInitialised);
    loader.Init(&source);
    SImageTarget target = ArgbTarget(pixels);
    EXPECT_EQ(loader.DecodeToSurface({}, {}), ImageResult::BadArgument);
    EXPECT_EQ(loader.DecodeToSurface(std::array{target}, [] { return true; }), ImageResult::Cancelled);
    target.format = ImageFormat::PaletteIndexes;
    EXPECT_EQ(loader.DecodeToSurface(std::array{target}, {}), ImageResult::BadValue);
    target.bytesPerPixel = 1;
    EXPECT_EQ(loader.DecodeToSurface(std::array{target}, {}), ImageResult::NoPalette);
    target.size = 64;
    EXPECT_EQ(loader.DecodeToSurface(std::array{target}, {}), ImageResult::BadRecordSize);
}
