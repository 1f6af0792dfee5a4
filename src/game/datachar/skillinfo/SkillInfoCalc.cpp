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
        m_sum.shortsBPercent = m_sum.shortsCPercent = m_sum.partCV12Percent = m_sum.partCV5Percent = PerMille;
        m_sum.partCV8PerMille = m_sum.partCV9PerMille = m_sum.partCV10Percent = m_sum.partCV11Percent = PerMille;
    }
    const SAbility_SubData& Get() const { return m_sum; }

    void Add(const SAbility_SubData& ability) {
        for (const auto member : {&SAbility_SubData::shortsB2Add, &SAbility_SubData::shortsC0Add,
                                  &SAbility_SubData::shortDAdd, &SAbility_SubData::partCV7Add}) {
            ::Add(m_sum.*member, ability.*member);
        }
        for (const auto member :
             {&SAbility_SubData::priceAdd, &SAbility_SubData::partCV8PerMille, &SAbility_SubData::partCV9PerMille}) {
            ::Add(m_sum.*member, ability.*member);
        }
        AddEach(m_sum.shortsBAdd, ability.shortsBAdd);
        AddEach(m_sum.partAShortsAdd, ability.partAShortsAdd);
        AddEach(m_sum.partBShortsAdd, ability.partBShortsAdd);
        AddEach(m_sum.cShortsAdd, ability.cShortsAdd);
        for (const auto member : {&SAbility_SubData::shortsBPercent, &SAbility_SubData::shortsCPercent,
                                  &SAbility_SubData::partCV12Percent, &SAbility_SubData::partCV5Percent}) {
            Compound(m_sum.*member, ability.*member);
        }
        Compound(m_sum.partCV10Percent, ability.partCV10Percent);
        Compound(m_sum.partCV11Percent, ability.partCV11Percent);
        for (const auto member :
             {&SAbility_SubData::targetTypeSet, &SAbility_SubData::valueGSet, &SAbility_SubData::valueHSet}) {
            m_sum.*member = ability.*member;
        }
        m_sum.flags2Or |= ability.flags2Or;
        m_sum.flags3Or |= ability.flags3Or;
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

void MapTarget(SSkillData& data) {
    constexpr std::int32_t hitsAll = 0x20;  // in `flags2`
    constexpr std::int32_t allInFront = 4, all = 8, backRow = 12;
    std::int32_t& target = data.targetType;
    const bool staysWithAll = target >= 9 && target <= 11;
    if ((data.flags2 & hitsAll) && target >= 0 && target <= 12 && !staysWithAll) {
        target = target >= 1 && target <= 4 ? allInFront : all;
    }
    if ((data.flags & SkillFlag::FromBackRow) && (target == 3 || target == 7 || target == 10)) {
        target = backRow;
    }
}

void ApplySubAbilities(SSkillData& data, const SAbility_SubData& sum) {
    const auto set = [](std::int32_t& value, std::int32_t other) { value = other == -1 ? value : other; };
    Add(data.price, sum.priceAdd);
    set(data.targetType, sum.targetTypeSet);
    Add(data.shortsB[2], sum.shortsB2Add);
    for (std::int16_t& share : Places<3, 5>(data.shortsB)) {
        Scale(share, sum.shortsBPercent);
    }
    AddEach(Places<3, 5>(data.shortsB), sum.shortsBAdd);
    for (std::int16_t& share : Places<1, 5>(data.shortsC)) {
        Scale(share, sum.shortsCPercent);
    }
    Add(data.shortsC[0], sum.shortsC0Add);
    Add(data.shortD, sum.shortDAdd);
    AddEach(Places<10, 2>(data.partA.shorts), sum.partAShortsAdd);
    AddEach(Places<10, 2>(data.partB.shorts), sum.partBShortsAdd);
    Scale(data.partC.p1, sum.partCV12Percent);
    Scale(data.partC.p2, sum.partCV12Percent);
    Scale(data.partC.p5, sum.partCV5Percent);
    Add(data.partC.p7, sum.partCV7Add);
    Scale(data.partC.p8, sum.partCV8PerMille);
    Scale(data.partC.p10, sum.partCV10Percent);
    Scale(data.partC.p9, sum.partCV9PerMille);
    Scale(data.partC.p11, sum.partCV11Percent);
    AddEach(data.cShorts, sum.cShortsAdd);
    set(data.valueG, sum.valueGSet);
    set(data.valueH, sum.valueHSet);
    data.flags2 |= sum.flags2Or;
    data.flags3 |= sum.flags3Or;
    MapTarget(data);
}

void AddAndScale(std::int32_t& value, std::int32_t amount, std::int32_t factor) {
    Add(value, amount);
    Scale(value, factor);
}

void ApplyEnchantToPart(auto& part, const std::array<std::int32_t, 9>& mods,
                        const std::array<std::int16_t, 10>& shorts) {
    AddAndScale(part.p1, mods[0], mods[2]);
    AddAndScale(part.p2, mods[1], mods[3]);
    AddAndScale(part.p5, mods[4], mods[6]);
    AddAndScale(part.p6, mods[5], mods[7]);
    Add(part.p9, mods[8]);
    AddEach(part.shorts, shorts);
}

void ApplyEnchantToPartC(SSkillData& data, const std::array<std::int32_t, 14>& mods) {
    SSkillPartC& part = data.partC;
    if (data.flags & (SkillFlag::Attack | SkillFlag::Guard)) {
        const std::size_t first = data.flags & SkillFlag::Attack ? 0 : 4;
        AddAndScale(part.p1, mods[first], mods[first + 2]);
        AddAndScale(part.p2, mods[first + 1], mods[first + 3]);
    } else if (data.flags & SkillFlag::Recovery) {
        AddAndScale(part.p5, mods[8], mods[9]);
    }
    Add(part.p8, mods[10]);
    Add(part.p9, mods[11]);
    Scale(part.p10, mods[12]);
    Scale(part.p11, mods[13]);
    for (std::int32_t* const value : {&part.p1, &part.p2, &part.p5, &part.p8, &part.p9, &part.p10, &part.p11}) {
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
    Add(data.shortsC[0], effect.shortMods[0]);
    for (std::int16_t& share : Places<1, 5>(data.shortsC)) {
        Scale(share, effect.shortMods[1]);
    }
    Add(data.shortD, effect.shortMods[2]);
    ApplyEnchantToPart(data.partA, effect.skillMods1, effect.skillShortMods1);
    ApplyEnchantToPart(data.partB, effect.skillMods2, effect.skillShortMods2);
    Add(data.partB.shorts[15], effect.sharedShortMods[9]);
    ApplyEnchantToPartC(data, effect.sharedMods);
    for (std::size_t i = 0; i < data.cShorts.size(); ++i) {
        std::int16_t& value = data.cShorts[i];
        Add(value, value > 0 ? effect.sharedShortMods[i] : 0);
        value = std::max<std::int16_t>(value, 0);
    }
    if (const std::int16_t* const rate = FindRate(data.flags, effect.rateMods.data())) {
        Scale(data.rate, *rate);
    }
    Scale(data.rate, effect.rateMods[3]);
    LimitCharges(data.rate);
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
    scale(data.partA.p1, data.partA.p2, data.partA.p5, data.partA.p6, data.partA.p9);
    scaleAll(data.partA.shorts);
    scale(data.partB.p1, data.partB.p2, data.partB.p5, data.partB.p6, data.partB.p9);
    scaleAll(Places<0, 15>(data.partB.shorts));
    SSkillPartC& part = data.partC;
    scale(part.p1, part.p2, part.p5, part.p6, part.p7, part.p8, part.p9, part.p10, part.p11);
    scaleAll(data.cShorts);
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
        ApplyScale(data, scale1);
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
    SSkillPartC& part = data.partC;
    const auto change = [](std::int32_t& value, std::int32_t plus, std::int32_t rate) {
        Add(value, plus);
        AddPercent(value, rate);
    };
    if (data.flags & SkillFlag::Attack) {
        change(part.p1, m.plus1, m.rate1);
        change(part.p2, m.plus2, m.rate2);
    }
    if (data.flags & SkillFlag::Guard) {
        change(part.p1, m.plus3, m.rate3);
        change(part.p2, m.plus4, m.rate4);
    }
    if (part.p5 > 0) {
        change(part.p5, m.plus5, m.rate5);
    }
    if (part.p8 > 0 || part.p10 > 0) {
        Add(part.p8, m.plus6);
        Add(part.p10, m.rate6);
    }
    if (part.p9 > 0 || part.p11 > 0) {
        Add(part.p9, m.plus7);
        Add(part.p11, m.rate7);
    }
    for (std::size_t i = 0; i < data.cShorts.size(); ++i) {
        Add(data.cShorts[i], data.cShorts[i] > 0 ? m.percent[i] : 0);
        Add(data.cShorts[i], m.extra[i]);
    }
    Add(data.partB.shorts[15], m.points1);
    for (std::int16_t& share : Places<1, 5>(data.shortsC)) {
        AddPercent(share, m.permille1);
    }
    Add(data.shortD, m.points2);
    Add(data.shortsC[0], m.points3);
    AddPercent(data.rate, m.permille2);
    LimitCharges(data.rate);
}
