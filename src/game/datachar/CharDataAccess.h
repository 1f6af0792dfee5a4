// What battles, status menu and shop show of characters, items and skills.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

class CCharInfo;
class CCharSkillData;
class CItemInfo;
class CSkillInfo;

// Empty, or -1, for a character without a definition.
std::u16string_view CharDataGetName(const CCharInfo& character);
/// A word in the names of the pictures and sounds of its battle animations, and the word that takes its place.
std::u16string_view CharDataGetInfoString1(const CCharInfo& character);
std::u16string_view CharDataGetInfoString2(const CCharInfo& character);
std::int32_t CharDataGetCharId(const CCharInfo& character);  ///< 0 to 3 for the heroines, 4 for all others.
std::int32_t CharDataGetNamePlateId(const CCharInfo& character);
std::int32_t CharDataGetFaceId(const CCharInfo& character);
/// It shows neither its level nor its HP.
bool CharDataIsHpHidden(const CCharInfo& character);
/// 0 to 2; null beyond.
CCharSkillData* CharDataGetSpecialSkill(CCharInfo& character, std::size_t slot);

// As the player knows it: unidentified ones have another name.
std::u16string_view SkillDataGetName(const CSkillInfo& skill);
std::u16string_view ItemDataGetName(const CItemInfo& item);
