#include "AbilityNodes.h"

#include <algorithm>

#include "app/Log.h"
#include "charinfo/CharWeaponNames.h"

void CAbilityNodes::Build(CCharInfo* character, const std::set<std::u16string>& marked) {
    m_character = character;
    m_nodes.clear();
    m_cells = {};
    if (!HasAbilityTree(character)) {
        return;
    }
    const SCharAbilityTree& entry = *FindAbilityTreeEntry(character->define->key);
    m_cells = {entry.columns, entry.rows};
    for (const auto& [name, ability] : entry.tree) {
        m_cells = {std::max(m_cells.cx, ability.column + 1), std::max(m_cells.cy, ability.row + 1)};
        m_nodes.push_back({.ability = &ability,
                           .lines = entry.lines.Find(name),
                           .name = GetAbilityLevelName(name, 0),
                           .isMarked = marked.contains(name)});
    }
    Refresh();
}

void CAbilityNodes::Refresh() {
    for (SAbilityNode& node : m_nodes) {
        const std::u16string& name = node.ability->abilityName;
        const SAbilityLearning* const learning = m_character->learning.Find(name);
        node.isUnlocked = learning && learning->IsUnlocked();
        node.level = node.isUnlocked ? static_cast<std::int32_t>(learning->learnedLevel) : 0;
        node.cost = node.isUnlocked ? GetAbilityLevelCost(name, node.level) : 0;
    }
}

std::size_t CAbilityNodes::Find(std::u16string_view ability) const {
    const auto found = std::ranges::find_if(
        m_nodes, [ability](const SAbilityNode& node) { return node.ability->abilityName == ability; });
    return static_cast<std::size_t>(found - m_nodes.begin());
}

std::vector<std::size_t> CAbilityNodes::Raise(std::size_t node) {
    const std::u16string& ability = m_nodes[node].ability->abilityName;
    if (!m_nodes[node].CanRise()) {
        DebugErrorBox(Here(), DataFault::Error, u"abilities", u"能力 \"%s\" 處於無法升級的狀態。", ability);
        return {};
    }
    m_character->SpendAbilityPoints(m_nodes[node].cost);
    ++m_character->learning.GetOrAdd(ability).learnedLevel;

    std::vector<std::size_t> unlocked;
    const LearnedLevels learned = m_character->learning.Levels();
    for (std::size_t n = 0; n < m_nodes.size(); ++n) {
        if (!m_nodes[n].isUnlocked && IsAbilityAcquirable(*m_nodes[n].ability, learned)) {
            SetAbilityLearned(m_character->learning.GetOrAdd(m_nodes[n].ability->abilityName), 0);
            unlocked.push_back(n);
        }
    }
    m_character->Recalc();
    Refresh();
    return unlocked;
}

bool TakeNewWeaponName(CCharInfo& character) {
    const SWeaponNameAbDataElement* const next = FindNextAbilityWeaponName(character);
    if (!next) {
        return false;
    }
    character.weaponAbKey = next->id;
    character.Recalc();
    return true;
}
