#include "charinfo/AbilityLearning.h"

#include "app/Log.h"
#include "charinfo/CharWeaponNames.h"
#include "skillinfo/AbilityTrees.h"

namespace {

const CAbilityTree* TreeOf(const CCharInfo& character) {
    const SCharAbilityTree* const entry = character.define ? FindAbilityTreeEntry(character.define->key) : nullptr;
    return entry ? &entry->tree : nullptr;
}

/// Without the mark for new abilities: the player hasn't earned it just now.
void LearnQuietly(CCharInfo& character, std::u16string_view name, std::uint32_t level) {
    SAbilityLearning& ability = character.learning.GetOrAdd(name);
    SetAbilityLearned(ability, level);
    ability.SetNew(false);
}

/// The level that costs nothing.
std::uint32_t FreeLevel(const CAbilityAcquisitionData& node) {
    return node.fixed || node.groups.empty() ? static_cast<std::uint32_t>(node.baseLevel) : 0;
}

void Forget(SAbilityLearning& ability, const CAbilityAcquisitionData* node) {
    ability.learnedLevel = ability.reserved = 0;
    if (!node || !node->HasNoRequirement()) {
        ability.flags &= ~SAbilityLearning::Unlocked;
    } else if (ability.IsUnlocked()) {
        ability.learnedLevel = FreeLevel(*node);
    }
}

}  // namespace

HRESULT LearnInitialAbilities(CCharInfo& character) {
    const CAbilityTree* const tree = TreeOf(character);
    if (!tree) {
        return LogFail(E_INVALIDARG);
    }
    for (const auto& [name, node] : *tree) {
        if (node.fixed) {
            LearnQuietly(character, name, static_cast<std::uint32_t>(node.baseLevel));
        }
    }
    return LearnAcquirableAbilities(character);
}

HRESULT LearnAcquirableAbilities(CCharInfo& character) {
    const CAbilityTree* const tree = TreeOf(character);
    if (!tree) {
        return LogFail(E_INVALIDARG);
    }
    const LearnedLevels learned = character.learning.Levels();
    for (const auto& [name, node] : *tree) {
        if (IsAbilityAcquirable(node, learned)) {
            LearnQuietly(character, name, 0);
        }
    }
    character.Recalc();
    return S_OK;
}

void ClearAbilityNewFlags(CCharInfo& character) {
    for (auto& [name, ability] : character.learning) {
        ability.SetNew(false);
    }
}

bool HasUpgradableAbility(const CCharInfo& character) {
    const CAbilityTree* const tree = TreeOf(character);
    return tree && std::ranges::any_of(*tree, [&character](const auto& entry) {
               const SAbilityLearning* const ability = character.learning.Find(entry.first);
               return ability && ability->IsUnlocked() && ability->learnedLevel > FreeLevel(entry.second);
           });
}

HRESULT RefreshAbilityTreeState(CCharInfo& character) {
    const CAbilityTree* const tree = TreeOf(character);
    if (!tree) {
        return S_OK;
    }
    for (auto& [name, ability] : character.learning) {
        Forget(ability, tree->Find(name));
    }
    TRY(LearnInitialAbilities(character));
    character.SetAbilityPoints(character.abilityPointsTotal);
    for (CCharSkillData& slot : character.Slots()) {
        slot.Clear();
    }
    if (character.weaponAbSet && !character.weaponAbSet->Names().empty()) {
        character.weaponAbKey = character.weaponAbSet->Names().front().id;
    }
    character.Recalc();
    character.ClampHpAndCharges();
    return S_OK;
}

std::int32_t SumAbilityCost(const CCharInfo& character, std::u16string_view ability) {
    const SAbilityLearning* const learned = character.learning.Find(ability);
    return learned ? SumAbilityCost(ability, static_cast<int>(learned->learnedLevel)) : 0;
}
