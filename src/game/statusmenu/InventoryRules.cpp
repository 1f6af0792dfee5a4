#include "InventoryRules.h"

#include <algorithm>

#include "DataChar.h"
#include "skillinfo/AbilityTrees.h"

namespace {

constexpr int StorageCapacity = 500;

using ItemKind::ForAll, ItemKind::ForOne, ItemKind::ForSkill;

int FreeSlots(int capacity, int count, bool allowOverflow) {
    return allowOverflow ? capacity - count : std::max(capacity - count, 0);
}

/// `condition` judges the skill that was put into the slot: its copy there may have grown into another one.
void EmptySlotsIf(CCharInfo& character, const auto& condition) {
    for (CCharSkillData& slot : character.Slots()) {
        if (!slot.IsEmpty() && condition(*slot.source)) {
            slot.Clear();
        }
    }
}

}  // namespace

int GetContainerCapacity(const CItemInfoCtrl& items, std::int32_t container) {
    switch (container) {
        case StorageContainer:
            return StorageCapacity;
        case BagContainer:
            return items.GetBagCapacity() + items.bagExtension;
        default:
            return 0;
    }
}

int CountContainerStacks(const CItemInfoCtrl& items, std::int32_t container) {
    return static_cast<int>(std::ranges::count_if(items.Stacks(container), [](const auto& entry) {
        const CItemInfo& item = *entry.second;
        return item.count > 0 && item.equippedCount == 0 && !(item.data.rules & ItemDefineFlag::KeyItem);
    }));
}

int GetContainerFreeSlots(const CItemInfoCtrl& items, std::int32_t container, bool allowOverflow) {
    return FreeSlots(GetContainerCapacity(items, container), CountContainerStacks(items, container), allowOverflow);
}

bool IsStackableItem(const SItemData& item) {
    return item.kind != ItemKind::Skill &&
           (item.kind < ItemKind::FirstEquipment || item.kind > ItemKind::LastEquipment);
}

int GetStackLimit(const CItemInfoCtrl& items, const CItemInfo& item, std::int32_t container, bool oneForUnique) {
    if (IsStackableItem(item.data)) {
        return item.GetLimit(container);
    }
    return oneForUnique ? 1 : GetContainerCapacity(items, container);
}

int GetStackRoom(const CItemInfoCtrl& items, const CItemInfo& item, std::int32_t container, bool oneForUnique) {
    const CItemInfo* const there = items.FindTarget(item, container);
    return GetStackLimit(items, item, container, oneForUnique) - (there ? there->count + there->equippedCount : 0);
}

HRESULT MoveItemStack(CItemInfoCtrl& items, std::int32_t container, CItemInfo& item, int count, bool* isSameStack) {
    const bool isSame = item.container == container;
    if (isSameStack) {
        *isSameStack = isSame;
    }
    if (isSame) {
        return S_FALSE;
    }
    const CItemInfo* const there = items.FindTarget(item, container);
    if (there && GetStackRoom(items, item, container, true) <= 0) {
        return S_OK;
    }
    const int before = item.count;
    const HRESULT hr = items.MoveToContainer(item, count < 0 ? before : count, container);
    TRY(LogHr(hr));
    if (CItemInfo* const target = item.count != before ? items.FindTarget(item, container) : nullptr) {
        target->flags |= item.flags & (CItemInfo::New | CItemInfo::NewToo);
    }
    return there ? S_OK : hr;
}

bool IsCountSelectable(const CItemInfo& item) {
    return IsStackableItem(item.data) && !item.IsUnidentified() && !(item.data.rules & ItemDefineFlag::OnlyOne);
}

bool CanChooseItemCount(const CItemInfo& item, int count) {
    return IsCountSelectable(item) || (count < 0 ? item.count : count) > 1;
}

void ClearItemNewFlags(const CItemInfoCtrl& items, std::uint32_t marks) {
    for (std::int32_t container = 0; container < ContainerCount; ++container) {
        for (const auto& [name, item] : items.Stacks(container)) {
            item->flags &= ~marks;
        }
    }
}

std::uint32_t GetItemEquipMask(const SItemData& item) {
    constexpr std::int32_t heroines[] = {0x40, 0x80, 2, 0x100};
    std::uint32_t mask = 0;
    for (std::size_t i = 0; i < std::size(heroines); ++i) {
        mask |= item.itemFlags & heroines[i] ? 1u << i : 0;
    }
    return mask;
}

std::uint32_t GetItemEffectFlags(const SItemData& item) {
    const auto any = [](auto... values) { return ((values != 0) || ...); };
    const SCharGrowth& worn = item.worn;
    const bool effects[] = {
        any(worn.attackPower1, worn.attackPower2, worn.attackPower1Percent, worn.attackPower2Percent),
        any(worn.healPower, worn.healPowerPercent, worn.flatGuard1, worn.flatGuard2),
        any(worn.guardPower1, worn.guardPower2, worn.guardPower1Percent, worn.guardPower2Percent),
        any(item.hp, item.hpPercent), any(item.chargePercent)};
    std::uint32_t flags = 0;
    for (std::size_t i = 0; i < std::size(effects); ++i) {
        flags |= effects[i] ? 1u << i : 0;
    }
    return flags;
}

int GetItemIconType(std::uint32_t flags) {
    return flags & 1 ? 0 : flags & 2 ? 1 : flags & 4 ? 2 : 0;
}

HRESULT UseItemOnChar(const SItemData& item, CCharInfo* character, CCharSkillData* slot, int* abilityPoints) {
    if (abilityPoints) {
        *abilityPoints = 0;
    }
    if (item.kind == ForSkill) {
        if (!slot) {
            return LogFail(E_INVALIDARG);
        }
        slot->RecoverCharges(item.chargePercent);
        return S_OK;
    }
    if (item.kind != ForOne && item.kind != ForAll) {
        return S_OK;
    }
    if (!character) {
        return LogFail(E_INVALIDARG);
    }
    character->AddHp(item.hp);
    character->HealByPercent(item.hpPercent);
    character->RecoverSkillCharges(item.chargePercent);
    if (item.abilityPoints > 0) {
        character->AddAbilityPoints(item.abilityPoints);
        if (abilityPoints) {
            *abilityPoints = item.abilityPoints;
        }
    }
    return S_OK;
}

HRESULT UseItemOnParty(const SItemData& item, std::span<CCharInfo* const> members) {
    for (CCharInfo* const member : members) {
        if (item.kind == ForAll && member) {
            TRY(UseItemOnChar(item, member, nullptr));
        }
    }
    return S_OK;
}

bool IsItemUsableOnChar(const CCharInfo& character, const SItemData& item) {
    const bool recharges = item.chargePercent > 0 && HasMissingCharges(character);
    if (item.kind != ForOne && item.kind != ForAll) {
        return item.kind == ForSkill && recharges;
    }
    const bool heals = item.hp != 0 || item.hpPercent != 0;
    return recharges || (heals && std::int64_t{character.GetHp()} < character.GetMaxHp()) ||
           (item.abilityPoints > 0 && character.abilityPointsTotal < CCharInfo::MaxAbilityPoints);
}

bool IsItemUsableOnSkill(const CCharSkillData& slot, const SItemData& item) {
    return item.kind == ForSkill && item.chargePercent > 0 && slot.HasMissingCharges();
}

bool HasMissingCharges(const CCharInfo& character) {
    return std::ranges::any_of(character.Slots(), &CCharSkillData::HasMissingCharges);
}

CCharInfo* FindSkillOwner(const CSkillInfo& skill) {
    for (const auto& character : GetCharInfoList().Characters()) {
        if (character->IsSkillEquipped(&skill)) {
            return character.get();
        }
    }
    return nullptr;
}

int CountStoredSkills(const CSkillInfoCtrl& skills) {
    return static_cast<int>(std::ranges::count_if(skills.RandomSkills(), [](const auto& entry) {
        return !entry.second->IsUnidentified() && !FindSkillOwner(*entry.second);
    }));
}

int GetSkillStoreFreeSlots(const CSkillInfoCtrl& skills, bool allowOverflow) {
    return FreeSlots(SkillStoreCapacity, CountStoredSkills(skills), allowOverflow);
}

void ClearSkillNewFlags(const CNameMap<CSkillInfo>& skills, std::uint32_t marks) {
    for (const auto& [key, skill] : skills) {
        skill->flags &= ~marks;
    }
}

bool CanCarrySkill(const CCharInfo& character, const CSkillInfo& skill) {
    const std::int32_t owner = skill.data.owner;
    if (!character.define ||
        (owner >= 0 && owner < SCharDefineData::Heroines && owner != character.define->charIndex)) {
        return false;
    }
    if (!skill.mainAbility || character.define->charIndex >= SCharDefineData::Heroines) {
        return true;
    }
    const std::u16string_view ability = skill.mainAbility->abilityName;
    const SCharAbilityTree* const entry = FindAbilityTreeEntry(character.define->key);
    const SAbilityLearning* const learned = character.learning.Find(ability);
    return !entry || !entry->tree.Find(ability) || (learned && learned->IsUnlocked());
}

void DiscardSkill(const CSkillInfo& skill) {
    CItemInfoCtrl& items = GetItemInfoCtrl();
    const std::u16string key(skill.data.key);
    const std::int32_t id = skill.data.id;
    for (std::int32_t container = 0; container < ContainerCount; ++container) {
        const auto stands = [&skill](const auto& entry) { return entry.second->skill == &skill; };
        if (const auto found = std::ranges::find_if(items.Stacks(container), stands);
            found != items.Stacks(container).end()) {
            items.RemoveStack(*found->second, nullptr);
        }
    }
    GetSkillInfoCtrl().ReleaseSkill(key, id);
}

void UnequipSkillsByName(CCharInfo& character, std::u16string_view skill) {
    EmptySlotsIf(character, [skill](const CSkillInfo& carried) { return carried.data.key == skill; });
}

void UnequipInvalidSkills(CCharInfo& character) {
    EmptySlotsIf(character, [&character](const CSkillInfo& carried) { return !CanCarrySkill(character, carried); });
}
