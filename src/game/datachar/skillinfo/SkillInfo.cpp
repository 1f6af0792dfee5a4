#include "skillinfo/SkillInfo.h"

#include <algorithm>
#include <iterator>

#include "GameTables.h"
#include "app/CrtRand.h"

std::u16string_view CSkillInfo::GetShownName() const {
    return IsUnidentified() ? unjudgeName->name.View() : data.name.View();
}

void CSkillInfo::Clear() {
    songPercent = 100;
    flags = 0;
    data = {};
    data.id = -1;
    unscaled.reset();
}

HRESULT CSkillInfo::CopyFromBase() {
    if (!baseSkill) {
        return S_FALSE;
    }
    *this = CSkillInfo(*baseSkill);
    return S_OK;
}

void CSkillInfo::SetEnchant(std::size_t place, std::int32_t id) {
    if (place < data.enchantSlots.size()) {
        data.enchantSlots[place] = id;
    }
}

std::int32_t CSkillInfo::GetEnchant(std::size_t place) const {
    return place < data.enchantSlots.size() ? data.enchantSlots[place] : 0;
}

void CSkillInfo::RollSubLevels(const SSkillDefine& from) {
    define = &from;
    owner = nullptr;
    sourceId = from.id;
    std::ranges::transform(from.subAbilities, subLevels.begin(), [](const SSubAbilityChance& ability) {
        const auto span = static_cast<std::int16_t>(ability.levelMax - ability.levelMin);
        const int level = ability.levelMin + (span > 0 ? CrtRand() % span : 0);
        return static_cast<std::int16_t>(CrtRand() % 100 < ability.chance ? level : -1);
    });
}

HRESULT CSkillInfo::BindDefines() {
    const SGameTables& tables = TheGameTables();
    if (define) {
        mainAbility = FindAbilityMainData(tables.abilities.main, define->mainAbilityName, define->mainAbilityLevel);
        if (!mainAbility) {
            return S_FALSE;
        }
        for (std::size_t i = 0; i < subAbilities.size(); ++i) {
            subAbilities[i] = FindAbilitySubData(tables.abilities.sub, define->subAbilities[i].name, subLevels[i]);
        }
    }
    TRY(Recalc(&tables.enchants));
    baseSkill = tables.skills.Find(data.baseSkillKey, data.baseSkillLevel);
    unjudgeName = tables.unjudgeNames.FindSkill(data.unjudgeIndex);
    explanation = tables.explanations.FindSkill(data.key);
    return S_OK;
}

std::uint32_t CSkillInfo::GetKindColor() const {
    constexpr std::uint32_t other = 0xFFA0A0A0;
    constexpr std::uint32_t colors[] = {other, 0xFFA7222B, 0xFF02B7B9, 0xFF32B456, 0xFF32B456,
                                        other, 0xFF9E5FBE, 0xFF6D80EB, 0xFF6D80EB, 0xFF6D80EB};
    const auto kind = static_cast<std::uint32_t>(data.kind);
    return kind < std::size(colors) ? colors[kind] : other;
}

int CSkillInfo::GetKindGroup() const {
    return data.kind == 1 ? 0 : data.kind == 2 ? 1 : 2;
}

int CSkillInfo::GetRankRate(int value) const {
    constexpr int rates[] = {70, 90, 100, 110};
    const std::int64_t base = data.rankBase * std::int64_t{65536};
    const std::int64_t step = (data.rankTop - data.rankBase) * std::int64_t{65536} / 4;
    for (std::size_t i = 0; i < std::size(rates); ++i) {
        if (value < (base + static_cast<std::int64_t>(i) * step) >> 16) {
            return rates[i];
        }
    }
    return 130;
}
