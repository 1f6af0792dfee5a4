// Swings the whole screen to and fro.
#pragma once

#include <cstdint>

#include "EffectTask.h"
#include "files/File.h"

struct SShakeParam {
    std::int32_t amplitudeX = 0;  ///< Pixels.
    std::int32_t amplitudeY = 0;
    std::uint32_t period = 0;  ///< Milliseconds of a whole swing, there and back.
    std::uint32_t swings = 0;  ///< Half swings until the end; with 0 it never comes.
    std::uint32_t wave = 0;    ///< 0 triangle, 1 sine.
    bool decay = false;        ///< The swings die away, if they end.

    bool operator==(const SShakeParam&) const = default;
    static void ForEachField(auto& param, auto function) {
        function(param.amplitudeX);
        function(param.amplitudeY);
        function(param.period);
        function(param.swings);
        function(param.wave);
        function(param.decay);
    }
};

/// Ends by itself, unless it swings for ever. Where it honours the setting, nothing is seen while the player has
/// switched screen effects off.
HRESULT ShakeStart(const SEffectPlace& place, const SShakeParam& param, bool honoursSetting = false);
/// Lets an endless shake die away within so many half swings; with 0 it ends with the half swing that it is in. One
/// that has an end counts them from its start.
HRESULT ShakeSetAmount(CTaskInfo* task, std::uint32_t swings);
HRESULT ShakeSave(File& file, const SShakeParam& param);
HRESULT ShakeLoad(File& file, SShakeParam& param);
