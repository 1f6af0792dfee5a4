#include "sound/Resampler.h"

#include <cmath>
#include <numbers>

std::shared_ptr<const ResampleKernel> MakeResampleKernel(std::uint32_t rate, std::uint32_t outputRate) {
    constexpr double Half = ResampleKernel::Taps / 2.0;
    constexpr double Pi = std::numbers::pi;
    const double cutoff = rate > outputRate ? static_cast<double>(outputRate) / rate : 1.0;
    const auto weight = [&](double distance) {
        if (std::abs(distance) >= Half) {
            return 0.0;
        }
        const double x = Pi * cutoff * distance;
        const double sinc = x == 0 ? 1.0 : std::sin(x) / x;
        const double window = 0.42 + 0.5 * std::cos(Pi * distance / Half) + 0.08 * std::cos(2 * Pi * distance / Half);
        return cutoff * sinc * window;
    };
    auto kernel = std::make_shared<ResampleKernel>();
    for (std::size_t phase = 0; phase < ResampleKernel::Phases; ++phase) {
        std::array<double, ResampleKernel::Taps> row;
        double sum = 0;
        for (std::size_t tap = 0; tap < row.size(); ++tap) {
            const double centre = Half - 1 + static_cast<double>(phase) / ResampleKernel::Phases;
            row[tap] = weight(static_cast<double>(tap) - centre);
            sum += row[tap];
        }
        for (std::size_t tap = 0; tap < row.size(); ++tap) {
            kernel->weights[phase][tap] = static_cast<float>(row[tap] / sum);
        }
    }
    return kernel;
}
