// Quests at the shop's counter: taken, reported, given up.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "StatusMenu.h"

/// A quest that can be taken, or that the party is carrying out.
struct SShopQuest {
    std::int32_t quest = 0;
    std::int32_t slot = -1;  ///< -1 unless it is being carried out.
    bool isDone = false;     ///< It can be reported.
    bool isNew = false;
};
/// In the order of their numbers, so that a quest keeps its place when it is taken.
std::vector<SShopQuest> ListShopQuests();
/// Three at most are carried out at once.
bool CanTakeQuest();
HRESULT TakeQuest(std::int32_t quest);
void GiveUpQuest(std::int32_t slot);

/// What the party gets for a quest.
struct SQuestReward {
    std::int32_t money = 0;
    std::vector<std::u16string> names;  ///< Of skills and items, as they are shown.
    CNewAcquisitionItemList items;
    CNewAcquisitionSkillList skills;
};
/// E_FAIL when its conditions don't hold any more, as after its deliveries were sold.
HRESULT ReportQuest(std::int32_t slot, SQuestReward& reward);
