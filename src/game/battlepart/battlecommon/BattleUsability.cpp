// Who may do what, and to whom.
#include <algorithm>

#include "battlecommon/BattleCtrl.h"

namespace {

// Which usage lets a reaction answer which kind of action.
struct SAnswer {
    std::int32_t usage;
    std::int32_t action;
};
constexpr SAnswer Answers[] = {
    {SkillUsage::AnswersAttack, SkillFlag::Attack},
    {SkillUsage::AnswersRecovery, SkillFlag::Recovery},
    {SkillUsage::AnswersBanish, SkillFlag::Banish},
    {SkillUsage::AnswersSong, SkillFlag::Song},
    {0x4000, 0x400},
    {0x8000, 0x800},
    {0x10000, 0x1000},
    {0x20000, 0x2000},
    {SkillUsage::AnswersChained, SkillFlag::Chained},
};
constexpr std::int32_t AnswersAnything = 0x3FC00;  // all but the last
constexpr std::int32_t AnyAnswer = AnswersAnything | SkillUsage::AnswersChained;

constexpr SAnswer Forms[] = {
    {SkillUsage::Action, SkillFlag::Active},
    {SkillUsage::AnswersGuard, SkillFlag::Guard},
    {SkillUsage::AnswersBackRow, SkillFlag::FromBackRow},
};
constexpr std::int32_t AnyTiming =
    SkillUsage::PhaseStart | SkillUsage::PhaseEnd | SkillUsage::TurnStart | SkillUsage::TurnEnd;
constexpr std::int32_t AnyForm = SkillUsage::Action | SkillUsage::AnswersGuard | SkillUsage::AnswersBackRow | AnyTiming;

bool FitsSide(const SSkillData& skill, std::int32_t own, std::int32_t acting) {
    if (acting != 0 && acting != 1) {
        return true;
    }
    return ((skill.usage & SkillUsage::OwnTurn) == 0 || acting == own) &&
           ((skill.usage & SkillUsage::OtherTurn) == 0 || acting != own);
}

/// Some reactions only answer somebody who has few HP left.
bool FitsHp(const SSkillData& skill, const CBattleChar* reactedTo, bool reactsToSkill) {
    const std::int32_t threshold = skill.hpThreshold;
    if (threshold < 0) {
        return true;
    }
    if (reactsToSkill || !reactedTo || !reactedTo->data) {
        return false;
    }
    const bool reaches = !reactedTo->IsDown() || (skill.effects & SkillEffect::Revives) != 0;
    return reaches && reactedTo->GetParam(5) <= threshold;
}

bool AnswersAction(const SSkillData& skill, const SSkillData* action) {
    if ((skill.usage & AnyAnswer) == 0) {
        return true;
    }
    if (!action) {
        return false;
    }
    const auto has = [&](const SAnswer& answer) { return (action->flags & answer.action) != 0; };
    if (std::ranges::none_of(Answers, has)) {
        return (skill.usage & AnswersAnything) == AnswersAnything;
    }
    const bool onlySongs =
        (skill.usage & SkillUsage::AnswersSong) != 0 && (skill.usage & SkillUsage::AnswersChained) == 0;
    if (onlySongs && (action->flags & SkillFlag::Chained) != 0) {
        return false;
    }
    return std::ranges::any_of(Answers,
                               [&](const SAnswer& answer) { return (skill.usage & answer.usage) != 0 && has(answer); });
}

/// Some reactions only answer actions of certain times or forms.
bool AnswersForm(const SSkillData& skill, const SSkillData* action) {
    if ((skill.usage & AnyForm) == 0) {
        return true;
    }
    if (!action) {
        return false;
    }
    const bool isFreeReaction = (action->usage & SkillUsage::Reaction) != 0 && (action->usage & AnyForm) == 0;
    const std::int32_t actionTimings = isFreeReaction ? AnyTiming : action->usage;
    return (skill.usage & actionTimings & AnyTiming) != 0 || std::ranges::any_of(Forms, [&](const SAnswer& form) {
               return (skill.usage & form.usage) != 0 && (action->flags & form.action) != 0;
           });
}

}  // namespace

CBattleCtrl::STargets CBattleCtrl::ExpandTargets(SkillTarget type, const CBattleChar& character) const {
    STargets targets;
    const auto add = [&](const SBattlePlace& place) { targets.places[targets.count++] = place; };
    const auto addSide = [&](std::int32_t side, std::int32_t first) {
        for (std::int32_t slot = first; slot < BattleSlotCount; ++slot) {
            add({side, slot});
        }
    };
    const std::int32_t own = character.place.side, other = OtherSide(own);
    switch (type) {
        case SkillTarget::Self:
            add(character.place);
            break;
        case SkillTarget::EnemyFront:
            add({other, 0});
            break;
        case SkillTarget::EnemyBack:
            addSide(other, 1);
            break;
        case SkillTarget::Enemy:
        case SkillTarget::Own:
        case SkillTarget::Chosen:
            add(character.target);
            break;
        case SkillTarget::AllEnemies:
            addSide(other, 0);
            break;
        case SkillTarget::OwnFront:
            add({own, 0});
            break;
        case SkillTarget::OwnBack:
            addSide(own, 1);
            break;
        case SkillTarget::AllOwn:
            addSide(own, 0);
            break;
        case SkillTarget::Everyone:
            addSide(0, 0);
            addSide(1, 0);
            break;
        case SkillTarget::Linked:
            if (character.linked) {
                add(character.linked->place);
            }
            break;
        case SkillTarget::Nobody:
            break;
    }
    return targets;
}

bool CBattleCtrl::IsSlotAlive(std::int32_t side, std::int32_t slot) const {
    constexpr std::int32_t anyBehind = 4;
    if (slot == anyBehind) {
        return IsSlotAlive(side, 1) || IsSlotAlive(side, 2) || IsSlotAlive(side, 3);
    }
    const SBattlePlace place{side, slot};
    const CBattleChar* const character = place.IsSingle() ? GetChar(place) : nullptr;
    return character && !character->IsDown();
}

bool CBattleCtrl::HasValidTarget(const CBattleChar& character, const CCharSkillData* skill) const {
    if (!HoldsSkill(skill)) {
        return false;
    }
    const SSkillData& data = skill->skill.data;
    const SkillTarget type = GetTargetType(data);
    if (type == SkillTarget::Nobody) {
        return true;
    }
    if ((type == SkillTarget::EnemyBack || type == SkillTarget::OwnBack) && !character.target.IsSingle()) {
        return false;  // it is for one of them, and nobody was chosen
    }
    const bool revives = (data.effects & SkillEffect::Revives) != 0;
    return std::ranges::any_of(ExpandTargets(type, character), [&](const SBattlePlace& place) {
        return IsSlotAlive(place.side, place.slot) || (revives && place.IsSingle() && GetChar(place));
    });
}

bool CBattleCtrl::FitsTiming(const SSkillData& skill) const {
    constexpr std::int32_t usages[] = {SkillUsage::TurnStart, SkillUsage::PhaseStart, SkillUsage::Action,
                                       SkillUsage::PhaseEnd, SkillUsage::TurnEnd};
    return timing != BattleTiming::None && (skill.usage & usages[static_cast<std::size_t>(timing)]) != 0;
}

bool CBattleCtrl::CanUseSkill(std::int32_t actingSide, const CBattleChar& user, const CCharSkillData* skill,
                              const CBattleChar* reactedTo, const CCharSkillData* reactedSkill) const {
    if (Has(BattleFlag::ReactionMode)) {
        return CanReactWith(reactedSkill, reactedTo, -1, skill, user);
    }
    if (!HoldsSkill(skill)) {
        return false;
    }
    const SSkillData& data = skill->skill.data;
    return FitsSide(data, user.place.side, actingSide) && (data.usage & SkillUsage::Reaction) == 0 && FitsTiming(data);
}

bool CBattleCtrl::CanReactWith(const CCharSkillData* reactedSkill, const CBattleChar* reactedTo,
                               std::int32_t actingSide, const CCharSkillData* skill, const CBattleChar& user) const {
    if (!HoldsSkill(skill) || !user.data || (HasSkillFlag(skill, SkillFlag::FromBackRow) && user.IsFront())) {
        return false;
    }
    const SSkillData& data = skill->skill.data;
    const SSkillData* const action = HoldsSkill(reactedSkill) ? &reactedSkill->skill.data : nullptr;
    const bool isRefused = action && (action->effects & SkillEffect::NotAnsweredByBreaking) != 0 &&
                           (data.effects & SkillEffect::Breaks) != 0;
    return (data.usage & SkillUsage::Reaction) != 0 && user.data->IsSkillLevelUsable(skill) && !isRefused &&
           FitsSide(data, user.place.side, actingSide) && FitsHp(data, reactedTo, reactedSkill != nullptr) &&
           AnswersAction(data, action) && AnswersForm(data, action);
}

bool CBattleCtrl::CanAct(const CBattleChar* character) const {
    return character && !character->IsDown() && !character->Has(BattleCharFlag::Acted) &&
           HoldsSkill(character->currentSkill) && character->currentSkill->charges > 0 &&
           character->data->IsSkillLevelUsable(character->currentSkill) &&
           CanUseSkill(currentSide, *character, character->currentSkill) &&
           HasValidTarget(*character, character->currentSkill);
}

CBattleChar* CBattleCtrl::FindActor() const {
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        const Places& places = GetPlaces(side);
        const auto found = std::ranges::find_if(places, [this](const CBattleChar* each) { return CanAct(each); });
        if (found != places.end()) {
            return *found;
        }
    }
    return nullptr;
}

CBattleChar* CBattleCtrl::FindSideActor(std::int32_t side) const {
    if (side != 0 && side != 1) {
        return nullptr;
    }
    const Places& places = GetPlaces(side);
    if (CanAct(places[0])) {
        return places[0];
    }
    const auto active = std::ranges::find_if(
        places, [](const CBattleChar* each) { return each && HasSkillFlag(each->currentSkill, SkillFlag::Active); });
    return active != places.end() && CanAct(*active) ? *active : nullptr;
}

CBattleChar* CBattleCtrl::FindNextActor() const {
    return timing == BattleTiming::None     ? nullptr
           : timing == BattleTiming::Attack ? FindSideActor(currentSide)
                                            : FindActor();
}
