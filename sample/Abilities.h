// What follows from the texts about abilities: the lines of their trees, and what has to be painted.
#pragma once

#include <array>
#include <filesystem>
#include <span>
#include <string>
#include <vector>

#include "skillinfo/AbilityTrees.h"

/// Lines are put together from pieces, each from its middle to some of its sides.
namespace LineSide {
inline constexpr std::uint8_t Left = 1, Right = 2, Up = 4, Down = 8;
}  // namespace LineSide
inline constexpr std::array<std::uint8_t, 11> LinePieceSides{
    LineSide::Left | LineSide::Right,
    LineSide::Up | LineSide::Down,
    LineSide::Left | LineSide::Down,
    LineSide::Up | LineSide::Right,
    LineSide::Left | LineSide::Up,
    LineSide::Down | LineSide::Right,
    LineSide::Up | LineSide::Down | LineSide::Right,
    LineSide::Up | LineSide::Down | LineSide::Left,
    LineSide::Left | LineSide::Right | LineSide::Down,
    LineSide::Left | LineSide::Right | LineSide::Up,
    LineSide::Left | LineSide::Right | LineSide::Up | LineSide::Down};

/// From each ability to those that need it. They lie to its right, in its row or further down.
std::vector<StatusMenu::SAbilityTreeLineElement> ConnectAbilities(std::span<const SAbilityTreeDataElement> tree);

struct SampleAbility {
    std::u16string picture;  ///< The name of its icon.
    std::u16string name;
    std::int32_t effect = 0;  ///< What its levels make stronger: SAbilityLevel::bonusKind.
};
/// Of all trees in a text of tables.
std::vector<SampleAbility> ListAbilities(const std::filesystem::path& text);
