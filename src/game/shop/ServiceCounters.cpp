// The counters for quests, and for forgetting abilities.
#include "CharDataAccess.h"
#include "DungeonQuests.h"
#include "ShopCounters.h"
#include "ShopQuests.h"
#include "charinfo/AbilityLearning.h"
#include "partylist/StdPartyInfo.h"
#include "text/Format.h"

namespace {

std::u16string GetTitle(std::int32_t quest) {
    const SQuestDetail* const detail = DungeonGetQuestDetail(quest);
    return detail ? std::u16string(detail->title) : Format(u"任務%d", quest);
}

/// The money, and the items that there is a chance of. Skills aren't named.
std::u16string DescribeUsualReward(std::int32_t number) {
    const SQuestData* const quest = DungeonGetQuestData(number);
    std::u16string text = quest && quest->reward > 0 ? Format(u"報酬：%d 枚金幣", quest->reward) : std::u16string();
    for (std::size_t i = 0; quest && i < quest->rewardItems.size(); ++i) {
        if (quest->rewardItems[i].count > 0) {
            text += Format(u"%s%s", text.empty() ? u"報酬：" : u"、", quest->rewardItems[i].name);
        }
    }
    return text;
}

std::u16string DescribeReward(const SQuestReward& reward) {
    std::u16string text = u"任務完成！";
    if (reward.money > 0) {
        text += Format(u"\n獲得了 %d 枚金幣的報酬。", reward.money);
    }
    for (const std::u16string& name : reward.names) {
        text += Format(u"\n獲得了「%s」。", name);
    }
    return text;
}

class CQuestCounter final : public IShopCounter {
public:
    std::vector<SShopRow> List() override {
        m_quests = ListShopQuests();
        std::vector<SShopRow> rows;
        for (const SShopQuest& quest : m_quests) {
            const std::u16string_view state = quest.slot < 0 ? u"" : quest.isDone ? u"　（可以回報）" : u"　（進行中）";
            rows.push_back({.name = GetTitle(quest.quest) + std::u16string(state),
                            .isDim = quest.slot < 0 && !CanTakeQuest(),
                            .isNew = quest.isNew});
        }
        return rows;
    }

    std::u16string GetText(std::size_t row) override {
        const SShopQuest& quest = m_quests[row];
        if (quest.isNew) {
            DungeonRecord().QuestNotNew(quest.quest);
        }
        const SQuestDetail* const detail = DungeonGetQuestDetail(quest.quest);
        return detail ? Format(u"%s\n%s\n%s", detail->texts[0], detail->texts[1], DescribeUsualReward(quest.quest))
                      : std::u16string();
    }

    HRESULT Take(std::size_t row, IShopDesk& desk) override {
        const SShopQuest quest = m_quests[row];
        const std::u16string title = GetTitle(quest.quest);
        if (quest.isDone) {
            return Report(quest.slot, desk);
        }
        if (quest.slot >= 0) {
            return desk.Ask(Format(u"要放棄「%s」嗎？", title), CancelButton, [quest] {
                GiveUpQuest(quest.slot);
                return S_OK;
            });
        }
        if (!CanTakeQuest()) {
            return desk.Tell(u"同時只能進行三個任務。");
        }
        return desk.Ask(Format(u"要接受「%s」嗎？", title), AnswerYes, [quest] { return TakeQuest(quest.quest); });
    }

private:
    static HRESULT Report(std::int32_t slot, IShopDesk& desk) {
        SQuestReward reward;
        if (Failed(ReportQuest(slot, reward))) {
            return desk.Tell(u"還沒有達成任務的條件。");
        }
        const std::u16string text = DescribeReward(reward);
        desk.MakeRoomFor(std::move(reward.items), std::move(reward.skills));
        return desk.Tell(text);
    }

    std::vector<SShopQuest> m_quests;
};

class CAbilityCounter final : public IShopCounter {
public:
    std::vector<SShopRow> List() override {
        m_members.clear();
        std::vector<SShopRow> rows;
        for (CCharInfo* const member : TheStdParty.Members()) {
            if (member) {
                m_members.push_back(member);
                rows.push_back(
                    {.name = std::u16string(CharDataGetName(*member)), .isDim = !HasUpgradableAbility(*member)});
            }
        }
        return rows;
    }
    std::u16string GetText(std::size_t /*row*/) override {
        return u"忘記所有習得的能力，取回能力點數。\n技能欄會被清空。";
    }

    HRESULT Take(std::size_t row, IShopDesk& desk) override {
        CCharInfo* const member = m_members[row];
        const std::u16string name(CharDataGetName(*member));
        if (!HasUpgradableAbility(*member)) {
            return desk.Tell(Format(u"%s沒有可以重置的能力。", name));
        }
        return desk.Ask(Format(u"要重置%s的能力嗎？\n技能欄會被清空。", name), CancelButton,
                        [member] { return RefreshAbilityTreeState(*member); });
    }

private:
    std::vector<CCharInfo*> m_members;
};

}  // namespace

std::unique_ptr<IShopCounter> MakeQuestCounter() {
    return std::make_unique<CQuestCounter>();
}

std::unique_ptr<IShopCounter> MakeAbilityCounter() {
    return std::make_unique<CAbilityCounter>();
}
