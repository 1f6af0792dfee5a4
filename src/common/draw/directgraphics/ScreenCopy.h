// A half-size copy of the screen in a shared texture, drawn back as a soft picture behind menus.
#pragma once

#include <memory>

#include "directgraphics/GsSprite.h"
#include "directgraphics/Texture.h"

/// A render target in the screen's format; lives from the initial task to the end of the main window.
extern std::unique_ptr<CVTexture> TheScreenCopyTexture;
inline constexpr std::uint32_t ScreenCopyEdge = 1024;
HRESULT GsCreateScreenCopyTexture(CGraphics& graphics);

/// Copies what is drawn so far at half size into the texture's corner, and tells the area it fills.
HRESULT GsCaptureBackBufferHalf(const CVTexture& texture, RECT* copied = nullptr);

// An alpha of 200 is opaque here.
/// Draws the part of the copy that shows an area of the screen back onto that area.
void GsDrawBackBufferCopy(CGsSprite& sprite, const CVTexture& texture, const RECT& copied, const SGsRectF& screen,
                          std::uint16_t alpha);
/// Captures and draws at once. S_FALSE: there was nothing to capture.
HRESULT GsDrawBlurredScreen(CGsSprite& sprite, const SGsRectF& screen, std::uint16_t alpha);
