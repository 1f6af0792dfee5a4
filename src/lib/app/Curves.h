// Interpolation curves of animations and effects.
#pragma once

/// One stretch of a curve through points at uneven distances.
struct SSplineSegment {
    float lengthBefore, length, lengthAfter;
    float p0, p1, p2, p3;  ///< The curve runs from p1 to p2.
};

/// The cubic Hermite curve: p1 at t = 0, p2 at t = 1.
float SplineInterpolate(const SSplineSegment& segment, float t);

/// 1 at whole numbers, 0 halfway between them.
double CosineWave(double x);

/// From 0 to 1, slow at both ends.
float SineEaseInOut(float t);
