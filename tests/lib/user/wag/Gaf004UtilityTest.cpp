#include "user/wag/Gaf004Utility.h"

#include <gtest/gtest.h>

#include "PictureWriter.h"
#include "TestFiles.h"
#include "WagWriter.h"
#include "app/DataKeys.h"
#include "app/MosaicAreaEs.h"

TEST(Gaf004Utility, KeysFollowFromTheBareNameInLowerCase) {
    const WagKey key = WagKeyFromFileName(u"title.wag");
    EXPECT_EQ(WagKeyFromFileName(u"C:\\Data\\TITLE.wag"), key);
    EXPECT_EQ(WagKeyFromFileName(u"/data/Title.WAG"), key);
    EXPECT_NE(WagKeyFromFileName(u"titles.wag"), key);
    EXPECT_EQ(key.back(), 0);
    EXPECT_TRUE(WagKeyFromName("").empty());
}

TEST(Gaf004Utility, OwnersAreComparedToTheLastByte) {
    const auto isAccepted = [](std::string owner) {
        SGaf004Info info;
        owner.copy(info.block.data(), info.block.size());
        return WagCheckOwner(info);
    };
    const std::string owner(DataKeys::PictureOwner);
    EXPECT_TRUE(isAccepted(owner));
    EXPECT_TRUE(isAccepted(std::string(DataKeys::PictureOwnerAny)));
    EXPECT_FALSE(isAccepted(owner + "X"));
    EXPECT_FALSE(isAccepted(std::string(1, static_cast<char>(owner[0] + 32)) + owner.substr(1)));
    EXPECT_FALSE(isAccepted(std::string(64, 'K')));
    EXPECT_FALSE(isAccepted(""));
}

TEST(Gaf004Utility, ResultsOfCodecs) {
    EXPECT_EQ(WagErrorToHr(ImageResult::Ok), S_OK);
    EXPECT_EQ(WagErrorToHr(ImageResult::Cancelled), E_CANCELLED);
    EXPECT_EQ(WagErrorToHr(ImageResult::PathNotFound), E_PATH_NOT_FOUND);
    EXPECT_EQ(WagErrorToHr(static_cast<ImageResult>(43)), E_FAIL);
}

TEST(Gaf004Utility, ReadsMosaicAreas) {
    const std::vector<std::byte> png = EncodePng({4, 4, [](int, int) { return D3DCOLOR{}; }});
    const MosaicShape shape{.a = 2, .b = 2, .c = 1, .d = 1};
    const MosaicShape cornered{.type = MosaicShape::Type::Cornered, .a = 0, .b = 0, .c = 1, .d = 1};
    const WagEntry entries[] = {
        {.picture = png, .mosaic = {shape}}, {.picture = png}, {.picture = png, .mosaic = {cornered}}};
    const TempFolder folder;
    const Path path = folder.Put("m.wag", MakeWag(u"m.wag", entries));

    CEsMosaicArea areas(8, 800, 600);
    ASSERT_EQ(WagReadMosaicInfoFromFile(path, 0, {}, areas), S_OK);
    ASSERT_EQ(areas.GetShapes().size(), 1u);
    EXPECT_EQ(areas.GetShapes()[0], shape);
    EXPECT_EQ(WagReadMosaicInfoFromFile(path, 1, {}, areas), S_FALSE);
    EXPECT_TRUE(areas.GetShapes().empty());
    EXPECT_EQ(WagReadMosaicInfoFromFile(path, 2, {}, areas), E_FILE_CORRUPT);
    EXPECT_EQ(WagReadMosaicInfoFromFile(path, 3, {}, areas), E_FILE_CORRUPT);
}
