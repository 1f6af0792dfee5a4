#pragma once

#include "NamedTable.h"
#include "skillinfo/AbilityData.h"

using CAbility_MainDataList = TNamedTable<SAbility_MainData, &SAbility_MainData::abilityName>;
using CAbility_SubDataList = TNamedTable<SAbility_SubData, &SAbility_SubData::abilityName>;

/// Both tables of abilities: each has one row for each level of an ability.
struct CAbilityTables {
    CAbility_MainDataList main;
    CAbility_SubDataList sub;

    /// A level of a main or a sub ability; null when there is none.
    const SAbilityLevel* Find(std::u16string_view ability, int level) const;
    /// In the table that has the ability at the given level; 0 when none has. Levels count from 1 without a gap.
    int HighestLevel(std::u16string_view ability, int level) const;
};

/// Null when there is no such level.
const SAbility_MainData* FindAbilityMainData(const CAbility_MainDataList& list, std::u16string_view name, int level);
const SAbility_SubData* FindAbilitySubData(const CAbility_SubDataList& list, std::u16string_view name, int level);
