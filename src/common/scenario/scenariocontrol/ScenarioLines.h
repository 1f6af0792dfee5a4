// Where the commands of a compiled script stand in its source. The list lies beside the script: "garden.lines" belongs
// to "garden.bin".
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "scenariocontrol/ScenarioFile.h"

/// The command at the offset, and all that follow up to the next entry, stand in the line.
struct SScenarioLine {
    std::uint32_t offset = 0;
    std::uint32_t line = 0;
};

/// For the script's author: "garden.txt:11", or "garden, 0x00000108" when there is no list.
std::u16string DescribeScenarioPlace(std::u16string_view script, std::uint32_t offset,
                                     std::u16string_view archive = ScenarioArchive);
