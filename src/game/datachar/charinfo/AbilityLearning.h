// How heroines learn, and forget. E_INVALIDARG for a character without an ability tree.
#pragma once

#include "charinfo/CharInfo.h"

/// What she knows from the start, then all that this releases.
HRESULT LearnInitialAbilities(CCharInfo& character);
/// Releases what she has learned enough for.
HRESULT LearnAcquirableAbilities(CCharInfo& character);
void ClearAbilityNewFlags(CCharInfo& character);

/// Whether there is anything that RefreshAbilityTreeState would give back.
bool HasUpgradableAbility(const CCharInfo& character);
/// Forgets everything for all her ability points; her slots are empty then.
HRESULT RefreshAbilityTreeState(CCharInfo& character);
/// The points that she has spent on an ability.
std::int32_t SumAbilityCost(const CCharInfo& character, std::u16string_view ability);
