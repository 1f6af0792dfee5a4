// What a character's level, weapon, learning, base, effects and equipment make of its status.
#include <algorithm>
#include <cstdlib>
#include <limits>

#include "GameTables.h"
#include "app/Log.h"
#include "charinfo/CharInfo.h"
#include "charinfo/CharWeaponNames.h"

namespace {

/// An ability about songs: it raises `levelRate` in the slots for skills.
constexpr std::u16string_view SongAbility = u"CH002:ma014";
constexpr int SongRatePerLevel = 5;

// Groups of values that are treated alike.
constexpr std::int32_t SCharGrowth::*Stats[] = {&SCharGrowth::attack1, &SCharGrowth::attack2, &SCharGrowth::defence1,
                                                &SCharGrowth::defence2, &SCharGrowth::amplifier};
constexpr std::int32_t SCharGrowth::*Pluses[] = {
    &SCharGrowth::attackPower1, &SCharGrowth::attackPower2, &SCharGrowth::guardPower1, &SCharGrowth::guardPower2,
    &SCharGrowth::healPower,    &SCharGrowth::flatGuard1,   &SCharGrowth::flatGuard2};
constexpr std::int32_t SCharGrowth::*Rates[] = {&SCharGrowth::attackPower1Percent, &SCharGrowth::attackPower2Percent,
                                                &SCharGrowth::guardPower1Percent,  &SCharGrowth::guardPower2Percent,
                                                &SCharGrowth::healPowerPercent,    &SCharGrowth::guardPercent1,
                                                &SCharGrowth::guardPercent2};
constexpr std::int16_t SCharGrowth::*Points[] = {&SCharGrowth::duration, &SCharGrowth::headCountChange,
                                                 &SCharGrowth::approvalChange};
constexpr std::int16_t SCharGrowth::*Permilles[] = {&SCharGrowth::shareChangesPercent, &SCharGrowth::chargesPercent};
constexpr std::int16_t SCharGrowth::*AttributeBonuses[] = {&SCharGrowth::weaknessBonus, &SCharGrowth::resistanceBonus};

/// What doesn't fit is cut to the field's bits.
template <typename T>
void Add(T& to, std::int64_t amount) {
    to = static_cast<T>(to + amount);
}

template <typename T, std::size_t Count>
void AddEach(std::array<T, Count>& to, const std::array<T, Count>& amounts) {
    for (std::size_t i = 0; i < Count; ++i) {
        Add(to[i], amounts[i]);
    }
}

struct Range {
    std::int32_t lowest, highest;

    template <typename T>
    void Limit(T& value) const {
        value = static_cast<T>(std::max<std::int32_t>(std::min<std::int32_t>(value, highest), lowest));
    }
};
using StatRanges = std::array<Range, std::size(Stats)>;
constexpr std::int32_t HighestStat = 99'999;
constexpr Range AnyStat{0, HighestStat};
constexpr StatRanges AnyStats{AnyStat, AnyStat, AnyStat, AnyStat, AnyStat};

template <typename Members>
void LimitEach(SCharGrowth& status, const Members& members, Range range) {
    for (const auto member : members) {
        range.Limit(status.*member);
    }
}

void LimitStatus(SCharGrowth& status, const StatRanges& stats) {
    for (std::size_t i = 0; i < stats.size(); ++i) {
        stats[i].Limit(status.*Stats[i]);
    }
    LimitEach(status, Pluses, {-99'999, 99'999});
    LimitEach(status, Rates, {-100'000, 500'000});
    LimitEach(status, Points, {-9'999, 9'999});
    LimitEach(status, Permilles, {-100, 9'999});
    LimitEach(status, AttributeBonuses, {0, 300});
    constexpr Range AnyPercent{-100, 100};
    AnyPercent.Limit(status.executeResistance);
    for (std::int16_t& rate : status.guardRates) {
        AnyPercent.Limit(rate);
    }
}

void AddBonus(SCharGrowth& status, const SCharGrowth& bonus, const StatRanges& stats = AnyStats) {
    const auto addAll = [&](const auto& members) {
        for (const auto member : members) {
            Add(status.*member, bonus.*member);
        }
    };
    Add(status.maxHp, bonus.maxHp);
    addAll(Stats);
    addAll(Pluses);
    addAll(Rates);
    addAll(Points);
    addAll(AttributeBonuses);
    Add(status.executeResistance, bonus.executeResistance);
    AddEach(status.guardRates, bonus.guardRates);
    AddEach(status.extraGuardRates, bonus.extraGuardRates);
    for (const auto member : Permilles) {
        Add(status.*member, std::int64_t{bonus.*member} * (status.*member) / 1000);
    }
    status.bonusFlags |= bonus.bonusFlags;
    status.effectFlags |= bonus.effectFlags;
    LimitStatus(status, stats);
}

/// How far temporary effects can push the five status values: to half of what they are, and to double or more.
StatRanges EffectRanges(const SCharGrowth& status, float limitExtension) {
    const auto factor = static_cast<float>(double{limitExtension} / 100 + 2);
    StatRanges ranges;
    for (std::size_t i = 0; i < ranges.size(); ++i) {
        const std::int32_t value = status.*Stats[i];
        const float highest = std::min(static_cast<float>(value) * factor, static_cast<float>(HighestStat));
        ranges[i] = {std::max(value / 2, 0), static_cast<std::int32_t>(highest)};
    }
    return ranges;
}

/// Percentages on top of each other: twice 10 are 21.
class CompoundPercent {
public:
    void Add(std::int32_t percent) {
        ::Add(m_thousandths, std::abs(std::int64_t{m_thousandths}) * percent * 10 / 1000);
    }
    std::int32_t Get() const { return (m_thousandths - 1000) / 10; }

private:
    std::int32_t m_thousandths = 1000;
};

/// What several items add up to. Percentages build on each other, the rest is simply added.
class ItemBonus {
public:
    void Add(const SItemData& item) {
        constexpr std::size_t WornGuardRates = 8;  // all but the drain
        const SCharGrowth& worn = item.worn;
        ::Add(m_sum.maxHp, item.hp);
        AddAll(Stats, worn);
        AddAll(Pluses, worn);
        AddAll(Points, worn);
        ::Add(m_sum.executeResistance, worn.executeResistance);
        for (std::size_t i = 0; i < WornGuardRates; ++i) {
            ::Add(m_sum.guardRates[i], worn.guardRates[i]);
        }
        for (std::size_t i = 0; i < m_rates.size(); ++i) {
            m_rates[i].Add(worn.*Rates[i]);
        }
        for (std::size_t i = 0; i < m_permilles.size(); ++i) {
            m_permilles[i].Add(worn.*Permilles[i]);
        }
        m_sum.bonusFlags |= worn.bonusFlags;
    }
    SCharGrowth Sum() const {
        SCharGrowth sum = m_sum;
        for (std::size_t i = 0; i < m_rates.size(); ++i) {
            sum.*Rates[i] = m_rates[i].Get();
        }
        for (std::size_t i = 0; i < m_permilles.size(); ++i) {
            sum.*Permilles[i] = static_cast<std::int16_t>(m_permilles[i].Get());
        }
        return sum;
    }

private:
    void AddAll(const auto& members, const SCharGrowth& worn) {
        for (const auto member : members) {
            ::Add(m_sum.*member, worn.*member);
        }
    }

    SCharGrowth m_sum;
    std::array<CompoundPercent, std::size(Rates)> m_rates;
    std::array<CompoundPercent, std::size(Permilles)> m_permilles;
};

SCharGrowth SumAbilityBonuses(const CCharInfo& character) {
    SCharGrowth sum;
    const auto add = [&sum](std::size_t first, std::size_t count, std::int32_t value) {
        for (std::size_t i = first; i < first + count; ++i) {
            Add(sum.*Stats[i], value);
        }
    };
    for (const auto& [name, ability] : character.learning) {
        const auto level = static_cast<int>(std::min<std::uint32_t>(ability.learnedLevel, 0x7FFF));
        const SAbilityLevel* const row = level ? TheGameTables().abilities.Find(name, level) : nullptr;
        switch (row ? row->bonusKind : -1) {
            case 0:
                Add(sum.maxHp, row->bonusValue);
                break;
            case 1:
            case 2:
            case 3:
            case 4:
            case 5:
                add(static_cast<std::size_t>(row->bonusKind) - 1, 1, row->bonusValue);
                break;
            case 6:
                add(0, 2, row->bonusValue);
                break;
            case 7:
                add(2, 2, row->bonusValue);
                break;
            case 8:
                add(0, 5, row->bonusValue);
                break;
            default:
                break;
        }
    }
    return sum;
}

SCharGrowth SumWeaponNameBonuses(const CCharInfo& character) {
    const SCharWeaponNames names = GetWeaponNameEntries(character);
    ItemBonus sum;
    if (names.byLevel) {
        sum.Add(*names.byLevel->item);
    }
    if (names.byAbility) {
        sum.Add(*names.byAbility->item);
    }
    return sum.Sum();
}

SCharGrowth SumEquipBonuses(const CCharInfo& character) {
    ItemBonus sum;
    for (std::size_t i = 0; i < CCharInfo::EquipmentCount; ++i) {
        if (const CItemInfo* const item = character.GetEquippedItem(i)) {
            sum.Add(item->data);
        }
    }
    return sum.Sum();
}

SCharGrowth BaseBonus(const CCharInfo* base) {
    SCharGrowth bonus;
    if (base) {
        const auto copy = [&](const auto& members) {
            for (const auto member : members) {
                bonus.*member = base->status.*member;
            }
        };
        copy(Stats);
        copy(Pluses);
        copy(Rates);
        bonus.executeResistance = base->status.executeResistance;
        bonus.guardRates = base->status.guardRates;
    }
    return bonus;
}

void AddPart(SCharGrowth& sum, const SSkillPart& part) {
    const auto addPercent = [](std::int32_t& value, std::int16_t percent) {
        Add(value, std::int64_t{value} * percent / 100);
    };
    Add(sum.attack1, part.attack1);
    Add(sum.attack2, part.attack2);
    Add(sum.defence1, part.defence1);
    Add(sum.defence2, part.defence2);
    addPercent(sum.attack1, part.attack1Percent);
    addPercent(sum.attack2, part.attack2Percent);
    addPercent(sum.defence1, part.defence1Percent);
    addPercent(sum.defence2, part.defence2Percent);
    AddEach(sum.guardRates, part.guardRates);
    sum.limitExtension += part.limitExtension;
    Add(sum.weaknessBonus, part.weakness);
    Add(sum.resistanceBonus, part.resistance);
}

void AddOpponentsEffect(SCharGrowth& sum, const SSkillData& skill) {
    constexpr std::int32_t ChangesGuardRates = 0x2800;
    AddPart(sum, skill.opponent);
    if (!(skill.flags & SkillFlag::Guard)) {
        Add(sum.flatGuard1, skill.atOnce.flatGuard1);
        Add(sum.flatGuard2, skill.atOnce.flatGuard2);
        Add(sum.guardPercent1, skill.atOnce.guardPercent1);
        Add(sum.guardPercent2, skill.atOnce.guardPercent2);
    }
    if (skill.flags & ChangesGuardRates) {
        AddEach(sum.extraGuardRates, skill.guardRates);
    }
}

}  // namespace

SCharGrowth CCharInfo::SumBuffBonuses() const {
    constexpr std::int32_t Sides = SkillState::BindsOpponent | SkillState::HoldsOwnSide;
    SCharGrowth sum;
    for (const auto& [place, effect] : m_buffs) {
        const SSkillData& skill = effect.skill.data;
        const bool isOwn = effect.skill.flags & CSkillInfo::OnOwnSide;
        if (isOwn) {
            AddPart(sum, skill.own);
        } else {
            AddOpponentsEffect(sum, skill);
        }
        sum.effectFlags |= skill.states & (~Sides | (isOwn ? SkillState::HoldsOwnSide : SkillState::BindsOpponent));
    }
    return sum;
}

std::int32_t CCharInfo::FindSealLevel() const {
    constexpr std::int32_t SealsSkills = 0x400;
    std::int32_t highest = 0;
    for (const auto& [place, effect] : m_buffs) {
        const SSkillData& skill = effect.skill.data;
        if (!(effect.skill.flags & CSkillInfo::OnOwnSide) && (skill.flags & SealsSkills)) {
            highest = std::max<std::int32_t>(highest, skill.level);
        }
    }
    return highest;
}

SCharStatus CCharInfo::RecalcStatus() const {
    SCharStatus result = *this;
    result.status = (*growth)[static_cast<std::size_t>(status.level) - 1];
    result.status.effectFlags = SumBuffBonuses().effectFlags;
    LimitStatus(result.status, AnyStats);
    if (!(result.status.effectFlags & SkillState::NoLearning)) {
        AddBonus(result.status, SumAbilityBonuses(*this));
        AddBonus(result.status, SumWeaponNameBonuses(*this));
    }
    return result;
}

SCharStatus CCharInfo::RecalcEquipment() const {
    SCharStatus result = RecalcStatus();
    result.status.exp = SumExp(status.level + 1);
    AddBonus(result.status, BaseBonus(m_base));
    const SCharGrowth effects = SumBuffBonuses();
    if (!(effects.effectFlags & SkillState::ClearsEffects)) {
        AddBonus(result.status, effects, EffectRanges(result.status, effects.limitExtension));
    }
    if (!(effects.effectFlags & SkillState::NoEquipment)) {
        AddBonus(result.status, SumEquipBonuses(*this));
    }
    return result;
}

void CCharInfo::Recalc() {
    static_cast<SCharStatus&>(*this) = RecalcEquipment();
    m_sealLevel = FindSealLevel();
    const SSkillModifier modifiers = GetSkillBaseValues();
    const SAbilityLearning* const songs = learning.Find(SongAbility);
    const int rate = 100 + SongRatePerLevel * static_cast<int>(songs ? songs->learnedLevel : 0);
    for (CCharSkillData& slot : m_slots) {
        slot.Refresh(modifiers);
    }
    for (CCharSkillData& slot : SkillSlots()) {
        slot.SetRate(static_cast<std::int16_t>(rate));
    }
}
