#pragma once

#include <string>

/// A 3D scene of 20,000 triangles in 100 subsets: CPU time of drawing it against the same draws in bare OpenGL, and
/// what a steady frame allocates.
std::string MeasureScene();
