// Moves, zooms and turns the whole screen along a pattern, and makes the pad rumble.
#pragma once

#include <cstdint>

#include "EffectTask.h"
#include "files/File.h"

/// All amounts are fixed-point, with 16 fractional bits. Once the vibration may end, each falls by its decay a second.
struct SVibrateParam {
    static constexpr std::int32_t Endless = -1;

    std::int32_t amplitudeX = 0;  ///< Pixels.
    std::int32_t decayY = 0;
    std::int32_t amplitudeY = 0;
    std::int32_t decayX = 0;
    std::int32_t zoomX = 0;  ///< Added to the scale at the peak of a step.
    std::int32_t zoomXDecay = 0;
    std::int32_t zoomY = 0;
    std::int32_t zoomYDecay = 0;
    std::int32_t rotation = 0;  ///< Radians at the peak of a step.
    std::int32_t rotationDecay = 0;
    std::int32_t speed = 0;     ///< Steps of the pattern in a second.
    std::uint32_t sustain = 0;  ///< Milliseconds before it may decay; 0 for ever.
    std::int32_t cycles = 0;    ///< Steps before it may decay, or Endless.

    bool operator==(const SVibrateParam&) const = default;
    static void ForEachField(auto& param, auto function) {
        function(param.amplitudeX);
        function(param.decayY);
        function(param.amplitudeY);
        function(param.decayX);
        function(param.zoomX);
        function(param.zoomXDecay);
        function(param.zoomY);
        function(param.zoomYDecay);
        function(param.rotation);
        function(param.rotationDecay);
        function(param.speed);
        function(param.sustain);
        function(param.cycles);
    }
};

/// Where it honours the setting, nothing is seen while the player has switched screen effects off.
HRESULT VibrateStart(const SEffectPlace& place, const SVibrateParam& param, bool honoursSetting = false);
/// Lets it decay from the next step of the pattern on.
HRESULT VibrateStop(CTaskInfo* task);
HRESULT VibrateSave(File& file, const SVibrateParam& param);
HRESULT VibrateLoad(File& file, SVibrateParam& param);
