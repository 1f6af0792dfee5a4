// Characters of the game, those of the party and enemies alike.
#pragma once

#include <array>
#include <cstdint>

#include "app/Columns.h"

namespace CharDefineFlag {
inline constexpr std::int32_t SpeaksFirst = 2;  ///< As an enemy it has the first word in a battle.
/// With `rframeMode` the partner fights for those who have this flag, and takes over their level.
inline constexpr std::int32_t HasPartner = 8;
/// Each keeps off all damage but `execute` of SSkillAction, except while a skill lifts it (SkillState).
inline constexpr std::int32_t Protection1 = 0x40, Protection2 = 0x80, Protection3 = 0x100;
inline constexpr std::int32_t HidesHp = 0x200;
}  // namespace CharDefineFlag

struct SCharDefineData {
    static constexpr std::int32_t Heroines = 4;  ///< A `charIndex` below it is one of them.

    std::int32_t number = 0;
    std::int32_t charIndex = Heroines;  ///< Whose skills it can have.
    TFixedText<64> name{};
    TFixedText<24> name2{};
    TFixedText<16> key{};
    std::int32_t statusValue = 0;
    TFixedText<16> pictureName{};  ///< In the status menu.
    TFixedText<21> weaponLvSetName{};
    TFixedText<21> weaponAbSetName{};
    std::int32_t imageIndex = 0;  ///< Of its images in battles and in the status menu.
    std::int32_t uiIndex = 0;     ///< Its place in the tables of battles, status menu and shop.
    std::array<TFixedText<16>, 2> cutInNames{u"-", u"-"};
    std::int32_t defineValue = 0;  ///< Which variants of its animations are shown, one bit for each.
    TFixedText<64> growthName{};
    TFixedText<64> scriptLabel{};               ///< The script of battles that moves it and speaks for it.
    std::array<TFixedText<8>, 2> extraNames{};  ///< See CharDataGetInfoString1.
    std::int32_t defineFlags = 0;               ///< CharDefineFlag

    static void Columns(auto& self, auto&& column) {
        column("number", self.number);
        column("charIndex", self.charIndex);
        column("name", self.name);
        column("name2", self.name2);
        column("key", self.key);
        column("statusValue", self.statusValue);
        column("picture", self.pictureName);
        column("weaponsByLevel", self.weaponLvSetName);
        column("weaponsByAbility", self.weaponAbSetName);
        column("imageIndex", self.imageIndex);
        column("uiIndex", self.uiIndex);
        column("cutIn1", self.cutInNames[0]);
        column("cutIn2", self.cutInNames[1]);
        column("defineValue", self.defineValue);
        column("growth", self.growthName);
        column("script", self.scriptLabel);
        column("extraName1", self.extraNames[0]);
        column("extraName2", self.extraNames[1]);
        column("flags", self.defineFlags);
    }
    bool operator==(const SCharDefineData&) const = default;
};
