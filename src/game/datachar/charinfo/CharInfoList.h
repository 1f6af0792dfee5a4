// All living characters of a game state, and how many of each kind were beaten.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "charinfo/CharInfo.h"

class CCharInfoList {
public:
    CCharInfoList() = default;
    ~CCharInfoList() { ReleaseAll(); }
    CCharInfoList(const CCharInfoList&) = delete;
    CCharInfoList& operator=(const CCharInfoList&) = delete;

    /// `character` is the new one. It has no HP yet.
    HRESULT CreateChar(const SCharDefineData& definition, int level, const CCharGrowthTable& growth,
                       CCharInfo*& character);
    /// By the name of its definition. With id 0 the first of that name, or else of that key.
    CCharInfo* Find(std::u16string_view name, std::int32_t id) const;
    /// It also leaves the party, and nobody has it as base any more.
    void RemoveChar(CCharInfo* character);
    void ReleaseAll();
    /// In the order of their names.
    std::span<const std::unique_ptr<CCharInfo>> Characters() const { return m_characters; }

    // How many were beaten, by the names of their definitions. In saves the dungeon keeps those that its quests count.
    void AddDefeatCount(std::u16string_view name);
    void SetDefeatCount(std::u16string_view name, std::int32_t count);
    /// 0 for one that was never beaten.
    std::int32_t GetDefeatCount(std::u16string_view name) const;
    void RemoveDefeatCount(std::u16string_view name);

    /// `skills` and `items` are those of the game state that this list belongs to.
    void CopyFrom(const CCharInfoList& other, const CSkillInfoCtrl& skills, const CItemInfoCtrl& items);
    HRESULT Write(CLsBinary2& out) const;
    /// After a failure the list is empty.
    HRESULT Read(CLsBinary2& in, const CSkillInfoCtrl& skills, const CItemInfoCtrl& items);

private:
    HRESULT ReadCharacters(CLsBinary2& in, const CSkillInfoCtrl& skills, const CItemInfoCtrl& items);
    std::int32_t NextId() const;
    void Add(std::unique_ptr<CCharInfo> character);

    std::vector<std::unique_ptr<CCharInfo>> m_characters;  // by name, the first made first
    std::map<std::u16string, std::int32_t, std::less<>> m_defeats;
};
