// What a heroine can learn, and what she must have learned before.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/Columns.h"
#include "base/Result.h"

struct CAbilityTables;

/// Gives the level of an ability: 0 for one that can be learned but isn't yet, nothing for one that can't.
using LearnedLevels = std::function<std::optional<std::uint32_t>(std::u16string_view ability)>;

struct SAbilityPrerequisite {
    TFixedText<64> abilityName{};
    std::uint8_t requiredLevel = 0;

    static void Columns(auto& self, auto&& column) {
        column("ability", self.abilityName);
        column("level", self.requiredLevel);
    }
};

enum class AbilityRowKind : std::uint8_t {
    /// Needs no other ability: only the story can unlock it. `value` is the level that stays when the heroine forgets
    /// what she has learned.
    Free = 0,
    GroupCount = 1,  ///< `value` groups must be met.
    AtLeast = 2,     ///< A group: `value` of its abilities.
    Sum = 3,         ///< A group: all its abilities, with levels that add up to `value`.
    Fixed = 4,       ///< Known from the start, at the level `value`.
};

/// A row of a tree's table. A node is one row or several: those behind the first leave out the name.
struct SAbilityTreeDataElement {
    TFixedText<64> abilityName{};
    std::array<SAbilityPrerequisite, 6> prerequisites{};
    std::uint8_t kind = 0;  ///< AbilityRowKind, or a mistake.
    std::int32_t value = 0;
    TFixedText<64> text{};
    std::uint8_t displayFlag = 1;
    std::uint8_t displayValue = 0;
    std::uint16_t column = 1;  ///< From 1.
    std::uint16_t row = 1;     ///< From 1.
    TFixedText<128> note{};    ///< For whoever edits it.

    static void Columns(auto& self, auto&& column) {
        constexpr static SColumnWord kinds[] = {{"free", 0}, {"groups", 1}, {"atLeast", 2}, {"sum", 3}, {"fixed", 4}};
        column("ability", self.abilityName);
        column("needs", self.prerequisites);
        column("kind", self.kind, kinds);
        column("value", self.value);
        column("text", self.text);
        column("shown", self.displayFlag);
        column("displayValue", self.displayValue);
        column("column", self.column);
        column("row", self.row);
        column("note", self.note);
    }
};

struct CAbilityRequirementGroup {
    AbilityRowKind type = AbilityRowKind::AtLeast;
    std::int32_t count = 0;  ///< Less than 1 of an AtLeast group means all.
    std::vector<SAbilityPrerequisite> prerequisites;

    bool IsMet(const LearnedLevels& learned) const;
    bool Needs(std::u16string_view ability) const;
};

/// A node of a tree.
struct CAbilityAcquisitionData {
    std::u16string abilityName;
    std::int32_t groupsNeeded = 0;  ///< 0 or less, and more than there are, mean all groups.
    std::vector<CAbilityRequirementGroup> groups;
    bool fixed = false;          ///< Known from the start, and never unlocked by what it needs.
    std::int32_t baseLevel = 0;  ///< The `value` of nodes without groups, see AbilityRowKind.
    std::u16string text;
    bool displayFlag = true;
    std::uint32_t displayValue = 0;
    std::int16_t column = 0;
    std::int16_t row = 0;
    std::uint32_t order = 0;  ///< Its place in the table.

    bool HasNoRequirement() const { return groups.empty() && !fixed; }
};

bool IsAbilityAcquirable(const CAbilityAcquisitionData& node, const LearnedLevels& learned);

class CAbilityTree {
public:
    /// From "dc.arc". Every mistake is logged; with one or more the result is E_FILE_CORRUPT, and what could be read
    /// stays.
    HRESULT Load(std::u16string_view entry, const CAbilityTables& abilities);
    HRESULT Build(std::span<const SAbilityTreeDataElement> rows, std::u16string_view name,
                  const CAbilityTables& abilities);
    void Clear() { m_nodes.clear(); }

    const CAbilityAcquisitionData* Find(std::u16string_view ability) const;
    /// By their names: for (const auto& [ability, node] : tree).
    auto begin() const { return m_nodes.begin(); }
    auto end() const { return m_nodes.end(); }
    std::size_t GetCount() const { return m_nodes.size(); }

private:
    class Builder;

    std::map<std::u16string, CAbilityAcquisitionData, std::less<>> m_nodes;
};
