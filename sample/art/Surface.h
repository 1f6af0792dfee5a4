// Stone, wood and whatever else walls are made of: a relief lit from its upper left. All patterns tile seamlessly.
#pragma once

#include <functional>

#include "Canvas.h"

/// Smooth "random" heights from 0 to 1, so many hills in each direction of the picture.
float Hills(Spot at, int count, unsigned seed);
/// Hills upon hills.
float Rough(Spot at, int count, unsigned seed);

/// Where a spot lies in a wall of bricks.
struct Brick {
    float inside;     ///< 0 on the joints, 1 on the brick.
    unsigned number;  ///< Each brick has its own.
};
Brick FindBrick(Spot at, int columns, int rows, float joint);
/// From 0 to 1, for a number.
float Chance(unsigned number);

/// Spots are from 0 to 1 across the picture.
struct Surface {
    std::function<float(Spot at)> height;
    std::function<Ink(Spot at, float height)> ink;
    float depth = 1;
};
Picture PaintSurface(int edge, const Surface& surface);
