#pragma once

#include <string>
#include <string_view>

/// What scripts write into texts for the player: \n for a new line, \q for a double quote, \\ for a backslash. Any
/// other character behind a backslash is dropped with it.
std::u16string AdvScriptUnescape(std::u16string_view text);
