// Enemies: which groups there are, at which levels, and who belongs to them.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "NamedTable.h"
#include "charinfo/CharSetting.h"

/// What a group can drop. `level` is the chance in thousandths; a negative one means that it is found identified.
using SDropEntry = SSkillEntry;
/// Three skills of the first part and two of the second (see DropPart), then five and two items.
using SDropBlock = std::array<SDropEntry, 12>;

struct SLevelRange {
    std::uint16_t minLevel = 1;
    std::uint16_t maxLevel = 1;

    static void Columns(auto& self, auto&& column) {
        column("from", self.minLevel);
        column("to", self.maxLevel);
    }
    bool operator==(const SLevelRange&) const = default;
};

/// For each of a party's four members.
struct SPartyAppearanceLV {
    TFixedText<24> levelName{};
    std::array<SLevelRange, 4> members{};

    static void Columns(auto& self, auto&& column) {
        column("name", self.levelName);
        column("members", self.members);
    }
};

/// A group of enemies.
struct SPartyAppearance {
    TFixedText<24> groupName{};  ///< Also the name of its party.
    std::int16_t floorFrom = 0;
    std::int16_t floorTo = 0;
    std::int32_t groupType = 0;     ///< DungeonPartyType
    std::int16_t appearChance = 0;  ///< In percent.
    TFixedText<24> levelKey{};
    std::int32_t battleFlags = 0;
    std::int32_t script = 0;  ///< The script by which they fight.
    std::int32_t music = 0;   ///< The battle's music.
    SDropBlock drops{};
    SPartyAppearanceLV levels{};  ///< Not in this table.

    static void Columns(auto& self, auto&& column) {
        column("name", self.groupName);
        column("floorFrom", self.floorFrom);
        column("floorTo", self.floorTo);
        column("type", self.groupType);
        column("chance", self.appearChance);
        column("levels", self.levelKey);
        column("battleFlags", self.battleFlags);
        column("script", self.script);
        column("music", self.music);
        column("skillDrops", Places<0, 3>(self.drops));
        column("itemDrops", Places<5, 5>(self.drops));
        column("skillDrops2", Places<3, 2>(self.drops));
        column("itemDrops2", Places<10, 2>(self.drops));
    }
};

/// A member of a party; four rows are one party, which has the name of the first.
struct SPartyElement : SSkillEntries {
    TFixedText<24> partyName{};
    std::int32_t unused = 0;
    TFixedText<24> charName = u"none";

    static void Columns(auto& self, auto&& column) {
        column("party", self.partyName);
        column("unused", self.unused);
        column("character", self.charName);
        SlotColumns(self, column);
    }
};

struct SParty {
    std::array<SPartyElement, 4> members{};
};

/// The groups of one kind of battles.
class CPartySet {
public:
    HRESULT Load(const CTableNames& groupEntries, const CTableNames& levelEntries, const CTableNames& partyEntries);
    void Clear();

    // Null when there is none of that name.
    const SPartyAppearance* FindAppearance(std::u16string_view name) const { return m_appearances.Find(name); }
    const SParty* FindParty(std::u16string_view name) const;
    /// In the order of their tables.
    std::span<const SPartyAppearance* const> GetAppearances() const { return m_inOrder; }

private:
    TNamedTable<SPartyAppearance, &SPartyAppearance::groupName> m_appearances;
    std::vector<const SPartyAppearance*> m_inOrder;
    std::vector<SParty> m_parties;
};

/// Set 0 is for the battles of the story, the others for those of the dungeon.
class CPartyListCtrl {
public:
    /// In place of what the set had. After a failure all sets are empty.
    HRESULT LoadSet(std::size_t set, const CTableNames& groupEntries, const CTableNames& levelEntries,
                    const CTableNames& partyEntries);
    void Clear(std::size_t set) { m_sets.at(set).Clear(); }
    void ReleaseAll();
    const CPartySet& Set(std::size_t set) const { return m_sets.at(set); }

private:
    std::array<CPartySet, 3> m_sets;
};
