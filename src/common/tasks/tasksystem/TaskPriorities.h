// In which order tasks move and are drawn. Siblings with a smaller move priority move first; what has a larger draw
// priority is drawn later, above the others.
#pragma once

#include <cstdint>

namespace MovePriority {
inline constexpr std::uint32_t Screen = 10;    ///< What most screens, effects and figures use.
inline constexpr std::uint32_t Scripts = 100;  ///< After all that they moved in the frame before.
}  // namespace MovePriority

namespace DrawPriority {
inline constexpr std::uint32_t Back = 0;
inline constexpr std::uint32_t WaitScreen = 0xFE00C350;  ///< Above everything but the question before quitting.
inline constexpr std::uint32_t ScriptDialog = 0xFE00C738;
inline constexpr std::uint32_t QuitDarkness = 0xFFFFFFFE;
inline constexpr std::uint32_t QuitQuestion = 0xFFFFFFFF;
}  // namespace DrawPriority
