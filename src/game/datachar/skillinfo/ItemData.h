// The items that a party can own.
#pragma once

#include <array>
#include <cstdint>

#include "app/Columns.h"

class CSkillInfo;

namespace ItemKind {
inline constexpr std::int32_t FirstEquipment = 4;  ///< 4 to 6 are worn, and each piece is one of its own.
inline constexpr std::int32_t LastEquipment = 6;
inline constexpr std::int32_t Skill = 8;  ///< Stands for a random skill.
}  // namespace ItemKind

namespace ItemDefineFlag {
inline constexpr std::int32_t OnlyOne = 2;    ///< The party owns only one, and no quantity is asked.
inline constexpr std::int32_t KeyItem = 4;    ///< It takes no room.
inline constexpr std::int32_t Map = 0x20;     ///< The dungeon's map shows what things are.
inline constexpr std::int32_t Return = 0x40;  ///< It leads out of the dungeon.
}  // namespace ItemDefineFlag

struct SItemData {
    static constexpr std::int32_t SkillNotHeld = 1;  ///< In `itemFlags`: its skill isn't held by it.

    std::int16_t id = 0;
    TFixedText<64> name{};          ///< The key.
    std::int32_t unjudgeIndex = 0;  ///< Its row in the table of unidentified names; 0 or less has none.
    std::int16_t paramA = 0;
    std::int32_t price = 0;
    std::int16_t bagStackLimit = 0;  ///< Units in one stack of the bag. With 1 or less stacks stay apart.
    std::int32_t usableIn = 0;
    std::int32_t rules = 0;      ///< ItemDefineFlag.
    std::int32_t itemFlags = 0;  ///< 1 SkillNotHeld; 2, 0x40, 0x80 and 0x100 who can wear it.
    std::int32_t kind = 0;
    /// HP; the five status values; then three groups of effects: 6 to 9 on attacks, 10 to 13 on guards, 14 to 17 and two
    /// more. For kinds 0 to 2 the first is the HP that it gives.
    std::array<std::int32_t, 20> stats{};
    /// For kinds 0 to 2: HP percent, charge percent, ability points. Then luck in the dungeon, and for how many steps.
    std::array<std::int16_t, 5> shortsA{};
    std::array<std::int16_t, 18> shortStats{};
    std::int32_t itemBonusFlags = 0;             ///< Not in the tables.
    TFixedText<32> skillName = u"none";          ///< The unique skill that it carries.
    std::int16_t skillNumber = 0;                ///< The skill's level; 0 carries none.
    CSkillInfo* skill = nullptr;                 ///< Not in the tables.
    std::array<std::int32_t, 5> enchantSlots{};  ///< Not in the tables.
    TFixedText<128> text{};

    std::int16_t GetLuck() const { return shortsA[3]; }
    std::uint16_t GetLuckSteps() const { return static_cast<std::uint16_t>(shortsA[4]); }

    static void Columns(auto& self, auto&& column) {
        column("id", self.id);
        column("name", self.name);
        column("paramA", self.paramA);
        column("bagStack", self.bagStackLimit);
        column("unidentified", self.unjudgeIndex);
        column("price", self.price);
        column("usableIn", self.usableIn);
        column("rules", self.rules, RuleWords);
        column("itemFlags", self.itemFlags, FlagWords);
        column("kind", self.kind);
        column("hp", self.stats[0]);
        column("hpPercent", self.shortsA[0]);
        column("chargePercent", self.shortsA[1]);
        column("abilityPoints", self.shortsA[2]);
        column("luck", Places<3, 2>(self.shortsA));
        column("attack1", self.stats[1]);
        column("attack2", self.stats[2]);
        column("defence1", self.stats[3]);
        column("defence2", self.stats[4]);
        column("amplifier", self.stats[5]);
        column("attackPower1", self.stats[6]);
        column("attackPower1Percent", self.stats[8]);
        column("attackPower2", self.stats[7]);
        column("attackPower2Percent", self.stats[9]);
        column("guardPower1", self.stats[10]);
        column("guardPower1Percent", self.stats[12]);
        column("guardPower2", self.stats[11]);
        column("guardPower2Percent", self.stats[13]);
        column("healPower", self.stats[14]);
        column("healPowerPercent", self.stats[15]);
        column("flatGuard1", self.stats[16]);
        column("guardPercent1", self.stats[18]);
        column("flatGuard2", self.stats[17]);
        column("guardPercent2", self.stats[19]);
        column("more", self.shortStats);
        column("skill", self.skillName);
        column("skillLevel", self.skillNumber);
        column("text", self.text);
    }
    bool operator==(const SItemData&) const = default;

private:
    static constexpr SColumnWord FlagWords[] = {
        {"skillNotHeld", SkillNotHeld}, {"heroine1", 0x40}, {"heroine2", 0x80}, {"heroine3", 2}, {"heroine4", 0x100}};
    static constexpr SColumnWord RuleWords[] = {{"onlyOne", ItemDefineFlag::OnlyOne},
                                                {"keyItem", ItemDefineFlag::KeyItem},
                                                {"map", ItemDefineFlag::Map},
                                                {"return", ItemDefineFlag::Return}};
};
