// What the enchantments of an item or a skill add up to.
#pragma once

#include <array>
#include <cstdint>

/// Some values are added, others multiply in thousandths: each starts where it changes nothing. CItemInfo::ApplyEnchant
/// and SkillInfoCalc.cpp show what the places of the arrays stand for.
struct SEnchantEffect {
    static constexpr std::int16_t Factor = 1000;

    // Of items.
    std::array<std::int32_t, 12> itemMods{0, Factor, 0, 0, Factor, Factor, 0, 0, Factor, Factor, 0, Factor};
    std::array<std::int16_t, 3> shortMods{0, Factor, 0};  ///< Of skills too.

    // Of skills: on the opponent, and on the own side.
    std::array<std::int32_t, 9> opponentMods{0, 0, Factor, Factor, 0, 0, Factor, Factor, 0};
    std::array<std::int16_t, 10> opponentShortMods{};
    std::array<std::int32_t, 9> ownMods{0, 0, Factor, Factor, 0, 0, Factor, Factor, 0};
    std::array<std::int16_t, 10> ownShortMods{};

    // Of both.
    std::array<std::int32_t, 14> sharedMods{0,      0, Factor, Factor, 0, 0,      Factor,
                                            Factor, 0, Factor, 0,      0, Factor, Factor};
    std::array<std::int16_t, 10> sharedShortMods{};
    std::array<std::int16_t, 4> rateMods{Factor, Factor, Factor, Factor};

    bool operator==(const SEnchantEffect&) const = default;
};

/// Where an effect keeps what is added to a value, and the factor for it.
struct SEnchantPlaces {
    std::uint8_t add, factor;
};
/// In `itemMods`, for the HP and the five status values of items.
inline constexpr SEnchantPlaces ItemEnchantPlaces[] = {{0, 1}, {2, 4}, {3, 5}, {6, 8}, {7, 9}, {10, 11}};
