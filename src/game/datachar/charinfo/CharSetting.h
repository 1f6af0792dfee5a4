// Ready-made characters.
#pragma once

#include <array>
#include <cstdint>

#include "app/Columns.h"

/// A skill by its key and level. "none" is an empty slot.
struct SSkillEntry {
    TFixedText<32> name = u"none";
    std::int16_t level = 0;

    static void Columns(auto& self, auto&& column) {
        column("name", self.name);
        column("level", self.level);
    }
    bool operator==(const SSkillEntry&) const = default;
};

/// What a character has in its slots.
struct SSkillEntries {
    std::array<SSkillEntry, 8> skills{};
    std::array<SSkillEntry, 2> battleItems{};
    std::array<SSkillEntry, 3> specialSkills{};

    bool operator==(const SSkillEntries&) const = default;

protected:
    static void SlotColumns(auto& self, auto&& column) {
        column("skills", self.skills);
        column("battleItems", self.battleItems);
        column("specialSkills", self.specialSkills);
    }
};

struct SCharSettingData : SSkillEntries {
    std::int32_t id = 0;
    TFixedText<24> charName{};  ///< The key of its definition.
    std::int16_t level = 0;

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("character", self.charName);
        column("level", self.level);
        SlotColumns(self, column);
    }
    bool operator==(const SCharSettingData&) const = default;
};
