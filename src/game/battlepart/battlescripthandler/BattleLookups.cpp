#include "battlescripthandler/BattleLookups.h"

#include <algorithm>

#include "app/Log.h"
#include "battlecommon/BattleParam.h"

namespace {

/// The numbers by which scripts know the flags of skills, from 1 on.
constexpr std::int32_t Elements[] = {0x40,   0x80,   0x100,  0x200, 0x400, 0x800, 0x1000,
                                     0x2000, 0x4000, 0x8000, 0x10,  0x20,  0x8};

constexpr std::int32_t KindEffects[] = {1, 2, 4, 8, 0x20};
constexpr std::int32_t KindStates[] = {SkillState::Invulnerable, SkillState::LiftsProtection1, SkillState::NoEquipment,
                                       SkillState::NoLearning, SkillState::ClearsEffects};

BattleAction GetActionOfPlace(const CBattleChar& character, BattleAction action) {
    if (action != BattleAction::ByPlace) {
        return action;
    }
    return character.IsFront() ? BattleAction::Skill : BattleAction::SpecialSkill;
}

std::int32_t FindPlace(const CBattleChar* character, BattleAction action,
                       const std::function<bool(const CCharSkillData&)>& fits) {
    if (!character || !character->data) {
        return 0;
    }
    const std::vector<const CCharSkillData*> places = BtlScriptGetPlaces(*character, action);
    const auto found =
        std::ranges::find_if(places, [&](const CCharSkillData* slot) { return HoldsSkill(slot) && fits(*slot); });
    return found == places.end() ? 0 : static_cast<std::int32_t>(found - places.begin()) + 1;
}

}  // namespace

HRESULT BtlScriptResolveSide(const BattleCall& call, std::int32_t code, std::int32_t& side) {
    constexpr std::int32_t opposing = 3;
    const CBattleChar* const character = call.work.labelChar;
    const std::int32_t own = character ? character->place.side : TheBattleCtrl().currentSide;
    if (code == 0 || code == 1) {
        side = code;
        return S_OK;
    }
    if (own != 0 && own != 1) {
        return LogFail(E_FAIL);
    }
    side = code == opposing ? OtherSide(own) : own;
    return S_OK;
}

CBattleChar* BtlScriptFindChar(std::int32_t side, std::int32_t slot) {
    return SBattlePlace{side, slot}.IsSingle() ? TheBattleCtrl().GetChar(side, slot) : nullptr;
}

std::int32_t BtlScriptGetCharNumber(const CBattleChar* character) {
    if (!character || !character->data) {
        return -1;
    }
    return character->data->define ? character->data->define->number : 0;
}

const CCharSkillData* BtlScriptGetChosen(CBattleChar* character, BattleAction action) {
    if (!character) {
        return nullptr;
    }
    switch (GetActionOfPlace(*character, action)) {
        case BattleAction::Skill:
            return character->GetSelectedSkill();
        case BattleAction::Item:
            return character->GetSelectedItem();
        case BattleAction::SpecialSkill:
            return character->GetSelectedSpecialSkill();
        default:
            return nullptr;
    }
}

std::vector<const CCharSkillData*> BtlScriptGetPlaces(const CBattleChar& character, BattleAction action) {
    std::vector<const CCharSkillData*> places;
    const auto add = [&](std::size_t count, CCharSkillData* (CCharInfo::*get)(std::size_t slot)) {
        for (std::size_t i = 0; i < count; ++i) {
            places.push_back((character.data->*get)(i));
        }
    };
    switch (GetActionOfPlace(character, action)) {
        case BattleAction::Skill:
            add(CCharInfo::SkillCount, &CCharInfo::GetSkillSlot);
            break;
        case BattleAction::Item:
            add(CCharInfo::BattleItemCount, &CCharInfo::GetBattleItemSlot);
            break;
        case BattleAction::SpecialSkill:
            add(CCharInfo::SpecialSkillCount, &CCharInfo::GetSpecialSkillSlot);
            break;
        default:
            break;
    }
    return places;
}

bool BtlScriptCanUseSkill(const CBattleChar& character, const CCharSkillData& slot) {
    const CBattleParam& param = *GetBattleParam();
    return slot.IsUsableAt(param.GetAudienceShare(character.place.side)) &&
           slot.MeetsRequirements(param.audience.shares) && slot.charges > 0;
}

std::int32_t BtlScriptGetSkillId(const CCharSkillData* slot) {
    return HoldsSkill(slot) ? slot->skill.data.id : -1;
}

std::int32_t BtlScriptGetActionElement(const CCharSkillData* slot) {
    const auto found = std::ranges::find_if(Elements, [&](std::int32_t flag) { return HasSkillFlag(slot, flag); });
    return found == std::end(Elements) ? 0 : static_cast<std::int32_t>(found - std::begin(Elements)) + 1;
}

std::int32_t BtlScriptGetActionKindMask(const CCharSkillData* slot) {
    if (!HoldsSkill(slot)) {
        return 0;
    }
    std::int32_t mask = 0, bit = 1;
    const auto add = [&](std::int32_t flags, std::span<const std::int32_t> kinds) {
        for (const std::int32_t kind : kinds) {
            mask |= (flags & kind) != 0 ? bit : 0;
            bit <<= 1;
        }
    };
    add(slot->skill.data.effects, KindEffects);
    add(slot->skill.data.states, KindStates);
    return mask;
}

std::int32_t BtlScriptGetActionAttackKind(const CCharSkillData* slot) {
    return HoldsSkill(slot) ? slot->skill.data.owner : 0;
}

std::int32_t BtlScriptComparePowers(const CCharSkillData* slot) {
    if (!HoldsSkill(slot)) {
        return 0;
    }
    const SSkillAction& power = slot->skill.data.atOnce;
    return (power.power1 > power.power2) - (power.power1 < power.power2);
}

std::int32_t BtlScriptFindUsableByMask(const CBattleChar* character, BattleAction action, std::int32_t mask) {
    return FindPlace(character, action, [&](const CCharSkillData& slot) {
        return (BtlScriptGetActionKindMask(&slot) & mask) != 0 && BtlScriptCanUseSkill(*character, slot);
    });
}

std::int32_t BtlScriptFindUsableByElement(const CBattleChar* character, BattleAction action, std::int32_t element) {
    const auto index = static_cast<std::uint32_t>(element) - 1;
    const std::int32_t flag = index < std::size(Elements) ? Elements[index] : 0;
    return FindPlace(character, action, [&](const CCharSkillData& slot) {
        return HasSkillFlag(&slot, flag) && BtlScriptCanUseSkill(*character, slot);
    });
}

std::int32_t BtlScriptFindByValues(const CBattleChar* character, BattleAction action, std::int32_t power1,
                                   std::int32_t power2) {
    return FindPlace(character, action, [&](const CCharSkillData& slot) {
        return slot.skill.data.atOnce.power1 >= power1 && slot.skill.data.atOnce.power2 >= power2;
    });
}

void BtlScriptSelectActionByIndex(CBattleChar& character, const SBattleActionPlaces& places) {
    const auto holds = [&](BattleAction action, std::int32_t place) {
        const std::vector<const CCharSkillData*> all = BtlScriptGetPlaces(character, action);
        const auto index = static_cast<std::uint32_t>(place) - 1;
        return index < all.size() && HoldsSkill(all[index]);
    };
    if (!character.data) {
        return;
    }
    if (holds(BattleAction::Skill, places.skill)) {
        character.SelectSkill(places.skill - 1);
    }
    if (holds(BattleAction::Item, places.item)) {
        character.SelectItem(places.item - 1);
    }
    if (holds(BattleAction::SpecialSkill, places.specialSkill)) {
        character.SelectSpecialSkill(places.specialSkill - 1);
    }
}
