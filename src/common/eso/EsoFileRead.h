// Reads animation files, with names in code page 932 ("ESO") or in UTF-16 ("ES3"). What the end of the file cuts off is
// left out; all before it is there.
#pragma once

#include <cstddef>
#include <span>
#include <string_view>

#include "EsoFile.h"
#include "EsoNameChange.h"

enum class EsoFileCode : std::int32_t {
    Ok = 0,
    ReadFailed = -2,  ///< Also when the third number behind the magic is 0.
    WrongMagic = -3,
    TooShort = -5,
    NoSuchLayer = -10,
};

/// Of two layers with the name that is asked for the later one is played.
[[nodiscard]] EsoFileCode EsoFileRead(std::span<const std::byte> bytes, std::u16string_view layer,
                                      const SEsoNameChange& change, SEsoFileData& data);
