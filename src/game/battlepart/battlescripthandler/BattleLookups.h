// What commands look up of those who fight: sides, characters, and the skills and items that they have or have chosen.
#pragma once

#include <functional>

#include "battlecommon/BattleCtrl.h"
#include "battlescript/BattleCall.h"

enum class BattleAction : std::int32_t {
    ByPlace = -1,  ///< In front a skill, behind it a special skill.
    Skill = 0,
    Item = 1,
    SpecialSkill = 2,
};

/// 0 and 1 are the sides themselves, 3 is the one against the script's own, anything else the script's own. E_FAIL when
/// the script belongs to no side and no phase runs.
HRESULT BtlScriptResolveSide(const BattleCall& call, std::int32_t code, std::int32_t& side);
/// Null for an empty slot, and for one that doesn't exist.
CBattleChar* BtlScriptFindChar(std::int32_t side, std::int32_t slot);
/// -1 without a character, 0 for one without a definition.
std::int32_t BtlScriptGetCharNumber(const CBattleChar* character);

/// What the character has chosen of that kind. Null without it, and without a character.
const CCharSkillData* BtlScriptGetChosen(CBattleChar* character, BattleAction action);
/// Its places of that kind.
std::vector<const CCharSkillData*> BtlScriptGetPlaces(const CBattleChar& character, BattleAction action);
/// What the audience allows now, with a charge left.
bool BtlScriptCanUseSkill(const CBattleChar& character, const CCharSkillData& slot);

// Of a place, also of one that is null or empty.
std::int32_t BtlScriptGetSkillId(const CCharSkillData* slot);         ///< -1 without a skill.
std::int32_t BtlScriptGetActionElement(const CCharSkillData* slot);   ///< The number of its first flag; 0 for none.
std::int32_t BtlScriptGetActionKindMask(const CCharSkillData* slot);  ///< Its effects and states, one a bit.
std::int32_t BtlScriptGetActionAttackKind(const CCharSkillData* slot);
std::int32_t BtlScriptComparePowers(const CCharSkillData* slot);  ///< 1 when the first one is greater, -1 the second.

// The first place of that kind that fits, counted from 1; 0 for none, and without a character.
std::int32_t BtlScriptFindUsableByMask(const CBattleChar* character, BattleAction action, std::int32_t mask);
std::int32_t BtlScriptFindUsableByElement(const CBattleChar* character, BattleAction action, std::int32_t element);
/// Whether it is usable doesn't matter here.
std::int32_t BtlScriptFindByValues(const CBattleChar* character, BattleAction action, std::int32_t power1,
                                   std::int32_t power2);

/// Places count from 1. What isn't there chooses nothing, and leaves what was chosen.
struct SBattleActionPlaces {
    std::int32_t skill = 0, item = 0, specialSkill = 0;
};
void BtlScriptSelectActionByIndex(CBattleChar& character, const SBattleActionPlaces& places);
