#include "charinfo/CharWeaponNames.h"

#include "skillinfo/AbilityTrees.h"

SCharWeaponNames GetWeaponNameEntries(const CCharInfo& character) {
    SCharWeaponNames names;
    if (character.weaponLvSet && !character.weaponLvKey.empty()) {
        names.byLevel = character.weaponLvSet->FindById(character.weaponLvKey);
    }
    if (character.weaponAbSet && !character.weaponAbKey.empty()) {
        names.byAbility = character.weaponAbSet->FindById(character.weaponAbKey);
    }
    return names;
}

const SWeaponNameLvDataElement* FindNewLevelWeaponName(const CCharInfo& character) {
    const SWeaponNameLvDataElement* const name =
        character.weaponLvSet ? character.weaponLvSet->FindByLevel(character.status.level) : nullptr;
    return name && name->id != character.weaponLvKey ? name : nullptr;
}

const SWeaponNameAbDataElement* FindNextAbilityWeaponName(const CCharInfo& character) {
    const SCharAbilityTree* const abilities =
        character.weaponAbSet && character.define ? FindAbilityTreeEntry(character.define->key) : nullptr;
    return abilities
               ? character.weaponAbSet->FindNext(character.weaponAbKey, abilities->tree, character.learning.Levels())
               : nullptr;
}
