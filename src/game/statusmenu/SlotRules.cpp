#include "SlotRules.h"

#include "DataChar.h"
#include "InventoryRules.h"
#include "charinfo/CharInfo.h"

namespace {

constexpr std::size_t FirstGuard = CCharInfo::SkillCount, FirstOfBackRow = FirstGuard + CCharInfo::BattleItemCount;

}  // namespace

// Equipment.

bool MayWearItem(const CCharInfo& character, const CItemInfo& item) {
    const std::int32_t heroine = character.define ? character.define->uiIndex - 1 : -1;
    return item.count > 0 && !item.IsUnidentified() && IsEquipmentItem(item.data.name) && heroine >= 0 &&
           heroine < SCharDefineData::Heroines && (GetItemEquipMask(item.data) >> heroine & 1) != 0;
}

HRESULT WearItem(CCharInfo& character, std::size_t place, CItemInfo* item) {
    if (CItemInfo* const worn = character.GetEquippedItem(place, GetItemInfoCtrl())) {
        worn->SubEquippedCount(1);
        worn->PutBack();
    }
    TRY(character.EquipItem(place, item));
    if (item) {
        item->SubCount(1);
        item->AddEquippedCount(1);
    }
    character.ClampHpAndCharges();
    return S_OK;
}

// Skills.

CCharSkillData* GetSkillPlace(CCharInfo& character, std::size_t place) {
    if (place < FirstGuard) {
        return character.GetSkillSlot(place);
    }
    return place < FirstOfBackRow ? character.GetBattleItemSlot(place - FirstGuard)
                                  : character.GetSpecialSkillSlot(place - FirstOfBackRow);
}

bool FitsSkillPlace(const CSkillInfo& skill, std::size_t place) {
    constexpr std::int32_t ofSpecialPlaces = SkillFlag::Guard | SkillFlag::FromBackRow;
    const std::int32_t flags = skill.data.flags & ofSpecialPlaces;
    if (place < FirstGuard) {
        return flags == 0;
    }
    return (flags & (place < FirstOfBackRow ? SkillFlag::Guard : SkillFlag::FromBackRow)) != 0;
}

HRESULT PutSkill(CCharInfo& character, std::size_t place, CSkillInfo* skill) {
    const CCharSkillData* const slot = GetSkillPlace(character, place);
    if (const CSkillInfo* const before = slot ? slot->source : nullptr; before && !before->IsRandom()) {
        // The store only lists the party's own copies of unique skills: now it needs one of this skill.
        GetSkillInfoCtrl().CreateSkill(std::u16string(before->data.key), before->data.level, true);
    }
    if (place < FirstGuard) {
        TRY(character.SetSkill(place, skill, true));
    } else if (place < FirstOfBackRow) {
        TRY(character.SetBattleItem(place - FirstGuard, skill, true));
    } else {
        TRY(character.SetSpecialSkill(place - FirstOfBackRow, skill, true));
    }
    character.Recalc();
    return S_OK;
}

std::vector<CSkillInfo*> ListStoredSkills() {
    std::vector<CSkillInfo*> skills;
    for (const CNameMap<CSkillInfo>* const list :
         {&GetSkillInfoCtrl().RandomSkills(), &GetSkillInfoCtrl().SkillCopies()}) {
        for (const auto& [key, skill] : *list) {
            if (!skill->IsUnidentified() && !FindSkillOwner(*skill)) {
                skills.push_back(skill);
            }
        }
    }
    return skills;
}
