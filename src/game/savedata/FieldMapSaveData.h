// What saves keep of the field map: which map is current, what waits at its places, and what its date panel shows.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "savecontrol/SavePart.h"

/// A piece of the story that the player can choose on the map.
struct SFieldMapEvent {
    std::int32_t id = 0;  ///< The script's own; events can share it.
    std::int32_t face = 0;
    std::u16string title;
    std::u16string place;  ///< By its name or by an alias.
    std::u16string file;
    std::u16string label;
    bool operator==(const SFieldMapEvent&) const = default;
};

/// Places without one are shown, and save automatically.
struct SFieldMapPlaceSwitch {
    bool shown = true;
    bool autoSave = true;
    bool operator==(const SFieldMapPlaceSwitch&) const = default;
};

class CFieldMapSaveData {
public:
    static constexpr std::size_t NameLength = 31;
    static constexpr std::int32_t SceneDefault = -1;

    void Reset() { *this = {}; }
    /// For another map: what belongs to places and scene goes, the date stays.
    void ClearMap();
    HRESULT Copy(const CFieldMapSaveData& other) {
        *this = other;
        return S_OK;
    }
    bool operator==(const CFieldMapSaveData&) const = default;

    /// E_INVALIDARG without a place.
    HRESULT AddEvent(const SFieldMapEvent& event);
    /// What happens at a place where nothing else waits. Each place has one at most, whatever the name's case.
    void SetPlaceEvent(const SFieldMapEvent& event);

    SFieldMapPlaceSwitch GetPlaceSwitch(std::u16string_view place) const;
    // E_FILE_CORRUPT without a name.
    HRESULT SetPlaceShown(std::u16string_view place, bool on) {
        return SetSwitch(place, &SFieldMapPlaceSwitch::shown, on);
    }
    HRESULT SetPlaceAutoSave(std::u16string_view place, bool on) {
        return SetSwitch(place, &SFieldMapPlaceSwitch::autoSave, on);
    }

    HRESULT Write(File& file) const;
    /// The record stays as it was when something in the file is wrong.
    HRESULT Read(File& file);

    std::u16string mapName;
    std::vector<SFieldMapEvent> events;
    std::vector<SFieldMapEvent> placeEvents;
    std::map<std::u16string, SFieldMapPlaceSwitch> placeSwitches;  ///< By place; no name is empty.

    std::int32_t cameraIndex = SceneDefault;
    std::int32_t lightIndex = SceneDefault;
    std::int32_t fogIndex = SceneDefault;
    std::int32_t bloomIndex = SceneDefault;
    std::int32_t dateMode = 1;  ///< 0 no panel, 1 the day, 2 remaining days in space, 3 remaining days.
    std::int32_t day = 1;
    std::int32_t period = 0;
    std::int32_t gaugeShown = 0;
    std::int32_t gaugeTarget = 0;  ///< The gauge counts up or down to it when the map opens.
    std::int32_t secondNumber = -1;
    std::u16string title;  ///< Stands in front of the save's title.

private:
    struct Counts {
        std::uint32_t events, placeEvents, placeSwitches;
    };
    /// In the order in which the file has them.
    static constexpr std::array Numbers{&CFieldMapSaveData::cameraIndex, &CFieldMapSaveData::lightIndex,
                                        &CFieldMapSaveData::fogIndex,    &CFieldMapSaveData::bloomIndex,
                                        &CFieldMapSaveData::dateMode,    &CFieldMapSaveData::day,
                                        &CFieldMapSaveData::period,      &CFieldMapSaveData::gaugeShown,
                                        &CFieldMapSaveData::gaugeTarget, &CFieldMapSaveData::secondNumber};

    HRESULT SetSwitch(std::u16string_view place, bool SFieldMapPlaceSwitch::*which, bool on);
    HRESULT ReadHeader(File& file, Counts& counts);
    HRESULT ReadLists(File& file, const Counts& counts);
};

inline constexpr SavePartKey<CFieldMapSaveData> FieldMapSavePart{SavePart::FieldMap};
