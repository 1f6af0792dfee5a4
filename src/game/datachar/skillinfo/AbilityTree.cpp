#include "skillinfo/AbilityTree.h"

#include <algorithm>

#include "NamedTable.h"
#include "skillinfo/AbilityTables.h"

bool CAbilityRequirementGroup::Needs(std::u16string_view ability) const {
    return std::ranges::any_of(prerequisites, [&](const auto& needed) { return needed.abilityName == ability; });
}

bool CAbilityRequirementGroup::IsMet(const LearnedLevels& learned) const {
    std::int32_t met = 0;
    std::int64_t sum = 0;
    for (const SAbilityPrerequisite& needed : prerequisites) {
        const std::optional<std::uint32_t> level = learned(needed.abilityName);
        if (level && *level >= needed.requiredLevel) {
            ++met;
            sum += *level;
        }
    }
    const auto all = static_cast<std::int32_t>(prerequisites.size());
    return type == AbilityRowKind::Sum ? met == all && sum >= count : met >= (count < 1 ? all : count);
}

bool IsAbilityAcquirable(const CAbilityAcquisitionData& node, const LearnedLevels& learned) {
    if (learned(node.abilityName)) {
        return true;
    }
    if (node.fixed || node.groups.empty()) {
        return false;
    }
    const auto met = static_cast<std::int32_t>(
        std::ranges::count_if(node.groups, [&](const auto& group) { return group.IsMet(learned); }));
    const auto all = static_cast<std::int32_t>(node.groups.size());
    return met >= (0 < node.groupsNeeded && node.groupsNeeded < all ? node.groupsNeeded : all);
}

const CAbilityAcquisitionData* CAbilityTree::Find(std::u16string_view ability) const {
    const auto found = m_nodes.find(ability);
    return found == m_nodes.end() ? nullptr : &found->second;
}

/// Turns rows into nodes and counts the mistakes.
class CAbilityTree::Builder {
public:
    Builder(CAbilityTree& tree, const CAbilityTables& abilities) : m_tree(tree), m_abilities(abilities) {}

    void Add(const SAbilityTreeDataElement& row) {
        const std::u16string_view name = row.abilityName;
        if (!m_node && name.empty()) {
            Mistake();
            return;
        }
        const bool isFirst = !m_node || (!name.empty() && name != m_node->abilityName);
        if (isFirst && !StartNode(row)) {
            return;
        }
        switch (static_cast<AbilityRowKind>(row.kind)) {
            case AbilityRowKind::Free:
            case AbilityRowKind::Fixed:
                SetWithoutNeeds(row, isFirst);
                return;
            case AbilityRowKind::GroupCount:
                SetGroupCount(row);
                return;
            case AbilityRowKind::AtLeast:
            case AbilityRowKind::Sum:
                AddGroup(row);
                return;
        }
        Mistake();
    }
    /// The number of mistakes.
    std::uint32_t Finish() {
        EndNode();
        return m_mistakes;
    }

private:
    void Mistake(std::source_location where = std::source_location::current()) {
        MayFail(LogFail(E_FILE_CORRUPT, where));
        ++m_mistakes;
    }
    void Check(bool isRight, std::source_location where = std::source_location::current()) {
        if (!isRight) {
            Mistake(where);
        }
    }
    static auto Needed(const SAbilityTreeDataElement& row) {
        std::vector<SAbilityPrerequisite> needed;
        std::ranges::copy_if(row.prerequisites, std::back_inserter(needed),
                             [](const auto& ability) { return !ability.abilityName.empty(); });
        return needed;
    }

    void EndNode() { Check(!m_hasGroupCount || !m_node->groups.empty()); }

    bool StartNode(const SAbilityTreeDataElement& row) {
        EndNode();
        m_hasGroupCount = false;
        const auto [place, isNew] = m_tree.m_nodes.try_emplace(std::u16string(row.abilityName.View()));
        if (!isNew) {
            Mistake();
            return false;
        }
        Check(m_abilities.Find(row.abilityName, 1));
        m_node = &place->second;
        m_node->abilityName = row.abilityName;
        m_node->text = row.text;
        m_node->displayFlag = row.displayFlag != 0;
        m_node->displayValue = row.displayValue;
        m_node->column = static_cast<std::int16_t>(row.column - 1);
        m_node->row = static_cast<std::int16_t>(row.row - 1);
        m_node->order = m_order++;
        return true;
    }

    void SetWithoutNeeds(const SAbilityTreeDataElement& row, bool isFirst) {
        Check(isFirst);
        CheckNeedsNothing(row);
        Check(row.value >= 0);
        m_node->groupsNeeded = 0;
        m_node->groups.clear();
        m_node->fixed = row.kind == static_cast<std::uint8_t>(AbilityRowKind::Fixed);
        m_node->baseLevel = row.value;
    }

    void SetGroupCount(const SAbilityTreeDataElement& row) {
        Check(!m_hasGroupCount);
        if (!m_hasGroupCount) {
            m_node->groupsNeeded = row.value;
        }
        CheckNeedsNothing(row);
        m_hasGroupCount = true;
    }

    void AddGroup(const SAbilityTreeDataElement& row) {
        CAbilityRequirementGroup group{static_cast<AbilityRowKind>(row.kind), row.value, {}};
        Check(row.value >= 0);
        std::int64_t highestSum = 0;
        for (const SAbilityPrerequisite& needed : Needed(row)) {
            Check(!group.Needs(needed.abilityName));
            Check(m_abilities.Find(needed.abilityName, needed.requiredLevel));
            group.prerequisites.push_back(needed);
            highestSum += needed.requiredLevel + m_abilities.HighestLevel(needed.abilityName, needed.requiredLevel);
        }
        if (group.prerequisites.empty()) {
            Mistake();
            return;
        }
        const bool isSum = group.type == AbilityRowKind::Sum;
        Check(isSum ? highestSum >= row.value : std::cmp_greater_equal(group.prerequisites.size(), row.value));
        m_node->groups.push_back(std::move(group));
    }

    void CheckNeedsNothing(const SAbilityTreeDataElement& row) {
        for (std::size_t i = 0; i < Needed(row).size(); ++i) {
            Mistake();
        }
    }

    CAbilityTree& m_tree;
    const CAbilityTables& m_abilities;
    CAbilityAcquisitionData* m_node = nullptr;
    bool m_hasGroupCount = false;
    std::uint32_t m_order = 0;
    std::uint32_t m_mistakes = 0;
};

HRESULT CAbilityTree::Load(std::u16string_view entry, const CAbilityTables& abilities) {
    TLsBinary2<SAbilityTreeDataElement> table;
    TRY(LoadTable(table, DataCharArchive, entry));
    return Build(table.Elements(), entry, abilities);
}

HRESULT CAbilityTree::Build(std::span<const SAbilityTreeDataElement> rows, std::u16string_view name,
                            const CAbilityTables& abilities) {
    Clear();
    Builder builder(*this, abilities);
    for (const SAbilityTreeDataElement& row : rows) {
        builder.Add(row);
    }
    const std::uint32_t mistakes = builder.Finish();
    if (mistakes > 0) {
        DebugErrorBox(Here(), DataFault::Error, name,
                      u"アビリティツリー定義ファイル \"%s\" に %u 個のエラーがあります。", name, mistakes);
        return LogFail(E_FILE_CORRUPT);
    }
    return S_OK;
}
