#include "DungeonTables.h"

#include "DungeonFixture.h"

namespace {

/// Bytes of the numbers and of the texts' fields.
template <typename Record>
std::size_t SizeOf() {
    const Record record{};
    std::size_t size = 0;
    ForEachStored(record, [&](const auto& value) { size += sizeof value; });
    return size;
}

class DungeonTables : public DungeonFixture {
protected:
    /// As a loose file of the archive, or beside the program.
    void PutAll(const std::string& where) {
        for (const char* const name :
             {"ENEMY_SYUTUGEN_TABLE_2", "ENEMY_SYUTUGEN_DUNGEON_TABLE_3", "ENSYUTU_RARE_TABLE",
              "ENSYUTU_TANSYUKU_TABLE", "ENSYUTU_TUIKA_TABLE", "ENSYUTU_TREASURE_TABLE", "ENSYUTU_1B_REN_TABLE",
              "ENSYUTU_ZENTYOU_TABLE", "ENSYUTU_CENTER_YOKOGIRI_TABLE", "ENSYUTU_CENTER_RAKKA_TABLE",
              "ENSYUTU_CENTER_SHUTTER_TABLE", "DUNGEON_TREASURE_TABLE_3", "WALKFACE_TABLE", "RARE_HOSUU_SCENARIO_TABLE",
              "DUNGEON_EXTRAMAP_CHOICE"}) {
            Put<SBTTable>(where + name + ".bin", {});
        }
        Put<SEnsyutuFileList>(where + "DUNGEON_ENSYUTU_FILENAME.bin", {{.parts = {{{u"踊り.eso", u"出力"}}}}});
        Put(where + "DUNGEON_MAP_001.bin", std::vector<SKoteiMapData>(SKoteiMapData::Size));
    }
};

}  // namespace

TEST(DungeonTableRecords, HaveTheseSizes) {
    EXPECT_EQ(SizeOf<SBTTable>(), 28u);
    EXPECT_EQ(SizeOf<SBTModeTable>(), 124u);
    EXPECT_EQ(SizeOf<SDungeonTalkTable>(), 40u);
    EXPECT_EQ(SizeOf<SEnemyChoiceTable>(), 216u);
    EXPECT_EQ(SizeOf<SEnemyDungeonTable>(), 60u);
    EXPECT_EQ(SizeOf<SDungeonEnsyutuTable>(), 52u);
    EXPECT_EQ(SizeOf<S1BRenDungeonTable>(), 28u);
    EXPECT_EQ(SizeOf<SZentyouDungeonTable>(), 16u);
    EXPECT_EQ(SizeOf<SShutterEnsyutuTable>(), 68u);
    EXPECT_EQ(SizeOf<STreasureItemList>(), 794u);
    EXPECT_EQ(SizeOf<SEnsyutuFileList>(), 514u);
    EXPECT_EQ(SizeOf<SFaceChangeDungeonTable>(), 16u);
    EXPECT_EQ(SizeOf<SDungeonRareHosuuEnsyutuTable>(), 24u);
    EXPECT_EQ(SizeOf<SDungeonRandumMapChoiceTable>(), 8u);
    EXPECT_EQ(SizeOf<SKoteiMapData>(), 240u);
    EXPECT_EQ(SizeOf<SQuestData>(), 1074u);
    EXPECT_EQ(SizeOf<SQuestDetail>(), 2278u);
    EXPECT_EQ(SizeOf<SEnterTalkTable>(), 102u);
}

TEST_F(DungeonTables, TheFirstSevenMayBeMissing) {
    SDungeonTables tables;
    EXPECT_EQ(tables.Load(0, 1), E_INVALIDARG);
    EXPECT_EQ(tables.Load(1, 4), E_INVALIDARG);
    EXPECT_EQ(tables.Load(3, 2), E_INVALIDARG) << "nothing is there";
    PutAll("DG/");
    EXPECT_EQ(tables.Load(3, 2), S_OK);
    EXPECT_TRUE(tables.bt.empty());
    EXPECT_EQ(tables.stagings.at(0).parts[0].file, u"踊り.eso") << "the one table in UTF-8";
    EXPECT_EQ(tables.stagings.at(0).parts[1].file, u"none");
    EXPECT_EQ(tables.Load(3, 1), E_INVALIDARG) << "other files";
}

TEST_F(DungeonTables, LieBesideTheProgramToo) {
    PutAll("");
    SDungeonTables tables;
    EXPECT_EQ(tables.Load(3, 2), S_OK);
}

TEST_F(DungeonTables, ADamagedMapLeavesTheLastOne) {
    PutAll("DG/");
    std::vector<SKoteiMapData> map;
    ASSERT_EQ(LoadFixedMap(map, 1), S_OK);
    const std::vector<std::byte> good = MakeTable<SKoteiMapData>(map);
    for (const std::size_t at : {std::size_t{8}, good.size() / 2, good.size() - 1}) {
        std::vector<std::byte> bad = good;
        bad[at] ^= std::byte{1};
        folder.Put("DG/DUNGEON_MAP_002.bin", bad);
        EXPECT_TRUE(Failed(LoadFixedMap(map, 2))) << at;
        EXPECT_EQ(map.size(), 40u);
    }
    EXPECT_TRUE(Failed(LoadFixedMap(map, 3)));
}
