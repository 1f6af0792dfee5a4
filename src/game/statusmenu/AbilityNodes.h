// The abilities of a heroine's tree, and how far she has come with each.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "base/Geometry.h"
#include "charinfo/CharInfo.h"
#include "skillinfo/AbilityTrees.h"

struct SAbilityNode {
    bool CanRise() const { return isUnlocked && cost > 0; }

    const CAbilityAcquisitionData* ability = nullptr;
    const StatusMenu::CAbilityTreeEdgeSet* lines = nullptr;  ///< May be null.
    std::u16string_view name;
    bool isMarked = false;
    bool isUnlocked = false;
    std::int32_t level = 0;
    std::int32_t cost = 0;  ///< Ability points of the next level; 0 when there is none, or the ability isn't unlocked.
};

class CAbilityNodes {
public:
    /// Nothing for a character without a tree.
    void Build(CCharInfo* character, const std::set<std::u16string>& marked);
    const std::vector<SAbilityNode>& Get() const { return m_nodes; }
    /// The tree's size, in cells.
    SIZE GetCells() const { return m_cells; }
    std::size_t Find(std::u16string_view ability) const;  ///< The count of all when there is none.

    bool CanPay(std::size_t node) const { return m_character->abilityPoints >= m_nodes[node].cost; }
    /// By one level. Returns what it unlocks. A node that can't rise stays as it is, with a line in the log.
    std::vector<std::size_t> Raise(std::size_t node);

private:
    void Refresh();

    CCharInfo* m_character = nullptr;
    SIZE m_cells;
    std::vector<SAbilityNode> m_nodes;
};

/// The weapon's next name, if enough is learned for it. False when it keeps the one that it has.
bool TakeNewWeaponName(CCharInfo& character);
