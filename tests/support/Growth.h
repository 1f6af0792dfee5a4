// Growth tables for tests that only need levels with some HP.
#pragma once

#include <initializer_list>

#include "charinfo/CharTables.h"

/// One level for each of these maximal HP, from level 1 on.
inline CCharGrowthTable MakeGrowth(std::initializer_list<std::int32_t> mostHp) {
    CCharGrowthTable table;
    for (const std::int32_t hp : mostHp) {
        SCharGrowth& row = table.emplace_back();
        row.level = static_cast<std::int16_t>(table.size());
        row.maxHp = hp;
    }
    return table;
}
