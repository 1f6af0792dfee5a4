#include "battlecommon/BattleFunction.h"

#include <algorithm>
#include <limits>

#include "GameTables.h"
#include "app/Log.h"
#include "battlecommon/BattleChar.h"
#include "battlecommon/BattleSkill.h"

namespace {

// All amounts are calculated with 64 bits, and limited before they are kept.

std::int32_t Limit(std::int64_t amount) {
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(amount, 0, MaxBattleAmount));
}

std::int64_t Percent(std::int64_t amount, std::int64_t percent) {
    return amount * percent / 100;
}

std::int64_t Divide(std::int64_t amount, std::int64_t by) {
    return by > 0 ? amount / by : 0;
}

std::int64_t LimitPercent(std::int64_t percent) {
    return std::clamp<std::int64_t>(percent, 0, 100);
}

template <typename T>
std::int32_t Saturate(T value) {
    return static_cast<std::int32_t>(
        std::clamp<T>(value, std::numeric_limits<std::int32_t>::min(), std::numeric_limits<std::int32_t>::max()));
}

/// Both components alike.
template <typename Function>
BattlePair ForBoth(Function function) {
    return {Limit(function(0)), Limit(function(1))};
}

// The values of both components, by their number.
BattlePair Power(const SSkillData& skill) {
    return {skill.atOnce.power1, skill.atOnce.power2};
}
BattlePair Attack(const CCharInfo& character) {
    return {character.status.attack1, character.status.attack2};
}
BattlePair Defence(const CCharInfo& character) {
    return {character.status.defence1, character.status.defence2};
}

/// What a guard or a character takes off an attack: a percentage of it. A flat value only counts below 0, and lets more
/// through.
struct SCut {
    BattlePair flat{};
    BattlePair percent{};

    std::int32_t Of(std::int64_t attack, std::size_t i) const {
        const std::int64_t share = std::min(attack, Percent(attack, std::min(percent[i], 100)));
        return Limit(std::min(attack, share + std::min(flat[i], 0)));
    }
};
SCut GetCut(const CCharInfo& character) {
    const SCharGrowth& status = character.status;
    return {{status.flatGuard1, status.flatGuard2}, {status.guardPercent1, status.guardPercent2}};
}
SCut GetCut(const SSkillData& guard) {
    return {{guard.atOnce.flatGuard1, guard.atOnce.flatGuard2},
            {guard.atOnce.guardPercent1, guard.atOnce.guardPercent2}};
}

/// What the table of coefficients makes of each value, in percent. Its rows are ratios, such as attack to defence; its
/// columns are chosen by the skill, but healing always has the first.
struct SPercentages {
    BattlePair attack{};
    BattlePair guard{};
    std::int32_t heal = 100;
};

/// `total` is what cuts and guard leave of the attack, and a share of the target's HP. For `net` drained HP are added,
/// and what is absorbed and healed is taken off.
class CCalculation {
public:
    CCalculation(const SBattleHit& hit, const CCoefficientLoader& coefficients)
        : m_hit(hit),
          m_skill(hit.skill->data),
          m_guard(hit.guard ? &hit.guard->data : nullptr),
          m_coefficients(coefficients) {}

    SBattleDamage Run(std::uint32_t attributeMultipliers);

private:
    std::int32_t Lookup(std::int64_t row, std::int32_t column) const;
    void LookupCoefficients();
    void CalcAttack();
    void CalcHpShare();
    void CalcGuardDefence();
    void CalcHeal();
    void CalcTotal();
    void ApplyAttributes();
    void CheckExecute();

    const SBattleHit& m_hit;
    const SSkillData& m_skill;
    const SSkillData* m_guard;
    const CCoefficientLoader& m_coefficients;
    SPercentages m_percent;
    SBattleDamage m_damage;
};

std::int32_t CCalculation::Lookup(std::int64_t row, std::int32_t column) const {
    constexpr std::int32_t unchanged = 100;
    const auto& rows = m_coefficients.Elements();
    row = std::min(row, static_cast<std::int64_t>(rows.size()) - 1);
    if (row <= 0 || column < 0 || column >= static_cast<std::int32_t>(SCoefficient{}.values.size())) {
        return unchanged;
    }
    return rows[static_cast<std::size_t>(row)].values[static_cast<std::size_t>(column)];
}

void CCalculation::LookupCoefficients() {
    constexpr std::int32_t healColumn = 0;
    const CCharInfo& actor = *m_hit.actor;
    const BattlePair attack = Attack(actor), defence = Defence(*m_hit.target);
    for (std::size_t i = 0; i < attack.size(); ++i) {
        m_percent.attack[i] = Lookup(Divide(std::int64_t{attack[i]} * 10, defence[i]), m_skill.coefficient);
        m_percent.guard[i] =
            m_guard ? Lookup(Divide(std::int64_t{defence[i]} * 100, Power(*m_guard)[i]) / 5, m_guard->coefficient)
                    : 100;
    }
    const std::int64_t strength = std::int64_t{actor.status.amplifier} * m_skill.level;
    m_percent.heal = Lookup(Divide(m_hit.target->GetMaxHp() + strength, m_skill.atOnce.heal), healColumn);
}

void CCalculation::CalcAttack() {
    const std::int64_t amplifier = m_hit.actor->status.amplifier / 6 + 100;
    const BattlePair base = Attack(*m_hit.actor), power = Power(m_skill);
    const SCut guardCut = m_guard ? GetCut(*m_guard) : SCut{}, ownCut = GetCut(*m_hit.target);
    m_damage.attack = ForBoth([&](std::size_t i) -> std::int64_t {
        if (power[i] <= 0) {
            return 0;
        }
        const std::int32_t attack = Limit(Percent(Percent(power[i], m_percent.attack[i]) + base[i], amplifier));
        return std::int64_t{attack} - ownCut.Of(attack, i) - guardCut.Of(attack, i);
    });
}

void CCalculation::CalcHpShare() {
    const BattlePair share{m_skill.atOnce.hpShare1, m_skill.atOnce.hpShare2};
    m_damage.hpShare = ForBoth([&](std::size_t i) { return Percent(m_hit.target->GetHp(), std::min(share[i], 100)); });
}

void CCalculation::CalcGuardDefence() {
    if (!m_guard) {
        return;  // without a guard the target's defence only counts in the ratio (LookupCoefficients)
    }
    const std::int64_t amplifier = m_hit.target->status.amplifier / 6 + 100;
    const BattlePair base = Defence(*m_hit.target), power = Power(*m_guard);
    m_damage.guardDefence = ForBoth([&](std::size_t i) -> std::int64_t {
        return power[i] > 0 ? Percent(base[i] / 2 + Percent(power[i], m_percent.guard[i]), amplifier) : 0;
    });
}

void CCalculation::CalcHeal() {
    const std::int64_t amplifier = m_hit.target->status.amplifier / 4 + 100;
    std::int64_t heal = 0, reviveHeal = 0;
    for (const SSkillData* const skill : {&m_skill, m_guard}) {
        if (skill) {
            std::int64_t& sum = (skill->effects & SkillEffect::Revives) != 0 ? reviveHeal : heal;
            sum += Percent(Percent(skill->atOnce.heal, m_percent.heal), amplifier) +
                   Percent(m_hit.target->GetMaxHp(), skill->atOnce.healPercent);
        }
    }
    m_damage.heal = Limit(heal);
    m_damage.reviveHeal = Limit(reviveHeal);
}

void CCalculation::CalcTotal() {
    const BattlePair attack = m_damage.attack;
    const std::int64_t boost = m_hit.boost > 100 ? 100 : 0;
    const BattlePair through = ForBoth([&](std::size_t i) {
        const std::int64_t open = Limit(std::int64_t{attack[i]} - m_damage.guardDefence[i]);
        return open + Percent(open, boost);
    });
    if (m_guard) {
        const std::int64_t pierce = LimitPercent(GetGuardPierce(m_skill));
        const auto take = [&](const BattlePair& from, std::int16_t percent) {
            return ForBoth([&](std::size_t i) {
                const std::int64_t taken = Percent(from[i], LimitPercent(percent));
                return taken - Percent(taken, pierce);
            });
        };
        m_damage.guardBlock = take(through, GetGuardRate(*m_guard, m_skill.owner));
        m_damage.reflect = take(attack, GetReflect(*m_guard));
        m_damage.absorb = take(attack, GetAbsorb(*m_guard));
    }
    const BattlePair hit = ForBoth([&](std::size_t i) { return std::int64_t{through[i]} - m_damage.guardBlock[i]; });
    m_damage.drain = ForBoth([&](std::size_t i) { return Percent(hit[i], LimitPercent(GetDrain(m_skill))); });
    m_damage.total = Limit(std::int64_t{m_damage.hpShare[0]} + m_damage.hpShare[1] + hit[0] + hit[1]);
}

void CCalculation::ApplyAttributes() {
    for (std::size_t attribute = 0; attribute < 31; ++attribute) {
        if ((m_skill.attributes >> attribute & 1) == 0) {
            continue;
        }
        const std::int16_t rate = m_hit.target->GetAttributeRate(attribute);
        if (rate == 100) {
            continue;
        }
        const float factor = static_cast<float>(rate - 100) / 100;
        const auto change = static_cast<std::int64_t>(static_cast<float>(m_damage.total) * factor);
        m_damage.total = Saturate(m_damage.total + change);
        m_damage.weak = factor > 0;
        m_damage.resisted = factor < 0;
    }
}

void CCalculation::CheckExecute() {
    const CCharInfo& target = *m_hit.target;
    const std::int64_t left = target.GetMaxHp() > 0 ? std::int64_t{target.GetHp()} * 100 / target.GetMaxHp() : 100;
    m_damage.executed = left + target.status.executeResistance < m_skill.atOnce.execute;
    if (m_damage.executed) {
        m_damage.total = target.GetMaxHp();
    }
}

CBattleFunction::SNet CalcNetOf(const SBattleDamage& damage, const CCharInfo& target) {
    const bool isInvulnerable = IsInvulnerable(target);
    const std::int64_t drain = isInvulnerable ? 0 : std::int64_t{damage.drain[0]} + damage.drain[1];
    const std::int32_t loss = Limit((isInvulnerable ? 0 : damage.total) + drain);
    const std::int32_t gain = Limit(std::int64_t{damage.absorb[0]} + damage.absorb[1] + damage.heal);

    std::int32_t net = loss - gain;
    if (net > 0) {
        double factor = 1;
        for (std::size_t attribute = 0; attribute < 16; ++attribute) {
            if ((damage.attributeMultipliers >> attribute & 1) != 0) {
                factor *= target.GetAttributeRate(attribute) / 100.0;
            }
        }
        net = Saturate(factor * net);
    }
    const std::int64_t reflect = std::int64_t{damage.reflect[0]} + damage.reflect[1];
    return {damage.executed ? target.GetMaxHp() : net, Saturate(reflect - drain)};
}

SBattleDamage CCalculation::Run(std::uint32_t attributeMultipliers) {
    m_damage.attributeMultipliers = attributeMultipliers;
    LookupCoefficients();
    CalcAttack();
    CalcHpShare();
    CalcGuardDefence();
    CalcHeal();
    CalcTotal();
    ApplyAttributes();
    CheckExecute();
    m_damage.net = CalcNetOf(m_damage, *m_hit.target).target;
    if (IsInvulnerable(*m_hit.target)) {
        m_damage.total = 0;
        m_damage.drain = {};
    }
    m_damage.finishing = m_hit.target->GetHp() <= static_cast<std::int64_t>(m_damage.net);
    return m_damage;
}

/// Whether a hit undoes what somebody holds or prepares.
bool Overcomes(const SSkillData& skill, const CCharSkillData* other) {
    return HoldsSkill(other) && other->skill.data.level <= skill.level && !IsSteadfast(other);
}

void BreakGuard(const SSkillData& skill, CBattleChar& target) {
    const bool breaks = (skill.effects & SkillEffect::Breaks) != 0 && (skill.usage & SkillUsage::AnswersGuard) != 0;
    if (breaks && target.reactionKind == ReactionKind::Defence && Overcomes(skill, target.GetSelectedItem())) {
        target.Set(BattleCharFlag::GuardBroken);
    }
}

void CancelPrepared(const SSkillData& skill, CBattleChar& target) {
    const bool cancels = (skill.effects & SkillEffect::Breaks) != 0 && (skill.usage & SkillUsage::Cancels) != 0;
    const bool reacts = target.reactionKind == ReactionKind::Declared || target.reactionKind == ReactionKind::After;
    if (!cancels || !reacts || !Overcomes(skill, target.currentSkill)) {
        return;
    }
    if (!target.Has(BattleCharFlag::Cancelled)) {
        target.currentSkill->UseCharge(true);
        target.Set(BattleCharFlag::Cancelled);
    }
}

}  // namespace

SBattleDamage CalcBattleDamage(const SBattleHit& hit, const CCoefficientLoader& coefficients,
                               std::uint32_t attributeMultipliers) {
    return CCalculation(hit, coefficients).Run(attributeMultipliers);
}

bool IsInvulnerable(const CCharInfo& character) {
    const std::int32_t define = character.define ? character.define->defineFlags : 0;
    const std::int32_t state = character.status.effectFlags;
    return (((define & CharDefineFlag::Protection1) != 0 || (state & SkillState::Invulnerable) != 0) &&
            (state & SkillState::LiftsProtection1) == 0) ||
           ((define & CharDefineFlag::Protection2) != 0 && (state & SkillState::LiftsProtection2) == 0) ||
           ((define & CharDefineFlag::Protection3) != 0 && (state & SkillState::LiftsProtection3) == 0);
}

CBattleFunction::CBattleFunction(std::int32_t boost) : m_boost(boost) {}

HRESULT CBattleFunction::Simulate(SBattleActionResult& record, const CBattleChar& actor,
                                  const CCharSkillData& skill) const {
    if (skill.IsEmpty() || !actor.data) {
        return LogFail(E_FAIL);
    }
    if (!record.target || !record.target->data) {
        return S_FALSE;
    }
    const SBattleHit hit{.actor = actor.data,
                         .skill = &skill.skill,
                         .target = record.target->data,
                         .guard = HoldsSkill(record.guardItem) ? &record.guardItem->skill : nullptr,
                         .boost = m_boost};
    static_cast<SBattleDamage&>(record) =
        CalcBattleDamage(hit, TheGameTables().coefficients, record.attributeMultipliers);
    return S_OK;
}

CBattleFunction::SNet CBattleFunction::CalcNet(const SBattleActionResult& record) const {
    return record.target && record.target->data ? CalcNetOf(record, *record.target->data) : SNet{};
}

void CBattleFunction::Apply(SBattleActionResult& record, CBattleChar& actor, const CCharSkillData& skill) const {
    CBattleChar& target = *record.target;
    const SNet net = CalcNet(record);
    target.rankCounter += skill.skill.data.rankGain;
    if (!target.IsDown()) {
        target.data->AddHp(-net.target);
    } else if (target.data && (Revives(&skill) || Revives(record.guardItem))) {
        target.data->AddHp(record.reviveHeal);
        record.heal = record.reviveHeal;  // numbers and bars show it
    }
    actor.data->AddHp(-net.actor);
    if (actor.IsDown()) {
        actor.data->AddHp(1);  // reflected damage makes nobody fall
    }
    BreakGuard(skill.skill.data, target);
    if (target.Has(BattleCharFlag::Cancelled | BattleCharFlag::GuardBroken)) {
        target.Set(BattleCharFlag::BreakSeen);
    }
    target.Set(BattleCharFlag::WeaknessHit, record.weak);
}

void CBattleFunction::ApplyPreview(const SBattleActionResult& record, const CCharSkillData& skill) const {
    CBattleChar& target = *record.target;
    target.predictedDamage = target.IsDown() ? 0 : CalcNet(record).target;
    if (!skill.IsEmpty()) {
        BreakGuard(skill.skill.data, target);
        CancelPrepared(skill.skill.data, target);
    }
}

SBattlePreview BattlePreviewDamage(const CSkillInfo& skill, const CCharInfo& attacker, const CSkillInfo* counterSkill,
                                   const CCharInfo& defender) {
    const SBattleHit hit{.actor = &attacker, .skill = &skill, .target = &defender, .guard = counterSkill};
    const SBattleDamage damage = CalcBattleDamage(hit, TheGameTables().coefficients);
    return {damage.attack, damage.heal + damage.reviveHeal, damage.guardDefence};
}
