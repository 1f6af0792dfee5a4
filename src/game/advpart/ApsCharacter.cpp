#include "ApsCharacter.h"

#include <algorithm>

#include "CharacterCode.h"
#include "DataChar.h"
#include "GameTables.h"
#include "SlotRules.h"
#include "charinfo/AbilityLearning.h"
#include "partylist/StdPartyInfo.h"
#include "skillinfo/AbilityTrees.h"

CCharInfo* FindHeroine(const ScriptCall& call, std::int32_t number) {
    const std::u16string_view code = GameGetCharacterCode(static_cast<std::uint32_t>(number));
    if (code.empty()) {
        call.ReportMistake(Here(), u"角色番号が不正です。");
        return nullptr;
    }
    CCharInfo* const heroine = FindCharInfo(code);
    if (!heroine) {
        call.ReportMistake(Here(), u"角色 \"%s\" は存在していません。", code);
    }
    return heroine;
}

namespace {

constexpr std::int32_t Whole = 100;  ///< Percent.

// Who there is.

HRESULT Create(std::uint32_t preset, CCharInfo*& character) {
    TRY(LogHr(CreateCharFromSetting(preset, true, character)));
    return LogHr(LearnInitialAbilities(*character));
}

void HealAndRecharge(CCharInfo& character) {
    character.HealByPercent(Whole);
    character.RecoverSkillCharges(Whole);
}

/// Then nobody is made: a second one, whom no command finds, would keep the skills that the first one takes off.
bool IsThere(std::uint32_t preset) {
    const SCharSettingData* const setting = TheGameTables().charSettings.GetAt(preset);
    return setting && FindCharInfo(setting->charName);
}

/// Chapters may each begin with it.
HRESULT CreateHeroines(ScriptCall& call) {
    constexpr std::uint32_t HeroineCount = 4;
    for (std::uint32_t preset = 1; preset <= HeroineCount; ++preset) {
        if (IsThere(preset)) {
            continue;
        }
        CCharInfo* heroine = nullptr;
        TRY(Create(preset, heroine));
        HealAndRecharge(*heroine);
    }
    return call.Next();
}

HRESULT CreateCharacter(ScriptCall& call, std::int32_t preset) {
    CCharInfo* character = nullptr;
    if (IsThere(static_cast<std::uint32_t>(preset))) {
        call.ReportMistake(Here(), u"the character of preset %d is there already", preset);
    } else if (Failed(Create(static_cast<std::uint32_t>(preset), character))) {
        call.ReportMistake(Here(), u"the character of preset %d can't be created", preset);
    }
    return call.Next();
}

HRESULT DeleteCharacter(ScriptCall& call, std::int32_t number) {
    if (CCharInfo* const heroine = FindHeroine(call, number)) {
        for (std::size_t place = 0; place < CCharInfo::EquipmentCount; ++place) {
            TRY(WearItem(*heroine, place, nullptr));  // what she wears stays with the party
        }
        DeleteCharInfo(heroine);
    }
    return call.Next();
}

// The party.

std::int32_t FindPlace(const CCharInfo* member) {
    const auto& members = TheStdParty.Members();
    const auto place = std::ranges::find(members, member);
    return place != members.end() ? static_cast<std::int32_t>(place - members.begin()) : -1;
}

HRESULT SetPlace(ScriptCall& call, std::int32_t place, std::int32_t number) {
    if (place < 0 || place >= static_cast<std::int32_t>(CStdPartyInfo::PlaceCount)) {
        call.ReportMistake(Here(), u"ロール指定が不正です。");
        return call.Next();
    }
    CCharInfo* const heroine = number >= 0 ? FindHeroine(call, number) : nullptr;
    if (heroine || number < 0) {
        TheStdParty.RemoveMember(heroine);
        TRY(LogHr(TheStdParty.SetMember(static_cast<std::size_t>(place), heroine)));
    }
    return call.Next();
}

HRESULT Join(ScriptCall& call, std::int32_t number) {
    CCharInfo* const heroine = FindHeroine(call, number);
    const std::int32_t free = FindPlace(nullptr);
    if (heroine && free >= 0 && FindPlace(heroine) < 0) {
        TRY(LogHr(TheStdParty.SetMember(static_cast<std::size_t>(free), heroine)));
    }
    return call.Next();
}

HRESULT Leave(ScriptCall& call, std::int32_t number) {
    if (const CCharInfo* const heroine = FindHeroine(call, number)) {
        TheStdParty.RemoveMember(heroine);
    }
    return call.Next();
}

HRESULT GetPlace(ScriptCall& call, std::int32_t& place, std::int32_t number) {
    if (const CCharInfo* const heroine = FindHeroine(call, number)) {
        place = FindPlace(heroine);
    }
    return call.Next();
}

// Health and charges.

void Heal(CCharInfo* character, std::int32_t percent) {
    if (character) {
        character->Recalc();
        character->HealByPercent(percent);
    }
}
void Recharge(CCharInfo* character) {
    if (character) {
        character->Recalc();
        character->RecoverSkillCharges(Whole);
    }
}

HRESULT HealOne(ScriptCall& call, std::int32_t number, std::int32_t percent) {
    Heal(FindHeroine(call, number), percent);
    return call.Next();
}
HRESULT HealParty(ScriptCall& call, std::int32_t percent) {
    for (CCharInfo* const member : TheStdParty.Members()) {
        Heal(member, percent);
    }
    return call.Next();
}
HRESULT RechargeOne(ScriptCall& call, std::int32_t number) {
    Recharge(FindHeroine(call, number));
    return call.Next();
}
HRESULT RechargeParty(ScriptCall& call) {
    std::ranges::for_each(TheStdParty.Members(), Recharge);
    return call.Next();
}

// Skills and abilities.

HRESULT AddSkill(ScriptCall& call, const std::u16string& skill, std::int32_t level) {
    if (!GetSkillInfoCtrl().CreateSkill(skill, level, true)) {
        call.ReportMistake(Here(), u"技能 \"%s\" Lv=%d を作成できませんでした。", skill, level);
    }
    return call.Next();
}

HRESULT CountSkill(ScriptCall& call, std::int32_t& count, const std::u16string& skill) {
    const auto countIn = [&skill](const CNameMap<CSkillInfo>& skills) {
        return std::ranges::count_if(skills, [&skill](const auto& entry) {
            const CSkillInfo& owned = *entry.second;
            return skill == (owned.IsRandom() ? owned.define->key.View() : owned.data.key.View());
        });
    };
    const CSkillInfoCtrl& skills = GetSkillInfoCtrl();
    count = static_cast<std::int32_t>(countIn(skills.SkillCopies()) + countIn(skills.RandomSkills()));
    return call.Next();
}

/// Null, with a word to the script's author, for what the heroine can't learn.
const CAbilityAcquisitionData* FindAbility(const ScriptCall& call, const CCharInfo& heroine,
                                           std::u16string_view ability) {
    const SCharAbilityTree* const entry = FindAbilityTreeEntry(heroine.define->key);
    if (!entry) {
        call.ReportMistake(Here(), u"角色 \"%s\" のアビリティ習得情報が存在していません。", heroine.define->key);
        return nullptr;
    }
    const CAbilityAcquisitionData* const node = entry->tree.Find(ability);
    if (!node) {
        call.ReportMistake(Here(), u"角色 \"%s\" にアビリティ \"%s\" の習得情報が存在していません。",
                           heroine.define->key, ability);
    }
    return node;
}

HRESULT LearnAbility(ScriptCall& call, std::int32_t number, const std::u16string& ability, std::int32_t level) {
    CCharInfo* const heroine = FindHeroine(call, number);
    const CAbilityAcquisitionData* const node = heroine ? FindAbility(call, *heroine, ability) : nullptr;
    if (node) {
        const std::int32_t last = TheGameTables().abilities.HighestLevel(ability, 1);
        SetAbilityLearned(heroine->learning.GetOrAdd(ability),
                          static_cast<std::uint32_t>(level < 0 ? node->baseLevel : std::min(level, last)));
        TRY(LogHr(LearnAcquirableAbilities(*heroine)));
    }
    return call.Next();
}

/// Up to the level `target`, as far as her points go.
void BuyLevels(const ScriptCall& call, CCharInfo& heroine, const std::u16string& ability, std::int32_t target) {
    SAbilityLearning& learned = heroine.learning.GetOrAdd(ability);
    SetAbilityLearned(learned, 0);
    for (auto level = static_cast<std::int32_t>(learned.learnedLevel); level < target; ++level) {
        const std::int32_t cost = GetAbilityLevelCost(ability, level);
        if (cost == 0) {
            return;
        }
        if (heroine.abilityPoints < cost) {
            call.ReportMistake(Here(), u"角色 \"%s\" にアビリティ \"%s\" Lv %u を習得させるためのＡＰが足りません。",
                               heroine.define->key, ability, level);
            return;
        }
        ++learned.learnedLevel;
        heroine.SpendAbilityPoints(cost);
    }
}

HRESULT RaiseAbility(ScriptCall& call, std::int32_t number, const std::u16string& ability, std::int32_t target) {
    CCharInfo* const heroine = FindHeroine(call, number);
    if (heroine && FindAbility(call, *heroine, ability)) {
        BuyLevels(call, *heroine, ability, target);
        TRY(LogHr(LearnAcquirableAbilities(*heroine)));
        HealAndRecharge(*heroine);
    }
    return call.Next();
}

HRESULT IsAbilityLearned(ScriptCall& call, std::int32_t& answer, std::int32_t number, const std::u16string& ability) {
    if (const CCharInfo* const heroine = FindHeroine(call, number)) {
        const SAbilityLearning* const learned = heroine->learning.Find(ability);
        answer = learned && learned->IsUnlocked() ? 1 : 0;
    }
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<CreateHeroines>(367, "heroines-create"),
    Command<GetPlace>(368, "party-place-of"),
    Command<SetPlace>(369, "party-place"),
    Command<AddSkill>(370, "skill-add"),
    Command<CreateCharacter>(398, "character-create"),
    Command<DeleteCharacter>(399, "character-delete"),
    Command<LearnAbility>(400, "ability-learn"),
    Command<HealOne>(401, "heal"),
    Command<HealParty>(402, "party-heal"),
    Command<RechargeOne>(403, "recharge"),
    Command<RechargeParty>(404, "party-recharge"),
    Command<Leave>(422, "party-leave"),
    Command<Join>(423, "party-join"),
    Command<CountSkill>(438, "skill-count"),
    Command<IsAbilityLearned>(439, "ability-learned"),
    Command<RaiseAbility>(444, "ability-raise"),
};

}  // namespace

std::span<const ScriptCommand> ApsCharacterCommands() {
    return Commands;
}
