// Which enchantments something has when it is found.
#include <algorithm>
#include <iterator>
#include <optional>

#include "app/XorShiftRand.h"
#include "skillinfo/Enchant.h"
#include "skillinfo/ItemInfo.h"
#include "skillinfo/SkillInfo.h"

namespace {

using EnchantIds = std::array<std::int32_t, 5>;
using KindChances = std::array<SEnchantKindChance, SEnchant::Kinds>;

bool RollPercent(int chance) {
    return static_cast<int>(XorShiftRand() % 100) < chance;
}

std::optional<std::size_t> FindCategory(const CSkillInfo& skill) {
    if (skill.define) {
        const std::int32_t category = skill.define->enchantCategory - 1;
        return category >= 0 && category < std::int32_t{CEnchantCtrl::SkillCategories}
                   ? std::optional<std::size_t>(category)
                   : std::nullopt;
    }
    // The second category has only random skills.
    constexpr std::int32_t flags[] = {0x40, 0, 0x80, 0x100, 0x200, 0x400, 0x800, 0x1000, 0x2000, 0x4000, 0x8000};
    const auto flag = std::ranges::find_if(flags, [&skill](std::int32_t bit) { return skill.data.flags & bit; });
    return flag == std::end(flags) ? std::nullopt : std::optional<std::size_t>(flag - flags);
}

std::optional<std::size_t> FindCategory(const CItemInfo& item) {
    const std::int32_t kind = item.data.kind;
    if (kind < 0 || kind > ItemKind::LastEquipment) {
        return std::nullopt;
    }
    return static_cast<std::size_t>(std::max(kind - ItemKind::FirstEquipment + 1, 0));
}

std::vector<std::uint32_t> RollKinds(const KindChances& chances) {
    std::vector<std::uint32_t> kinds;
    for (const SEnchantKindChance& chance : chances) {
        if (kinds.size() < EnchantIds().size() && chance.chance > 0 && RollPercent(chance.chance)) {
            kinds.push_back(static_cast<std::uint32_t>(chance.kind));
        }
    }
    return kinds;
}

/// The level that a variant tries at a step, or -1. The last two variants of the first kinds have fewer levels.
int GetLevelAtStep(std::span<const SEnchantVariant> variants, std::uint32_t variant, int step) {
    constexpr std::int8_t factorLevels[SEnchant::Levels] = {-1, -1, 0,  -1, -1, 1, -1, -1, 2,  -1, -1, 3, -1,
                                                            -1, 4,  -1, 5,  -1, 6, -1, 7,  -1, 8,  -1, 9};
    if (variant >= 2) {
        return factorLevels[step];
    }
    return step < variants[variant].levels ? step : -1;
}

/// Higher levels have their turn when all lower ones have failed.
std::optional<std::int32_t> RollId(std::uint32_t kind, const CEnchantInfoList& chances) {
    const std::span variants = GetEnchantVariants(kind);
    for (int step = 0; step < int{SEnchant::Levels}; ++step) {
        for (std::uint32_t variant = 0; variant < variants.size(); ++variant) {
            const int level = GetLevelAtStep(variants, variant, step);
            if (level >= 0 && RollPercent(chances.Get({kind, variant, level}))) {
                return MakeEnchantId(kind, variant, static_cast<std::uint32_t>(level));
            }
        }
    }
    return std::nullopt;
}

EnchantIds RollIds(const KindChances& kindChances, const CEnchantInfoList& levelChances) {
    EnchantIds ids{};
    std::size_t place = 0;
    for (const std::uint32_t kind : RollKinds(kindChances)) {
        if (const std::optional id = RollId(kind, levelChances)) {
            ids[place++] = *id;
        }
    }
    return ids;
}

}  // namespace

void CEnchantCtrl::RollSkillEnchants(CSkillInfo& skill) const {
    if (const std::optional category = FindCategory(skill)) {
        skill.data.enchantSlots = RollIds(skillKindChances[*category], skillLevelChances);
    }
}

void CEnchantCtrl::RollItemEnchants(CItemInfo& item) const {
    if (const std::optional category = FindCategory(item)) {
        item.data.enchantSlots = RollIds(itemKindChances[*category], itemLevelChances);
    }
}
