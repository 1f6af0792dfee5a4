// Lines that shoot in from all sides towards a point, on request over a blur of the screen around it.
#pragma once

#include <cstdint>
#include <optional>

#include "EffectTask.h"
#include "base/Color.h"
#include "base/Geometry.h"
#include "files/File.h"

struct SFocusLineParam {
    static constexpr std::uint32_t Blur = 1;     ///< The screen blurs under the lines.
    static constexpr std::uint32_t Flicker = 2;  ///< The blur flickers.

    std::uint32_t flags = 0;
    POINT centre;
    std::uint32_t spawnInterval = 0;  ///< Milliseconds between two bursts of lines, 1 to 1000.
    std::uint32_t linesPerSpawn = 0;  ///< 1 to 100.
    std::uint32_t lifetime = 0;       ///< Milliseconds, 1 to 1000.
    float lengthMin = 0;              ///< Parts of the way to the centre.
    float lengthMax = 0;
    std::int32_t widthMin = 0;  ///< Pixels.
    std::int32_t widthMax = 0;
    std::uint8_t alpha = 0;
    COLORREF color;
    std::uint8_t blurStrength = 0;

    bool operator==(const SFocusLineParam&) const = default;
    static void ForEachField(auto& param, auto function) {
        function(param.flags);
        function(param.centre.x);
        function(param.centre.y);
        function(param.spawnInterval);
        function(param.linesPerSpawn);
        function(param.lifetime);
        function(param.lengthMin);
        function(param.lengthMax);
        function(param.widthMin);
        function(param.widthMax);
        function(param.alpha);
        function(param.color);
        function(param.blurStrength);
    }
};

/// One of twelve looks, from few short lines to many long ones. Without a centre it is that of the screen. Only a blur
/// flickers.
HRESULT FocusLineSetPreset(SFocusLineParam& param, std::uint32_t preset, const std::optional<POINT>& centre,
                           COLORREF color, bool blur, bool flicker);
/// No more lines come after so many milliseconds, or with 0 not before FocusLineStop; it ends with the last one. Where
/// it honours the setting, nothing is seen while the player has switched screen effects off.
HRESULT FocusLineStart(const SEffectPlace& place, std::uint32_t duration, const SFocusLineParam& param,
                       bool honoursSetting = false);
HRESULT FocusLineStop(CTaskInfo* task);
HRESULT FocusLineSave(File& file, const SFocusLineParam& param);
HRESULT FocusLineLoad(File& file, SFocusLineParam& param);
