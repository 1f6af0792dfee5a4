// How heroines learn, and forget. E_INVALIDARG for a character without an ability tree.
#pragma once

#include "charinfo/CharInfo.h"

/// Gives her what she knows from the start, then calls LearnAcquirableAbilities.
HRESULT LearnInitialAbilities(CCharInfo& character);
/// Releases all abilities for which she has learned enough: from then on she can pay for their first level.
HRESULT LearnAcquirableAbilities(CCharInfo& character);
void ClearAbilityNewFlags(CCharInfo& character);

/// Whether there is anything that RefreshAbilityTreeState would give back.
bool HasUpgradableAbility(const CCharInfo& character);
/// She forgets everything and gets all her ability points back. Her slots are empty then.
HRESULT RefreshAbilityTreeState(CCharInfo& character);
/// The points that she has spent on an ability.
std::int32_t SumAbilityCost(const CCharInfo& character, std::u16string_view ability);
