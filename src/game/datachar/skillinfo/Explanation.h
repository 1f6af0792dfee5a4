// What the player reads about skills and abilities.
#pragma once

#include <array>
#include <cstdint>

#include "NamedTable.h"

using ExplanationText = TFixedText<296>;

struct SSkillExplanation {
    TFixedText<24> skillKey{};  ///< The first 12 characters of the skill's `key`.
    TFixedText<42> summary{};
    TFixedText<13> label{};
    std::int16_t pageCount = 0;
    std::array<ExplanationText, 4> pages{};

    static void Columns(auto& self, auto&& column) {
        column("key", self.skillKey);
        column("summary", self.summary);
        column("label", self.label);
        column("pageCount", self.pageCount);
        column("page1", self.pages[0]);
        column("page2", self.pages[1]);
        column("page3", self.pages[2]);
        column("page4", self.pages[3]);
    }
    bool operator==(const SSkillExplanation&) const = default;
};

struct SAbilityExplanation {
    TFixedText<24> abilityName{};
    ExplanationText text{};

    static void Columns(auto& self, auto&& column) {
        column("key", self.abilityName);
        column("text", self.text);
    }
    bool operator==(const SAbilityExplanation&) const = default;
};

class CSkillExplanationList {
public:
    HRESULT LoadSkills(const CTableNames& entries);
    HRESULT LoadAbilities(const CTableNames& entries) { return m_abilities.Load(entries); }
    void Release();

    // Null when nothing is written about it.
    /// Only the first 12 characters of a skill's key count.
    const SSkillExplanation* FindSkill(std::u16string_view key) const { return m_skills.Find(key.substr(0, 12)); }
    const SAbilityExplanation* FindAbility(std::u16string_view name) const { return m_abilities.Find(name); }

private:
    TNamedTable<SSkillExplanation, &SSkillExplanation::skillKey> m_skills;
    TNamedTable<SAbilityExplanation, &SAbilityExplanation::abilityName> m_abilities;
};
