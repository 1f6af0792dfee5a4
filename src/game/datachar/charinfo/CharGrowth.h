// The values of a character at one level: a row of its growth table, and its live status.
#pragma once

#include <array>
#include <cstdint>

#include "app/Columns.h"

/// What a character's status adds to its skills: flat values, and rates in percent.
struct SSkillModifier {
    std::int32_t attackPower1 = 0, attackPower2 = 0;
    std::int32_t attackPower1Percent = 0, attackPower2Percent = 0;
    std::int32_t guardPower1 = 0, guardPower2 = 0;
    std::int32_t guardPower1Percent = 0, guardPower2Percent = 0;
    std::int32_t healPower = 0, healPowerPercent = 0;
    std::int32_t flatGuard1 = 0, flatGuard2 = 0;  ///< Only below 0, as in SSkillAction.
    std::int32_t guardPercent1 = 0, guardPercent2 = 0;
    std::array<std::int16_t, 9> guardRates{};       ///< As in SSkillData. Each only for skills that have that rate.
    std::array<std::int16_t, 9> extraGuardRates{};  ///< For all skills. Not in the tables.
    std::int16_t duration = 0;
    std::int16_t shareChangesPercent = 0;
    std::int16_t headCountChange = 0;
    std::int16_t approvalChange = 0;
    std::int16_t chargesPercent = 0;

    bool operator==(const SSkillModifier&) const = default;
};

struct SCharGrowth : SSkillModifier {
    std::int16_t level = 0;
    std::int32_t exp = 0;            ///< From the level below to this one. An enemy gives it when it is beaten.
    std::int32_t money = 0;          ///< That an enemy gives.
    std::int16_t abilityPoints = 0;  ///< Gained on reaching the level.
    std::int32_t maxHp = 0;
    std::int32_t attack1 = 0, attack2 = 0;
    std::int32_t defence1 = 0, defence2 = 0;
    std::int32_t amplifier = 0;
    std::int16_t executeResistance = 0;  ///< In percent of the HP.

    // Not in the tables.
    std::int32_t bonusFlags = 0;
    std::int32_t effectFlags = 0;
    std::int16_t weaknessBonus = 0;    ///< Added to attribute rates above 100.
    std::int16_t resistanceBonus = 0;  ///< Subtracted from those below 100.
    float limitExtension = 0;          ///< Raises the limits of the five status values.

    std::array<std::int16_t, 16> attributeRate{};  ///< Damage in percent, for each attribute.

    static void Columns(auto& self, auto&& column) {
        column("level", self.level);
        column("exp", self.exp);
        column("money", self.money);
        column("abilityPoints", self.abilityPoints);
        column("hp", self.maxHp);
        ValueColumns(self, column);
        column("executeResistance", self.executeResistance);
        column("guardRates", Places<0, 8>(self.guardRates));
        column("duration", self.duration);
        column("shareChangesPercent", self.shareChangesPercent);
        column("headCountChange", self.headCountChange);
        column("approvalChange", self.approvalChange);
        column("chargesPercent", self.chargesPercent);
        column("attributeRates", self.attributeRate);
    }
    /// Those that items have too.
    static void ValueColumns(auto& self, auto&& column) {
        column("attack1", self.attack1);
        column("attack2", self.attack2);
        column("defence1", self.defence1);
        column("defence2", self.defence2);
        column("amplifier", self.amplifier);
        column("attackPower1", self.attackPower1);
        column("attackPower1Percent", self.attackPower1Percent);
        column("attackPower2", self.attackPower2);
        column("attackPower2Percent", self.attackPower2Percent);
        column("guardPower1", self.guardPower1);
        column("guardPower1Percent", self.guardPower1Percent);
        column("guardPower2", self.guardPower2);
        column("guardPower2Percent", self.guardPower2Percent);
        column("healPower", self.healPower);
        column("healPowerPercent", self.healPowerPercent);
        column("flatGuard1", self.flatGuard1);
        column("guardPercent1", self.guardPercent1);
        column("flatGuard2", self.flatGuard2);
        column("guardPercent2", self.guardPercent2);
    }
    bool operator==(const SCharGrowth&) const = default;
};
