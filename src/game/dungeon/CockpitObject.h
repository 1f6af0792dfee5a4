// A picture on the dungeon's screen. The cockpit, the panel for choosing a floor and the screen of a defeat consist of
// such pictures.
#pragma once

#include <span>

#include "directgraphics/BlendFunc.h"
#include "directgraphics/SpriteVertex.h"

class CVGSSVTexture;

struct SCockpitObject {
    POINT position{};
    RECT source{};
    SGsTransform transform{};
    D3DTEXTUREADDRESS address = D3DTADDRESS_CLAMP;
    COLORREF color = White;
    std::uint16_t alpha = 255;
    GsBlendIndex blend = GsBlendNormal;
    const CVGSSVTexture* texture = nullptr;
    bool isVisible = false;

    /// 0 to 1.
    void SetAlpha(float share) { alpha = static_cast<std::uint16_t>(share * 255); }
    /// Shows the whole picture, whatever its size. It must be loaded already: otherwise nothing is ever seen.
    void ShowWhole(const CVGSSVTexture& picture);
    /// Inside a CScene. Nothing, and no failure, while the picture isn't there.
    HRESULT Draw() const;
};

/// Up to the first that fails.
HRESULT DrawObjects(std::span<const SCockpitObject> objects);
void ShowObjects(std::span<SCockpitObject> objects, bool visible);
