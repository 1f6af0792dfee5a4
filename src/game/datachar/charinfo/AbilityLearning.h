// How heroines learn, and forget. Learning gives E_INVALIDARG for a character without an ability tree.
#pragma once

#include "charinfo/CharInfo.h"

/// Gives her what she knows from the start, then calls LearnAcquirableAbilities.
HRESULT LearnInitialAbilities(CCharInfo& character);
/// Unlocks all abilities for which she has learned enough: from then on she can pay for their first level.
HRESULT LearnAcquirableAbilities(CCharInfo& character);
void ClearAbilityNewFlags(CCharInfo& character);

/// Whether there is anything that RefreshAbilityTreeState would give back.
bool HasUpgradableAbility(const CCharInfo& character);
/// She forgets all but the levels that cost nothing, and gets all her ability points back. Her slots are empty then.
HRESULT RefreshAbilityTreeState(CCharInfo& character);
/// What her levels of an ability cost, even if the story gave them.
std::int32_t SumAbilityCost(const CCharInfo& character, std::u16string_view ability);
