// What characters learn. An ability has one row for each of its levels. A random skill takes its values from a main
// ability and the changes of up to five sub abilities.
#pragma once

#include "skillinfo/SkillData.h"

struct SAbilityExplanation;

/// What both kinds have: a learned level costs points and makes its character stronger.
struct SAbilityLevel {
    std::int16_t id = 0;
    TFixedText<64> displayName{};
    TFixedText<24> abilityName{};  ///< The key.
    std::int16_t cost = 0;         ///< Ability points of this level.
    /// 0 HP, 1 to 5 the status values, 6 the first two, 7 the third and fourth, 8 all five.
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
        column("attack1", self.part.p1);
        column("attack2", self.part.p2);
        column("defence1", self.part.p5);
        column("defence2", self.part.p6);
        column("amplifier", self.part.p9);
    }
};
template <typename Part>
TAbilityPart(Part&) -> TAbilityPart<Part>;  // clang needs it said

struct SAbility_MainData : SAbilityLevel, SSkillValues {
    std::int32_t valueB = 0;
    std::array<std::int16_t, 3> unused{};

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.displayName);
        column("key", self.abilityName);
        column("owner", self.valueA);
        column("level", self.level);
        column("valueB", self.valueB);
        column("cost", self.cost);
        column("charges", self.rate);
        column("price", self.price);
        column("kind", self.kind);
        column("flags", self.flags, SkillFlagWords);
        column("coefficient", self.valueE);
        column("hpThreshold", self.shortsB[0]);
        column("usage", self.valueF, SkillUsageWords);
        column("valueD", self.valueD);
        RankAndAudienceColumns(self, column);
        column("opponent", TAbilityPart{self.partA});
        column("opponentMore", self.partA.shorts);
        column("own", TAbilityPart{self.partB});
        column("ownMore", Places<0, 12>(self.partB.shorts));
        column("unused", self.unused);
        column("duration", self.partB.shorts[15]);
        column("power1", self.partC.p1);
        column("power2", self.partC.p2);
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
        column("attributes", self.valueI);
        column("states", self.flags3);
        column("shortE", self.shortE);
        column("baseSkill", self.baseSkillKey);
        column("baseSkillLevel", self.baseSkillNumber);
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
    std::int16_t shortsB2Add = 0;                  ///< Required approval.
    std::int16_t shortsBPercent = 0;               ///< Required shares.
    std::array<std::int16_t, 5> shortsBAdd{};      ///< Required shares; the table has four.
    std::int16_t shortsC0Add = 0;                  ///< Change of the approval.
    std::int16_t shortsCPercent = 0;               ///< Changes of the shares.
    std::int16_t shortDAdd = 0;                    ///< Change of the head count.
    std::array<std::int16_t, 2> partAShortsAdd{};  ///< Weakness and resistance of the opponent.
    std::array<std::int16_t, 2> partBShortsAdd{};  ///< Of the own side.
    std::int16_t extraAdd = 0;
    std::int16_t partCV12Percent = 0;                       ///< Power 1 and 2.
    std::int16_t partCV5Percent = 0;                        ///< Heal power.
    std::int16_t partCV7Add = 0;                            ///< Execute threshold.
    std::int32_t partCV8PerMille = 0, partCV9PerMille = 0;  ///< Flat guard 1 and 2.
    std::int32_t partCV10Percent = 0, partCV11Percent = 0;  ///< Guard percent 1 and 2.
    std::array<std::int16_t, 9> cShortsAdd{};               ///< Guard pierce, five guard rates, reflect, absorb, drain.
    std::int32_t valueGSet = -1, valueHSet = -1, targetTypeSet = -1;  ///< -1 changes nothing.
    std::int32_t flags2Or = 0, flags3Or = 0;                          ///< More effect flags and states.

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.displayName);
        column("key", self.abilityName);
        column("level", self.level);
        column("cost", self.cost);
        column("extraPercent", self.extraPercent);
        column("price", self.priceAdd);
        column("requiredApproval", self.shortsB2Add);
        column("requiredSharesPercent", self.shortsBPercent);
        column("requiredShares", Places<0, 4>(self.shortsBAdd));
        column("approvalChange", self.shortsC0Add);
        column("shareChangesPercent", self.shortsCPercent);
        column("headCountChange", self.shortDAdd);
        column("opponentMore", self.partAShortsAdd);
        column("ownMore", self.partBShortsAdd);
        column("extra", self.extraAdd);
        column("powerPercent", self.partCV12Percent);
        column("healPercent", self.partCV5Percent);
        column("execute", self.partCV7Add);
        column("flatGuard1PerMille", self.partCV8PerMille);
        column("guardPercent1Percent", self.partCV10Percent);
        column("flatGuard2PerMille", self.partCV9PerMille);
        column("guardPercent2Percent", self.partCV11Percent);
        column("guardRates", self.cShortsAdd);
        column("setValueG", self.valueGSet);
        column("setValueH", self.valueHSet);
        column("setTarget", self.targetTypeSet);
        column("effects", self.flags2Or);
        column("states", self.flags3Or);
        column("bonusKind", self.bonusKind);
        column("bonus", self.bonusValue);
    }
    bool operator==(const SAbility_SubData&) const = default;
};
