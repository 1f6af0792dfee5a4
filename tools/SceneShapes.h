// Simple shapes for 3D scenes.
#pragma once

#include <vector>

#include "VGSMesh.h"

struct SceneShape {
    std::vector<SVGSVertex> vertices;
    std::vector<SVGSSubset::Triangle> triangles;  ///< Clockwise as seen from outside.
};

/// Where a shape lies in its mesh. The first texture is repeated, the second one covers each side once.
struct ScenePlace {
    D3DVECTOR at;                   ///< The shape's middle.
    D3DVECTOR size{100, 100, 100};  ///< Across, up and into the distance.
    float tilesAcross = 1, tilesUp = 1;
    D3DCOLOR color = D3DCOLOR::From(White, 255);
};

/// Lies flat and is seen from above.
SceneShape MakePlane(const ScenePlace& place);
/// Stands upright and is seen from the front.
SceneShape MakeWall(const ScenePlace& place);
SceneShape MakeBox(const ScenePlace& place);
/// Stands upright.
SceneShape MakeCylinder(const ScenePlace& place, int sides);
/// Rows of equal length, the farthest first. A height of 1 reaches the top of the size.
SceneShape MakeHeights(const ScenePlace& place, const std::vector<std::vector<float>>& rows);
