#include "FieldMapScript.h"

#include <algorithm>

#include "FieldMap.h"
#include "FieldMapDefData.h"
#include "FieldMapSaveData.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/AdvScriptContext.h"
#include "scenariocontrol/ScenarioFlow.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "tasksystem/TaskUtility.h"

namespace {

CFieldMapSaveData& Record() {
    return *CurrentGameState().Find(FieldMapSavePart);
}

bool MeansAll(std::u16string_view name) {
    return name.empty() || name == u"_all";
}

/// While the map is open, it can't be replaced or get new events: true then, with a report.
bool RefuseWhileOpen(const ScriptCall& call, const IAdvScriptContext& story) {
    const bool isOpen = TaskIsActive(story.GetFieldMapTask());
    if (isOpen) {
        call.ReportMistake(Here(), u"このコマンドは移動マップ起動中は使用できません。");
    }
    return isOpen;
}

HRESULT SetMap(ScriptCall& call, IAdvScriptContext& story, const JapaneseText& map) {
    if (RefuseWhileOpen(call, story)) {
        return call.Next();
    }
    CFieldMapSaveData& record = Record();
    record.ClearMap();
    record.mapName = map.text.substr(0, CFieldMapSaveData::NameLength);
    if (Failed(FieldMapLoadDefData(TheFieldMapDefinition))) {
        call.ReportMistake(Here(), u"移動マップ情報 \"%s\" を讀取できませんでした。", record.mapName);
    }
    return call.Next();
}

// Events.

/// Cuts a text to what saves hold. False, and a report, when there was more.
bool Fit(const ScriptCall& call, std::u16string& text, std::size_t length, std::u16string_view message) {
    if (text.size() <= length) {
        return true;
    }
    call.ReportMistake(Here(), message, text);
    text.resize(length);
    return false;
}

/// What is wrong with an event. It has been reported already.
struct SEventFaults {
    bool text = false;
    bool label = false;
    bool place = false;
};

SEventFaults CheckEvent(const ScriptCall& call, SFieldMapEvent& event, bool followAlias) {
    constexpr std::size_t TitleLength = 17, ScriptLength = 127;
    if (event.file.empty()) {
        event.file = call.work.GetFileName();
    }
    SEventFaults faults;
    faults.text = !Fit(call, event.place, CFieldMapSaveData::NameLength, u"\"%s\" は無効な場所名です。");
    faults.text |= !Fit(call, event.title, TitleLength, u"\"%s\" は無効な標題です。");
    faults.text |= !Fit(call, event.file, ScriptLength, u"\"%s\" は無効な腳本ファイル名です。");
    faults.text |= !Fit(call, event.label, ScriptLength, u"\"%s\" は無効な腳本ラベル名です。");
    faults.label = Failed(ScenarioLabelExists(event.file, event.label));
    if (faults.label) {
        call.ReportMistake(Here(), u"\"%s\" \"%s\" は存在していません。", event.file, event.label);
    }
    faults.place = !TheFieldMapDefinition.FindPlace(event.place, followAlias);
    if (faults.place) {
        call.ReportMistake(Here(), u"場所 \"%s\" はマップ \"%s\" の中に存在していません。", event.place, u"名称不明");
    }
    return faults;
}

/// It is stored whatever its texts and its place are like: the map passes over what it can't show.
HRESULT AddEvent(ScriptCall& call, IAdvScriptContext& story, const std::u16string& place, std::int32_t id,
                 std::int32_t face, const std::u16string& title, const ScriptPlace& scene) {
    SFieldMapEvent event{id, face, title, place, scene.file, scene.label};
    const SEventFaults faults = CheckEvent(call, event, true);
    if (!RefuseWhileOpen(call, story) && !faults.label && Failed(Record().AddEvent(event))) {
        call.ReportMistake(Here(), u"イベント情報の追加に失敗しました。");
    }
    return call.Next();
}

/// What happens at a place where nothing else waits.
HRESULT SetPlaceEvent(ScriptCall& call, IAdvScriptContext& story, const std::u16string& place,
                      const std::u16string& title, const ScriptPlace& scene) {
    constexpr std::int32_t None = -1;
    SFieldMapEvent event{None, None, title, place, scene.file, scene.label};
    const SEventFaults faults = CheckEvent(call, event, false);
    if (!RefuseWhileOpen(call, story) && !faults.text && !faults.label && !faults.place) {
        Record().SetPlaceEvent(event);
    }
    return call.Next();
}

HRESULT Answer(ScriptCall& call, std::ptrdiff_t count) {
    if (std::int32_t* const result = ScenarioFindVariable(ScenarioResultName)) {
        *result = static_cast<std::int32_t>(count);
    }
    return call.Next();
}

HRESULT CountEventsAtPlace(ScriptCall& call, const std::u16string& place) {
    return Answer(call, std::ranges::count_if(Record().events, [&](const SFieldMapEvent& event) {
                      return MeansAll(place) || event.place == place;
                  }));
}
HRESULT CountEventsWithId(ScriptCall& call, std::int32_t id) {
    return Answer(call, std::ranges::count_if(Record().events,
                                              [&](const SFieldMapEvent& event) { return id == 0 || event.id == id; }));
}

HRESULT ClearAllEvents(ScriptCall& call) {
    Record().events.clear();
    Record().placeEvents.clear();
    return call.Next();
}
HRESULT RemoveEventsAtPlace(ScriptCall& call, const std::u16string& place) {
    std::erase_if(Record().events,
                  [&](const SFieldMapEvent& event) { return MeansAll(place) || event.place == place; });
    return call.Next();
}
HRESULT RemoveEventsWithId(ScriptCall& call, std::int32_t id) {
    std::erase_if(Record().events, [&](const SFieldMapEvent& event) { return id == 0 || event.id == id; });
    return call.Next();
}

// Places. What is set for an alias has no effect on its place.

template <HRESULT (CFieldMapSaveData::*Set)(std::u16string_view, bool)>
HRESULT SwitchPlace(ScriptCall& call, const std::u16string& place, bool on) {
    if (MeansAll(place)) {
        for (const SFieldMapPlace& each : TheFieldMapDefinition.GetPlaces()) {
            TRY((Record().*Set)(each.name, on));
        }
        return call.Next();
    }
    const std::u16string name = place.substr(0, CFieldMapSaveData::NameLength);
    if (!TheFieldMapDefinition.FindPlace(name, true)) {
        call.ReportMistake(Here(), u"場所 \"%s\" はマップ \"%s\" の中に存在していません。", name, u"名称不明");
    }
    TRY((Record().*Set)(name, on));
    return call.Next();
}

// The scene's cameras, lights and so on. A number that is chosen counts at once, and whenever the map opens again.

template <std::int32_t CFieldMapSaveData::*Index, HRESULT (*Select)(CTaskInfo*, std::int32_t)>
HRESULT SelectInScene(ScriptCall& call, IAdvScriptContext& story, std::int32_t index) {
    constexpr std::u16string_view Unknown =
        Index == &CFieldMapSaveData::cameraIndex ? u"現在のマップにインデックス %u のカメラは存在していません。"
        : Index == &CFieldMapSaveData::lightIndex ? u"現在のマップにインデックス %u のらライトは存在していません。"
        : Index == &CFieldMapSaveData::fogIndex ? u"現在のマップにインデックス %u のフォグは存在していません。"
                                                : u"現在のマップにインデックス %u のブルームは存在していません。";
    Record().*Index = index;
    if (!TaskIsActive(story.GetFieldMapTask())) {
        return call.Next();
    }
    const HRESULT hr = Select(story.GetFieldMapTask(), index);
    if (hr != E_NOT_FOUND) {
        TRY(hr);
    } else {
        call.ReportMistake(Here(), Unknown, index);
    }
    return call.Next();
}

// The date panel.

HRESULT SetDay(ScriptCall& call, std::int32_t day, std::int32_t period) {
    Record().day = day;
    Record().period = period;
    return call.Next();
}

HRESULT SetDateMode(ScriptCall& call, std::int32_t mode) {
    constexpr std::int32_t Last = 3;
    if (mode < 0 || mode > Last) {
        call.ReportMistake(Here(), u"日付表示モードの指定 %d は存在しないモードの指定です。", mode);
    } else {
        Record().dateMode = mode;
    }
    return call.Next();
}

/// The map counts up or down to it when it opens.
HRESULT SetGaugeTarget(ScriptCall& call, std::int32_t value) {
    Record().gaugeTarget = value;
    return call.Next();
}
HRESULT SetGaugeValue(ScriptCall& call, std::int32_t value) {
    Record().gaugeShown = value;
    return SetGaugeTarget(call, value);
}
/// A negative one isn't shown.
HRESULT SetSecondNumber(ScriptCall& call, std::int32_t value) {
    Record().secondNumber = value;
    return call.Next();
}

HRESULT SetTitle(ScriptCall& call, const JapaneseText& title) {
    Record().title = title.text.substr(0, CFieldMapSaveData::NameLength);
    return call.Next();
}

// Animations: the map has none, but scripts may wait for them.

HRESULT WaitForAnimation(ScriptCall& call, std::int32_t /*buffer*/) {
    return call.WaitUntil([] { return true; });
}

HRESULT PlayAnimation(ScriptCall& call, std::int32_t buffer, std::int32_t /*unused*/, std::int32_t /*unused*/,
                      const std::u16string& /*name*/, bool waits) {
    if (buffer == 0) {
        call.ReportMistake(Here(), u"バッファ番号に 0 を指定するこ與はできません。");
        return call.Next();
    }
    return waits ? WaitForAnimation(call, buffer) : call.Next();
}

using Map = CFieldMapSaveData;

constexpr ScriptCommand Commands[] = {
    Command<SetMap>(347, "map"),
    Command<AddEvent>(348, "map-event"),
    Command<PlayAnimation>(350, "map-animation"),
    Command<WaitForAnimation>(351, "map-animation-wait"),
    Command<SelectInScene<&Map::cameraIndex, FieldMapSelectCamera>>(352, "map-camera"),
    Command<SelectInScene<&Map::lightIndex, FieldMapSelectLight>>(353, "map-light"),
    Command<SelectInScene<&Map::fogIndex, FieldMapSelectFog>>(354, "map-fog"),
    Command<SelectInScene<&Map::bloomIndex, FieldMapSelectBloom>>(355, "map-bloom"),
    Command<SetPlaceEvent>(356, "map-place-event"),
    Command<CountEventsAtPlace>(357, "map-events-at"),
    Command<CountEventsWithId>(358, "map-events-with"),
    Command<ClearAllEvents>(361, "map-events-clear"),
    Command<RemoveEventsAtPlace>(362, "map-events-remove-at"),
    Command<RemoveEventsWithId>(363, "map-events-remove-with"),
    Command<SwitchPlace<&Map::SetPlaceShown>>(364, "map-place-shown"),
    Command<SetDay>(365, "map-day"),
    Command<SwitchPlace<&Map::SetPlaceAutoSave>>(366, "map-place-auto-save"),
    Command<SetDateMode>(425, "map-date"),
    Command<SetGaugeTarget>(426, "map-gauge-target"),
    Command<SetTitle>(427, "map-title"),
    Command<SetGaugeValue>(430, "map-gauge"),
    Command<SetSecondNumber>(441, "map-second-number"),
};

}  // namespace

std::span<const ScriptCommand> FieldMapCommands() {
    return Commands;
}
