// What the party can carry, what items do, and who may have which skill. Status menu and shop go by the same rules.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

#include "app/NameMap.h"
#include "skillinfo/ItemInfoCtrl.h"
#include "skillinfo/SkillInfoCtrl.h"

class CCharInfo;
class CCharSkillData;

// Items. A container takes so many stacks; key items, worn pieces and empty stacks take no room.
int GetContainerCapacity(const CItemInfoCtrl& items, std::int32_t container);
int CountContainerStacks(const CItemInfoCtrl& items, std::int32_t container);
/// With `allowOverflow` less than 0 when there are too many.
int GetContainerFreeSlots(const CItemInfoCtrl& items, std::int32_t container, bool allowOverflow = false);

/// Whether several of it can lie in one stack.
bool IsStackableItem(const SItemData& item);
/// Units in one stack. Of what never stacks, as many as the container takes, or with `oneForUnique` one.
int GetStackLimit(const CItemInfoCtrl& items, const CItemInfo& item, std::int32_t container, bool oneForUnique);
/// How many more of an item its stack in a container takes.
int GetStackRoom(const CItemInfoCtrl& items, const CItemInfo& item, std::int32_t container, bool oneForUnique);
/// A negative count means the whole stack. S_FALSE when not all fitted into a new stack, or when the stack lies in that
/// container already; `isSameStack`, which may be null, receives whether it does.
HRESULT MoveItemStack(CItemInfoCtrl& items, std::int32_t container, CItemInfo& item, int count,
                      bool* isSameStack = nullptr);
/// Whether the player is asked how many.
bool IsCountSelectable(const CItemInfo& item);
bool CanChooseItemCount(const CItemInfo& item, int count);
/// `marks`: CItemInfo::New, CItemInfo::NewToo, or both.
void ClearItemNewFlags(const CItemInfoCtrl& items, std::uint32_t marks);

/// A bit for each heroine who can wear it.
std::uint32_t GetItemEquipMask(const SItemData& item);
/// What it helps, one bit for each: 1 attacks, 2 healing and flat guards, 4 guards, 8 HP, 0x10 charges.
std::uint32_t GetItemEffectFlags(const SItemData& item);
int GetItemIconType(std::uint32_t flags);

// Using items. Kind 0 helps one member, 1 everybody, 2 recharges a skill; other kinds do nothing here.
/// `abilityPoints`, which may be null, is what the character gains. E_INVALIDARG without the character or slot it
/// needs.
HRESULT UseItemOnChar(const SItemData& item, CCharInfo* character, CCharSkillData* slot, int* abilityPoints = nullptr);
HRESULT UseItemOnParty(const SItemData& item, std::span<CCharInfo* const> members);
bool IsItemUsableOnChar(const CCharInfo& character, const SItemData& item);
bool IsItemUsableOnSkill(const CCharSkillData& slot, const SItemData& item);
bool HasMissingCharges(const CCharInfo& character);

// Skills that are stored: random ones that are identified and that nobody carries.
inline constexpr int SkillStoreCapacity = 1500;
CCharInfo* FindSkillOwner(const CSkillInfo& skill);
int CountStoredSkills(const CSkillInfoCtrl& skills);
int GetSkillStoreFreeSlots(const CSkillInfoCtrl& skills, bool allowOverflow = false);
void ClearSkillNewFlags(const CNameMap<CSkillInfo>& skills, std::uint32_t marks);

/// Whether a character may have it in a slot: it isn't another heroine's, and its main ability isn't locked for her.
bool CanCarrySkill(const CCharInfo& character, const CSkillInfo& skill);
/// Deletes a random skill that nobody carries, and the item that stands for it.
void DiscardSkill(const CSkillInfo& skill);
/// By its key.
void UnequipSkillsByName(CCharInfo& character, std::u16string_view skill);
/// Those of another heroine, and those whose main ability she could learn but hasn't.
void UnequipInvalidSkills(CCharInfo& character);
