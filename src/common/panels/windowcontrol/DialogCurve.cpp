#include "windowcontrol/DialogCurve.h"

#include <cmath>

namespace {

constexpr std::int32_t Opaque = 255;

std::int32_t AlphaAt(std::uint32_t step, std::uint32_t steps) {
    return static_cast<std::int32_t>(step * Opaque / steps);
}

float HeightAt(float share) {
    constexpr float Smallest = 0.7f;
    constexpr float Growth = 0.3f;
    return Smallest + Growth * std::sqrt(share);
}

}  // namespace

SDialogCurve DialogOpenCurve(std::uint32_t step, std::uint32_t steps) {
    const float share = static_cast<float>(step) / static_cast<float>(steps);
    return {.scaleY = HeightAt(share), .alpha = AlphaAt(step, steps)};
}

SDialogCurve DialogCloseCurve(std::uint32_t step, std::uint32_t steps) {
    const float share = static_cast<float>(step) / static_cast<float>(steps);
    return {.scaleY = HeightAt(1 - share), .alpha = Opaque - AlphaAt(step, steps)};
}
