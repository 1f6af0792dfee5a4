#include "battlecommon/BattleAudience.h"

#include <algorithm>
#include <numeric>

#include "battlecommon/BattleSkill.h"

namespace {

constexpr std::size_t Rest = 4;
constexpr std::int32_t Whole = 10'000;  // what the weights of a split add up to
constexpr std::int32_t MaxShare = 32'767;

std::int16_t LimitShare(std::int32_t value) {
    return static_cast<std::int16_t>(std::clamp(value, 0, MaxShare));
}

std::int32_t SumCommitted(const AudienceShares& shares) {
    return std::accumulate(shares.begin(), shares.begin() + Rest, 0);
}

/// How many people the shares gain or lose together, and how they are divided between them.
struct SSplit {
    std::int32_t difference = 0;
    std::array<std::int32_t, 5> weights{};
};

SSplit SplitDifference(std::int32_t difference, const AudienceShares& changes) {
    const bool tooMany = difference < 0;
    const auto counts = [&](std::int32_t change) { return tooMany ? change < 0 : change > 0; };
    std::int32_t sum = 0;
    for (const std::int16_t change : changes) {
        sum += counts(change) ? change : 0;
    }
    SSplit split{difference, {}};
    if (sum == 0) {
        split.difference = tooMany ? difference : 0;
        std::fill_n(split.weights.begin(), tooMany ? Rest : 0, Whole / 4);
        return split;
    }
    split.difference = tooMany ? difference : std::min(difference, sum);
    std::ranges::transform(changes, split.weights.begin(),
                           [&](std::int32_t change) { return counts(change) ? (change * Whole + 99) / sum : 0; });
    return split;
}

}  // namespace

void SAudiencePeople::SetRange(std::int16_t from, std::int16_t to, std::int16_t newTotal) {
    if (from > to && to >= 0) {
        std::swap(from, to);
    }
    minimum = std::max(from >= 0 ? from : minimum, LowestMinimum);
    maximum = std::min(to >= 0 ? to : maximum, HighestMaximum);
    total = newTotal >= 0 ? newTotal : total;
    if (!LimitTotal()) {
        Redistribute();
    }
}

bool SAudiencePeople::LimitTotal() {
    const std::int16_t limited = total < minimum ? minimum : std::min(total, maximum);
    return std::exchange(total, limited) != limited;
}

AudienceShares SAudiencePeople::AddTotal(std::int32_t delta, const AudienceShares& changes) {
    const auto add = [&] {
        const std::int32_t sum = std::clamp(total + std::clamp(delta, -MaxShare, MaxShare), 0, MaxShare);
        total = static_cast<std::int16_t>(sum);
        if (!LimitTotal()) {
            Redistribute();
        }
    };
    if (delta > 0) {
        add();
    }
    const AudienceShares changed = Redistribute(changes);
    if (delta < 0) {
        add();
    }
    return changed;
}

AudienceShares SAudiencePeople::Redistribute(const AudienceShares& changes) {
    const AudienceShares before = shares;
    for (std::size_t i = 0; i < shares.size(); ++i) {
        shares[i] = LimitShare(shares[i] + std::min<std::int32_t>(changes[i], 0));
    }
    const std::int32_t free = total - SumCommitted(shares);
    if (free == 0) {
        return {};
    }
    const auto [difference, weights] = SplitDifference(free, changes);
    std::int32_t given = 0;
    for (std::size_t i = 0; i < shares.size(); ++i) {
        const std::int32_t part = difference * weights[i] / Whole;
        shares[i] = LimitShare(shares[i] + part);
        given += part;
    }
    std::int16_t& largest = shares[static_cast<std::size_t>(std::ranges::max_element(weights) - weights.begin())];
    largest = LimitShare(largest + difference - given);
    // Small groups may have had less than their part of an excess.
    for (std::int32_t excess = SumCommitted(shares) - total; excess > 0; excess = SumCommitted(shares) - total) {
        std::int16_t& most = *std::max_element(shares.begin(), shares.begin() + Rest);
        most = LimitShare(most - excess);
    }
    shares[Rest] = static_cast<std::int16_t>(total - SumCommitted(shares));

    AudienceShares changed;
    std::ranges::transform(shares, before, changed.begin(), std::minus<>());
    return changed;
}

void SBattleAudience::AddEffect(const CCharSkillData& slot) {
    effects.emplace_back().CopyFrom(slot);
    const std::array<std::int16_t, ModifierCount> percents = slot.skill.data.own.audiencePercents;
    for (std::size_t i = 0; i < percents.size(); ++i) {
        if (percents[i] != 0) {
            modifiers[i] = {slot.skill.data.own.duration, percents[i]};
        }
    }
}

void SBattleAudience::CountDownEffects() {
    std::erase_if(effects, [](CCharSkillData& effect) { return effect.TickDuration(1); });
    for (STimedPercent& modifier : modifiers) {
        if (modifier.turns != 0 && --modifier.turns <= 0) {
            modifier = {};
        }
    }
}

void SBattleAudience::ClearEffects() {
    effects.clear();
    modifiers = {};
}
