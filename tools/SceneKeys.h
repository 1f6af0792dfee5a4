// Keys of animations in a scene's source.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "SceneWords.h"
#include "VGSKeyTrack.h"

/// The names of the commands, in the order of their numbers.
extern const std::span<const std::string_view> MaterialCommands;
extern const std::span<const std::string_view> ObjectCommands;

/// The command, its seconds, how it goes ("every" milliseconds, "accelerating", "decelerating", "down"), its numbers.
SVGSKey ReadSceneKey(std::span<const std::string_view> commands, const std::string& command, SceneWords& words);
