// The name that a character's weapon has now, and the next one.
#pragma once

#include "charinfo/CharInfo.h"
#include "skillinfo/WeaponNames.h"

struct SCharWeaponNames {
    const SWeaponNameLvDataElement* byLevel = nullptr;
    const SWeaponNameAbDataElement* byAbility = nullptr;
};
SCharWeaponNames GetWeaponNameEntries(const CCharInfo& character);

/// The name of the character's level; null when it has that name already, or can have none.
const SWeaponNameLvDataElement* FindNewLevelWeaponName(const CCharInfo& character);
/// The next one, once enough is learned for it.
const SWeaponNameAbDataElement* FindNextAbilityWeaponName(const CCharInfo& character);
