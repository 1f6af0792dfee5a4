// What characters learn. An ability has one row for each of its levels. A random skill takes its values from a main
// ability and the changes of up to five sub abilities.
#pragma once

#include "skillinfo/SkillData.h"

struct SAbilityExplanation;

/// What main and sub abilities have in common: a learned level costs points and makes its character stronger.
struct SAbilityLevel {
    std::int16_t id = 0;
    TFixedText<64> displayName{};
    TFixedText<24> abilityName{};  ///< The key.
    std::int16_t cost = 0;         ///< Ability points of this level.
    /// What gets stronger: 0 HP, 1 to 5 one of the status values, 6 the first two, 7 the third and fourth, 8 all five.
    std::int32_t bonusKind = 0;
    std::int16_t bonusValue = 0;
    const SAbilityExplanation* explanation = nullptr;  ///< Not in the tables.

    bool operator==(const SAbilityLevel&) const = default;
};

/// A part of a skill without its percentages.
template <typename Part>
struct TAbilityPart {
    Part& part;

    static void Columns(auto& self, auto&& column) {
        column("attack1", self.part.attack1);
        column("attack2", self.part.attack2);
        column("defence1", self.part.defence1);
        column("defence2", self.part.defence2);
        column("amplifier", self.part.amplifier);
        SSkillPart::MoreColumns(self.part, column);
    }
};
template <typename Part>
TAbilityPart(Part&) -> TAbilityPart<Part>;  // clang doesn't deduce it by itself

struct SAbility_MainData : SAbilityLevel, SSkillValues {
    std::int32_t category = 0;  ///< Random skills have that of their definition.
    std::array<std::int16_t, 3> unused{};

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.displayName);
        column("key", self.abilityName);
        column("owner", self.owner);
        column("level", self.level);
        column("category", self.category);
        column("cost", self.cost);
        column("charges", self.charges);
        column("price", self.price);
        column("kind", self.kind);
        column("flags", self.flags, SkillFlagWords);
        column("coefficient", self.coefficient);
        column("hpThreshold", self.hpThreshold);
        column("usage", self.usage, SkillUsageWords);
        column("timing", self.timing);
        RankAndAudienceColumns(self, column);
        column("opponent", TAbilityPart{self.opponent});
        column("own", TAbilityPart{self.own});
        column("unused", self.unused);
        column("duration", self.own.duration);
        column("power1", self.atOnce.power1);
        column("power2", self.atOnce.power2);
        HealToEffectsColumns(self, column);
        column("attributes", self.attributes);
        column("states", self.states);
        column("neededExp", self.neededExp);
        column("baseSkill", self.baseSkillKey);
        column("baseSkillLevel", self.baseSkillLevel);
        column("bonusKind", self.bonusKind);
        column("bonus", self.bonusValue);
    }
    bool operator==(const SAbility_MainData&) const = default;
};

/// Changes of a random skill.
struct SAbility_SubData : SAbilityLevel {
    std::int16_t level = 0;
    std::int16_t extraPercent = 0;
    std::int32_t priceAdd = 0;
    std::int16_t requiredApproval = 0;
    std::int16_t requiredSharesPercent = 0;
    std::array<std::int16_t, 5> requiredShares{};  ///< The table has four.
    std::int16_t approvalChange = 0;
    std::int16_t shareChangesPercent = 0;
    std::int16_t headCountChange = 0;
    std::int16_t opponentWeakness = 0, opponentResistance = 0;
    std::int16_t ownWeakness = 0, ownResistance = 0;
    std::int16_t extraAdd = 0;
    std::int16_t powerPercent = 0;
    std::int16_t healPercent = 0;
    std::int16_t execute = 0;
    std::int32_t flatGuard1PerMille = 0, flatGuard2PerMille = 0;
    std::int32_t guardPercent1Percent = 0, guardPercent2Percent = 0;
    std::array<std::int16_t, 9> guardRates{};  ///< Guard pierce, five guard rates, reflect, absorb, drain.
    /// Only those of a skill's last sub ability are used. -1 changes nothing.
    std::int32_t actorMoveSet = -1, targetMoveSet = -1, targetTypeSet = -1;
    std::int32_t effects = 0, states = 0;

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.displayName);
        column("key", self.abilityName);
        column("level", self.level);
        column("cost", self.cost);
        column("extraPercent", self.extraPercent);
        column("price", self.priceAdd);
        column("requiredApproval", self.requiredApproval);
        column("requiredSharesPercent", self.requiredSharesPercent);
        column("requiredShares", Places<0, 4>(self.requiredShares));
        column("approvalChange", self.approvalChange);
        column("shareChangesPercent", self.shareChangesPercent);
        column("headCountChange", self.headCountChange);
        column("opponentWeakness", self.opponentWeakness);
        column("opponentResistance", self.opponentResistance);
        column("ownWeakness", self.ownWeakness);
        column("ownResistance", self.ownResistance);
        column("extra", self.extraAdd);
        column("powerPercent", self.powerPercent);
        column("healPercent", self.healPercent);
        column("execute", self.execute);
        column("flatGuard1PerMille", self.flatGuard1PerMille);
        column("guardPercent1Percent", self.guardPercent1Percent);
        column("flatGuard2PerMille", self.flatGuard2PerMille);
        column("guardPercent2Percent", self.guardPercent2Percent);
        column("guardRates", self.guardRates);
        column("setActorMove", self.actorMoveSet);
        column("setTargetMove", self.targetMoveSet);
        column("setTarget", self.targetTypeSet);
        column("effects", self.effects);
        column("states", self.states);
        column("bonusKind", self.bonusKind);
        column("bonus", self.bonusValue);
    }
    bool operator==(const SAbility_SubData&) const = default;
};
