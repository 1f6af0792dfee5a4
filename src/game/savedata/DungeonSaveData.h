// What saves keep of the dungeon: where the party is, how far it has come in each place, and its quests.
//
// There are four places, counted from 1, each with 120 floors. Ten floors are an area. The functions refuse numbers
// that don't exist; whoever takes a number out of the record as an index has to, too, since saves may hold anything.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "savecontrol/SavePart.h"

/// A quest in progress.
struct SDungeonQuestSlot {
    std::int32_t quest = 0;  ///< 0 for none.
    std::int32_t progress = 0;
    std::uint8_t isCompleted = 0;  ///< It can be reported.
    std::array<std::uint8_t, 7> unused{};
    std::uint64_t acceptedAt = 0;           ///< Play time in milliseconds.
    std::array<std::int32_t, 4> defeats{};  ///< How many of each target were beaten.

    bool operator==(const SDungeonQuestSlot&) const = default;
};

enum class DungeonQuestState : std::int32_t { Closed, Open, Cleared, ClearedRepeatable };

/// Exactly as files hold it. A bonus battle comes when `bt` battles have been won; `btMode`, `areaMode`, the countdown
/// and the two flags steer how soon that is, and what announces it.
struct SDungeonRecord {
    static constexpr std::size_t PlaceCount = 4;
    static constexpr std::size_t QuestCount = 93;
    using PerPlace = std::array<std::int32_t, PlaceCount>;
    using Pair = std::array<std::int32_t, 2>;

    std::array<char16_t, 4> tag;
    Pair unused8;
    std::int32_t place;
    std::int32_t floor;
    std::int32_t btMode;
    std::int32_t bt;
    std::int32_t lastBt;   ///< `bt` before the last battle.
    std::int32_t setting;  ///< How hard it is: 1 to 3.
    std::int32_t areaMode;
    std::int32_t omenCountdown;
    std::uint8_t isSeries;    ///< The next bonus battle follows at once.
    std::uint8_t isShortcut;  ///< This battle counts for several.
    std::array<std::uint8_t, 2> unused50;
    PerPlace deepestFloors;
    std::int32_t keys;          ///< For treasures.
    std::int32_t keysPerVisit;  ///< How many the party has when a visit begins.
    std::int32_t unused76;
    std::array<SDungeonQuestSlot, 3> activeQuests;
    PerPlace floors;
    PerPlace returnFloors;  ///< Where the next visit can begin; 0 for none.
    PerPlace openAreas;     ///< How many areas the player can choose from.
    std::array<std::int32_t, QuestCount> questStates;
    std::array<std::uint8_t, QuestCount> newQuests;
    std::array<std::uint8_t, 3> unused713;
    std::int32_t visits;
    PerPlace reachedAreas;
    PerPlace areaLimits;  ///< How many areas the story allowed when that was last checked.
    Pair blanks;          ///< Objects that were nothing.
    Pair battles;         ///< Ordinary ones: in all, and since the last bonus battle.
    Pair bonusBattles;    ///< In all, and one right after the other.
    std::int32_t steps;
    std::uint8_t isInterrupted;  ///< The next visit goes on with this one, at the beginning of its floor.
    std::uint8_t unused781;
    std::uint8_t acceptsEvents;  ///< A floor is about to be built, and scripts can add to it.
    std::uint8_t unused783;
    std::array<std::int16_t, 5> audienceShares;  ///< Of an interrupted visit.
    std::int16_t unused794;
    std::int32_t audienceApproval;
    std::uint8_t hasExtraMap;  ///< The next floor to be built is one of the extra maps.
    std::array<std::uint8_t, 268> unused801;
    std::uint8_t unused1069;
    std::int16_t luck;
    std::uint16_t luckSteps;     ///< Until it ends.
    std::uint16_t luckDuration;  ///< What `luckSteps` began with.
    std::array<std::uint8_t, 4> unused1076;

    bool operator==(const SDungeonRecord&) const = default;
};

class CDungeonSaveData : public SDungeonRecord {
public:
    static constexpr std::size_t Size = 1080;
    static constexpr std::int32_t FloorCount = 120;
    static constexpr std::int32_t FloorsOfAnArea = 10;
    static constexpr std::int32_t AreaCount = 12;

    CDungeonSaveData() { Reset(); }
    void Reset();
    bool operator==(const CDungeonSaveData&) const = default;

    HRESULT Write(File& file) const;
    /// The record stays as it was when the file ends early.
    HRESULT Read(File& file);

    /// Forgets the last visit, but for what was reached.
    void BeginVisit();
    /// The next one begins anew.
    void EndVisit();
    void CountBlank();
    void CountBattle();
    /// A counter as scripts name it: 0 for the first number of the pair, 1 for the second. Any other is its own answer.
    static std::int32_t GetCounter(const Pair& counters, std::int32_t which) {
        return which == 0 || which == 1 ? counters[static_cast<std::size_t>(which)] : which;
    }
    void SetLuck(std::int16_t value, std::uint16_t duration);

    /// What a list by places has; null, with a line in the log, for a place that doesn't exist.
    std::int32_t* AtPlace(PerPlace SDungeonRecord::*list, std::int32_t which);
    /// The same, or -1.
    std::int32_t GetAtPlace(PerPlace SDungeonRecord::*list, std::int32_t which) const;
    /// The next visit can begin on floor `from`, or without `itself` on the one below it; 0 when that isn't open.
    void SetReturnFloor(std::int32_t which, std::int32_t from, bool itself);
    /// The deepest floor that is open.
    std::int32_t GetOpenFloor(std::int32_t which) const;

    /// Slots count from 0. Null for one that doesn't exist.
    SDungeonQuestSlot* GetActiveQuest(std::int32_t slot);
    bool HasActiveQuest(std::int32_t quest) const;
    /// Which slot took it; -1 when others have all.
    std::int32_t AddActiveQuest(std::int32_t quest, std::uint64_t now);

    // Quests count from 1. S_FALSE, with a line in the log, for one that doesn't exist, or that is cleared before it
    // was open.
    HRESULT QuestOpen(std::int32_t quest);
    bool QuestOpenCheck(std::int32_t quest) const;
    bool QuestOpenNewCheck(std::int32_t quest) const;
    void QuestNotNew(std::int32_t quest);
    HRESULT QuestClear(std::int32_t quest, bool isRepeatable);
    bool QuestClearCheck(std::int32_t quest) const;  ///< Also true for one that doesn't exist.

private:
    DungeonQuestState GetState(std::int32_t quest) const;
};
static_assert(sizeof(CDungeonSaveData) == CDungeonSaveData::Size);

inline constexpr SavePartKey<CDungeonSaveData> DungeonSavePart{SavePart::Dungeon};
