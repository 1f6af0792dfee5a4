#include "DungeonSaveData.h"

#include <algorithm>
#include <type_traits>

#include "app/Log.h"

static_assert(std::is_trivially_copyable_v<SDungeonRecord>);

namespace {

constexpr std::int32_t KeysPerVisit = 20;

bool IsQuest(std::int32_t quest) {
    return quest >= 1 && quest <= static_cast<std::int32_t>(SDungeonRecord::QuestCount);
}

std::size_t IndexOf(std::int32_t number) {
    return static_cast<std::size_t>(number - 1);
}

bool IsKnownQuest(std::int32_t quest, std::source_location where = std::source_location::current()) {
    if (!IsQuest(quest)) {
        LogPrint(Here(where), LogType::Error, u"QUEST編號が範囲を超えています NO = %d", quest);
        return false;
    }
    return true;
}

}  // namespace

void CDungeonSaveData::Reset() {
    static_cast<SDungeonRecord&>(*this) = {};
    tag = {u'D', u'U', u'N', u'G'};
    unused8 = {0, 1};
    place = 2;
    floor = 1;
    setting = 1;
    keys = KeysPerVisit;
    keysPerVisit = KeysPerVisit;
    reachedAreas.fill(1);
}

HRESULT CDungeonSaveData::Write(File& file) const {
    return file.Write(static_cast<const SDungeonRecord*>(this), Size);
}

HRESULT CDungeonSaveData::Read(File& file) {
    SDungeonRecord record;
    TRY(file.Read(&record, Size));
    static_cast<SDungeonRecord&>(*this) = record;
    return S_OK;
}

void CDungeonSaveData::BeginVisit() {
    bt = 0;
    lastBt = 0;
    isSeries = 0;
    isShortcut = 0;
    btMode = 0;
    areaMode = 0;
    omenCountdown = 0;
    blanks = {};
    battles = {};
    bonusBattles = {};
    steps = 0;
    unused781 = 0;
    keys = keysPerVisit;
}

void CDungeonSaveData::EndVisit() {
    floor = 1;
    hasExtraMap = 0;
    isInterrupted = 0;
    SetLuck(0, 0);
}

void CDungeonSaveData::CountBlank() {
    ++blanks[0];
    ++blanks[1];
}

void CDungeonSaveData::CountBattle() {
    Pair& counted = bt != 0 ? battles : bonusBattles;
    Pair& interrupted = bt != 0 ? bonusBattles : battles;
    ++counted[0];
    ++counted[1];
    interrupted[1] = 0;
}

void CDungeonSaveData::SetLuck(std::int16_t value, std::uint16_t duration) {
    luck = value;
    luckSteps = duration;
    luckDuration = duration;
}

std::int32_t* CDungeonSaveData::AtPlace(PerPlace SDungeonRecord::*list, std::int32_t which) {
    if (which < 1 || which > static_cast<std::int32_t>(PlaceCount)) {
        LogFail(E_INVALIDARG);
        return nullptr;
    }
    return &(this->*list)[IndexOf(which)];
}

std::int32_t CDungeonSaveData::GetAtPlace(PerPlace SDungeonRecord::*list, std::int32_t which) const {
    const std::int32_t* const value = const_cast<CDungeonSaveData*>(this)->AtPlace(list, which);
    return value ? *value : -1;
}

std::int32_t CDungeonSaveData::GetOpenFloor(std::int32_t which) const {
    return FloorsOfAnArea * std::clamp(GetAtPlace(&SDungeonRecord::openAreas, which), 0, AreaCount);
}

void CDungeonSaveData::SetReturnFloor(std::int32_t which, std::int32_t from, bool itself) {
    if (std::int32_t* const returnFloor = AtPlace(&SDungeonRecord::returnFloors, which)) {
        const std::int32_t next = std::clamp(from, 0, FloorCount) + (itself ? 0 : 1);
        *returnFloor = next <= GetOpenFloor(which) ? next : 0;
    }
}

SDungeonQuestSlot* CDungeonSaveData::GetActiveQuest(std::int32_t slot) {
    const bool exists = slot >= 0 && slot < static_cast<std::int32_t>(activeQuests.size());
    return exists ? &activeQuests[static_cast<std::size_t>(slot)] : nullptr;
}

bool CDungeonSaveData::HasActiveQuest(std::int32_t quest) const {
    return std::ranges::find(activeQuests, quest, &SDungeonQuestSlot::quest) != activeQuests.end();
}

std::int32_t CDungeonSaveData::AddActiveQuest(std::int32_t quest, std::uint64_t now) {
    const auto slot = std::ranges::find(activeQuests, 0, &SDungeonQuestSlot::quest);
    if (slot == activeQuests.end()) {
        return -1;
    }
    *slot = {.quest = quest, .progress = 1, .acceptedAt = now};
    return static_cast<std::int32_t>(slot - activeQuests.begin());
}

DungeonQuestState CDungeonSaveData::GetState(std::int32_t quest) const {
    return static_cast<DungeonQuestState>(questStates[IndexOf(quest)]);
}

HRESULT CDungeonSaveData::QuestOpen(std::int32_t quest) {
    if (!IsQuest(quest)) {
        LogFail(E_INVALIDARG);
        return S_FALSE;
    }
    if (GetState(quest) == DungeonQuestState::Closed) {
        questStates[IndexOf(quest)] = static_cast<std::int32_t>(DungeonQuestState::Open);
        newQuests[IndexOf(quest)] = 1;
    }
    return S_OK;
}

bool CDungeonSaveData::QuestOpenCheck(std::int32_t quest) const {
    if (!IsQuest(quest)) {
        LogFail(E_INVALIDARG);
        return false;
    }
    return GetState(quest) == DungeonQuestState::Open || GetState(quest) == DungeonQuestState::ClearedRepeatable;
}

bool CDungeonSaveData::QuestOpenNewCheck(std::int32_t quest) const {
    return IsKnownQuest(quest) && newQuests[IndexOf(quest)] != 0;
}

void CDungeonSaveData::QuestNotNew(std::int32_t quest) {
    if (IsKnownQuest(quest)) {
        newQuests[IndexOf(quest)] = 0;
    }
}

HRESULT CDungeonSaveData::QuestClear(std::int32_t quest, bool isRepeatable) {
    if (!IsKnownQuest(quest)) {
        return S_FALSE;
    }
    switch (GetState(quest)) {
        case DungeonQuestState::Closed:
            LogPrint(Here(), LogType::Error, u"開いていないQUESTがクリアされました NO = %d", quest);
            return S_FALSE;
        case DungeonQuestState::Open:
            questStates[IndexOf(quest)] = static_cast<std::int32_t>(isRepeatable ? DungeonQuestState::ClearedRepeatable
                                                                                 : DungeonQuestState::Cleared);
            return S_OK;
        default:
            return S_OK;
    }
}

bool CDungeonSaveData::QuestClearCheck(std::int32_t quest) const {
    if (!IsKnownQuest(quest)) {
        return true;
    }
    return GetState(quest) == DungeonQuestState::Cleared || GetState(quest) == DungeonQuestState::ClearedRepeatable;
}
