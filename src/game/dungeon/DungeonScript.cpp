#include "DungeonScript.h"

#include <algorithm>
#include <functional>
#include <limits>

#include "DungeonAreas.h"
#include "DungeonControl.h"
#include "DungeonQuests.h"
#include "DungeonVariables.h"
#include "app/CrtRand.h"
#include "scenariocontrol/AdvScriptContext.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "scenariocontrol/ScriptText.h"

namespace {

using Record = CDungeonSaveData;

/// Some answers go to the story's result, not to a variable that the command names.
HRESULT Result(ScriptCall& call, bool value) {
    if (std::int32_t* const result = ScenarioFindVariable(ScenarioResultName)) {
        *result = value ? 1 : 0;
    }
    return call.Next();
}

// Where the party is, and how far it has come.

template <std::int32_t SDungeonRecord::*Value>
HRESULT Get(ScriptCall& call, std::int32_t& answer) {
    answer = DungeonRecord().*Value;
    return call.Next();
}
template <Record::PerPlace SDungeonRecord::*List>
HRESULT GetAtPlace(ScriptCall& call, std::int32_t& answer, std::int32_t place) {
    answer = DungeonRecord().GetAtPlace(List, place);
    return call.Next();
}
template <Record::Pair SDungeonRecord::*Counters>
HRESULT GetCount(ScriptCall& call, std::int32_t& answer, std::int32_t which) {
    answer = Record::GetCounter(DungeonRecord().*Counters, which);
    return call.Next();
}

HRESULT GetPlace4OpenArea(ScriptCall& call, std::int32_t& answer) {
    constexpr std::int32_t LastPlace = 4;
    return GetAtPlace<&Record::openAreas>(call, answer, LastPlace);
}

HRESULT SetOpenArea(ScriptCall& call, std::int32_t place, std::int32_t areas) {
    if (std::int32_t* const open = DungeonRecord().AtPlace(&Record::openAreas, place)) {
        *open = std::clamp(areas, 0, Record::AreaCount);
    }
    return call.Next();
}
HRESULT SetReachedBlock(ScriptCall& call, std::int32_t place, std::int32_t block) {
    const bool isKnown = block >= 1 && block <= Record::AreaCount;
    RecordFloorReached(place, isKnown ? block * Record::FloorsOfAnArea : 0);
    return call.Next();
}
HRESULT UpdateOpenAreas(ScriptCall& call, std::int32_t& answer) {
    answer = static_cast<std::int32_t>(DungeonUpdateOpenAreas());
    return call.Next();
}
HRESULT AddKeys(ScriptCall& call, std::int32_t keys) {
    constexpr std::int64_t Most = std::numeric_limits<std::int32_t>::max();
    std::int32_t& all = DungeonRecord().keysPerVisit;
    all = static_cast<std::int32_t>(std::clamp<std::int64_t>(std::int64_t{all} + keys, 0, Most));
    return call.Next();
}

// The party.

HRESULT GetCharaLevel(ScriptCall& call, std::int32_t& answer, std::int32_t character) {
    answer = DungeonGetCharaLevel(character);
    return call.Next();
}
template <std::int32_t (*Count)(std::u16string_view)>
HRESULT CountNamed(ScriptCall& call, std::int32_t& answer, const std::u16string& name) {
    answer = Count(name);
    return call.Next();
}

// Quests.

template <HRESULT (*Change)(std::int32_t)>
HRESULT ChangeQuest(ScriptCall& call, std::int32_t which) {
    if (Change(which) != S_OK) {
        call.ReportMistake(Here(), u"there is no quest %d that this could happen to now", which);
    }
    return call.Next();
}
HRESULT QuestOpen(std::int32_t quest) {
    return DungeonRecord().QuestOpen(quest);
}
template <bool (Record::*Check)(std::int32_t) const>
HRESULT CheckQuest(ScriptCall& call, std::int32_t& answer, std::int32_t quest) {
    answer = (DungeonRecord().*Check)(quest) ? 1 : 0;
    return call.Next();
}
HRESULT QuestConditionCheck(ScriptCall& call, std::int32_t& answer) {
    answer = DungeonQuestConditionCheck(DungeonGetVariable(DungeonVariable::QuestNo)) ? 1 : 0;
    return call.Next();
}
HRESULT SetQuestCompleted(ScriptCall& call, bool isCompleted) {
    DungeonSetQuestCompleted(isCompleted);
    return call.Next();
}
HRESULT AnyQuestCompleted(ScriptCall& call, std::int32_t& answer) {
    answer = DungeonAnyQuestCompleted() ? 1 : 0;
    return call.Next();
}

// What the next floor gets.

HRESULT AddQuestParty(ScriptCall& call, IAdvScriptContext& story, const std::u16string& party, std::int32_t chance) {
    return Result(call, DungeonAddQuestParty(story.GetDungeonTask(), party, chance));
}
HRESULT AddQuestItem(ScriptCall& call, IAdvScriptContext& story, const std::u16string& item, std::int32_t chance) {
    return Result(call, DungeonAddQuestItem(story.GetDungeonTask(), item, chance));
}
HRESULT AddQuestPartyUndefeated(ScriptCall& call, IAdvScriptContext& story, const std::u16string& enemy,
                                const std::u16string& party, std::int32_t chance) {
    return DungeonGetDefeatCount(enemy) > 0 ? Result(call, false) : AddQuestParty(call, story, party, chance);
}

// What is said.

HRESULT ChoiceTalk(ScriptCall& call, IAdvScriptContext& story, std::int32_t& answer, std::int32_t table,
                   std::int32_t /*unused*/) {
    answer = DungeonChoiceTalk(story.GetDungeonTask(), table);
    return call.Next();
}
HRESULT ChooseEnterTalk(ScriptCall& call, std::int32_t setting) {
    MayFail(DungeonChooseEnterTalk(setting, CrtRand));
    return call.Next();
}
HRESULT TalkOpen(ScriptCall& call, IAdvScriptContext& story) {
    DungeonTalkOpen(story.GetDungeonTask());
    return call.Next();
}
HRESULT SetMessage(ScriptCall& call, IAdvScriptContext& story, const std::u16string& text, std::int32_t /*unused*/) {
    DungeonSetMessage(story.GetDungeonTask(), AdvScriptUnescape(text));
    return call.Next();
}

HRESULT ReturnToSurface(ScriptCall& call, IAdvScriptContext& story) {
    DungeonReturnToSurface(story.GetDungeonTask());
    return call.Next();
}
HRESULT Nop(ScriptCall& call, std::int32_t /*unused*/) {
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<ChoiceTalk>(343, "dungeon-talk"),
    Command<Get<&Record::floor>>(359, "dungeon-floor"),
    Command<SetQuestCompleted>(360, "quest-completed"),
    Command<CountNamed<DungeonGetDefeatCount>>(371, "dungeon-defeats"),
    Command<ChangeQuest<DungeonQuestAccept>>(372, "quest-accept"),
    Command<Get<&Record::place>>(373, "dungeon-place"),
    Command<Get<&Record::setting>>(374, "dungeon-setting"),
    Command<Get<&Record::bt>>(375, "dungeon-battles-to-bonus"),
    Command<Get<&Record::btMode>>(376, "dungeon-mode"),
    Command<GetAtPlace<&Record::floors>>(377, "dungeon-floor-of"),
    Command<GetCount<&Record::blanks>>(378, "dungeon-blanks"),
    Command<GetCount<&Record::battles>>(379, "dungeon-battles"),
    Command<GetCount<&Record::bonusBattles>>(380, "dungeon-bonus-battles"),
    Command<GetCharaLevel>(381, "dungeon-level-of"),
    Command<CountNamed<DungeonGetBagItemCount>>(382, "bag-count"),
    Command<QuestConditionCheck>(383, "quest-condition"),
    Command<SetOpenArea>(384, "dungeon-open"),
    Command<ChangeQuest<QuestOpen>>(385, "quest-open"),
    Command<GetAtPlace<&Record::openAreas>>(386, "dungeon-open-areas"),
    Command<CheckQuest<&Record::QuestOpenCheck>>(387, "quest-is-open"),
    Command<Get<&Record::visits>>(388, "dungeon-visits"),
    Command<AddQuestParty>(389, "quest-party"),
    Command<AddQuestItem>(390, "quest-item"),
    Command<ChangeQuest<DungeonQuestClear>>(391, "quest-clear"),
    Command<CheckQuest<&Record::QuestClearCheck>>(392, "quest-is-cleared"),
    Command<ReturnToSurface>(393, "dungeon-leave"),
    Command<AnyQuestCompleted>(394, "quest-any-completed"),
    Command<ChooseEnterTalk>(395, "dungeon-enter-talk"),
    Command<ChangeQuest<DungeonQuestReport>>(397, "quest-report"),
    Command<UpdateOpenAreas>(405, "dungeon-update-areas"),
    Command<AddQuestPartyUndefeated>(406, "quest-party-once"),
    Command<TalkOpen>(407, "dungeon-talk-open"),
    Command<SetMessage>(408, "dungeon-message"),
    Command<GetPlace4OpenArea>(409, "dungeon-open-areas-4"),
    Command<GetAtPlace<&Record::reachedAreas>>(410, "dungeon-reached-areas"),
    Command<Nop>(412, "dungeon-nop"),
    Command<SetReachedBlock>(413, "dungeon-reached"),
    Command<AddKeys>(414, "dungeon-keys"),
};

}  // namespace

std::span<const ScriptCommand> DungeonCommands() {
    return Commands;
}
