#pragma once

#include <string>

/// A frame of 1,000 textured quads in ten batches: CPU time of the calls that draw it against the same draws in bare
/// OpenGL, and what a steady frame allocates.
std::string MeasureQuads();
/// The same frame through the sprite batches that every screen draws with.
std::string MeasureSpriteQuads();
