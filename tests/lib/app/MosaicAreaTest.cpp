#include "app/MosaicArea.h"

#include <gtest/gtest.h>

#include <functional>
#include <numbers>

#include "MosaicWriter.h"
#include "TestFiles.h"
#include "app/MosaicAreaEs.h"

namespace {

using Type = MosaicShape::Type;
const std::vector<MosaicShape> Shapes{{Type::Centred, 10, 20, 3, 4}, {Type::Cornered, -1, 0, 5, 6}};

std::vector<std::byte> BlockOf(const MosaicShape& shape) {
    return MakeMosaicBlock({&shape, 1});
}

}  // namespace

TEST(MosaicArea, ReadsWhatTheFormatSays) {
    const std::vector<std::byte> golden = FromHex(
        "4D 4F 5A 30 01 00 00 00  00 11 00 00 00 69 EC  16 A5 "
        "0A 00 00 00 14 00 00 00 03 00 00 00 04 00 00 00");
    EXPECT_EQ(ToHex(MakeMosaicBlock({Shapes.data(), 1})), ToHex(golden));

    std::vector<MosaicShape> read;
    EXPECT_EQ(ReadMosaicArea(MakeMosaicBlock(Shapes), read), S_OK);
    EXPECT_EQ(read, Shapes);
    EXPECT_EQ(ReadMosaicArea(MakeMosaicBlock({}), read), S_OK);
    EXPECT_TRUE(read.empty());
}

TEST(MosaicArea, RefusesDamagedBlocks) {
    std::vector<std::vector<std::byte>> damaged{
        {}, BlockOf({Type::Centred, 0, 0, 0, 1}), BlockOf({static_cast<Type>(2), 0, 0, 1, 1})};
    const std::vector<std::byte> good = MakeMosaicBlock(Shapes);
    for (std::size_t i = 0; i < good.size(); ++i) {
        damaged.push_back(good);
        damaged.back()[i] ^= std::byte{0x10};
        damaged.emplace_back(good.begin(), good.begin() + static_cast<std::ptrdiff_t>(i));
    }
    for (const std::vector<std::byte>& block : damaged) {
        std::vector<MosaicShape> read = Shapes;
        EXPECT_EQ(ReadMosaicArea(block, read), E_FILE_CORRUPT);
        EXPECT_TRUE(read.empty());
    }
}

TEST(MosaicAreaEs, DropsWhatLiesOutside) {
    CEsMosaicArea screen(10, 800, 600);
    screen.AddRect({Type::Cornered, 800, 0, 10, 10});
    screen.AddRect({Type::Cornered, 801, 0, 10, 10});
    screen.AddRect({Type::Centred, -5, 10, 5, 5});
    EXPECT_EQ(screen.GetShapes().size(), 1u);

    CEsMosaicArea clipped(10, 800, 600);
    clipped.Append(Shapes, RECT{7, 0, 100, 100});
    ASSERT_EQ(clipped.GetShapes().size(), 1u);
    EXPECT_EQ(clipped.GetShapes()[0], Shapes[0]);
    clipped.Assign(clipped);
    EXPECT_EQ(clipped.GetShapes().size(), 1u);
}

TEST(MosaicAreaEs, FollowsAPictureThatIsMovedAndTurned) {
    CEsMosaicArea picture(10, 1024, 1024), screen(10, 800, 600);
    picture.Append(Shapes);
    screen.AddOffsetRects(picture, std::nullopt, {100, 200});
    ASSERT_EQ(screen.GetShapes().size(), 1u);
    EXPECT_EQ(screen.GetShapes()[0], (MosaicShape{Type::Centred, 110, 220, 3, 4}));

    screen.Clear();
    const float quarter = std::numbers::pi_v<float> / 2;
    screen.AddRotatedRect(picture, std::nullopt, {100, 200},
                          {.centreX = 10, .centreY = 10, .scaleX = 2, .scaleY = 3, .angle = quarter});
    ASSERT_EQ(screen.GetShapes().size(), 1u);
    EXPECT_EQ(screen.GetShapes()[0], (MosaicShape{Type::Centred, 80, 210, 9, 12, quarter}));
}
