// How the player fills the places of a character: what it wears, and the skills that it carries.
#pragma once

#include <cstddef>
#include <vector>

#include "base/Result.h"

class CCharInfo;
class CCharSkillData;
class CItemInfo;
class CSkillInfo;

/// A piece that nobody wears yet and that this heroine may wear, in any place.
bool MayWearItem(const CCharInfo& character, const CItemInfo& item);
/// The piece counts as worn, and the one before as free again. Null takes off.
HRESULT WearItem(CCharInfo& character, std::size_t place, CItemInfo* item);

// Places for skills count through: skills, then guards, then those for the back row.
CCharSkillData* GetSkillPlace(CCharInfo& character, std::size_t place);
bool FitsSkillPlace(const CSkillInfo& skill, std::size_t place);
/// With all its charges. Null empties the place; what was in it stays with the party.
HRESULT PutSkill(CCharInfo& character, std::size_t place, CSkillInfo* skill);
/// All identified ones that nobody carries: random skills, and unique ones that the party holds.
std::vector<CSkillInfo*> ListStoredSkills();
