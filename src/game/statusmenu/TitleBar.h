// The title bars of the status menu's pages. The batch must have the common sheet as its texture.
#pragma once

#include "directgraphics/GsSprite.h"

/// The line below a title.
void DrawTitleLine(CGsSprite& sprites, POINT at, std::int32_t width, std::uint16_t alpha = 255);
/// The light behind it.
void DrawTitleGlow(CGsSprite& sprites, POINT at, std::int32_t width, std::uint16_t alpha = 127);
