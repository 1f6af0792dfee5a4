// A picture on the dungeon's screen, as the cockpit, the panel of floors and the defeat are made of.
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
    /// The whole picture, whatever its size. What isn't there yet stays without a size.
    void ShowWhole(const CVGSSVTexture& picture);
    /// Inside a CScene. Nothing, and no failure, while the picture isn't there.
    HRESULT Draw() const;
};

/// Up to the first that fails.
HRESULT DrawObjects(std::span<const SCockpitObject> objects);
void ShowObjects(std::span<SCockpitObject> objects, bool visible);
