#include "user/BitSwitchDynamic.h"

#include <gtest/gtest.h>

#include "RecordFile.h"

namespace {

std::vector<std::byte> Save(const CBitSwitchDynamic& flags) {
    return WriteRecord(flags, &CBitSwitchDynamic::Save);
}

HRESULT Load(CBitSwitchDynamic& flags, std::span<const std::byte> bytes) {
    return ReadRecord(flags, bytes, &CBitSwitchDynamic::Load);
}

}  // namespace

TEST(BitSwitchDynamic, RemembersAcrossFiles) {
    const std::u16string longName(100, u'x');
    CBitSwitchDynamic flags, loaded;
    EXPECT_EQ(Save(flags).size(), 10u);
    EXPECT_EQ(flags.SetBit(u"main", 5), S_OK);
    EXPECT_EQ(flags.SetBit(u"main", 2048), S_OK);
    EXPECT_EQ(flags.SetBit(longName, 0), S_OK);
    EXPECT_EQ(flags.SetBit(u"main", CBitSwitchDynamic::MaxWords * 32), E_FAIL);
    EXPECT_EQ(flags.SetBit(u"main", CBitSwitchDynamic::MaxWords * 32 - 1), S_OK);
    ASSERT_EQ(Load(loaded, Save(flags)), S_OK);
    EXPECT_EQ(loaded, flags);
    EXPECT_TRUE(loaded.TestBit(u"main", 5));
    EXPECT_FALSE(loaded.TestBit(u"main", 4));
    EXPECT_TRUE(loaded.TestBit(u"main", 2048));
    EXPECT_FALSE(loaded.TestBit(u"MAIN", 5));
    EXPECT_TRUE(loaded.TestBit(longName, 0));
}

TEST(BitSwitchDynamic, RefusesDamagedBlocks) {
    CBitSwitchDynamic flags;
    flags.SetBit(u"main", 1);
    const std::vector<std::byte> good = Save(flags);
    const auto sealed = [&](std::size_t offset, std::uint8_t value, std::size_t start, std::size_t size) {
        std::vector<std::byte> bad = good;
        bad[offset] = std::byte(value);
        SealBlock(bad, start, size);
        return bad;
    };
    EXPECT_EQ(Load(flags, sealed(0, 'X', 0, 8)), E_FILE_CORRUPT) << "tag";
    EXPECT_EQ(Load(flags, sealed(138, 100, 10, 132)), E_FILE_CORRUPT) << "size that is no multiple of 64";
    EXPECT_EQ(Load(flags, sealed(141, 0x7F, 10, 132)), E_FILE_CORRUPT) << "size beyond the largest row";
    EXPECT_EQ(Load(flags, sealed(4, 2, 0, 8)), E_END_OF_FILE) << "a row too few";
    std::vector<std::byte> bad = good;
    bad.back() ^= std::byte{1};
    EXPECT_EQ(Load(flags, bad), E_FILE_CORRUPT) << "bits";
}
