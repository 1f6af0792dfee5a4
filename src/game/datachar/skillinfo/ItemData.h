// The items that a party can own.
#pragma once

#include <array>
#include <cstdint>

#include "app/Columns.h"
#include "charinfo/CharGrowth.h"

class CSkillInfo;

namespace ItemKind {
inline constexpr std::int32_t ForOne = 0, ForAll = 1, ForSkill = 2;  ///< Whom it helps.
inline constexpr std::int32_t FirstEquipment = 4;                    ///< 4 to 6 are worn. Such pieces never stack.
inline constexpr std::int32_t LastEquipment = 6;
inline constexpr std::int32_t Material = 7;
inline constexpr std::int32_t Skill = 8;  ///< Stands for a random skill.
}  // namespace ItemKind

namespace ItemDefineFlag {
inline constexpr std::int32_t OnlyOne = 2;    ///< Enemies drop no second one, and no quantity is asked.
inline constexpr std::int32_t KeyItem = 4;    ///< It takes no room.
inline constexpr std::int32_t Map = 0x20;     ///< The dungeon's map shows what things are.
inline constexpr std::int32_t Return = 0x40;  ///< It leads out of the dungeon.
}  // namespace ItemDefineFlag

/// `usableIn`, and from where the status menu was opened.
namespace UsePlace {
inline constexpr std::uint32_t Battle = 1, Dungeon = 2;
inline constexpr std::uint32_t Story = 4;  ///< With its field maps and shops.
}  // namespace UsePlace

struct SItemData {
    static constexpr std::int32_t SkillNotHeld = 1;  ///< In `itemFlags`: it doesn't stand for its skill.

    std::int16_t id = 0;
    TFixedText<64> name{};          ///< The key.
    std::int32_t unjudgeIndex = 0;  ///< Its row in the table of unidentified names; 0 or less has none.
    std::int16_t paramA = 0;
    std::int32_t price = 0;
    std::int16_t bagStackLimit = 0;  ///< Units in one stack of the bag. With 1 or less stacks stay apart.
    std::int32_t usableIn = 0;       ///< UsePlace.
    std::int32_t rules = 0;          ///< ItemDefineFlag.
    std::int32_t itemFlags = 0;      ///< 1 SkillNotHeld; 2, 0x40, 0x80 and 0x100 who can wear it.
    std::int32_t kind = 0;
    // For kinds 0 to 2: what it gives once.
    std::int32_t hp = 0;
    std::int16_t hpPercent = 0, chargePercent = 0, abilityPoints = 0;
    std::int16_t luck = 0, luckSteps = 0;                ///< In the dungeon.
    SCharGrowth worn{};                                  ///< What it gives to whoever wears it. `hp` counts there, too.
    std::array<std::int16_t, 3> chargesPercentByKind{};  ///< Active, guard, back row. Nothing reads it.
    TFixedText<32> skillName = u"none";                  ///< The unique skill that it carries.
    std::int16_t skillLevel = 0;                         ///< 0 carries none.
    CSkillInfo* skill = nullptr;                         ///< Not in the tables.
    std::array<std::int32_t, 5> enchantSlots{};          ///< Not in the tables.
    TFixedText<128> text{};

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
        column("hp", self.hp);
        column("hpPercent", self.hpPercent);
        column("chargePercent", self.chargePercent);
        column("abilityPoints", self.abilityPoints);
        column("luck", self.luck);
        column("luckSteps", self.luckSteps);
        SCharGrowth::ValueColumns(self.worn, column);
        column("executeResistance", self.worn.executeResistance);
        column("guardRates", self.worn.guardRates);
        column("duration", self.worn.duration);
        column("shareChangesPercent", self.worn.shareChangesPercent);
        column("headCountChange", self.worn.headCountChange);
        column("approvalChange", self.worn.approvalChange);
        column("chargesPercentByKind", self.chargesPercentByKind);
        column("chargesPercent", self.worn.chargesPercent);
        column("skill", self.skillName);
        column("skillLevel", self.skillLevel);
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
