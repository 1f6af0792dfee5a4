// Softens the whole screen, by copies of it that are shifted to all sides.
#pragma once

#include <cstdint>

#include "EffectTask.h"
#include "directgraphics/GsSprite.h"
#include "files/File.h"

class CSmooth {
public:
    static constexpr std::uint32_t MaxSteps = 10;

    /// Copies on each side, from 1 to MaxSteps. May be called again.
    HRESULT Init(std::uint32_t steps);
    /// Inside a scene. The offset is the distance between two copies in pixels; a strength above 255 counts as 255.
    /// Draws nothing while the player has switched gradual effects off.
    HRESULT Draw(std::int32_t offset, std::uint32_t strength);

private:
    HRESULT DrawPass(std::int32_t x, std::int32_t y, std::uint32_t strength);

    std::uint32_t m_steps = 0;
    CGsSprite m_copies;
};

struct SSmoothParam {
    std::uint32_t steps = 0;
    std::int32_t offset = 0;
    std::uint32_t strength = 0;

    bool operator==(const SSmoothParam&) const = default;
    static void ForEachField(auto& param, auto function) {
        function(param.steps);
        function(param.offset);
        function(param.strength);
    }
};

/// Runs until the owner of the slot ends it.
HRESULT SmoothStart(const SEffectPlace& place, const SSmoothParam& param);
HRESULT SmoothSave(File& file, const SSmoothParam& param);
HRESULT SmoothLoad(File& file, SSmoothParam& param);
