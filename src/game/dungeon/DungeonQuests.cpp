#include "DungeonQuests.h"

#include <algorithm>

#include "DataChar.h"
#include "DungeonTables.h"
#include "DungeonVariables.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveData.h"

namespace {

constexpr std::size_t QuestCount = CDungeonSaveData::QuestCount;

constexpr std::u16string_view WrongCount = u"QUESTの数があっていません\n 定義 = %d 讀取 = %d\n";
constexpr std::u16string_view WrongMissionDetailCount = u"未探索的MISSION數\n 定義 = %d LOAD = %d\n";

template <typename Row>
HRESULT Load(std::vector<Row>& rows, std::u16string_view name, std::size_t expected,
             std::u16string_view complaint = WrongCount) {
    TRY(LogHr(LoadDungeonTable(rows, name)));
    if (rows.size() != expected) {
        LogPrint(Here(), LogType::Error, complaint, expected, rows.size());
    }
    return S_OK;
}

const SQuestData::Entries& TargetsOf(std::int32_t quest) {
    static const SQuestData None;
    const SQuestData* const data = DungeonGetQuestData(quest);
    return (data ? data : &None)->targets;
}

/// The first stack that can be handed over. What is worn or unidentified doesn't hide it.
CItemInfo* FindDelivery(std::int32_t container, std::u16string_view name) {
    for (const auto& [key, item] : GetItemInfoCtrl().Stacks(container).Equal(name)) {
        if (item->count > 0 && !item->IsUnidentified()) {
            return item;
        }
    }
    return nullptr;
}

/// From the first container that has any. Each piece of equipment is a stack of its own.
void TakeDelivery(const SQuestEntry& entry) {
    int missing = entry.count;
    for (std::int32_t container = 0; container < ContainerCount && missing == entry.count; ++container) {
        while (CItemInfo* const item = missing > 0 ? FindDelivery(container, entry.name) : nullptr) {
            const int taken = std::min<int>(missing, item->count);
            missing -= taken;
            item->SubCount(taken);
            if (item->count <= 0) {
                MayFail(GetItemInfoCtrl().DeleteItem(*item, &GetSkillInfoCtrl()));
            }
        }
    }
}

}  // namespace

SQuestTables& TheQuestTables() {
    static SQuestTables tables;
    return tables;
}

HRESULT DungeonQuestTablesLoad() {
    SQuestTables& tables = TheQuestTables();
    tables = {};
    TRY(Load(tables.quests, u"DUNGEON_QUEST.bin", QuestCount));
    TRY(Load(tables.questDetails, u"DUNGEON_QUEST_DETAIL.bin", QuestCount));
    TRY(Load(tables.missions, u"DUNGEON_MISSION.bin", SQuestTables::MissionCount));
    TRY(Load(tables.missionDetails, u"DUNGEON_MISSION_DETAIL.bin", SQuestTables::MissionCount,
             WrongMissionDetailCount));
    return LogHr(LoadDungeonTable(tables.enterTalks, u"DUNGEON_ENTER_TALK.bin"));
}

CDungeonSaveData& DungeonRecord() {
    return *CurrentGameState().Find(DungeonSavePart);
}

const SQuestData* DungeonGetQuestData(std::int32_t quest) {
    return RowAt(TheQuestTables().quests, std::int64_t{quest} - 1);
}

const SQuestDetail* DungeonGetQuestDetail(std::int32_t quest) {
    return RowAt(TheQuestTables().questDetails, std::int64_t{quest} - 1);
}

std::int32_t DungeonGetMissionExecNo() {
    return DungeonGetVariable(DungeonVariable::MissionExecNo);
}

const SQuestDetail* DungeonGetMissionDetail() {
    return RowAt(TheQuestTables().missionDetails, std::int64_t{DungeonGetMissionExecNo()} - 1);
}

HRESULT DungeonQuestAccept(std::int32_t quest) {
    if (quest < 1 || quest > static_cast<std::int32_t>(QuestCount)) {
        LogPrint(Here(), LogType::Error, u"QUEST編號が範囲を超えています NO = %d", quest);
        return S_FALSE;
    }
    for (const SQuestEntry& target : TargetsOf(quest)) {
        GetCharInfoList().RemoveDefeatCount(target.name);
    }
    CDungeonSaveData& record = DungeonRecord();
    if (record.HasActiveQuest(quest)) {
        return S_OK;
    }
    const std::int32_t slot = record.AddActiveQuest(quest, LocalSaveCurrentHeader().playTime);
    if (slot < 0) {
        return S_FALSE;
    }
    DungeonSetQuestNoVar(slot, quest);
    DungeonSetQuestProgressVar(slot, record.activeQuests[static_cast<std::size_t>(slot)].progress);
    return S_OK;
}

HRESULT DungeonQuestClear(std::int32_t quest) {
    const SQuestData* const data = DungeonGetQuestData(quest);
    return DungeonRecord().QuestClear(quest, data && data->isRepeatable != 0);
}

HRESULT DungeonQuestReport(std::int32_t slot) {
    const SDungeonQuestSlot* const active = DungeonRecord().GetActiveQuest(slot);
    if (!active) {
        return S_FALSE;
    }
    if (active->quest != 0 && active->isCompleted) {
        MayFail(DungeonQuestClear(active->quest));
        MayFail(DungeonQuestCancel(slot));
    }
    return S_OK;
}

HRESULT DungeonQuestCancel(std::int32_t slot) {
    const SDungeonQuestSlot* const active = DungeonRecord().GetActiveQuest(slot);
    const SQuestData* const data = active ? DungeonGetQuestData(active->quest) : nullptr;
    if (data && !data->keepsDeliveries) {
        for (const SQuestEntry& delivery : data->deliveries) {
            if (delivery.count > 0) {
                TakeDelivery(delivery);
            }
        }
    }
    return DungeonActiveQuestClear(slot);
}

HRESULT DungeonActiveQuestClear(std::int32_t slot) {
    SDungeonQuestSlot* const active = DungeonRecord().GetActiveQuest(slot);
    if (!active) {
        return S_FALSE;
    }
    if (active->quest != 0) {
        *active = {.acceptedAt = active->acceptedAt};
        DungeonSetQuestNoVar(slot, 0);
        DungeonSetQuestProgressVar(slot, 0);
    }
    return S_OK;
}

void DungeonSetQuestCompleted(bool isCompleted) {
    if (SDungeonQuestSlot* const active =
            DungeonRecord().GetActiveQuest(DungeonGetVariable(DungeonVariable::QuestIndex))) {
        active->isCompleted = isCompleted ? 1 : 0;
    }
}

bool DungeonAnyQuestCompleted() {
    return std::ranges::any_of(DungeonRecord().activeQuests,
                               [](const SDungeonQuestSlot& slot) { return slot.isCompleted != 0; });
}

bool DungeonQuestConditionCheck(std::int32_t quest) {
    const SQuestData* const data = DungeonGetQuestData(quest);
    return data &&
           std::ranges::all_of(
               data->deliveries,
               [](const SQuestEntry& delivery) { return DungeonGetBagItemCount(delivery.name) >= delivery.count; }) &&
           std::ranges::all_of(data->targets, [](const SQuestEntry& target) {
               return DungeonGetDefeatCount(target.name) >= target.count;
           });
}

bool DungeonIsQuestDone(const SDungeonQuestSlot& active) {
    const SQuestData* const data = DungeonGetQuestData(active.quest);
    const auto wantsAny = [](const SQuestData::Entries& entries) {
        return std::ranges::any_of(entries, [](const SQuestEntry& entry) { return entry.count > 0; });
    };
    return data &&
           (active.isCompleted || (!data->hasDeed && (wantsAny(data->targets) || wantsAny(data->deliveries)))) &&
           DungeonQuestConditionCheck(active.quest);
}

std::int32_t DungeonGetDefeatCount(std::u16string_view enemy) {
    return GetCharInfoList().GetDefeatCount(enemy);
}

std::int32_t DungeonGetBagItemCount(std::u16string_view item) {
    std::int32_t count = 0;
    for (const auto& [key, stack] : GetItemInfoCtrl().Stacks(BagContainer).Equal(item)) {
        count += stack->IsUnidentified() ? 0 : stack->count;
    }
    return count;
}

void DungeonQuestStoreDefeatCounts() {
    for (SDungeonQuestSlot& slot : DungeonRecord().activeQuests) {
        std::ranges::transform(TargetsOf(slot.quest), slot.defeats.begin(),
                               [](const SQuestEntry& target) { return DungeonGetDefeatCount(target.name); });
    }
}

void DungeonQuestRestoreDefeatCounts() {
    for (const SDungeonQuestSlot& slot : DungeonRecord().activeQuests) {
        const SQuestData::Entries& targets = TargetsOf(slot.quest);
        for (std::size_t i = 0; i < targets.size(); ++i) {
            if (slot.defeats[i] > DungeonGetDefeatCount(targets[i].name)) {
                GetCharInfoList().SetDefeatCount(targets[i].name, slot.defeats[i]);
            }
        }
    }
}
