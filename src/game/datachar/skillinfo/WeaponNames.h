// The names that a heroine's weapon takes on, by her level and by what she has learned. Each name stands for an item,
// whose effects it has.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/Columns.h"
#include "base/Result.h"
#include "charinfo/CharTables.h"
#include "skillinfo/AbilityTree.h"
#include "skillinfo/ItemData.h"

using CItemDefineList = TNamedTable<SItemData, &SItemData::name>;

struct SWeaponName {
    TFixedText<42> name{};
    TFixedText<26> itemName{};
    const SItemData* item = nullptr;  ///< Not in the tables.
};

struct SWeaponNameLvDataElement : SWeaponName {
    TFixedText<8> id{};
    std::uint8_t level = 0;  ///< From which it holds.

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.name);
        column("item", self.itemName);
        column("level", self.level);
    }
};

struct SWeaponNameAbDataElement : SWeaponName {
    static constexpr std::size_t TreeNodes = 33;

    TFixedText<30> id{};
    std::uint8_t grade = 0;                                ///< Names follow each other by their grades, from 0.
    std::array<std::uint8_t, TreeNodes> requiredLevels{};  ///< Of each ability in the heroine's tree; 0 for any.

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.name);
        column("item", self.itemName);
        column("grade", self.grade);
        column("requiredLevels", self.requiredLevels);
    }
};

/// The names of one table, in its order.
template <typename Name>
class TWeaponNameSet {
public:
    HRESULT Load(std::u16string_view entry, const CItemDefineList& items);
    HRESULT Build(std::vector<Name> names, std::u16string_view entry, const CItemDefineList& items);

    // Null, with a line in the log, when there is none.
    const Name* GetAt(std::size_t place) const;
    const Name* FindById(std::u16string_view id) const;

    const std::vector<Name>& Names() const { return m_names; }

private:
    std::vector<Name> m_names;
};

class CWeaponNameLvSet : public TWeaponNameSet<SWeaponNameLvDataElement> {
public:
    /// The last name whose level is reached, or else the first. Null for an empty set.
    const SWeaponNameLvDataElement* FindByLevel(int level) const;
};

class CWeaponNameAbSet : public TWeaponNameSet<SWeaponNameAbDataElement> {
public:
    /// The first name of the next grade for which enough is learned. `current` may be no name yet.
    const SWeaponNameAbDataElement* FindNext(std::u16string_view current, const CAbilityTree& tree,
                                             const LearnedLevels& learned) const;
};

/// The sets of all characters. Those that name the same table share it.
class CWeaponNames {
public:
    HRESULT Load(const CCharDefineDataList& characters, const CItemDefineList& items);
    void Release();

    // Null, with a line in the log, for an unknown name.
    const CWeaponNameLvSet* FindLvSet(std::u16string_view name) const;
    const CWeaponNameAbSet* FindAbSet(std::u16string_view name) const;

private:
    template <typename Set>
    using Sets = std::map<std::u16string, Set, std::less<>>;

    Sets<CWeaponNameLvSet> m_lvSets;
    Sets<CWeaponNameAbSet> m_abSets;
};
