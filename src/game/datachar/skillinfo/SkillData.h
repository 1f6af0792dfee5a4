// Skills as the tables hold them. Unique skills are finished records. Random ones are made from a definition, a main
// ability and up to five sub abilities.
#pragma once

#include <array>
#include <cstdint>

#include "app/Columns.h"

namespace SkillFlag {
inline constexpr std::int32_t Active = 1;
inline constexpr std::int32_t Guard = 2;
inline constexpr std::int32_t FromBackRow = 4;  ///< Only from there.
inline constexpr std::int32_t Song = 8;
inline constexpr std::int32_t Attack = 0x40;
inline constexpr std::int32_t Recovery = 0x100;
}  // namespace SkillFlag

inline constexpr SColumnWord SkillFlagWords[] = {
    {"active", SkillFlag::Active}, {"guard", SkillFlag::Guard},   {"fromBackRow", SkillFlag::FromBackRow},
    {"song", SkillFlag::Song},     {"attack", SkillFlag::Attack}, {"recovery", SkillFlag::Recovery},
};

inline constexpr SColumnWord SkillUsageWords[] = {
    {"reaction", 1},   ///< Only as one.
    {"ownTurn", 2},    ///< Only then.
    {"otherTurn", 4},  ///< Only then.
    {"action", 8},     ///< When the phase's actions run, or in answer to an active skill.
    {"answersAttack", 0x400},
    {"answersRecovery", 0x800},
    {"answersGuard", 0x10},  ///< As a hit it can break the guard.
    {"phaseStart", 0x40},    // these four in place of "action"
    {"phaseEnd", 0x80},
    {"turnStart", 0x100},
    {"turnEnd", 0x200},
};

/// What a skill changes of a character for a while.
template <std::size_t ShortCount>
struct TSkillPart {
    std::int32_t attack1 = 0, attack2 = 0;
    std::int16_t attack1Percent = 0, attack2Percent = 0;
    std::int32_t defence1 = 0, defence2 = 0;
    std::int16_t defence1Percent = 0, defence2Percent = 0;
    std::int32_t amplifier = 0;
    std::array<std::int16_t, ShortCount> shorts{};  ///< Nine guard values, limit extension, weakness, resistance.

    static void Columns(auto& self, auto&& column) {
        column("attack1", self.attack1);
        column("attack1Percent", self.attack1Percent);
        column("attack2", self.attack2);
        column("attack2Percent", self.attack2Percent);
        column("defence1", self.defence1);
        column("defence1Percent", self.defence1Percent);
        column("defence2", self.defence2);
        column("defence2Percent", self.defence2Percent);
        column("amplifier", self.amplifier);
        column("more", self.shorts);
    }
    bool operator==(const TSkillPart&) const = default;
};

/// What a skill does at once.
struct SSkillAction {
    std::int32_t power1 = 0, power2 = 0;
    std::int16_t hpShare1 = 0, hpShare2 = 0;  ///< Shares of the target's HP, in percent.
    std::int32_t heal = 0, healPercent = 0;
    std::int16_t execute = 0;  ///< A target with fewer percent of its HP falls.
    std::int32_t flatGuard1 = 0, flatGuard2 = 0;
    std::int32_t guardPercent1 = 0, guardPercent2 = 0;

    bool operator==(const SSkillAction&) const = default;
};

/// What unique skills and main abilities have in common.
struct SSkillValues {
    std::int32_t owner = 0;  ///< Whose skill it is: the `charIndex` of its character.
    std::int16_t level = 0;  ///< Strength; for a unique skill the second half of its key.
    std::int16_t rate = 0;   ///< Most charges, 0 to 99.
    std::int32_t price = 0;  ///< Not in the tables of unique skills.
    std::int32_t kind = 0;   ///< 1 to 9: colour and icon.
    std::int32_t flags = 0;  ///< SkillFlag.
    std::int32_t valueD = 0;
    std::int32_t coefficient = 0;  ///< Column of the coefficient table.
    std::int32_t usage = 0;        ///< SkillUsageWords.
    std::int16_t rankGain = 0;
    std::int16_t rankTop = 0, rankBase = 0;
    std::int32_t targetType = 0;
    std::int16_t hpThreshold = 0;  ///< In percent; -1 for none.
    std::int16_t activePoints = 0, requiredApproval = 0;
    std::array<std::int16_t, 5> requiredShares{};  ///< Of the audience.
    std::int16_t approvalChange = 0;
    std::array<std::int16_t, 5> shareChanges{};  ///< Of the audience.
    std::int16_t headCountChange = 0;
    TSkillPart<12> opponent{};
    TSkillPart<16> own{};  ///< On the own side; `shorts`[15] is how long it lasts.
    SSkillAction atOnce{};
    std::array<std::int16_t, 9> guardRates{};  ///< Guard pierce, five guard rates, reflect, absorb, drain.
    std::int32_t valueG = 0, valueH = 0;
    std::int16_t shortE = 0;
    TFixedText<64> baseSkillKey{};  ///< The unique skill that this one builds on, with its level.
    std::int16_t baseSkillNumber = 0;
    std::int32_t effects = 0;
    std::int32_t states = 0;
    std::int32_t attributes = 0;  ///< Attributes, one a bit.

    bool operator==(const SSkillValues&) const = default;

protected:
    static void RankAndAudienceColumns(auto& self, auto&& column) {
        column("rankGain", self.rankGain);
        column("rankTop", self.rankTop);
        column("rankBase", self.rankBase);
        column("target", self.targetType);
        column("activePoints", self.activePoints);
        column("requiredApproval", self.requiredApproval);
        column("requiredShares", Places<0, 4>(self.requiredShares));
        column("approvalChange", self.approvalChange);
        column("shareChanges", Places<0, 4>(self.shareChanges));
        column("headCountChange", self.headCountChange);
    }
};

/// A skill: a row of the tables of unique skills, or the working values of any other.
struct SSkillData : SSkillValues {
    std::int32_t id = 0;
    TFixedText<64> name{};  ///< As shown.
    TFixedText<24> key{};
    std::int32_t category = 0;                   ///< 1 to 7, for the player to read.
    std::int32_t unjudgeIndex = 0;               ///< Not in the tables: only random skills can be unidentified.
    std::array<std::int32_t, 5> enchantSlots{};  ///< Not in the tables.

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.name);
        column("key", self.key);
        column("owner", self.owner);
        column("level", self.level);
        column("category", self.category);
        column("charges", self.rate);
        column("kind", self.kind);
        column("flags", self.flags, SkillFlagWords);
        column("valueD", self.valueD);
        column("coefficient", self.coefficient);
        column("hpThreshold", self.hpThreshold);
        column("usage", self.usage, SkillUsageWords);
        RankAndAudienceColumns(self, column);
        column("opponent", self.opponent);
        column("own", self.own);
        column("power1", self.atOnce.power1);
        column("hpShare1", self.atOnce.hpShare1);
        column("power2", self.atOnce.power2);
        column("hpShare2", self.atOnce.hpShare2);
        column("heal", self.atOnce.heal);
        column("healPercent", self.atOnce.healPercent);
        column("execute", self.atOnce.execute);
        column("flatGuard1", self.atOnce.flatGuard1);
        column("guardPercent1", self.atOnce.guardPercent1);
        column("flatGuard2", self.atOnce.flatGuard2);
        column("guardPercent2", self.atOnce.guardPercent2);
        column("guardRates", self.guardRates);
        column("valueG", self.valueG);
        column("valueH", self.valueH);
        column("effects", self.effects);
        column("states", self.states);
        column("attributes", self.attributes);
        column("shortE", self.shortE);
        column("baseSkill", self.baseSkillKey);
        column("baseSkillLevel", self.baseSkillNumber);
    }
    bool operator==(const SSkillData&) const = default;
};

struct SSubAbilityChance {
    TFixedText<24> name{};
    std::int16_t levelMin = 0;
    std::int16_t levelMax = 0;  ///< Rolled levels stay below it.
    std::int16_t chance = 0;    ///< Percent of the skills that have it at all.

    static void Columns(auto& self, auto&& column) {
        column("name", self.name);
        column("levelMin", self.levelMin);
        column("levelMax", self.levelMax);
        column("chance", self.chance);
    }
    bool operator==(const SSubAbilityChance&) const = default;
};

/// From which random skills are made.
struct SSkillDefine {
    std::int16_t id = 0;
    TFixedText<64> name{};  ///< Of the skills made from it.
    TFixedText<64> key{};   ///< The skills have its first 23 characters.
    std::int32_t unjudgeIndex = 0;
    std::int32_t category = 0;  ///< 1 to 7, for the player to read.
    std::int32_t paramD = 0;
    TFixedText<24> mainAbilityName{};
    std::int16_t mainAbilityId = 0;  ///< The main ability's level.
    std::array<SSubAbilityChance, 5> subAbilities{};

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.name);
        column("key", self.key);
        column("unidentified", self.unjudgeIndex);
        column("category", self.category);
        column("paramD", self.paramD);
        column("mainAbility", self.mainAbilityName);
        column("mainAbilityLevel", self.mainAbilityId);
        column("subAbilities", self.subAbilities);
    }
    bool operator==(const SSkillDefine&) const = default;
};
