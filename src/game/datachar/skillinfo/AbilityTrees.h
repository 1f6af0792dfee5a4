// The ability trees of the four heroines.
#pragma once

#include <string_view>

#include "skillinfo/AbilityTables.h"
#include "skillinfo/AbilityTree.h"
#include "skillinfo/AbilityTreeLines.h"

class CCharInfo;

struct SCharAbilityTree {
    CAbilityTree tree;
    StatusMenu::CAbilityTreeEdgeSetList lines;
    std::int32_t columns = 0, rows = 0;  ///< Cells of the page that shows it.
};

/// At start-up, behind the game's other tables.
HRESULT LoadAbilityTrees();
/// Only heroines have one. False for null.
bool HasAbilityTree(const CCharInfo* character);
/// By the key of a heroine's definition. Null, with a line in the log, for anybody else.
const SCharAbilityTree* FindAbilityTreeEntry(std::u16string_view character);

/// The ability points that the next level costs; 0 when there is none.
std::int16_t GetAbilityLevelCost(std::u16string_view ability, int level);
/// The name of the next level, or "unknown".
std::u16string_view GetAbilityLevelName(std::u16string_view ability, int level);
/// What all levels up to this one have cost.
std::int32_t SumAbilityCost(std::u16string_view ability, int level);
