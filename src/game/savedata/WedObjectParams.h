// What the story's 3D background looks like, as saves hold it.
#pragma once

#include <array>
#include <cstdint>

#include "base/Color.h"
#include "direct3d/Direct3DTypes.h"
#include "files/File.h"

struct SWedObjectParams {
    using Range = std::array<float, 2>;  ///< Near and far.

    COLORREF bgColor;
    D3DVECTOR camPosition, camLookAt;
    float camFov = 0;
    Range camRange{};
    COLORREF fogColor;
    Range fogRange{};
    float bloomBlur = 0, bloomPower = 0, bloomShade = 0;
    COLORREF fadeColor;  ///< Over the screen.
    std::uint8_t fadeAlpha = 0;

    bool operator==(const SWedObjectParams&) const = default;
    static void ForEachField(auto& params, auto function) {
        function(params.bgColor);
        function(params.camPosition);
        function(params.camLookAt);
        function(params.camFov);
        function(params.camRange);
        function(params.fogColor);
        function(params.fogRange);
        function(params.bloomBlur);
        function(params.bloomPower);
        function(params.bloomShade);
        function(params.fadeColor);
        function(params.fadeAlpha);
    }
};

HRESULT AdvWedObjectWriteRecord(File& file, const SWedObjectParams& params);
HRESULT AdvWedObjectReadRecord(File& file, SWedObjectParams& params);
