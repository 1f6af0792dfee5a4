// The skills of a game, and those that everybody shares.
//
// Unique skills belong to the program: whoever has one points at it. A game owns its random skills, and copies of
// unique skills that carry marks or enchantments of their own.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string_view>
#include <vector>

#include "NamedTable.h"
#include "app/LsBinary2.h"
#include "app/NameMap.h"
#include "skillinfo/SkillInfo.h"

/// One skill for each row of their tables.
class CUniqueSkills {
public:
    /// The explanations must be loaded before.
    HRESULT Load(const CTableNames& entries);
    void Release();

    /// "none" is no skill, and a level of 0 or less means any.
    CSkillInfo* Find(std::u16string_view key, int level) const;
    const CNameMap<CSkillInfo>& ByKey() const { return m_byKey; }

private:
    std::deque<CSkillInfo> m_skills;
    CNameMap<CSkillInfo> m_byKey;
};
CSkillInfo* FindUniqueSkill(std::u16string_view key, int level);

class CSkillInfoCtrl {
public:
    static constexpr std::int32_t FirstRandomId = 0x10000;  ///< Ids of random skills count on from here.
    static constexpr std::size_t RandomSkillLimit = 2500;

    /// A level of 1 or more asks for a unique skill: the game's own copy of it, or else the shared one. With `makeCopy`
    /// there is a copy afterwards, or null: the game has only one level of each. Without a level, a new random skill.
    /// Null for "none", and for what doesn't exist.
    CSkillInfo* CreateSkill(std::u16string_view key, int level, bool makeCopy = false);

    /// With an id below 1 it releases one after the other of that key, as long as they are also shown under that name.
    void ReleaseSkill(std::u16string_view key, std::int32_t id);
    /// Those that are unidentified and that no item holds.
    void DropUnheldSkills();
    void DeleteSkillCopies(std::u16string_view key);
    void Reset();

    /// An id of 0 or less means any.
    CSkillInfo* FindRandomSkill(std::u16string_view key, std::int32_t id) const;
    /// A unique skill: the game's own copy of that level, or else the shared one.
    CSkillInfo* FindSkill(std::u16string_view key, int level) const;
    CSkillInfo* FindSkillCopy(std::u16string_view key) const { return m_copiesByKey.Get(key); }
    /// The skill of this game state that corresponds to one of another state, or to a shared one. Null for null.
    CSkillInfo* FindOwn(const CSkillInfo* other) const;

    const CNameMap<CSkillInfo>& RandomSkills() const { return m_randomByKey; }
    const CNameMap<CSkillInfo>& SkillCopies() const { return m_copiesByKey; }

    HRESULT Write(CLsBinary2& out) const;
    HRESULT Read(CLsBinary2& in);
    void CopyFrom(const CSkillInfoCtrl& other);

private:
    CSkillInfo* CreateRandomSkill(std::u16string_view key);
    /// Releases the skill on which the cursor of the random skills rests, and goes on to the next.
    CSkillInfo* FreeCurrent();
    CSkillInfo* AddCopy(std::unique_ptr<CSkillInfo> copy);
    HRESULT AddRandomSkill(std::unique_ptr<CSkillInfo> skill);
    HRESULT ReadAll(CLsBinary2& in);

    std::vector<std::unique_ptr<CSkillInfo>> m_random;    // a skill's place is its id
    std::vector<std::unique_ptr<CSkillInfo>> m_released;  // whoever still points at them finds them empty
    std::vector<std::uint16_t> m_free;                    // released places; the last one is taken first
    CNameMap<CSkillInfo> m_randomByKey;
    std::vector<std::unique_ptr<CSkillInfo>> m_copies;
    CNameMap<CSkillInfo> m_copiesByKey;
};
