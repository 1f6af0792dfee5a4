// The audience of a battle: people in five shares. Skills win, lose and use them up.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "base/Result.h"
#include "charinfo/CharSkillData.h"

using AudienceShares = CCharSkillData::Shares;

/// Its people alone. Whoever tries out what would become of them takes a copy.
struct SAudiencePeople {
    static constexpr std::int16_t LowestMinimum = 40;
    static constexpr std::int16_t HighestMaximum = 9999;

    std::int16_t minimum = LowestMinimum;
    std::int16_t maximum = HighestMaximum;
    std::int16_t total = LowestMinimum;
    /// How many favour each heroine, and last those who favour none: all that the others leave of the total.
    AudienceShares shares{0, 0, 0, 0, LowestMinimum};

    /// What is below 0 stays as it is.
    void SetRange(std::int16_t from, std::int16_t to, std::int16_t newTotal);
    /// More or fewer people, of whom some change their minds. Returns the changes that came out.
    AudienceShares AddTotal(std::int32_t delta, const AudienceShares& changes);
    /// Within the total. Wishes that it has no room for are cut; who leaves goes at once.
    AudienceShares Redistribute(const AudienceShares& changes = {});

private:
    bool LimitTotal();
};

struct SBattleAudience : SAudiencePeople {
    enum Modifier : std::uint8_t { ShareModifier, ApprovalModifier, DamageModifier, ModifierCount };

    struct STimedPercent {
        std::int32_t turns = 0;  ///< It works while this isn't 0.
        std::int32_t percent = 0;
    };

    /// A skill's effect on the audience begins to last.
    void AddEffect(const CCharSkillData& slot);
    void CountDownEffects();
    void ClearEffects();

    std::vector<CCharSkillData> effects;
    std::array<STimedPercent, ModifierCount> modifiers;
};
