// Skills as the tables hold them. Unique skills are finished records. Random ones are made from a definition, a main
// ability and up to five sub abilities.
#pragma once

#include <array>
#include <cstdint>

#include "app/Columns.h"

namespace SkillFlag {
inline constexpr std::int32_t Active = 1;
inline constexpr std::int32_t Guard = 2;
inline constexpr std::int32_t FromBackRow = 4;  ///< For those who stand in the back row.
inline constexpr std::int32_t Song = 8;
inline constexpr std::int32_t Restricted = 0x10;  ///< Some battles forbid items with it.
inline constexpr std::int32_t Chained = 0x20;     ///< Like a song it ends when another one of the side begins to sing.
inline constexpr std::int32_t Attack = 0x40;
inline constexpr std::int32_t Recovery = 0x100;
inline constexpr std::int32_t Banish = 0x200;
inline constexpr std::int32_t StopsSongs = 0x8000;
}  // namespace SkillFlag

inline constexpr SColumnWord SkillFlagWords[] = {
    {"active", SkillFlag::Active}, {"guard", SkillFlag::Guard},   {"fromBackRow", SkillFlag::FromBackRow},
    {"song", SkillFlag::Song},     {"attack", SkillFlag::Attack}, {"recovery", SkillFlag::Recovery},
};

/// `usage`: when a skill can be used, and as a reaction to what. For its hits it says what they can break or cancel.
namespace SkillUsage {
inline constexpr std::int32_t Reaction = 1;         ///< Only as a reaction; without it, never as one.
inline constexpr std::int32_t OwnTurn = 2;          ///< Only while the own side acts; as a reaction, only to it.
inline constexpr std::int32_t OtherTurn = 4;        ///< Only while the other side acts; as a reaction, only to it.
inline constexpr std::int32_t Action = 8;           ///< When the phase's actions run, or in answer to an active skill.
inline constexpr std::int32_t AnswersGuard = 0x10;  ///< Its hit can break a guard (SkillEffect::Breaks).
inline constexpr std::int32_t AnswersBackRow = 0x20;
/// With either of them a hit can cancel what the target has prepared (SkillEffect::Breaks).
inline constexpr std::int32_t Cancels = Action | AnswersBackRow;
inline constexpr std::int32_t AnswersAttack = 0x400, AnswersRecovery = 0x800, AnswersBanish = 0x1000;
inline constexpr std::int32_t AnswersSong = 0x2000, AnswersChained = 0x40000;
// In place of `Action`.
inline constexpr std::int32_t PhaseStart = 0x40, PhaseEnd = 0x80, TurnStart = 0x100, TurnEnd = 0x200;
}  // namespace SkillUsage

inline constexpr SColumnWord SkillUsageWords[] = {
    {"reaction", SkillUsage::Reaction},
    {"ownTurn", SkillUsage::OwnTurn},
    {"otherTurn", SkillUsage::OtherTurn},
    {"action", SkillUsage::Action},
    {"answersAttack", SkillUsage::AnswersAttack},
    {"answersRecovery", SkillUsage::AnswersRecovery},
    {"answersGuard", SkillUsage::AnswersGuard},
    {"phaseStart", SkillUsage::PhaseStart},
    {"phaseEnd", SkillUsage::PhaseEnd},
    {"turnStart", SkillUsage::TurnStart},
    {"turnEnd", SkillUsage::TurnEnd},
};

/// `states`. While a skill's temporary effect lasts, they are also the `effectFlags` of the one it works on.
namespace SkillState {
inline constexpr std::int32_t Invulnerable = 1;
/// Each lifts one protection (CharDefineFlag) of those it works on; the first also lifts `Invulnerable`.
inline constexpr std::int32_t LiftsProtection1 = 2, LiftsProtection2 = 4, LiftsProtection3 = 8;
inline constexpr std::int32_t BindsOpponent = 0x10;  ///< It can't leave its place, nor can a skill move it.
/// No skill moves those of the own side that it works on, nor whoever guards with it.
inline constexpr std::int32_t HoldsOwnSide = 0x20;
inline constexpr std::int32_t NoEquipment = 0x40;  ///< It adds nothing.
inline constexpr std::int32_t NoLearning = 0x80;   ///< Neither abilities nor the weapon's name add anything.
inline constexpr std::int32_t NormalAttributes = 0x100;
/// A hit ends the target's temporary effects. While it lasts, they add nothing.
inline constexpr std::int32_t ClearsEffects = 0x200;
inline constexpr std::int32_t IgnoresMoves = 0x400;  ///< No skill moves the one it works on, whatever the side.
}  // namespace SkillState

/// `effects`
namespace SkillEffect {
inline constexpr std::int32_t Breaks = 1;     ///< Its hit breaks or cancels what `usage` allows.
inline constexpr std::int32_t Steadfast = 2;  ///< Can't be broken or cancelled itself.
inline constexpr std::int32_t NoReaction = 4;
inline constexpr std::int32_t Revives = 8;  ///< It also reaches those who are down, and heals only them.
inline constexpr std::int32_t HitsAll = 0x20;
inline constexpr std::int32_t NotAnsweredByBreaking = 0x40;
}  // namespace SkillEffect

/// `targetType`
enum class SkillTarget : std::int32_t {
    Self = 0,
    EnemyFront = 1,
    EnemyBack = 2,  ///< One of those behind the front; so is `OwnBack`.
    Enemy = 3,
    AllEnemies = 4,
    OwnFront = 5,
    OwnBack = 6,
    Own = 7,
    AllOwn = 8,
    Everyone = 9,
    Chosen = 10,
    Nobody = 11,
    Linked = 12,  ///< The one to whose action it reacts.
};

/// `opponent`: what a skill changes for a while in those it is used on, of either side. That of a guard changes the
/// attacker, that of a song only the other side. The amplifier is only shown. Percentages are of what effects add, not of
/// what somebody has: 10 and 50 % are 15, and 50 % alone are nothing.
struct SSkillPart {
    std::int32_t attack1 = 0, attack2 = 0;
    std::int16_t attack1Percent = 0, attack2Percent = 0;
    std::int32_t defence1 = 0, defence2 = 0;
    std::int16_t defence1Percent = 0, defence2Percent = 0;
    std::int32_t amplifier = 0;
    /// Guard pierce, five guard rates, reflect, absorb, drain: each only for skills that have that rate.
    std::array<std::int16_t, 9> guardRates{};
    std::int16_t limitExtension = 0;            ///< Effects halve or double a value at most; this adds percent on top.
    std::int16_t weakness = 0, resistance = 0;  ///< Added to attribute rates above 100; taken off those below.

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
        MoreColumns(self, column);
    }
    static void MoreColumns(auto& self, auto&& column) {
        column("guardRates", self.guardRates);
        column("limitExtension", self.limitExtension);
        column("weakness", self.weakness);
        column("resistance", self.resistance);
    }
    bool operator==(const SSkillPart&) const = default;
};

/// `own`: the same for the user. That of a guard changes those whom it guards, that of a song those of the own side
/// whom it reaches. It also holds what the skill does to the audience.
struct SOwnSkillPart : SSkillPart {
    /// Changes of shares and head count, changes of the approval, the boost of damage. Above 100 this one doubles all
    /// damage; less changes nothing.
    std::array<std::int16_t, 3> audiencePercents{};
    /// In phases; below 0 it is only the current one. An effect of one phase works before the hit, so that the hit feels
    /// it.
    std::int16_t duration = 0;

    static void Columns(auto& self, auto&& column) {
        SSkillPart::Columns(self, column);
        column("audiencePercents", self.audiencePercents);
        column("duration", self.duration);
    }
    bool operator==(const SOwnSkillPart&) const = default;
};

/// What a skill does at once.
struct SSkillAction {
    std::int32_t power1 = 0, power2 = 0;
    std::int16_t hpShare1 = 0, hpShare2 = 0;  ///< Shares of the target's HP, in percent.
    std::int32_t heal = 0, healPercent = 0;
    std::int16_t execute = 0;                     ///< A target with fewer percent of its HP falls.
    std::int32_t flatGuard1 = 0, flatGuard2 = 0;  ///< Only below 0: what the percentages hold off is less by it.
    std::int32_t guardPercent1 = 0, guardPercent2 = 0;

    bool operator==(const SSkillAction&) const = default;
};

/// What unique skills and main abilities have in common.
struct SSkillValues {
    /// Whose skill it is: the `charIndex` of its character. A heroine's, 0 to 3, is also the skill's style: whose
    /// listeners it wins, and which guard rate holds it back.
    std::int32_t owner = 0;
    std::int16_t level = 0;        ///< Strength; for a unique skill the second half of its key.
    std::int16_t charges = 0;      ///< At most, 0 to 99.
    std::int32_t price = 0;        ///< Not in the tables of unique skills.
    std::int32_t kind = 0;         ///< 1 to 9: colour and icon.
    std::int32_t flags = 0;        ///< SkillFlag.
    std::int32_t timing = 0;       ///< When it can be used, for the player to read.
    std::int32_t coefficient = 0;  ///< Column of the coefficient table.
    std::int32_t usage = 0;        ///< SkillUsageWords.
    std::int16_t rankGain = 0;
    /// Each hit adds the skill's `rankGain` to the target's rank, which is 0 when a phase begins. By its user's rank a
    /// skill has 70 % of its strength below `rankBase`, and up to 130 % near `rankTop`. With these defaults rank 0
    /// means 100 %.
    std::int16_t rankTop = 3, rankBase = -1;
    std::int32_t targetType = 0;  ///< SkillTarget.
    /// For reactions to a hit: they come when the one who was hit has at most so many percent of his HP. -1 for none.
    std::int16_t hpThreshold = 0;
    std::int16_t activePoints = 0, requiredApproval = 0;
    std::array<std::int16_t, 5> requiredShares{};  ///< Of the audience.
    std::int16_t approvalChange = 0;
    /// Of the audience. A negative one is also asked of it: the skill uses up that many listeners.
    std::array<std::int16_t, 5> shareChanges{};
    std::int16_t headCountChange = 0;  ///< Counts only in percent of the first of `audiencePercents`, while that lasts.
    SSkillPart opponent{};
    SOwnSkillPart own{};
    SSkillAction atOnce{};
    std::array<std::int16_t, 9> guardRates{};    ///< Guard pierce, five guard rates, reflect, absorb, drain.
    std::int32_t actorMove = 0, targetMove = 0;  ///< 0 to the front, 1 to the back, -1 nowhere.
    std::int16_t neededExp = 0;                  ///< Nothing counts up to it.
    /// The unique skill, with its level, as which this one goes on by itself when its user steps back from the front.
    TFixedText<64> baseSkillKey{};
    std::int16_t baseSkillLevel = 0;
    std::int32_t effects = 0;     ///< SkillEffect.
    std::int32_t states = 0;      ///< SkillState.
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
    static void HealToEffectsColumns(auto& self, auto&& column) {
        column("heal", self.atOnce.heal);
        column("healPercent", self.atOnce.healPercent);
        column("execute", self.atOnce.execute);
        column("flatGuard1", self.atOnce.flatGuard1);
        column("guardPercent1", self.atOnce.guardPercent1);
        column("flatGuard2", self.atOnce.flatGuard2);
        column("guardPercent2", self.atOnce.guardPercent2);
        column("guardRates", self.guardRates);
        column("actorMove", self.actorMove);
        column("targetMove", self.targetMove);
        column("effects", self.effects);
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
        column("charges", self.charges);
        column("kind", self.kind);
        column("flags", self.flags, SkillFlagWords);
        column("timing", self.timing);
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
        HealToEffectsColumns(self, column);
        column("states", self.states);
        column("attributes", self.attributes);
        column("neededExp", self.neededExp);
        column("baseSkill", self.baseSkillKey);
        column("baseSkillLevel", self.baseSkillLevel);
    }
    bool operator==(const SSkillData&) const = default;
};

inline SkillTarget GetTargetType(const SSkillData& skill) {
    return static_cast<SkillTarget>(skill.targetType);
}
inline std::int16_t GetGuardPierce(const SSkillData& skill) {
    return skill.guardRates[0];
}
/// What a guard holds back of an attack in that style, in percent.
inline std::int16_t GetGuardRate(const SSkillData& skill, std::int32_t style) {
    return style >= 0 && style < 5 ? skill.guardRates[static_cast<std::size_t>(1 + style)] : std::int16_t{0};
}
inline std::int16_t GetReflect(const SSkillData& skill) {
    return skill.guardRates[6];
}
inline std::int16_t GetAbsorb(const SSkillData& skill) {
    return skill.guardRates[7];
}
inline std::int16_t GetDrain(const SSkillData& skill) {
    return skill.guardRates[8];
}

struct SSubAbilityChance {
    TFixedText<24> name{};
    std::int16_t levelMin = 0;
    std::int16_t levelMax = 0;  ///< Rolled levels stay below it.
    std::int16_t chance = 0;    ///< How many of the skills have it, in percent.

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
    std::int32_t category = 0;         ///< 1 to 7, for the player to read.
    std::int32_t enchantCategory = 0;  ///< Which enchantments are found on it; 1 to 11, others for none.
    TFixedText<24> mainAbilityName{};
    std::int16_t mainAbilityLevel = 0;
    std::array<SSubAbilityChance, 5> subAbilities{};

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.name);
        column("key", self.key);
        column("unidentified", self.unjudgeIndex);
        column("category", self.category);
        column("enchantCategory", self.enchantCategory);
        column("mainAbility", self.mainAbilityName);
        column("mainAbilityLevel", self.mainAbilityLevel);
        column("subAbilities", self.subAbilities);
    }
    bool operator==(const SSkillDefine&) const = default;
};
