// The pieces of Log.wag, for the backlog and for whoever paints them.
#pragma once

#include "base/Geometry.h"

namespace BackLogArt {

inline constexpr RECT Frame{0, 0, 800, 600};
inline constexpr RECT Separator{1, 603, 769, 605};

inline constexpr std::int32_t VoiceSize = 32;
inline constexpr POINT Voice{836, 214}, VoiceOff{836, 247},
    VoicePlaying{836, 280};  ///< Playing: four below each other.
inline constexpr std::int32_t VoiceFrames = 4;

inline constexpr SIZE ReturnSize{22, 53};
inline constexpr POINT Return{837, 49}, ReturnPressed{837, 105}, ReturnGlow{837, 160};

inline constexpr SIZE BarPiece{20, 10};
inline constexpr POINT Arrow{837, 1}, ArrowLit{837, 13}, Thumb{837, 25}, ThumbLit{837, 37};

}  // namespace BackLogArt
