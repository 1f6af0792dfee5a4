#include "directgraphics/PixelFormat.h"

#include <gtest/gtest.h>

#include <cstring>

TEST(PixelFormat, KnowsTheFormatsOfTheSystem) {
    EXPECT_FALSE(GetFormatPixelInfo(D3DFMT_A1R5G5B5));
    EXPECT_EQ(GetFormatPixelInfo(D3DFMT_UNKNOWN)->bytesPerPixel, 0u);
    EXPECT_EQ(GetFormatPixelInfo(D3DFMT_D16)->bytesPerPixel, 2u);
}

TEST(PixelFormat, PacksColours) {
    EXPECT_EQ(GsConvertColorRgb(D3DFMT_R5G6B5, White, 255), 0xFFFFu);
    EXPECT_EQ(GsConvertColorRgb(D3DFMT_X8R8G8B8, {0x0000FF}, 255), 0x00FF0000u);
    EXPECT_EQ(GsConvertColorRgb(D3DFMT_A4R4G4B4, {0x336699}, 0x80), 0x8963u);
    EXPECT_EQ(GsConvertColorFromArgb(D3DFMT_A8R8G8B8, {0x12345678}), 0x12345678u);
    EXPECT_EQ(GsConvertColorFromArgb(D3DFMT_A1R5G5B5, {0x12345678}), 0u);
}

TEST(PixelFormat, ConvertsPixelsRoundingDown) {
    struct Case {
        D3DFORMAT from;
        std::uint32_t pixel;
        D3DFORMAT to;
        std::uint32_t expected;
    };
    const Case cases[] = {
        {D3DFMT_R5G6B5, 0xF800, D3DFMT_A8R8G8B8, 0xFFFF0000},
        {D3DFMT_R5G6B5, 0x8410, D3DFMT_A8R8G8B8, 0xFF838183},
        {D3DFMT_X1R5G5B5, 0x7C1F, D3DFMT_R5G6B5, 0xF81F},
        {D3DFMT_A4R4G4B4, 0x8963, D3DFMT_A8R8G8B8, 0x88996633},
        {D3DFMT_A8R8G8B8, 0x80123456, D3DFMT_X8R8G8B8, 0x00123456},
        {D3DFMT_X8R8G8B8, 0x00123456, D3DFMT_A8R8G8B8, 0xFF123456},
        {D3DFMT_A8R8G8B8, 0x7FFF8008, D3DFMT_A4R4G4B4, 0x7F80},
        {D3DFMT_X8R8G8B8, 0x00FF8008, D3DFMT_A4R4G4B4, 0xFF80},
    };
    for (const Case& row : cases) {
        // Two rows of two pixels with a gap behind each; the gaps must stay as they are.
        const std::uint32_t size = GetFormatPixelInfo(row.from)->bytesPerPixel;
        std::byte source[2][12] = {};
        for (auto& line : source) {
            std::memcpy(line, &row.pixel, size);
            std::memcpy(line + size, &row.pixel, size);
        }
        std::byte destination[2][16];
        std::memset(destination, 0x5A, sizeof destination);
        ASSERT_TRUE(GsCopyPixelRows(destination[0], 16, row.to, source[0], 12, row.from, 2, 2));

        const std::uint32_t toSize = GetFormatPixelInfo(row.to)->bytesPerPixel;
        std::uint32_t pixel = 0;
        std::memcpy(&pixel, destination[1] + toSize, toSize);
        EXPECT_EQ(pixel, row.expected) << row.from << " to " << row.to;
        EXPECT_EQ(destination[0][2 * toSize], std::byte{0x5A});
    }
}
