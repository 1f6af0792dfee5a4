#include "CharDataAccess.h"

#include "charinfo/CharInfo.h"

std::u16string_view CharDataGetName(const CCharInfo& character) {
    return character.define ? character.define->name.View() : std::u16string_view();
}

std::u16string_view CharDataGetInfoString1(const CCharInfo& character) {
    return character.define ? character.define->extraNames[0].View() : std::u16string_view();
}

std::u16string_view CharDataGetInfoString2(const CCharInfo& character) {
    return character.define ? character.define->extraNames[1].View() : std::u16string_view();
}

std::int32_t CharDataGetCharId(const CCharInfo& character) {
    return character.define ? character.define->charIndex : -1;
}

std::int32_t CharDataGetNamePlateId(const CCharInfo& character) {
    return character.define ? character.define->imageIndex : -1;
}

std::int32_t CharDataGetFaceId(const CCharInfo& character) {
    return character.define ? character.define->uiIndex : -1;
}

bool CharDataIsHpHidden(const CCharInfo& character) {
    return character.define && (character.define->defineFlags & CharDefineFlag::HidesHp) != 0;
}

CCharSkillData* CharDataGetSpecialSkill(CCharInfo& character, std::size_t slot) {
    return character.GetSpecialSkillSlot(slot);
}

std::u16string_view SkillDataGetName(const CSkillInfo& skill) {
    return skill.GetShownName();
}

std::u16string_view ItemDataGetName(const CItemInfo& item) {
    return item.GetShownName();
}
