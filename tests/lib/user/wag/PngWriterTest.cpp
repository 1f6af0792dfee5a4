#include "user/wag/PngWriter.h"

#include <gtest/gtest.h>

TEST(PngWriter, AsksForPixelsRowByRowAndReportsAFailedWrite) {
    std::size_t room = 0;
    CPngWriter writer;
    EXPECT_EQ(writer.Write(
                  {0, 0, 2, 2}, [](SImageWritePixel&) {}, PngColorType::Rgb),
              ImageResult::NotInitialised);
    writer.Init([&room](std::span<const std::byte> bytes) {
        if (bytes.size() > room) {
            return ImageResult::Failed;
        }
        room -= bytes.size();
        return ImageResult::Ok;
    });

    std::vector<POINT> asked;
    const auto pixelAt = [&asked](SImageWritePixel& pixel) {
        asked.push_back({pixel.left + static_cast<int>(pixel.x), pixel.top + static_cast<int>(pixel.y)});
    };
    room = 10000;
    EXPECT_EQ(writer.Write({5, 7, 7, 9}, pixelAt, PngColorType::Rgba), ImageResult::Ok);
    EXPECT_EQ(asked, (std::vector<POINT>{{5, 7}, {6, 7}, {5, 8}, {6, 8}}));

    // The disk may be full at any block.
    const std::size_t size = 10000 - room;
    for (const std::size_t enough : {std::size_t{0}, std::size_t{20}, size - 1}) {
        room = enough;
        EXPECT_EQ(writer.Write({5, 7, 7, 9}, pixelAt, PngColorType::Rgba), ImageResult::WriteFailed) << enough;
    }
    EXPECT_EQ(writer.Write({5, 7, 5, 9}, pixelAt, PngColorType::Rgba), ImageResult::EmptyArea);
    EXPECT_EQ(writer.Write({5, 7, 7, 9}, pixelAt, PngColorType::Palette), ImageResult::UnsupportedKind);
}
