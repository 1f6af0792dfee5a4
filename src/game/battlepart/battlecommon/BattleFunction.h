// What one action does to one target. Nothing is left to chance: the same action gives the same result.
#pragma once

#include <array>
#include <cstdint>

#include "base/Result.h"
#include "skillinfo/BattleTables.h"
#include "skillinfo/SkillData.h"

class CBattleChar;
class CCharInfo;
class CCharSkillData;
class CSkillInfo;

inline constexpr std::int32_t MaxBattleAmount = 9'999'999;

/// Attacks have two components, each with its own defence. This is a value for each of them.
using BattlePair = std::array<std::int32_t, 2>;

struct SBattleDamage {
    BattlePair attack{};
    BattlePair hpShare{};  ///< Taken of the target's HP, whatever guards it.
    BattlePair guardDefence{};
    BattlePair guardBlock{};
    BattlePair reflect{};
    BattlePair absorb{};
    BattlePair drain{};
    std::int32_t heal = 0;
    std::int32_t reviveHeal = 0;             ///< For one who is down.
    bool executed = false;                   ///< It falls, because it has so few HP left.
    bool finishing = false;                  ///< It has no HP left after this.
    bool weak = false;                       ///< The attributes hit a weakness...
    bool resisted = false;                   ///< ...or a resistance.
    std::uint32_t attributeMultipliers = 0;  ///< One a bit: attributes whose rates also multiply `net`.
    std::int32_t total = 0;
    std::int32_t net = 0;  ///< Above 0 the target loses HP, below it gains some.
};

/// Who does what to whom.
struct SBattleHit {
    const CCharInfo* actor = nullptr;
    const CSkillInfo* skill = nullptr;
    const CCharInfo* target = nullptr;
    const CSkillInfo* guard = nullptr;  ///< May be null.
    std::int32_t boost = 0;             ///< Above 100 it doubles what comes through.
};
SBattleDamage CalcBattleDamage(const SBattleHit& hit, const CCoefficientLoader& coefficients,
                               std::uint32_t attributeMultipliers = 0);
bool IsInvulnerable(const CCharInfo& character);

struct SBattleActionResult : SBattleDamage {
    std::int32_t side = 0;
    CBattleChar* target = nullptr;      ///< Null for an empty record.
    CBattleChar* guardOwner = nullptr;  ///< Himself, or whoever covers him.
    CCharSkillData* guardItem = nullptr;
};

/// The same on characters of the battle.
class CBattleFunction {
public:
    explicit CBattleFunction(std::int32_t boost = 0);

    /// S_FALSE, and nothing is calculated, for a target without a character.
    HRESULT Simulate(SBattleActionResult& record, const CBattleChar& actor, const CCharSkillData& skill) const;
    /// The target's loss, and what the actor loses by it.
    struct SNet {
        std::int32_t target = 0;
        std::int32_t actor = 0;
    };
    /// Calculated anew, with effects that have begun since.
    SNet CalcNet(const SBattleActionResult& record) const;
    /// Changes the HP of both.
    void Apply(SBattleActionResult& record, CBattleChar& actor, const CCharSkillData& skill) const;
    /// Only says what the target will lose; but it already marks guards that will break, and cancels prepared skills.
    void ApplyPreview(const SBattleActionResult& record, const CCharSkillData& skill) const;

private:
    std::int32_t m_boost;
};

/// What a menu shows before the player decides.
struct SBattlePreview {
    BattlePair attack{};
    std::int32_t heal = 0;
    BattlePair guard{};
    std::int32_t guardHeal = 0;
};
/// `counterSkill`, which may be null, is the defender's guard.
SBattlePreview BattlePreviewDamage(const CSkillInfo& skill, const CCharInfo& attacker, const CSkillInfo* counterSkill,
                                   const CCharInfo& defender);
