// Commands with which a script looks at anybody, by side and slot, and chooses for him. Those that answer write into
// their first arguments; ones that are alike differ in what they look at: skills, items or special skills.
#include <algorithm>
#include <compare>

#include "battlescripthandler/BattleCommands.h"
#include "battlescripthandler/BattleLookups.h"

namespace {

HRESULT FindChar(const BattleCall& call, std::int32_t sideCode, std::int32_t slot, CBattleChar*& character) {
    std::int32_t side = 0;
    TRY(BtlScriptResolveSide(call, sideCode, side));
    character = BtlScriptFindChar(side, slot);
    return S_OK;
}

// Choices.

HRESULT SwapPlaces(BattleCall& call, std::int32_t sideCode, std::int32_t a, std::int32_t b) {
    std::int32_t side = 0;
    TRY(BtlScriptResolveSide(call, sideCode, side));
    TRY(LogHr(TheBattleCtrl().SwapSlots(side, a, b)));
    return call.Next();
}

HRESULT Choose(BattleCall& call, std::int32_t side, std::int32_t slot, const SBattleActionPlaces& places) {
    CBattleChar* character = nullptr;
    TRY(FindChar(call, side, slot, character));
    if (character) {
        BtlScriptSelectActionByIndex(*character, places);
    }
    return call.Next();
}
HRESULT ChooseActions(BattleCall& call, std::int32_t side, std::int32_t slot, std::int32_t skill, std::int32_t item,
                      std::int32_t specialSkill) {
    return Choose(call, side, slot, {skill, item, specialSkill});
}
HRESULT ChooseSkill(BattleCall& call, std::int32_t side, std::int32_t slot, std::int32_t skill) {
    return Choose(call, side, slot, {.skill = skill});
}
HRESULT ChooseItem(BattleCall& call, std::int32_t side, std::int32_t slot, std::int32_t item) {
    return Choose(call, side, slot, {.item = item});
}
HRESULT ChooseSpecialSkill(BattleCall& call, std::int32_t side, std::int32_t slot, std::int32_t specialSkill) {
    return Choose(call, side, slot, {.specialSkill = specialSkill});
}

// Questions about somebody.

template <std::int32_t Parameter>
HRESULT GetParameter(BattleCall& call, std::int32_t& result, std::int32_t side, std::int32_t slot) {
    CBattleChar* character = nullptr;
    TRY(FindChar(call, side, slot, character));
    result = character ? character->GetParam(Parameter) : -1;
    return call.Next();
}

template <auto Question, BattleAction Action>
HRESULT AskChosen(BattleCall& call, std::int32_t& result, std::int32_t side, std::int32_t slot) {
    CBattleChar* character = nullptr;
    result = 0;
    TRY(FindChar(call, side, slot, character));
    result = Question(BtlScriptGetChosen(character, Action));
    return call.Next();
}

template <auto Search, BattleAction Action>
HRESULT Find(BattleCall& call, std::int32_t& result, std::int32_t side, std::int32_t slot, std::int32_t wanted) {
    CBattleChar* character = nullptr;
    result = 0;
    TRY(FindChar(call, side, slot, character));
    result = Search(character, Action, wanted);
    return call.Next();
}

template <BattleAction Action>
HRESULT FindByPowers(BattleCall& call, std::int32_t& result, std::int32_t side, std::int32_t slot, std::int32_t power1,
                     std::int32_t power2) {
    CBattleChar* character = nullptr;
    result = 0;
    TRY(FindChar(call, side, slot, character));
    result = BtlScriptFindByValues(character, Action, power1, power2);
    return call.Next();
}

/// 1 and 2 say which of the two powers is the greater one; -1 when there is nothing to compare.
HRESULT CompareChosenPowers(BattleCall& call, std::int32_t& result, std::int32_t side, std::int32_t slot,
                            std::int32_t action) {
    constexpr std::int32_t second = 2;
    CBattleChar* character = nullptr;
    result = -1;
    TRY(FindChar(call, side, slot, character));
    const CCharSkillData* const chosen = character && !character->Has(BattleCharFlag::NoAction)
                                             ? BtlScriptGetChosen(character, static_cast<BattleAction>(action))
                                             : nullptr;
    if (HoldsSkill(chosen)) {
        const std::int32_t order = BtlScriptComparePowers(chosen);
        result = order < 0 ? second : order;
    }
    return call.Next();
}

// Questions about sides.

std::int32_t Compare(std::int32_t a, std::int32_t b) {
    return (a > b) - (a < b);
}

/// How the first one's attacks stand against the second one's defences.
std::array<std::int32_t, 2> CompareFronts(const CBattleChar* attacker, const CBattleChar* defender) {
    constexpr std::int32_t attack1 = 6, attack2 = 7, defence1 = 8, defence2 = 9;
    const bool attacks = attacker && attacker->data, defends = defender && defender->data;
    if (!attacks || !defends) {
        const std::int32_t order = attacks - defends;
        return {order, order};
    }
    return {Compare(attacker->GetParam(attack1), defender->GetParam(defence1)),
            Compare(attacker->GetParam(attack2), defender->GetParam(defence2))};
}

/// Compares the attacks of the side's front with the defences of the other side's front. Without `Attacks` it is the
/// other one that attacks. Whoever isn't there counts as the weaker one.
template <bool Attacks>
HRESULT CompareSides(BattleCall& call, std::int32_t& first, std::int32_t& second, std::int32_t sideCode) {
    std::int32_t side = 0;
    TRY(BtlScriptResolveSide(call, sideCode, side));
    const CBattleChar* const own = BtlScriptFindChar(side, 0);
    const CBattleChar* const other = BtlScriptFindChar(OtherSide(side), 0);
    const std::array<std::int32_t, 2> orders = Attacks ? CompareFronts(own, other) : CompareFronts(other, own);
    first = orders[0];
    second = orders[1];
    return call.Next();
}

bool CanBreak(const CCharSkillData* slot) {
    return HoldsSkill(slot) && (slot->skill.data.effects & SkillEffect::Breaks) != 0 && slot->charges > 0 &&
           !slot->HasUnmetNegativeRequirement(GetBattleParam()->audience.shares);
}

/// Whether anybody there has something that breaks and cancels.
HRESULT HasReadySkill(BattleCall& call, std::int32_t& result, std::int32_t sideCode, bool onlyChosen) {
    std::int32_t side = 0;
    result = 0;
    TRY(BtlScriptResolveSide(call, sideCode, side));
    const CBattleSides::Places& places = TheBattleCtrl().GetPlaces(side);
    result = std::ranges::any_of(places, [&](CBattleChar* character) {
        if (!character || !character->data) {
            return false;
        }
        return onlyChosen ? CanBreak(BtlScriptGetChosen(character, BattleAction::ByPlace))
                          : std::ranges::any_of(BtlScriptGetPlaces(*character, BattleAction::ByPlace), CanBreak);
    });
    return call.Next();
}

HRESULT GetFreePoints(BattleCall& call, std::int32_t& result, std::int32_t sideCode) {
    std::int32_t side = 0;
    result = 0;
    TRY(BtlScriptResolveSide(call, sideCode, side));
    result = TheBattleCtrl().Ap(side).GetFree();
    return call.Next();
}

using enum BattleAction;

constexpr BattleCommand Commands[] = {
    Command<SwapPlaces>(53, "swap"),
    Command<ChooseActions>(54, "choose-for"),
    Command<ChooseSkill>(55, "choose-skill-for"),
    Command<ChooseItem>(56, "choose-item-for"),
    Command<ChooseSpecialSkill>(57, "choose-special-for"),
    Command<GetParameter<0>>(58, "get-level-of"),
    Command<GetParameter<3>>(59, "get-hp-of"),
    Command<GetParameter<4>>(60, "get-max-hp-of"),
    Command<GetParameter<2>>(61, "get-exp-of"),
    Command<GetParameter<6>>(62, "get-attack1-of"),
    Command<GetParameter<7>>(63, "get-attack2-of"),
    Command<GetParameter<8>>(64, "get-defence1-of"),
    Command<GetParameter<9>>(65, "get-defence2-of"),
    Command<GetParameter<10>>(66, "get-amplifier-of"),
    Command<AskChosen<BtlScriptGetActionKindMask, Skill>>(67, "get-skill-kinds-of"),
    Command<AskChosen<BtlScriptGetActionKindMask, Item>>(68, "get-item-kinds-of"),
    Command<AskChosen<BtlScriptGetActionKindMask, SpecialSkill>>(69, "get-special-kinds-of"),
    Command<FindByPowers<Skill>>(70, "find-skill-by-powers-of"),
    Command<FindByPowers<Item>>(71, "find-item-by-powers-of"),
    Command<FindByPowers<SpecialSkill>>(72, "find-special-by-powers-of"),
    Command<AskChosen<BtlScriptGetActionElement, Skill>>(73, "get-skill-flag-of"),
    Command<AskChosen<BtlScriptGetActionElement, Item>>(74, "get-item-flag-of"),
    Command<AskChosen<BtlScriptGetActionElement, SpecialSkill>>(75, "get-special-flag-of"),
    Command<Find<BtlScriptFindUsableByElement, Skill>>(76, "find-skill-by-flag-of"),
    Command<Find<BtlScriptFindUsableByElement, Item>>(77, "find-item-by-flag-of"),
    Command<Find<BtlScriptFindUsableByElement, SpecialSkill>>(78, "find-special-by-flag-of"),
    Command<GetParameter<5>>(99, "get-hp-percent-of"),
    Command<CompareChosenPowers>(103, "compare-powers-of"),
    Command<GetParameter<1>>(116, "get-character-of"),
    Command<CompareSides<true>>(132, "compare-attack"),
    Command<CompareSides<false>>(133, "compare-defence"),
    Command<AskChosen<BtlScriptComparePowers, Skill>>(134, "compare-skill-powers-of"),
    Command<AskChosen<BtlScriptComparePowers, Item>>(135, "compare-item-powers-of"),
    Command<AskChosen<BtlScriptComparePowers, SpecialSkill>>(136, "compare-special-powers-of"),
    Command<AskChosen<BtlScriptGetActionAttackKind, Skill>>(137, "get-skill-style-of"),
    Command<AskChosen<BtlScriptGetActionAttackKind, Item>>(138, "get-item-style-of"),
    Command<AskChosen<BtlScriptGetActionAttackKind, SpecialSkill>>(139, "get-special-style-of"),
    Command<HasReadySkill>(140, "has-ready-skill"),
    Command<GetFreePoints>(141, "get-free-points"),
    Command<Find<BtlScriptFindUsableByMask, Skill>>(166, "find-skill-by-kinds-of"),
    Command<Find<BtlScriptFindUsableByMask, Item>>(167, "find-item-by-kinds-of"),
    Command<Find<BtlScriptFindUsableByMask, SpecialSkill>>(168, "find-special-by-kinds-of"),
};

}  // namespace

std::span<const BattleCommand> BattleAiCommands() {
    return Commands;
}
