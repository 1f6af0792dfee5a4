// The tables that the game's characters, items and skills come from. Start-up loads all but the parties and the chances
// of enchantments; then they are only read.
#pragma once

#include "charinfo/CharTables.h"
#include "partylist/PartyTables.h"
#include "skillinfo/AbilityTables.h"
#include "skillinfo/BattleTables.h"
#include "skillinfo/Enchant.h"
#include "skillinfo/Explanation.h"
#include "skillinfo/SkillInfoCtrl.h"
#include "skillinfo/UnjudgeName.h"
#include "skillinfo/WeaponNames.h"

using CSkillDefineList = TNamedTable<SSkillDefine, &SSkillDefine::key>;

struct SGameTables {
    CUnjudgeNameCtrl unjudgeNames;
    CSkillExplanationList explanations;
    CUniqueSkills skills;
    CSkillDefineList skillDefines;
    CAbilityTables abilities;
    CCharDefineDataList charDefines;
    CCharGrowthList charGrowths;
    CCharSettingDataList charSettings;
    CItemDefineList items;
    CCoefficientLoader coefficients;
    CExpMagnification magnification;
    CEnchantCtrl enchants;
    CWeaponNames weaponNames;
    CPartyListCtrl parties;  ///< Loaded when a game or a part of the dungeon begins.
};
SGameTables& TheGameTables();

/// The files of all tables that start-up and the story's battles open. The definitions of characters name more.
CTableNames GameTableNames();

/// Loads the tables that every game needs. It ends with the first that fails; those before it stay.
HRESULT LoadDataChar();
void ReleaseDataChar();

/// The enemies of the story's battles, for a difficulty of 0 to 2. E_INVALIDARG for the last one, 3, which has none.
HRESULT LoadAdvPartyTables(std::uint32_t difficulty);
