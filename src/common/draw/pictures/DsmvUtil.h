// Movies in the game's picture.
#pragma once

#include "movie/MoviePlayer.h"

/// Draws the movie's current picture with its top left corner at (x, y). Inside a scene.
HRESULT DsmvDrawFrame(MoviePlayer& movie, std::int32_t x, std::int32_t y);
