#include "DungeonTables.h"

#include <algorithm>

#include "AppFolders.h"
#include "DungeonSaveData.h"
#include "ExitErrorReport.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t PlaceCount = 4;
constexpr std::int32_t SettingCount = 3;
constexpr std::size_t BandCount = 13;  // more are never looked at

}  // namespace

HRESULT ReportDungeonData(HRESULT hr, std::source_location where) {
    if (Failed(hr)) {
        ExitErrorReportEntry(Here(where), ExitMessage::DataFilesDamaged, ExitCodeType::Result,
                             static_cast<std::uint32_t>(hr));
    }
    return hr;
}

std::u16string DungeonContentsFile(std::int32_t setting) {
    return Format(u"ENEMY_SYUTUGEN_TABLE_%d.bin", setting);
}
std::u16string DungeonFloorsFile(std::int32_t place) {
    return Format(u"ENEMY_SYUTUGEN_DUNGEON_TABLE_%d.bin", place);
}
std::u16string DungeonMapFile(std::int32_t number) {
    return Format(u"DUNGEON_MAP_%03d.bin", number);
}

HRESULT OpenDungeonTable(CPartialFile& file, std::u16string_view name) {
    if (Succeeded(OpenDataFile(file, DungeonArchive, name))) {
        return S_OK;
    }
    return Succeeded(OpenLooseFile(AppFolders().install + std::u16string(name), file))
               ? S_OK
               : NameDataFile(LogFail(E_INVALIDARG), DungeonArchive, name);
}

HRESULT SDungeonTables::Load(std::int32_t place, std::int32_t setting) {
    if (place < 1 || place > PlaceCount || setting < 1 || setting > SettingCount) {
        return LogFail(E_INVALIDARG);
    }
    MayFail(LoadDungeonTable(bt, u"BT_TABLE.bin"));
    bt.resize(std::min(bt.size(), BandCount));
    MayFail(LoadDungeonTable(modes, u"MODE_TABLE.bin"));
    for (std::size_t i = 0; i < talks.size(); ++i) {
        MayFail(LoadDungeonTable(talks[i], Format(u"DTALK_TABLE_%d.bin", i)));
    }
    TRY(LoadDungeonTable(contents, DungeonContentsFile(setting)));
    TRY(LoadDungeonTable(floors, DungeonFloorsFile(place)));
    if (!floors.empty()) {
        floors.resize(CDungeonSaveData::FloorCount, floors.back());  // those without a row are like the last one
    }
    TRY(LoadDungeonTable(enemyStagings[0], u"ENSYUTU_RARE_TABLE.bin"));
    TRY(LoadDungeonTable(enemyStagings[1], u"ENSYUTU_TANSYUKU_TABLE.bin"));
    TRY(LoadDungeonTable(enemyStagings[2], u"ENSYUTU_TUIKA_TABLE.bin"));
    TRY(LoadDungeonTable(treasureStagings, u"ENSYUTU_TREASURE_TABLE.bin"));
    TRY(LoadDungeonTable(seriesStagings, u"ENSYUTU_1B_REN_TABLE.bin"));
    TRY(LoadDungeonTable(omenStagings, u"ENSYUTU_ZENTYOU_TABLE.bin"));
    TRY(LoadDungeonTable(crossingComments, u"ENSYUTU_CENTER_YOKOGIRI_TABLE.bin"));
    TRY(LoadDungeonTable(fallingComments, u"ENSYUTU_CENTER_RAKKA_TABLE.bin"));
    TRY(LoadDungeonTable(shutters, u"ENSYUTU_CENTER_SHUTTER_TABLE.bin"));
    TRY(LoadDungeonTable(treasures, Format(u"DUNGEON_TREASURE_TABLE_%d.bin", place)));
    TRY(LoadDungeonTable(stagings, u"DUNGEON_ENSYUTU_FILENAME.bin"));
    TRY(LoadDungeonTable(faceChanges, u"WALKFACE_TABLE.bin"));
    TRY(LoadDungeonTable(rarePeriods, u"RARE_HOSUU_SCENARIO_TABLE.bin"));
    TRY(LoadDungeonTable(extraMaps, u"DUNGEON_EXTRAMAP_CHOICE.bin"));
    return LoadFixedMap(map, 1);
}

HRESULT LoadFixedMap(std::vector<SKoteiMapData>& map, std::int32_t number) {
    std::vector<SKoteiMapData> loaded;
    TRY(LoadDungeonTable(loaded, DungeonMapFile(number)));
    if (std::ssize(loaded) < SKoteiMapData::Size) {
        return LogFail(NameDataFile(E_FILE_CORRUPT, DungeonArchive, DungeonMapFile(number)));
    }
    map = std::move(loaded);
    return S_OK;
}
