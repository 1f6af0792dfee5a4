#include "DungeonControl.h"

#include <algorithm>

#include "DungeonEncounters.h"
#include "DungeonWork.h"
#include "charinfo/CharInfo.h"

namespace {

bool Add(CTaskInfo* dungeon, CQuestQueue SDungeonEncounter::*queue, std::u16string_view name, std::int32_t chance) {
    auto* const work = FindWork<CTWork_Dungeon>(dungeon);
    if (!work || work->GetState().record.acceptsEvents == 0 || work->GetState().draws() % Percent >= chance) {
        return false;
    }
    // True even when there is no room for the name: the answer is about the chance only.
    MayFail((work->GetState().encounter.*queue).Add(name));
    return true;
}

}  // namespace

std::int32_t DungeonGetCharaLevel(std::int32_t number) {
    constexpr std::int32_t Highest = 99, Last = 4;
    if (number < 0 || number > Last) {
        return Highest;
    }
    if (number > 0) {
        const CCharInfo* const member = FindPartyMember(number);
        return member ? member->status.level : 0;
    }
    std::int32_t lowest = Highest;
    for (std::int32_t each = 1; each <= Last; ++each) {
        const CCharInfo* const member = FindPartyMember(each);
        lowest = member ? std::min<std::int32_t>(lowest, member->status.level) : lowest;
    }
    return lowest;
}

std::int32_t DungeonChoiceTalk(CTaskInfo* dungeon, std::int32_t table) {
    auto* const work = FindWork<CTWork_Dungeon>(dungeon);
    return work ? work->ChoiceTalk(table) : 0;
}

void DungeonReturnToSurface(CTaskInfo* dungeon) {
    if (auto* const work = FindWork<CTWork_Dungeon>(dungeon)) {
        work->ReturnToSurface();
    }
}

void DungeonTalkOpen(CTaskInfo* dungeon) {
    if (auto* const work = FindWork<CTWork_Dungeon>(dungeon)) {
        work->TalkOpen();
    }
}

void DungeonSetMessage(CTaskInfo* dungeon, std::u16string_view text) {
    if (auto* const work = FindWork<CTWork_Dungeon>(dungeon)) {
        work->SetMessage(text);
    }
}

bool DungeonAddQuestParty(CTaskInfo* dungeon, std::u16string_view name, std::int32_t chance) {
    return Add(dungeon, &SDungeonEncounter::questEnemies, name, chance);
}
bool DungeonAddQuestItem(CTaskInfo* dungeon, std::u16string_view name, std::int32_t chance) {
    return Add(dungeon, &SDungeonEncounter::questItems, name, chance);
}
