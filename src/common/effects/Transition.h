// Transitions: the screen as it is stays over the new scene and makes way for it.
//
// Start one, and change the scene in the next frame: what the present frame still shows is the old screen. A transition
// ends by itself and leaves its slot empty.
#pragma once

#include <cstdint>

#include "tasksystem/TaskInfo.h"

/// The slot has a transition that isn't over yet.
inline constexpr HRESULT E_TRANSITION_RUNNING = MakeResult(0x80040200);

struct STransition {
    TaskSlot& slot;
    CTaskInfo* parent;
    std::uint32_t drawPriority;  ///< Only what is drawn before it takes part.
    std::uint32_t duration;      ///< Milliseconds, at most 30000.
};

HRESULT TransCrossFadeStart(const STransition& transition);
/// The new scene is added to the old one, which then darkens.
HRESULT TransDissolveStart(const STransition& transition);
HRESULT TransMosaicStart(const STransition& transition);

/// Turns about the vertical axis (0, 2) or the horizontal one (1, 3): the new scene comes in (0, 1), or the old one
/// goes away (2, 3). Others count as 0.
HRESULT TransRollFlipStart(const STransition& transition, std::uint32_t mode);

inline constexpr std::uint32_t TransWholeScreen = 0xFFFFFFFF;
/// Old and new scene move up, right, down or left, by so many pixels.
HRESULT TransScrollStart(const STransition& transition, std::uint32_t direction,
                         std::uint32_t distance = TransWholeScreen);

// Eight directions, from 0 for up clockwise.
/// The new scene comes from there.
HRESULT TransSlideInStart(const STransition& transition, std::uint32_t direction);
/// The old one goes there.
HRESULT TransSlideOutStart(const STransition& transition, std::uint32_t direction);

/// A front crosses the screen, from the left at angle 0, then turning clockwise. Radians and pixels.
HRESULT TransWipeStart(const STransition& transition, float angle, std::uint32_t edgeWidth);

enum TransZoomMode : std::uint32_t {
    TransZoomNewShrinks = 0,
    TransZoomOldGrows = 1,
    TransZoomThrough = 2,  ///< The old scene grows, then the new one shrinks.
    TransZoomBoth = 3,
    // How fast, for all modes but TransZoomThrough.
    TransZoomLate = 0x1000,
    TransZoomEarly = 0x2000,
};
/// A mode and a speed. The amount is added to the scale, from -50 to 50.
HRESULT TransZoomStart(const STransition& transition, std::uint32_t mode, float amount);
