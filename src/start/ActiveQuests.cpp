#include "ActiveQuests.h"

#include "DungeonQuests.h"

namespace {

void AddCounts(SStatusMenuQuest& quest, const SQuestData::Entries& wanted,
               std::int32_t (*count)(std::u16string_view name)) {
    for (const SQuestEntry& entry : wanted) {
        if (entry.count > 0) {
            quest.counts.push_back({std::u16string(entry.name), count(entry.name), entry.count});
        }
    }
}

SStatusMenuQuest Describe(const SQuestDetail& texts) {
    SStatusMenuQuest quest;
    quest.title = texts.title;
    quest.client = texts.text2;
    quest.text = texts.text3;
    for (const auto& line : texts.texts) {
        quest.text += u'\n' + std::u16string(line);
    }
    return quest;
}

}  // namespace

std::vector<SStatusMenuQuest> GetActiveQuests() {
    std::vector<SStatusMenuQuest> quests;
    if (const SQuestDetail* const mission = DungeonGetMissionDetail()) {
        quests.push_back(Describe(*mission));
    }
    for (const SDungeonQuestSlot& slot : DungeonRecord().activeQuests) {
        const SQuestData* const data = DungeonGetQuestData(slot.quest);
        const SQuestDetail* const texts = DungeonGetQuestDetail(slot.quest);
        if (!data || !texts) {
            continue;
        }
        SStatusMenuQuest& quest = quests.emplace_back(Describe(*texts));
        AddCounts(quest, data->targets, DungeonGetDefeatCount);
        AddCounts(quest, data->deliveries, DungeonGetBagItemCount);
        quest.isCompleted = DungeonIsQuestDone(slot);
    }
    return quests;
}
