// The values of a character at one level: a row of its growth table, and its live status.
#pragma once

#include <array>
#include <cstdint>

#include "app/Columns.h"

struct SCharGrowth {
    std::int16_t level = 0;
    std::int32_t exp = 0;            ///< From the level below to this one. An enemy gives it when it is beaten.
    std::int32_t growthValue = 0;    ///< The money that an enemy gives.
    std::int16_t abilityPoints = 0;  ///< Gained on reaching the level.
    std::int32_t maxHp = 0;
    std::int32_t attack1 = 0, attack2 = 0;
    std::int32_t defence1 = 0, defence2 = 0;
    std::int32_t amplifier = 0;

    // On the character's skills: flat values, and rates in percent.
    std::int32_t plus1 = 0, plus2 = 0, rate1 = 0, rate2 = 0;  ///< Power 1 and 2 of attacks.
    std::int32_t plus3 = 0, plus4 = 0, rate3 = 0, rate4 = 0;  ///< Power 1 and 2 of guards.
    std::int32_t plus5 = 0, rate5 = 0;                        ///< Healing.
    std::int32_t plus6 = 0, plus7 = 0, rate6 = 0, rate7 = 0;  ///< Flat guard and guard percent, 1 and 2.
    /// The last nine: guard pierce, five guard rates, reflect, absorb, drain. The tables hold the first nine.
    std::array<std::int16_t, 10> percent{};
    std::int16_t points1 = 0;    ///< Duration.
    std::int16_t permille1 = 0;  ///< Changes of the audience's shares.
    std::int16_t points2 = 0;    ///< Changes of its head count.
    std::int16_t points3 = 0;    ///< Changes of the approval.
    std::int16_t permille2 = 0;  ///< Charges.

    // Not in the tables.
    std::int32_t bonusFlags = 0;
    std::int32_t effectFlags = 0;
    std::int16_t weaknessBonus = 0;    ///< Added to attribute rates above 100.
    std::int16_t resistanceBonus = 0;  ///< Subtracted from those below 100.
    float limitExtension = 0;          ///< Raises the limits of the five status values.
    std::array<std::int16_t, 9> extra{};
    std::int16_t permille3 = 0, permille4 = 0, permille5 = 0;

    std::array<std::int16_t, 16> attributeRate{};  ///< Damage in percent, for each attribute.

    static void Columns(auto& self, auto&& column) {
        column("level", self.level);
        column("exp", self.exp);
        column("money", self.growthValue);
        column("abilityPoints", self.abilityPoints);
        column("hp", self.maxHp);
        column("attack1", self.attack1);
        column("attack2", self.attack2);
        column("defence1", self.defence1);
        column("defence2", self.defence2);
        column("amplifier", self.amplifier);
        column("attackPower1", self.plus1);
        column("attackPower1Percent", self.rate1);
        column("attackPower2", self.plus2);
        column("attackPower2Percent", self.rate2);
        column("guardPower1", self.plus3);
        column("guardPower1Percent", self.rate3);
        column("guardPower2", self.plus4);
        column("guardPower2Percent", self.rate4);
        column("healPower", self.plus5);
        column("healPowerPercent", self.rate5);
        column("flatGuard1", self.plus6);
        column("guardPercent1", self.rate6);
        column("flatGuard2", self.plus7);
        column("guardPercent2", self.rate7);
        column("guardRates", Places<0, 9>(self.percent));
        column("duration", self.points1);
        column("shareChangesPercent", self.permille1);
        column("headCountChange", self.points2);
        column("approvalChange", self.points3);
        column("chargesPercent", self.permille2);
        column("attributeRates", self.attributeRate);
    }
    bool operator==(const SCharGrowth&) const = default;
};
