// The audience of a battle: people in five shares. Skills win, lose and use them up.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "base/Result.h"
#include "charinfo/CharSkillData.h"

using AudienceShares = CCharSkillData::Shares;

/// Its people without the effects that last. A copy serves to try out what an action would change.
struct SAudiencePeople {
    static constexpr std::int16_t LowestMinimum = 40;
    static constexpr std::int16_t HighestMaximum = 9999;

    std::int16_t minimum = LowestMinimum;
    std::int16_t maximum = HighestMaximum;
    std::int16_t total = LowestMinimum;
    /// How many favour each heroine, and last those who favour none: all that the others leave of the total.
    AudienceShares shares{0, 0, 0, 0, LowestMinimum};

    /// An argument below 0 leaves its value as it is.
    void SetRange(std::int16_t from, std::int16_t to, std::int16_t newTotal);
    /// `delta` people come or leave, and `changes` are added to the shares. Returns what came of these changes.
    AudienceShares AddTotal(std::int32_t delta, const AudienceShares& changes);
    /// Adds `changes` to the shares: losses in full, gains only as far as there are people who favour none. Shares that
    /// have no room in the total shrink.
    AudienceShares Redistribute(const AudienceShares& changes = {});

private:
    bool LimitTotal();
};

struct SBattleAudience : SAudiencePeople {
    enum Modifier : std::uint8_t { ShareModifier, ApprovalModifier, DamageModifier, ModifierCount };

    struct STimedPercent {
        std::int32_t turns = 0;  ///< Counted in phases. 0: no effect.
        std::int32_t percent = 0;
    };

    /// Keeps the skill's effect on the audience for as long as it lasts.
    void AddEffect(const CCharSkillData& slot);
    void CountDownEffects();
    void ClearEffects();

    std::vector<CCharSkillData> effects;
    std::array<STimedPercent, ModifierCount> modifiers;
};
