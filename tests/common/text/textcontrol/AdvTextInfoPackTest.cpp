#include "textcontrol/AdvTextInfoPack.h"

#include "RecordFile.h"

namespace {

/// Everything set, and all of it committed.
CAdvTextInfoPack MakeFullPack() {
    CAdvTextInfoPack pack;
    pack.startsWithName = true;
    pack.feedMode = 2;
    pack.textColorId = 3;
    pack.textFace = 1;
    pack.windowPosition = {10, 20};
    pack.windowSize = {300, 100};
    pack.facePicture = 12;
    pack.charEffect = 6;
    EXPECT_EQ(pack.AddVoice(100001), S_OK);
    EXPECT_EQ(pack.AddVoice(200002), S_OK);
    EXPECT_EQ(pack.SetTextRef(77, u"main2"), S_OK);
    EXPECT_EQ(pack.SetSkinName(std::u16string(64, u's')), S_OK);
    EXPECT_EQ(pack.text.SetPendingString("name\nfirst\nsecond"), S_OK);
    pack.commandRuby.Add({.id = 1, .baseLength = 1, .text = "a"});
    pack.commandRuby.Commit();
    pack.lineRuby.Add({.id = 2, .baseLength = 1, .text = "b"});
    pack.hyperlinks.AddRecord({.id = 3}, true);
    pack.spareHyperlinks.AddRecord({.id = 4}, true);
    pack.fonts.Add({.face = 5});
    pack.spareFonts.Add({.face = 6});
    pack.indents.Add({7, 8});
    pack.defaultColors.Add({9, 10, 11});
    pack.Commit();
    return pack;
}

}  // namespace

TEST(AdvTextInfoPack, ComesBackFilled) {
    const CAdvTextInfoPack full = MakeFullPack();
    const std::vector<std::byte> bytes = WriteRecord(full);
    CAdvTextInfoPack loaded;
    loaded.text.SetPendingString(std::string(500, 'x'));
    loaded.UpdateCursor();
    ASSERT_EQ(ReadRecord(loaded, bytes), S_OK);
    EXPECT_EQ(loaded, full);
    loaded.UpdateCursor();
    EXPECT_EQ(loaded.cursor, (STextCursor{2, 6, 6}));
    // Nobody uses the size in the first header, but its CRC is checked.
    ExpectDamageIsNoticed<CAdvTextInfoPack>(bytes);

    CAdvTextInfoPack shorter;
    ASSERT_EQ(loaded.CopyFrom(shorter), S_OK);
    EXPECT_EQ(loaded, shorter);
    EXPECT_EQ(WriteRecord(shorter).size(), 8u + 443 + 18 + 8 * 10);
}

TEST(AdvTextInfoPack, ClearingEmptiesThePageAndKeepsTheWindow) {
    CAdvTextInfoPack pack = MakeFullPack();
    pack.UpdateCursor();
    pack.Clear();
    CAdvTextInfoPack expected;
    expected.feedMode = 2;
    expected.windowPosition = {10, 20};
    expected.windowSize = {300, 100};
    expected.SetTextRef(0, u"main2");
    expected.SetSkinName(std::u16string(64, u's'));
    EXPECT_EQ(pack, expected);
}

TEST(AdvTextInfoPack, RefusesWhatDoesNotFit) {
    CAdvTextInfoPack pack;
    for (std::uint32_t voice = 0; voice <= CAdvTextInfoPack::MaxVoices; ++voice) {
        EXPECT_EQ(pack.AddVoice(voice), S_OK);
    }
    EXPECT_EQ(pack.AddVoice(7), S_OK) << "it is there already";
    EXPECT_EQ(pack.AddVoice(8), E_FAIL);
    EXPECT_EQ(pack.GetVoice(6), 7u);
    EXPECT_EQ(pack.GetVoice(7), 0u);
    EXPECT_EQ(pack.SetSkinName(std::u16string(65, u's')), E_INVALIDARG);
    EXPECT_EQ(pack.SetTextRef(1, std::u16string(129, u'n')), E_INSUFFICIENT_BUFFER);
    EXPECT_EQ(pack.GetScenarioName().size(), 128u);
}

TEST(AdvTextInfoPack, OnlySomeTextModesBreakPages) {
    // The mode word can only come from a save.
    constexpr std::size_t ModeOffset = 8 + 274;
    const std::vector<std::byte> plain = WriteRecord(CAdvTextInfoPack());
    const struct {
        std::uint8_t mode;
        bool canBreak, canShowName;
    } cases[] = {{0, true, true}, {1, false, false}, {2, false, false}, {0x22, true, false}, {0x42, false, true}};
    for (const auto& [mode, canBreak, canShowName] : cases) {
        std::vector<std::byte> bytes = plain;
        bytes[ModeOffset] = std::byte{mode};
        SealBlock(bytes, 8, 441);
        CAdvTextInfoPack pack;
        ASSERT_EQ(ReadRecord(pack, bytes), S_OK);
        EXPECT_EQ(pack.CanBreak(), canBreak) << int{mode};
        EXPECT_EQ(pack.CanShowName(), canShowName) << int{mode};
    }
}
