// How the values of a skill are calculated.
#include <algorithm>
#include <concepts>
#include <cstdlib>

#include "GameTables.h"
#include "skillinfo/AbilityData.h"
#include "skillinfo/SkillInfo.h"

namespace {

constexpr std::int64_t PerMille = 1000;
constexpr std::int64_t Percent = 100;
constexpr std::int16_t MaxCharges = 99;

// What doesn't fit a field loses its high bits.
template <std::integral T>
void Add(T& value, std::int64_t amount) {
    value = static_cast<T>(value + amount);
}
template <std::integral T>
void Scale(T& value, std::int64_t factor, std::int64_t whole = PerMille) {
    value = static_cast<T>(value * factor / whole);
}
template <std::integral T>
void AddPercent(T& value, std::int64_t percent) {
    Add(value, value * percent / Percent);
}
void AddEach(auto&& values, const auto& amounts) {
    for (std::size_t i = 0; i < amounts.size(); ++i) {
        Add(values[i], amounts[i]);
    }
}
void LimitCharges(std::int16_t& rate) {
    rate = std::clamp<std::int16_t>(rate, 0, MaxCharges);
}

/// What several sub abilities change: percentages build on each other.
class CSubAbilitySum {
public:
    CSubAbilitySum() {
        m_sum.requiredSharesPercent = m_sum.shareChangesPercent = m_sum.powerPercent = m_sum.healPercent = PerMille;
        m_sum.flatGuard1PerMille = m_sum.flatGuard2PerMille = m_sum.guardPercent1Percent = m_sum.guardPercent2Percent =
            PerMille;
    }
    const SAbility_SubData& Get() const { return m_sum; }

    void Add(const SAbility_SubData& ability) {
        for (const auto member : {&SAbility_SubData::requiredApproval, &SAbility_SubData::approvalChange,
                                  &SAbility_SubData::headCountChange, &SAbility_SubData::execute,
                                  &SAbility_SubData::opponentWeakness, &SAbility_SubData::opponentResistance,
                                  &SAbility_SubData::ownWeakness, &SAbility_SubData::ownResistance}) {
            ::Add(m_sum.*member, ability.*member);
        }
        for (const auto member : {&SAbility_SubData::priceAdd, &SAbility_SubData::flatGuard1PerMille,
                                  &SAbility_SubData::flatGuard2PerMille}) {
            ::Add(m_sum.*member, ability.*member);
        }
        AddEach(m_sum.requiredShares, ability.requiredShares);
        AddEach(m_sum.guardRates, ability.guardRates);
        for (const auto member : {&SAbility_SubData::requiredSharesPercent, &SAbility_SubData::shareChangesPercent,
                                  &SAbility_SubData::powerPercent, &SAbility_SubData::healPercent}) {
            Compound(m_sum.*member, ability.*member);
        }
        Compound(m_sum.guardPercent1Percent, ability.guardPercent1Percent);
        Compound(m_sum.guardPercent2Percent, ability.guardPercent2Percent);
        for (const auto member :
             {&SAbility_SubData::targetTypeSet, &SAbility_SubData::actorMoveSet, &SAbility_SubData::targetMoveSet}) {
            m_sum.*member = ability.*member;
        }
        m_sum.effects |= ability.effects;
        m_sum.states |= ability.states;
    }

private:
    static void Compound(std::integral auto& sum, std::int64_t percent) {
        ::Add(sum, std::abs(std::int64_t{sum}) * percent / Percent);
    }

    SAbility_SubData m_sum;
};

void RebuildFromMainAbility(SSkillData& data, const SSkillDefine& define, const SAbility_MainData& ability) {
    static_cast<SSkillValues&>(data) = ability;
    data.name = define.name;
    data.key = define.key;
    data.category = define.category;
    data.unjudgeIndex = define.unjudgeIndex;
}

/// HitsAll widens the target to the whole side. A skill from the back row aims at the one to whose action it reacts,
/// instead of one who is chosen.
void MapTarget(SSkillData& data) {
    using enum SkillTarget;
    SkillTarget target = GetTargetType(data);
    const bool staysWithAll = target >= Everyone && target <= Nobody;
    if ((data.effects & SkillEffect::HitsAll) && target >= Self && target <= Linked && !staysWithAll) {
        target = target >= EnemyFront && target <= AllEnemies ? AllEnemies : AllOwn;
    }
    if ((data.flags & SkillFlag::FromBackRow) && (target == Enemy || target == Own || target == Chosen)) {
        target = Linked;
    }
    data.targetType = static_cast<std::int32_t>(target);
}

void ApplySubAbilities(SSkillData& data, const SAbility_SubData& sum) {
    const auto set = [](std::int32_t& value, std::int32_t other) { value = other == -1 ? value : other; };
    Add(data.price, sum.priceAdd);
    set(data.targetType, sum.targetTypeSet);
    Add(data.requiredApproval, sum.requiredApproval);
    for (std::int16_t& share : data.requiredShares) {
        Scale(share, sum.requiredSharesPercent);
    }
    AddEach(data.requiredShares, sum.requiredShares);
    for (std::int16_t& share : data.shareChanges) {
        Scale(share, sum.shareChangesPercent);
    }
    Add(data.approvalChange, sum.approvalChange);
    Add(data.headCountChange, sum.headCountChange);
    Add(data.opponent.weakness, sum.opponentWeakness);
    Add(data.opponent.resistance, sum.opponentResistance);
    Add(data.own.weakness, sum.ownWeakness);
    Add(data.own.resistance, sum.ownResistance);
    Scale(data.atOnce.power1, sum.powerPercent);
    Scale(data.atOnce.power2, sum.powerPercent);
    Scale(data.atOnce.heal, sum.healPercent);
    Add(data.atOnce.execute, sum.execute);
    Scale(data.atOnce.flatGuard1, sum.flatGuard1PerMille);
    Scale(data.atOnce.guardPercent1, sum.guardPercent1Percent);
    Scale(data.atOnce.flatGuard2, sum.flatGuard2PerMille);
    Scale(data.atOnce.guardPercent2, sum.guardPercent2Percent);
    AddEach(data.guardRates, sum.guardRates);
    set(data.actorMove, sum.actorMoveSet);
    set(data.targetMove, sum.targetMoveSet);
    data.effects |= sum.effects;
    data.states |= sum.states;
    MapTarget(data);
}

void AddAndScale(std::int32_t& value, std::int32_t amount, std::int32_t factor) {
    Add(value, amount);
    Scale(value, factor);
}

void ApplyEnchantToPart(SSkillPart& part, const std::array<std::int32_t, 9>& mods,
                        const std::array<std::int16_t, 10>& shorts) {
    AddAndScale(part.attack1, mods[0], mods[2]);
    AddAndScale(part.attack2, mods[1], mods[3]);
    AddAndScale(part.defence1, mods[4], mods[6]);
    AddAndScale(part.defence2, mods[5], mods[7]);
    Add(part.amplifier, mods[8]);
    AddEach(part.guardRates, std::span(shorts).first<9>());
    Add(part.limitExtension, shorts[9]);
}

void ApplyEnchantAtOnce(SSkillData& data, const std::array<std::int32_t, 14>& mods) {
    SSkillAction& part = data.atOnce;
    if (data.flags & (SkillFlag::Attack | SkillFlag::Guard)) {
        const std::size_t first = data.flags & SkillFlag::Attack ? 0 : 4;
        AddAndScale(part.power1, mods[first], mods[first + 2]);
        AddAndScale(part.power2, mods[first + 1], mods[first + 3]);
    } else if (data.flags & SkillFlag::Recovery) {
        AddAndScale(part.heal, mods[8], mods[9]);
    }
    Add(part.flatGuard1, mods[10]);
    Add(part.flatGuard2, mods[11]);
    Scale(part.guardPercent1, mods[12]);
    Scale(part.guardPercent2, mods[13]);
    for (std::int32_t* const value : {&part.power1, &part.power2, &part.heal, &part.flatGuard1, &part.flatGuard2,
                                      &part.guardPercent1, &part.guardPercent2}) {
        *value = std::max(*value, 0);
    }
}

/// Which of three rates is for a skill; null when none is.
const std::int16_t* FindRate(std::int32_t flags, const std::int16_t* rates) {
    for (const std::int32_t flag : {SkillFlag::Active, SkillFlag::Guard, SkillFlag::FromBackRow}) {
        if (flags & flag) {
            return rates;
        }
        ++rates;
    }
    return nullptr;
}

void ApplyEnchant(SSkillData& data, const SEnchantEffect& effect) {
    Add(data.approvalChange, effect.shortMods[0]);
    for (std::int16_t& share : data.shareChanges) {
        Scale(share, effect.shortMods[1]);
    }
    Add(data.headCountChange, effect.shortMods[2]);
    ApplyEnchantToPart(data.opponent, effect.opponentMods, effect.opponentShortMods);
    ApplyEnchantToPart(data.own, effect.ownMods, effect.ownShortMods);
    Add(data.own.duration, effect.sharedShortMods[9]);
    ApplyEnchantAtOnce(data, effect.sharedMods);
    for (std::size_t i = 0; i < data.guardRates.size(); ++i) {
        std::int16_t& value = data.guardRates[i];
        Add(value, value > 0 ? effect.sharedShortMods[i] : 0);
        value = std::max<std::int16_t>(value, 0);
    }
    if (const std::int16_t* const rate = FindRate(data.flags, effect.rateMods.data())) {
        Scale(data.charges, *rate);
    }
    Scale(data.charges, effect.rateMods[3]);
    LimitCharges(data.charges);
}

void ApplyScale(SSkillData& data, std::int16_t percent) {
    if (percent == Percent) {
        return;
    }
    const auto scale = [percent](auto&... values) { (Scale(values, percent, Percent), ...); };
    const auto scaleAll = [percent](auto&& values) {
        for (std::int16_t& value : values) {
            Scale(value, percent, Percent);
        }
    };
    const auto scalePart = [&](SSkillPart& part) {
        scale(part.attack1, part.attack2, part.defence1, part.defence2, part.amplifier, part.limitExtension,
              part.weakness, part.resistance);
        scaleAll(part.guardRates);
    };
    scalePart(data.opponent);
    scalePart(data.own);
    scaleAll(data.own.audiencePercents);
    SSkillAction& part = data.atOnce;
    scale(part.power1, part.power2, part.heal, part.healPercent, part.execute, part.flatGuard1, part.flatGuard2,
          part.guardPercent1, part.guardPercent2);
    scaleAll(data.guardRates);
}

}  // namespace

HRESULT CSkillInfo::Recalc(const CEnchantCtrl* enchants) {
    if (enchants) {
        TRY(LogHr(enchants->MakeSkillEffect(data.enchantSlots, effect)));
    }
    SetRankScale(100);
    if (IsRandom()) {
        if (!mainAbility) {
            return S_OK;
        }
        CSubAbilitySum sum;
        for (const SAbility_SubData* const ability : subAbilities) {
            if (ability) {
                sum.Add(*ability);
            }
        }
        RebuildFromMainAbility(data, *define, *mainAbility);
        ApplySubAbilities(data, sum.Get());
        ApplyEnchant(data, effect);
    }
    if (data.flags & SkillFlag::Song) {
        ApplyScale(data, songPercent);
    }
    return S_OK;
}

void CSkillInfo::SetRankScale(std::int16_t percent) {
    if (unscaled) {
        data = *unscaled;
        unscaled.reset();
    }
    if (percent != Percent) {
        unscaled = std::make_shared<SSkillData>(data);
        ApplyScale(data, percent);
    }
}

void CSkillInfo::ApplyCharacterModifiers(const SSkillModifier& m) {
    SSkillAction& part = data.atOnce;
    const auto change = [](std::int32_t& value, std::int32_t plus, std::int32_t rate) {
        Add(value, plus);
        AddPercent(value, rate);
    };
    if (data.flags & SkillFlag::Attack) {
        change(part.power1, m.attackPower1, m.attackPower1Percent);
        change(part.power2, m.attackPower2, m.attackPower2Percent);
    }
    if (data.flags & SkillFlag::Guard) {
        change(part.power1, m.guardPower1, m.guardPower1Percent);
        change(part.power2, m.guardPower2, m.guardPower2Percent);
    }
    if (part.heal > 0) {
        change(part.heal, m.healPower, m.healPowerPercent);
    }
    if (part.flatGuard1 > 0 || part.guardPercent1 > 0) {
        Add(part.flatGuard1, m.flatGuard1);
        Add(part.guardPercent1, m.guardPercent1);
    }
    if (part.flatGuard2 > 0 || part.guardPercent2 > 0) {
        Add(part.flatGuard2, m.flatGuard2);
        Add(part.guardPercent2, m.guardPercent2);
    }
    for (std::size_t i = 0; i < data.guardRates.size(); ++i) {
        Add(data.guardRates[i], data.guardRates[i] > 0 ? m.guardRates[i] : 0);
        Add(data.guardRates[i], m.extraGuardRates[i]);
    }
    Add(data.own.duration, m.duration);
    for (std::int16_t& share : data.shareChanges) {
        AddPercent(share, m.shareChangesPercent);
    }
    Add(data.headCountChange, m.headCountChange);
    Add(data.approvalChange, m.approvalChange);
    AddPercent(data.charges, m.chargesPercent);
    LimitCharges(data.charges);
}
