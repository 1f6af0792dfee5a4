#include "GameSaveParts.h"

#include <gtest/gtest.h>

#include "AdvSaveData.h"
#include "DungeonSaveData.h"
#include "FieldMapSaveData.h"
#include "ShopSaveData.h"
#include "TestFiles.h"
#include "savecontrol/LocalSaveData.h"

namespace {

class GameSaveParts : public testing::Test {
protected:
    void SetUp() override { ASSERT_EQ(m_file.Open(m_folder.Root() + u"part", FileMode::Create), S_OK); }

    /// Writes the record, and another one reads it; returns the bytes.
    template <typename Record, typename Write, typename Read>
    std::uint64_t PassOn(const Record& from, Record& to, Write write, Read read) {
        std::uint64_t size = 0;
        EXPECT_EQ(m_file.SetSize(0), S_OK);
        EXPECT_EQ(m_file.Seek(0, SeekFrom::Start), S_OK);
        EXPECT_EQ((from.*write)(m_file), S_OK);
        EXPECT_EQ(m_file.GetSize(size), S_OK);
        EXPECT_EQ(m_file.Seek(0, SeekFrom::Start), S_OK);
        EXPECT_EQ((to.*read)(m_file), S_OK);
        EXPECT_EQ(from, to);
        return size;
    }
    /// The result of reading with one byte changed.
    template <typename Record, typename Read>
    HRESULT ReadDamaged(Record& record, Read read, std::int64_t at) {
        char byte = 0;
        m_file.Seek(at, SeekFrom::Start);
        m_file.Read(&byte, 1);
        const char damaged = static_cast<char>(byte ^ 0x55);
        m_file.Seek(at, SeekFrom::Start);
        m_file.Write(&damaged, 1);
        m_file.Seek(0, SeekFrom::Start);
        const HRESULT hr = (record.*read)(m_file);
        m_file.Seek(at, SeekFrom::Start);
        m_file.Write(&byte, 1);
        return hr;
    }

    const TempFolder m_folder;
    File m_file;
};

}  // namespace

TEST_F(GameSaveParts, TheAdventuresRecordHasItsFixedSizeAndItsEffects) {
    constexpr std::uint64_t ChunkHead = 14;
    CAdvSaveData adventure, loaded;
    EXPECT_EQ(PassOn(adventure, loaded, &CAdvSaveData::WriteChunk, &CAdvSaveData::ReadChunk), ChunkHead + 3168);
    adventure.restoreMode = AdvRestoreMode::Continue;
    adventure.firstEventCall = 3;
    adventure.fieldMapLabel = u"the way home";
    adventure.object3DAnimationOption = 3;
    adventure.SetFlag(CAdvSaveData::QuickSaveAllowed, false);
    adventure.smooth = {true, 7, {10, 3, 255}};
    EXPECT_EQ(PassOn(adventure, loaded, &CAdvSaveData::WriteChunk, &CAdvSaveData::ReadChunk), ChunkHead + 3168 + 18);
    EXPECT_FALSE(loaded.GetFlag(CAdvSaveData::QuickSaveAllowed));
    EXPECT_TRUE(loaded.GetFlag(CAdvSaveData::SaveAllowed));
    EXPECT_FALSE(loaded.GetFlag(3));
    EXPECT_EQ(ReadDamaged(loaded, &CAdvSaveData::ReadChunk, 100), E_BAD_CHUNK);
    EXPECT_EQ(ReadDamaged(loaded, &CAdvSaveData::ReadChunk, 3190), E_FILE_CORRUPT);
    EXPECT_EQ(loaded, adventure) << "a damaged file changes nothing";
}

TEST_F(GameSaveParts, TheFieldMapsRecordKeepsItsLists) {
    constexpr std::int64_t Header = 14, Event = Header + 186, PlaceEvent = Event + 626, Switch = PlaceEvent + 626;
    CFieldMapSaveData map, loaded;
    EXPECT_EQ(PassOn(map, loaded, &CFieldMapSaveData::Write, &CFieldMapSaveData::Read), 14u + 186);
    map.mapName = u"town";
    map.secondNumber = 12;
    SFieldMapEvent event{.id = 4, .face = 2, .title = u"tea", .place = u"Inn", .file = u"main", .label = u"tea"};
    ASSERT_EQ(map.AddEvent(event), S_OK);
    map.SetPlaceEvent(event);
    event.place = u"inn";
    map.SetPlaceEvent(event);
    ASSERT_EQ(map.SetPlaceShown(u"harbour", false), S_OK);
    EXPECT_EQ(map.SetPlaceShown(u"", false), E_FILE_CORRUPT);
    EXPECT_EQ(PassOn(map, loaded, &CFieldMapSaveData::Write, &CFieldMapSaveData::Read), Switch + 72u);
    EXPECT_EQ(loaded.placeEvents.size(), 1u);

    // Where everything lies.
    const std::string file = ReadAll(m_folder.Root() + u"part");
    const struct {
        std::int64_t at;
        std::string_view hex;
    } fields[] = {
        {0, "46 4D 50 43"},
        {Header, "46 4D 50 73 74 00 6F 00 77 00 6E 00 00 00"},  // "FMPs", the map
        {Header + 68, "FF FF FF FF"},                           // the camera
        {Header + 84, "01 00 00 00 01 00 00 00"},               // the date
        {Header + 104, "0C 00 00 00 00 00"},                    // the second number, and no title
        {Header + 172, "01 00 00 00 01 00 00 00 01 00 00 00"},
        {Event, "46 4D 50 65 04 00 00 00 02 00 00 00 74 00 65 00 61 00 00 00"},
        {Event + 48, "49 00 6E 00 6E 00 00 00"},
        {Event + 112, "6D 00 61 00 69 00 6E 00"},
        {Event + 368, "74 00 65 00 61 00 00 00"},
        {PlaceEvent + 48, "69 00 6E 00 6E 00 00 00"},
        {Switch, "46 4D 50 70 68 00 61 00"},
        {Switch + 68, "00 01"},
    };
    for (const auto& [at, hex] : fields) {
        const std::vector<std::byte> expected = FromHex(hex);
        EXPECT_EQ(ToHex(Bytes(file.substr(static_cast<std::size_t>(at), expected.size()))), ToHex(expected)) << at;
    }

    // A damaged one changes nothing.
    for (const std::int64_t at :
         {std::int64_t{0}, Header, Header + 20, Header + 175, Event + 1, Event + 300, Switch + 68, Switch + 71}) {
        EXPECT_EQ(ReadDamaged(loaded, &CFieldMapSaveData::Read, at), E_BAD_CHUNK) << at;
        EXPECT_EQ(loaded, map);
    }
    event.place.clear();
    EXPECT_EQ(map.AddEvent(event), E_INVALIDARG);
}

TEST_F(GameSaveParts, TheOthersComeBackToo) {
    Shop::CShopSaveData shop, loadedShop;
    shop.money = 1200;
    shop.shopName = u"harbour";
    shop.soldCounts[{1, u"lamp"}] = 2;
    PassOn(shop, loadedShop, &Shop::CShopSaveData::Write, &Shop::CShopSaveData::Read);
    shop.money = 2'000'000'000;
    m_file.Seek(0, SeekFrom::Start);
    ASSERT_EQ(shop.Write(m_file), S_OK);
    m_file.Seek(0, SeekFrom::Start);
    ASSERT_EQ(loadedShop.Read(m_file), S_OK);
    EXPECT_EQ(loadedShop.money, Shop::CShopSaveData::MaxMoney);
}

TEST_F(GameSaveParts, TheDungeonsRecordHasItsFixedPlaces) {
    CDungeonSaveData dungeon, loaded;
    dungeon.bt = 7;
    dungeon.isShortcut = 1;
    dungeon.activeQuests[1] = {
        .quest = 5, .progress = 1, .isCompleted = 1, .acceptedAt = 0x1234, .defeats = {0, 0, 0, 9}};
    dungeon.openAreas[3] = 12;
    dungeon.questStates[92] = 3;
    dungeon.newQuests[92] = 1;
    dungeon.bonusBattles[1] = 4;
    dungeon.audienceShares[4] = 55;
    dungeon.hasExtraMap = 1;
    dungeon.SetLuck(30, 500);
    EXPECT_EQ(PassOn(dungeon, loaded, &CDungeonSaveData::Write, &CDungeonSaveData::Read), 1080u);
    const std::string file = ReadAll(m_folder.Root() + u"part");
    const struct {
        std::size_t at;
        std::string_view hex;
    } fields[] = {
        {0, "44 00 55 00 4E 00 47 00 00 00 00 00 01 00 00 00 02 00 00 00 01 00 00 00 00 00 00 00 07 00 00 00"},
        {36, "01 00 00 00"},                      // the setting
        {48, "00 01"},                            // series and shortcut
        {68, "14 00 00 00 14 00 00 00"},          // keys
        {120, "05 00 00 00 01 00 00 00 01 00"},   // the second quest
        {136, "34 12 00 00 00 00 00 00"},         // when it was accepted
        {156, "09 00 00 00"},                     // its last target
        {244, "0C 00 00 00"},                     // open areas
        {616, "03 00 00 00"},                     // the last quest
        {712, "01 00"},                           // it is new
        {720, "01 00 00 00"},                     // reached areas
        {772, "04 00 00 00"},                     // bonus battles in a row
        {792, "37 00"},                           // the audience
        {800, "01"},                              // an extra map
        {1070, "1E 00 F4 01 F4 01 00 00 00 00"},  // luck
    };
    for (const auto& [at, hex] : fields) {
        const std::vector<std::byte> expected = FromHex(hex);
        EXPECT_EQ(ToHex(Bytes(file.substr(at, expected.size()))), ToHex(expected)) << at;
    }
    ASSERT_EQ(m_file.SetSize(1079), S_OK);
    ASSERT_EQ(m_file.Seek(0, SeekFrom::Start), S_OK);
    loaded.Reset();
    EXPECT_TRUE(Failed(loaded.Read(m_file)));
    EXPECT_EQ(loaded, CDungeonSaveData()) << "one that ends early changes nothing";
    dungeon.Reset();
    EXPECT_EQ(dungeon, loaded) << "a new game inherits nothing";
}

TEST_F(GameSaveParts, ARecoveryPointGoesOnAtItsLabelUnlessItBeginsAnew) {
    JoinGameSaveParts();
    CLocalSavePrivateData game, point;
    game.Find(AdventureSavePart)->restoreMode = AdvRestoreMode::Continue;
    ASSERT_EQ(point.CopyFrom(game), S_OK);
    point.BecomeRecovery();
    EXPECT_EQ(point.Find(AdventureSavePart)->restoreMode, AdvRestoreMode::RecoveryPoint);
    game.Find(AdventureSavePart)->restoreMode = AdvRestoreMode::NewGame;
    ASSERT_EQ(point.CopyFrom(game), S_OK);
    point.BecomeRecovery();
    EXPECT_EQ(point.Find(AdventureSavePart)->restoreMode, AdvRestoreMode::NewGame);
}

TEST(DungeonSaveData, CountsBattlesAndRemembersWhereToGoOn) {
    CDungeonSaveData dungeon;
    dungeon.bt = 3;
    dungeon.CountBattle();
    dungeon.CountBattle();
    dungeon.bt = 0;
    dungeon.CountBattle();
    EXPECT_EQ(dungeon.battles, (SDungeonRecord::Pair{2, 0}));
    EXPECT_EQ(dungeon.bonusBattles, (SDungeonRecord::Pair{1, 1}));
    EXPECT_EQ(CDungeonSaveData::GetCounter(dungeon.battles, 0), 2);
    EXPECT_EQ(CDungeonSaveData::GetCounter(dungeon.battles, 5), 5);

    dungeon.openAreas[1] = 2;
    dungeon.SetReturnFloor(2, 19, false);
    EXPECT_EQ(dungeon.returnFloors[1], 20);
    dungeon.SetReturnFloor(2, 20, false);
    EXPECT_EQ(dungeon.returnFloors[1], 0) << "not open yet";
    dungeon.SetReturnFloor(2, 20, true);
    EXPECT_EQ(dungeon.returnFloors[1], 20);
    dungeon.SetReturnFloor(5, 1, true);
    EXPECT_EQ(dungeon.GetAtPlace(&SDungeonRecord::floors, 0), -1);

    dungeon.keys = 3;
    dungeon.BeginVisit();
    EXPECT_EQ(dungeon.keys, 20);
    EXPECT_EQ(dungeon.battles, SDungeonRecord::Pair{});
    EXPECT_EQ(dungeon.returnFloors[1], 20);
}
