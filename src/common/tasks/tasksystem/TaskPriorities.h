// In which order tasks move and are drawn. Siblings with a smaller move priority move first; what has a larger draw
// priority is drawn later, above the others.
#pragma once

#include <cstdint>

namespace MovePriority {
inline constexpr std::uint32_t Screen = 10;  ///< What most screens, effects and figures use.
inline constexpr std::uint32_t Choices = 15;
inline constexpr std::uint32_t WaitIcon = 20;
inline constexpr std::uint32_t Scripts = 100;               ///< After the screens and effects that they have started.
inline constexpr std::uint32_t SystemButtons = 0xFFFFFFFF;  ///< After everybody who asks which one was pressed.
}  // namespace MovePriority

namespace DrawPriority {
inline constexpr std::uint32_t Back = 0;
inline constexpr std::uint32_t MessageWindow = 0x6002738;
inline constexpr std::uint32_t SystemButtons = 0x6002774;
inline constexpr std::uint32_t WaitIcon = 0x60027D8;
inline constexpr std::uint32_t Choices = 0xFE000005;
inline constexpr std::uint32_t WaitScreen = 0xFE00C350;  ///< Above the whole stage and its panels.
inline constexpr std::uint32_t ScriptDialog = 0xFE00C738;
inline constexpr std::uint32_t QuitDarkness = 0xFFFFFFFE;
inline constexpr std::uint32_t QuitQuestion = 0xFFFFFFFF;
}  // namespace DrawPriority
