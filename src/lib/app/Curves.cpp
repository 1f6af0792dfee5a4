#include "app/Curves.h"

#include <cmath>
#include <numbers>

float SplineInterpolate(const SSplineSegment& s, float t) {
    const float t2 = t * t;
    const float t3 = t2 * t;
    const float toEnd = 3 * t2 - 2 * t3;
    const float slopeAtStart = s.length / (s.length + s.lengthBefore) * ((s.p1 - s.p0) + (s.p2 - s.p1));
    const float slopeAtEnd = s.length / (s.length + s.lengthAfter) * ((s.p2 - s.p1) + (s.p3 - s.p2));
    return (1 - toEnd) * s.p1 + toEnd * s.p2 + (t3 - 2 * t2 + t) * slopeAtStart + (t3 - t2) * slopeAtEnd;
}

double CosineWave(double x) {
    return 0.5 + 0.5 * std::cos(2 * std::numbers::pi * x);
}

float SineEaseInOut(float t) {
    return 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * t);
}
