// What the player reads about the enchantments of items and skills.
#pragma once

#include <array>
#include <string>

class CItemInfo;
class CSkillInfo;

/// One line for each place; empty where there is nothing to tell.
using EnchantLines = std::array<std::u16string, 5>;

EnchantLines GetEnchantLines(const CSkillInfo& skill);
/// An item that stands for a skill has the skill's.
EnchantLines GetEnchantLines(const CItemInfo& item);
