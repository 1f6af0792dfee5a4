// What one character has learned.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "app/FixedText.h"
#include "app/LsBinary2.h"
#include "skillinfo/AbilityTree.h"

struct SAbilityLearning {
    static constexpr std::uint32_t New = 1;       ///< Shown as new until the player has seen it.
    static constexpr std::uint32_t Unlocked = 2;  ///< The player can pay for its levels.

    std::uint32_t learnedLevel = 0;  ///< 0 before the first level.
    std::uint32_t reserved = 0;      ///< Only kept.
    std::uint32_t flags = 0;

    bool IsUnlocked() const { return (flags & Unlocked) != 0; }
    void SetNew(bool isNew) { flags = isNew ? flags | New : flags & ~New; }
    bool operator==(const SAbilityLearning&) const = default;
};

/// The level only rises. What wasn't unlocked before is new.
void SetAbilityLearned(SAbilityLearning& ability, std::uint32_t level);

class CAbilityLearningInfo {
public:
    using Name = TFixedText<24>;  ///< Longer ones are cut, here as in saves.

    // What these return stays where it is until it is removed.
    SAbilityLearning* Find(std::u16string_view ability);
    const SAbilityLearning* Find(std::u16string_view ability) const;
    /// One that isn't there yet is added: neither unlocked nor new.
    SAbilityLearning& GetOrAdd(std::u16string_view ability);
    /// False when there was none.
    bool Remove(std::u16string_view ability);
    void Clear() { m_abilities.clear(); }

    /// In the order of their names: for (auto& [name, ability] : learning).
    auto begin() { return m_abilities.begin(); }
    auto end() { return m_abilities.end(); }
    auto begin() const { return m_abilities.begin(); }
    auto end() const { return m_abilities.end(); }

    /// For the rules of ability trees. It must not outlive this.
    LearnedLevels Levels() const;

    HRESULT Write(CLsBinary2& out) const;
    /// After a failure it is as it was.
    HRESULT Read(CLsBinary2& in);
    bool operator==(const CAbilityLearningInfo&) const = default;

private:
    std::map<std::u16string, SAbilityLearning, std::less<>> m_abilities;
};
