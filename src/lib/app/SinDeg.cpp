#include "app/SinDeg.h"

#include <array>
#include <cmath>
#include <numbers>

double SinDeg(int degrees) {
    static const auto table = [] {
        std::array<double, 91> sines{};
        for (std::size_t i = 0; i < sines.size(); ++i) {
            sines[i] = std::sin(static_cast<double>(i) * std::numbers::pi / 180);
        }
        return sines;
    }();
    const int angle = (degrees % 360 + 360) % 360;
    const int half = angle % 180;
    const double sine = table[static_cast<std::size_t>(half <= 90 ? half : 180 - half)];
    return angle < 180 ? sine : -sine;
}
