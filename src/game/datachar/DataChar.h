// The party's characters, items and skills as a game state holds them, and what the rest of the game asks of them.
//
// The free functions below look into the running game. The methods of CDataChar and of its lists must not call them,
// because they also work on other game states, which are read or copied.
#pragma once

#include <cstdint>
#include <string_view>

#include "charinfo/CharInfoList.h"
#include "savecontrol/SavePart.h"
#include "skillinfo/ItemInfoCtrl.h"
#include "skillinfo/SkillInfoCtrl.h"

class CDataChar {
public:
    CCharInfoList& Characters() { return m_characters; }
    CItemInfoCtrl& Items() { return m_items; }
    CSkillInfoCtrl& Skills() { return m_skills; }

    void Reset();
    HRESULT CopyFrom(const CDataChar& other);
    HRESULT Write(File& file) const;
    /// After a failure nothing is left in it.
    HRESULT Read(File& file);

private:
    HRESULT ReadAll(CLsBinary2& in);

    // Characters point at items and skills, items at skills.
    CSkillInfoCtrl m_skills;
    CItemInfoCtrl m_items;
    CCharInfoList m_characters;
};

inline constexpr SavePartKey<CDataChar> CharactersSavePart{SavePart::Characters};
/// At start-up: characters, items and skills, and the party.
void JoinDataCharSaveParts();

CCharInfoList& GetCharInfoList();
CItemInfoCtrl& GetItemInfoCtrl();
CSkillInfoCtrl& GetSkillInfoCtrl();

/// By name or key; see CCharInfoList::Find.
CCharInfo* FindCharInfo(std::u16string_view name, std::int32_t id = 0);
/// Whether it is worn. Such pieces are numbered one by one, and never stacked.
bool IsEquipmentItem(std::u16string_view item);

// New characters have all their HP and charges.
/// By the key of its definition.
HRESULT CreateCharInfo(std::u16string_view key, int level, CCharInfo*& character);
/// A ready-made one, counted from 1. With `makeCopies` the party also owns its unique skills from then on.
HRESULT CreateCharFromSetting(std::uint32_t number, bool makeCopies, CCharInfo*& character);
void DeleteCharInfo(CCharInfo* character);
/// With the random skills that were made for it.
void DeleteFighter(CCharInfo* character);
/// Fills all its slots. Random skills are made for it, unique ones are shared.
void EquipPartySkills(CCharInfo& character, const SSkillEntries& entries);
/// Another one of its kind was beaten.
void CountDefeatedChar(const CCharInfo& character);

/// From one ItemContainer, or from all for any other number. The random skills they stood for are gone too.
void RemoveUnidentifiedItems(std::int32_t container);

/// How likely it is that what enemies leave in the dungeon has enchantments.
HRESULT LoadEnchantTables(std::u16string_view skillLevels, std::u16string_view skillKinds,
                          std::u16string_view itemLevels, std::u16string_view itemKinds);
HRESULT ApplyEnchantToSkill(CSkillInfo& skill);
/// Items of which the party can have only one get none.
HRESULT ApplyEnchantToItem(CItemInfo& item);
