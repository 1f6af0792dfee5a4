#include "ShopQuests.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "DataChar.h"
#include "DungeonQuests.h"
#include "InventoryRules.h"
#include "ShopSaveData.h"
#include "app/CrtRand.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"

namespace {

constexpr int Certain = 1000;

bool RollReward(const SQuestEntry& reward) {
    return reward.count > 0 && CrtRand() % Certain < reward.count;
}

/// What a full stack in the bag has no room for goes to the storage, unless there may be only one of it.
void GiveItem(std::u16string_view name, SQuestReward& reward) {
    CItemInfoCtrl& items = GetItemInfoCtrl();
    const CItemInfo* const stack = items.Find(BagContainer, name, CItemInfoCtrl::AnyIndex, true);
    const bool isFull =
        stack && !(stack->data.rules & ItemDefineFlag::OnlyOne) && GetStackRoom(items, *stack, BagContainer, true) <= 0;
    CItemInfo* item = nullptr;
    const HRESULT hr = IsEquipmentItem(name)
                           ? items.AddUniqueItemByName(name, false, &item, BagContainer)
                           : items.AddItemByName(name, false, 1, &item, isFull ? StorageContainer : BagContainer);
    if (Succeeded(LogHr(hr)) && item) {
        reward.items.push_back(item);
        reward.names.emplace_back(ItemDataGetName(*item));
    }
}

void GiveSkill(std::u16string_view key, SQuestReward& reward) {
    if (const CSkillInfo* const skill = GetSkillInfoCtrl().CreateSkill(key, 0)) {
        reward.skills.push_back(skill);
        reward.names.emplace_back(SkillDataGetName(*skill));
    }
}

}  // namespace

std::vector<SShopQuest> ListShopQuests() {
    const CDungeonSaveData& record = DungeonRecord();
    std::vector<SShopQuest> quests;
    for (std::int32_t quest = 1; quest <= static_cast<std::int32_t>(CDungeonSaveData::QuestCount); ++quest) {
        const auto active = std::ranges::find(record.activeQuests, quest, &SDungeonQuestSlot::quest);
        if (active != record.activeQuests.end()) {
            const auto slot = static_cast<std::int32_t>(active - record.activeQuests.begin());
            quests.push_back({.quest = quest, .slot = slot, .isDone = DungeonIsQuestDone(*active)});
        } else if (record.QuestOpenCheck(quest) && DungeonGetQuestData(quest)) {
            quests.push_back({.quest = quest, .isNew = record.QuestOpenNewCheck(quest)});
        }
    }
    return quests;
}

bool CanTakeQuest() {
    return std::ranges::any_of(DungeonRecord().activeQuests, [](const auto& slot) { return slot.quest == 0; });
}

HRESULT TakeQuest(std::int32_t quest) {
    return CanTakeQuest() ? DungeonQuestAccept(quest) : LogFail(E_FAIL);
}

void GiveUpQuest(std::int32_t slot) {
    MayFail(DungeonActiveQuestClear(slot));
}

HRESULT ReportQuest(std::int32_t slot, SQuestReward& reward) {
    reward = {};
    const SDungeonQuestSlot* const active = DungeonRecord().GetActiveQuest(slot);
    const SQuestData* const quest = active ? DungeonGetQuestData(active->quest) : nullptr;
    if (!quest || !DungeonIsQuestDone(*active)) {
        return E_FAIL;
    }
    const std::int32_t number = active->quest;
    MayFail(DungeonQuestClear(number));
    MayFail(DungeonQuestCancel(slot));
    for (const SQuestEntry& skill : quest->rewardSkills) {
        if (RollReward(skill)) {
            GiveSkill(skill.name, reward);
        }
    }
    for (const SQuestEntry& item : quest->rewardItems) {
        if (RollReward(item)) {
            GiveItem(item.name, reward);
        }
    }
    reward.money = std::max(quest->reward, 0);
    AddMoney(reward.money);
    LogPrint(Here(), LogType::Information, u"quest %d is reported : %d things, and %d in the purse", number,
             reward.names.size(), CurrentGameState().Find(ShopSavePart)->money);
    return S_OK;
}
