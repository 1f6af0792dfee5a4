// One animation serves several actors: the names of its pictures and sounds change when it is loaded.
#pragma once

#include <string>
#include <string_view>

/// Each word of `from`, wherever it occurs in the name of a picture or sound, becomes the word in the same place of
/// `to`. Spaces separate the words.
struct SEsoNameChange {
    std::u16string from, to;
};
std::u16string EsoChangeName(std::u16string_view name, const SEsoNameChange& change);
