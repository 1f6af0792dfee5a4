// The characters that a game defines itself, in fonts among its data.
#pragma once

#include <cstdint>
#include <optional>

#include "files/File.h"

class CEudcDatabase;
extern CEudcDatabase TheEudcDatabase;

/// Reads "eudd.dtax" or "eudd.bin" in the data folder, one of which must be there. Adds to what was loaded before.
HRESULT EudcLoad(const Path& dataFolder);
void EudcRelease();

struct SEudcPlace {
    std::uint32_t face;  ///< For the font table.
    std::uint32_t code;
};
/// Where the character is that a placeholder stands for.
std::optional<SEudcPlace> EudcLookup(char16_t placeholder);
