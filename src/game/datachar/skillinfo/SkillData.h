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
    std::int32_t p1 = 0, p2 = 0;                    ///< Attack 1 and 2.
    std::int16_t p3 = 0, p4 = 0;                    ///< The same in percent.
    std::int32_t p5 = 0, p6 = 0;                    ///< Defence 1 and 2.
    std::int16_t p7 = 0, p8 = 0;                    ///< The same in percent.
    std::int32_t p9 = 0;                            ///< Amplifier.
    std::array<std::int16_t, ShortCount> shorts{};  ///< Nine guard values, limit extension, weakness, resistance.

    static void Columns(auto& self, auto&& column) {
        column("attack1", self.p1);
        column("attack1Percent", self.p3);
        column("attack2", self.p2);
        column("attack2Percent", self.p4);
        column("defence1", self.p5);
        column("defence1Percent", self.p7);
        column("defence2", self.p6);
        column("defence2Percent", self.p8);
        column("amplifier", self.p9);
        column("more", self.shorts);
    }
    bool operator==(const TSkillPart&) const = default;
};

/// What a skill does at once.
struct SSkillPartC {
    std::int32_t p1 = 0, p2 = 0;    ///< Power 1 and 2.
    std::int16_t p3 = 0, p4 = 0;    ///< Shares of the target's HP, in percent.
    std::int32_t p5 = 0, p6 = 0;    ///< Healing: amount and percent.
    std::int16_t p7 = 0;            ///< A target with fewer percent of its HP falls.
    std::int32_t p8 = 0, p9 = 0;    ///< Flat guard 1 and 2.
    std::int32_t p10 = 0, p11 = 0;  ///< Guard percent 1 and 2.

    bool operator==(const SSkillPartC&) const = default;
};

/// What unique skills and main abilities have in common.
struct SSkillValues {
    std::int32_t valueA = 0;  ///< Whose skill it is: the `charIndex` of its character.
    std::int16_t level = 0;   ///< Strength; for a unique skill the second half of its key.
    std::int16_t rate = 0;    ///< Most charges, 0 to 99.
    std::int32_t price = 0;   ///< Not in the tables of unique skills.
    std::int32_t kind = 0;    ///< 1 to 9: colour and icon.
    std::int32_t flags = 0;   ///< SkillFlag.
    std::int32_t valueD = 0;
    std::int32_t valueE = 0;  ///< Column of the coefficient table.
    std::int32_t valueF = 0;  ///< SkillUsageWords.
    std::int16_t shortA = 0;  ///< Rank gain.
    std::int16_t rankTop = 0, rankBase = 0;
    std::int32_t targetType = 0;
    /// HP threshold in percent (-1 none), Active Points, required approval, five required shares of the audience.
    std::array<std::int16_t, 8> shortsB{};
    std::array<std::int16_t, 6> shortsC{};  ///< Change of the approval and of five shares of the audience.
    std::int16_t shortD = 0;                ///< Change of the audience's head count.
    TSkillPart<12> partA{};                 ///< On the opponent.
    TSkillPart<16> partB{};                 ///< On the own side; `shorts`[15] is how long it lasts.
    SSkillPartC partC{};
    std::array<std::int16_t, 9> cShorts{};  ///< Guard pierce, five guard rates, reflect, absorb, drain.
    std::int32_t valueG = 0, valueH = 0;
    std::int16_t shortE = 0;
    TFixedText<64> baseSkillKey{};  ///< The unique skill that this one builds on, with its level.
    std::int16_t baseSkillNumber = 0;
    std::int32_t flags2 = 0;  ///< Effect flags.
    std::int32_t flags3 = 0;  ///< States that it inflicts.
    std::int32_t valueI = 0;  ///< Attributes, one a bit.

    bool operator==(const SSkillValues&) const = default;

protected:
    static void RankAndAudienceColumns(auto& self, auto&& column) {
        column("rankGain", self.shortA);
        column("rankTop", self.rankTop);
        column("rankBase", self.rankBase);
        column("target", self.targetType);
        column("activePoints", self.shortsB[1]);
        column("requiredApproval", self.shortsB[2]);
        column("requiredShares", Places<3, 4>(self.shortsB));
        column("approvalChange", self.shortsC[0]);
        column("shareChanges", Places<1, 4>(self.shortsC));
        column("headCountChange", self.shortD);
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
        column("owner", self.valueA);
        column("level", self.level);
        column("category", self.category);
        column("charges", self.rate);
        column("kind", self.kind);
        column("flags", self.flags, SkillFlagWords);
        column("valueD", self.valueD);
        column("coefficient", self.valueE);
        column("hpThreshold", self.shortsB[0]);
        column("usage", self.valueF, SkillUsageWords);
        RankAndAudienceColumns(self, column);
        column("opponent", self.partA);
        column("own", self.partB);
        column("power1", self.partC.p1);
        column("hpShare1", self.partC.p3);
        column("power2", self.partC.p2);
        column("hpShare2", self.partC.p4);
        column("heal", self.partC.p5);
        column("healPercent", self.partC.p6);
        column("execute", self.partC.p7);
        column("flatGuard1", self.partC.p8);
        column("guardPercent1", self.partC.p10);
        column("flatGuard2", self.partC.p9);
        column("guardPercent2", self.partC.p11);
        column("guardRates", self.cShorts);
        column("valueG", self.valueG);
        column("valueH", self.valueH);
        column("effects", self.flags2);
        column("states", self.flags3);
        column("attributes", self.valueI);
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
