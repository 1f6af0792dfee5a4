// Quests: taken in the shop, done in the dungeon, followed in the status menu. Their state lies in the dungeon's part
// of the running game. Quests and missions count from 1, the slots of active quests from 0.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "DungeonSaveData.h"
#include "app/LsBinary2.h"

struct SQuestEntry {
    TFixedText<32> name{};
    std::uint16_t count = 0;  ///< 0 for an empty entry. For a reward: its chance in thousandths.

    static void Columns(auto& self, auto&& column) {
        column("name", self.name);
        column("count", self.count);
    }
};
struct SQuestData {
    using Entries = std::array<SQuestEntry, 4>;

    std::uint16_t number = 0;
    Entries targets{};     ///< To defeat.
    Entries deliveries{};  ///< To have in the bag.
    Entries rewardSkills{};
    Entries rewardItems{};
    std::int32_t reward = 0;
    std::int32_t isRepeatable = 0;
    std::int32_t hasDeed = 0;          ///< It also wants what only the dungeon's scripts can tell.
    std::int32_t keepsDeliveries = 0;  ///< The party keeps them.

    static void Columns(auto& self, auto&& column) {
        column("number", self.number);
        column("targets", self.targets);
        column("deliveries", self.deliveries);
        column("rewardSkills", self.rewardSkills);
        column("rewardItems", self.rewardItems);
        column("reward", self.reward);
        column("repeatable", self.isRepeatable);
        column("deed", self.hasDeed);
        column("keepsDeliveries", self.keepsDeliveries);
    }
};

struct SQuestDetail {
    TFixedText<129> title{};
    TFixedText<29> text2{};                  ///< Who gives the quest.
    TFixedText<33> text3{};                  ///< What is to be done, in short.
    std::array<TFixedText<316>, 3> texts{};  ///< More about it.

    static void Columns(auto& self, auto&& column) {
        column("title", self.title);
        column("text2", self.text2);
        column("text3", self.text3);
        column("text4", self.texts[0]);
        column("text5", self.texts[1]);
        column("text6", self.texts[2]);
    }
};

/// Who says what when the party enters. The first four rows each have a weight, in percent, for one of four answers.
struct SEnterTalkTable {
    using PerSetting = std::array<std::uint16_t, 12>;  ///< Three settings, and the first talk's four answers.

    std::uint16_t talk1 = 0;
    PerSetting talk2{}, talk3Same{}, talk3Other{};
    std::uint16_t character1 = 0;
    std::uint16_t character2 = 0;
    PerSetting isOther{};

    static void Columns(auto& self, auto&& column) {
        column("talk1", self.talk1);
        column("talk2", self.talk2);
        column("talk3Same", self.talk3Same);
        column("talk3Other", self.talk3Other);
        column("character1", self.character1);
        column("character2", self.character2);
        column("isOther", self.isOther);
    }
};

struct SQuestTables {
    static constexpr std::size_t MissionCount = 29;

    std::vector<SQuestData> quests;
    std::vector<SQuestDetail> questDetails;
    std::vector<SQuestData> missions;
    std::vector<SQuestDetail> missionDetails;
    std::vector<SEnterTalkTable> enterTalks;
};
SQuestTables& TheQuestTables();
/// Called at start-up, on the job thread. Stops at the first table that can't be loaded.
HRESULT DungeonQuestTablesLoad();

/// The dungeon's part of the running game.
CDungeonSaveData& DungeonRecord();

// Null when there is none.
const SQuestData* DungeonGetQuestData(std::int32_t quest);
const SQuestDetail* DungeonGetQuestDetail(std::int32_t quest);
/// The mission that is being carried out, 0 for none.
std::int32_t DungeonGetMissionExecNo();
const SQuestDetail* DungeonGetMissionDetail();

/// S_FALSE when there is none, or when three others are active. What was beaten before doesn't count.
HRESULT DungeonQuestAccept(std::int32_t quest);
HRESULT DungeonQuestClear(std::int32_t quest);
/// A completed quest is cleared, and its slot becomes free.
HRESULT DungeonQuestReport(std::int32_t slot);
/// The slot becomes free, and the party loses the deliveries, unless the quest lets it keep them.
HRESULT DungeonQuestCancel(std::int32_t slot);
/// Only empties the slot.
HRESULT DungeonActiveQuestClear(std::int32_t slot);
/// For the active quest whose slot the story's variable QuestIndex names.
void DungeonSetQuestCompleted(bool isCompleted);
bool DungeonAnyQuestCompleted();

/// Whether its targets are beaten and its deliveries in the bag.
bool DungeonQuestConditionCheck(std::int32_t quest);
/// Whether it can be reported. The dungeon's scripts say what is done there. Enemies can also be beaten elsewhere, and
/// deliveries bought: that is enough for a quest without a deed.
bool DungeonIsQuestDone(const SDungeonQuestSlot& active);
std::int32_t DungeonGetDefeatCount(std::u16string_view enemy);
std::int32_t DungeonGetBagItemCount(std::u16string_view item);

// Saves don't hold the counts of beaten enemies, but for those that quests ask for.
void DungeonQuestStoreDefeatCounts();
void DungeonQuestRestoreDefeatCounts();
