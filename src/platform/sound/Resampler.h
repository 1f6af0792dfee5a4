// Sounds of another rate than the output's.
#pragma once

#include <array>
#include <cstdint>
#include <memory>

/// Windowed-sinc weights for the samples from the cursor on, for 256 places between two samples.
struct ResampleKernel {
    static constexpr std::size_t Taps = 16;
    static constexpr std::size_t Phases = 256;
    std::array<std::array<float, Taps>, Phases> weights;
};

/// The kernel that cuts off the frequencies which the lower of the two rates can't carry.
std::shared_ptr<const ResampleKernel> MakeResampleKernel(std::uint32_t rate, std::uint32_t outputRate);
