#include "FieldMapSaveData.h"

#include <algorithm>

#include "app/ByteReader.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"
#include "text/Text.h"

namespace {

constexpr SaveTag ChunkTag = MakeTag("FMPC");
constexpr SaveTag HeaderTag = MakeTag("FMPs");
constexpr SaveTag EventTag = MakeTag("FMPe");
constexpr SaveTag SwitchTag = MakeTag("FMPp");

constexpr std::size_t NameUnits = CFieldMapSaveData::NameLength + 1;
constexpr std::size_t EventTitleUnits = 18;
constexpr std::size_t ScriptUnits = 128;

// Records without their CRC.
constexpr std::size_t HeaderSize = 184;
constexpr std::size_t EventSize = 624;
constexpr std::size_t SwitchSize = 70;

/// The last unit of a field is always its terminator.
void WriteName(ByteWriter& out, std::u16string_view name, std::size_t units) {
    out.WriteFixedText(name.substr(0, units - 1), units);
}
std::u16string ReadName(ByteReader& in, std::size_t units) {
    return in.ReadFixedText(units).substr(0, units - 1);
}

template <std::size_t Size>
HRESULT ReadRecord(File& file, SaveTag tag, std::array<std::byte, Size>& bytes, ByteReader& in) {
    TRY(ReadCheckedBlock(file, bytes, E_BAD_CHUNK));
    in = ByteReader(bytes);
    return in.Read<SaveTag>() == tag ? S_OK : LogFail(E_BAD_CHUNK);
}

HRESULT WriteEvent(File& file, const SFieldMapEvent& event) {
    ByteWriter out;
    out.Write(EventTag);
    out.Write(event.id);
    out.Write(event.face);
    WriteName(out, event.title, EventTitleUnits);
    WriteName(out, event.place, NameUnits);
    WriteName(out, event.file, ScriptUnits);
    WriteName(out, event.label, ScriptUnits);
    return WriteCheckedBlock(file, out);
}

HRESULT ReadEvent(File& file, SFieldMapEvent& event) {
    std::array<std::byte, EventSize> bytes;
    ByteReader in;
    TRY(ReadRecord(file, EventTag, bytes, in));
    event.id = in.Read<std::int32_t>();
    event.face = in.Read<std::int32_t>();
    event.title = ReadName(in, EventTitleUnits);
    event.place = ReadName(in, NameUnits);
    event.file = ReadName(in, ScriptUnits);
    event.label = ReadName(in, ScriptUnits);
    return S_OK;
}

HRESULT WriteSwitch(File& file, std::u16string_view place, const SFieldMapPlaceSwitch& value) {
    ByteWriter out;
    out.Write(SwitchTag);
    WriteName(out, place, NameUnits);
    out.Write(value.shown);
    out.Write(value.autoSave);
    return WriteCheckedBlock(file, out);
}

HRESULT ReadSwitch(File& file, std::map<std::u16string, SFieldMapPlaceSwitch>& switches) {
    std::array<std::byte, SwitchSize> bytes;
    ByteReader in;
    TRY(ReadRecord(file, SwitchTag, bytes, in));
    const std::u16string place = ReadName(in, NameUnits);
    if (place.empty()) {
        return LogFail(E_INVALIDARG);
    }
    SFieldMapPlaceSwitch& value = switches[place];
    value.shown = in.Read<std::uint8_t>() != 0;
    value.autoSave = in.Read<std::uint8_t>() != 0;
    return S_OK;
}

}  // namespace

HRESULT CFieldMapSaveData::AddEvent(const SFieldMapEvent& event) {
    if (event.place.empty()) {
        return LogFail(E_INVALIDARG);
    }
    events.push_back(event);
    return S_OK;
}

void CFieldMapSaveData::SetPlaceEvent(const SFieldMapEvent& event) {
    const auto same = std::ranges::find_if(
        placeEvents, [&](const SFieldMapEvent& other) { return CompareNoCase(other.place, event.place) == 0; });
    if (same != placeEvents.end()) {
        *same = event;
    } else {
        placeEvents.push_back(event);
    }
}

void CFieldMapSaveData::ClearMap() {
    mapName.clear();
    events.clear();
    placeEvents.clear();
    placeSwitches.clear();
    cameraIndex = lightIndex = fogIndex = bloomIndex = SceneDefault;
}

SFieldMapPlaceSwitch CFieldMapSaveData::GetPlaceSwitch(std::u16string_view place) const {
    const auto found = placeSwitches.find(std::u16string(place));
    return found == placeSwitches.end() ? SFieldMapPlaceSwitch() : found->second;
}

HRESULT CFieldMapSaveData::SetSwitch(std::u16string_view place, bool SFieldMapPlaceSwitch::*which, bool on) {
    if (place.empty()) {
        return LogFail(E_FILE_CORRUPT);
    }
    placeSwitches[std::u16string(place.substr(0, NameLength))].*which = on;
    return S_OK;
}

HRESULT CFieldMapSaveData::Write(File& file) const {
    CSaveDataChunk chunk;
    TRY(chunk.Begin(file, ChunkTag, 0));
    ByteWriter out;
    out.Write(HeaderTag);
    WriteName(out, mapName, NameUnits);
    for (const auto number : Numbers) {
        out.Write(this->*number);
    }
    WriteName(out, title, NameUnits);
    for (const std::size_t count : {events.size(), placeEvents.size(), placeSwitches.size()}) {
        out.Write(static_cast<std::uint32_t>(count));
    }
    TRY(WriteCheckedBlock(file, out));
    for (const std::vector<SFieldMapEvent>* list : {&events, &placeEvents}) {
        for (const SFieldMapEvent& event : *list) {
            TRY(WriteEvent(file, event));
        }
    }
    for (const auto& [place, value] : placeSwitches) {
        TRY(WriteSwitch(file, place, value));
    }
    return chunk.End();
}

HRESULT CFieldMapSaveData::Read(File& file) {
    TRY(SaveDataOpenChunk(file, ChunkTag));
    CFieldMapSaveData loaded;
    Counts counts{};
    TRY(loaded.ReadHeader(file, counts));
    TRY(loaded.ReadLists(file, counts));
    *this = std::move(loaded);
    return S_OK;
}

HRESULT CFieldMapSaveData::ReadHeader(File& file, Counts& counts) {
    std::array<std::byte, HeaderSize> bytes;
    ByteReader in;
    TRY(ReadRecord(file, HeaderTag, bytes, in));
    mapName = ReadName(in, NameUnits);
    for (const auto number : Numbers) {
        this->*number = in.Read<std::int32_t>();
    }
    title = ReadName(in, NameUnits);
    counts = in.Read<Counts>();
    return S_OK;
}

HRESULT CFieldMapSaveData::ReadLists(File& file, const Counts& counts) {
    for (std::uint32_t index = 0; index < counts.events; ++index) {
        SFieldMapEvent event;
        TRY(ReadEvent(file, event));
        TRY(AddEvent(event));
    }
    for (std::uint32_t index = 0; index < counts.placeEvents; ++index) {
        SFieldMapEvent event;
        TRY(ReadEvent(file, event));
        SetPlaceEvent(event);
    }
    for (std::uint32_t index = 0; index < counts.placeSwitches; ++index) {
        TRY(ReadSwitch(file, placeSwitches));
    }
    return S_OK;
}
