// The party's characters, items and skills as a game state holds them, and what the rest of the game asks of them.
//
// The functions below look into the running game. Code inside of a block uses its own lists: other game states are
// read and copied beside it.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "charinfo/CharInfoList.h"

class CItemInfoCtrl;
class CSkillInfoCtrl;
struct SItemData;

class CDataChar {
public:
    CDataChar();
    ~CDataChar();

    CCharInfoList& Characters() { return m_characters; }
    CItemInfoCtrl& Items() { return *m_items; }
    CSkillInfoCtrl& Skills() { return *m_skills; }

    void Reset();
    HRESULT CopyFrom(const CDataChar& other);
    HRESULT Write(File& file) const;
    /// After a failure the block is empty.
    HRESULT Read(File& file);

private:
    // Characters point at items and skills, items at skills.
    std::unique_ptr<CSkillInfoCtrl> m_skills;
    std::unique_ptr<CItemInfoCtrl> m_items;
    CCharInfoList m_characters;
};

CCharInfoList& GetCharInfoList();
CItemInfoCtrl& GetItemInfoCtrl();
CSkillInfoCtrl& GetSkillInfoCtrl();

/// By name or key; see CCharInfoList::Find.
CCharInfo* FindCharInfo(std::u16string_view name, std::int32_t id = 0);
/// Pieces that are worn are numbered one by one and never stacked.
bool IsEquipmentItem(std::u16string_view item);

// New characters have all their HP and charges.
/// By the key of its definition.
HRESULT CreateCharInfo(std::u16string_view key, int level, CCharInfo*& character);
/// A ready-made one, counted from 1. With `makeCopies` the party then has its unique skills.
HRESULT CreateCharFromSetting(std::uint32_t number, bool makeCopies, CCharInfo*& character);
void DeleteCharInfo(CCharInfo* character);
/// Skills that nobody has yet are made.
HRESULT EquipPartySkills(CCharInfo& character, const SSkillEntries& entries);
/// Another one of its kind was beaten.
void CountDefeatedChar(const CCharInfo& character);

/// Of one item container, or of all for a number above 3. The random skills they stood for are gone too.
void RemoveUnidentifiedItems(int container);
