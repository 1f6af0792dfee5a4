#pragma once

#include <string>
#include <string_view>

/// What scripts write into texts for the player: \n for a new line, \q for a double quote, \\ for a backslash. Anything
/// else behind a backslash goes with it.
std::u16string AdvScriptUnescape(std::u16string_view text);
