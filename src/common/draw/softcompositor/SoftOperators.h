// How the software compositor combines a source with a base, for images whose transparency lies in a plane of its own.
// Integer results are exact: pictures made with them must come out the same everywhere.
#pragma once

#include <array>
#include <cstdint>

#include "softcompositor/SoftBlendMode.h"

/// Plain: 24- and 32-bit pixels keep their fourth byte. AllBytes: Normal, Add and SignedAdd blend it like a colour. The
/// two also compute Normal over a base with alpha, and SignedAdd, differently.
enum class GsSoftPixelSet { Plain, AllBytes };

/// The channels of 16-bit pixels, which are computed where they stand in the pixel.
struct SSoftChannels {
    std::array<std::uint32_t, 3> masks{};
    std::array<int, 3> shifts{};  ///< By how many bits a product of two channels is too wide.

    SSoftChannels() = default;
    explicit SSoftChannels(const std::array<std::uint32_t, 3>& channelMasks);
};

/// A row of neighbouring pixels. Alpha planes may be missing.
struct SSoftRun {
    std::int32_t count = 0;
    std::int32_t pixelSize = 0;
    std::int32_t sourceStep = 0;  ///< Bytes to the next source pixel; 0 repeats one colour.
    const std::uint8_t* source = nullptr;
    const std::uint8_t* sourceAlpha = nullptr;
    const std::uint8_t* base = nullptr;
    const std::uint8_t* baseAlpha = nullptr;
    std::uint8_t* output = nullptr;
    std::uint8_t* outputAlpha = nullptr;
    std::int32_t opacity = 256;  ///< 256 is opaque.
    SSoftChannels channels;
};

using GsSoftOperator = void (*)(const SSoftRun& run);

/// True for Normal and for the modes without an operator of their own. Those run the plain set's Normal in either set.
bool GsRunsNormal(GsSoftBlendMode mode);
/// Null for pixels of fewer than 2 bytes.
GsSoftOperator GsFindSoftOperator(GsSoftBlendMode mode, std::int32_t bytesPerPixel, GsSoftPixelSet set);
