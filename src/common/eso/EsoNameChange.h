// One animation serves several actors: the names of its pictures and sounds change when it is loaded.
#pragma once

#include <string>
#include <string_view>

/// Words in the names of pictures and sounds that become others: either one text each, or as many words with spaces
/// between them.
struct SEsoNameChange {
    std::u16string from, to;
};
std::u16string EsoChangeName(std::u16string_view name, const SEsoNameChange& change);
