// Blits of the software compositor, over rectangles of images in memory with alpha planes of their own. The caller sees
// to it that every pixel and plane byte named lies inside its image.
#pragma once

#include <array>
#include <cstdint>

#include "base/Geometry.h"
#include "softcompositor/SoftOperators.h"

/// `bits` points to the first pixel, or byte of an alpha plane, that takes part; null when there is no such image. The
/// pitch, in bytes, may be negative.
struct SSoftImage {
    std::uint8_t* bits = nullptr;
    std::int32_t pitch = 0;
};

struct GsSoftBlitParam {
    std::int32_t width = 0, height = 0;
    std::int32_t bytesPerPixel = 0;
    SSoftImage src{}, srcAlpha{};
    SSoftImage base{}, baseAlpha{};  ///< What the source is blended over; may be the output.
    SSoftImage dst{}, dstAlpha{};
    std::int32_t opacity = 256;            ///< 0 to 256.
    std::array<std::uint32_t, 3> masks{};  ///< Of 16-bit pixels.
};

/// Source over base into the output.
void GsSoftBlitRows(GsSoftBlendMode mode, const GsSoftBlitParam& param, GsSoftPixelSet set = GsSoftPixelSet::Plain);
/// Pixels, and the alpha plane when both sides have one.
void GsSoftCopyRows(const GsSoftBlitParam& param);

/// Here the images point to their pixel (0, 0). The base has the output's pitch.
struct GsSoftAffineParam {
    std::int32_t bytesPerPixel = 0;
    std::int32_t srcWidth = 0, srcHeight = 0;
    SSoftImage src{}, srcAlpha{};
    const std::uint8_t* base = nullptr;
    SSoftImage dst{};
    std::int32_t opacity = 256;
    std::array<std::uint32_t, 3> masks{};
};

/// Where the source is sampled, as fixed-point numbers with 16 fractional bits: at the rectangle's corner, and what
/// each column and row adds.
struct SSoftSampling {
    std::int64_t startU = 0, startV = 0;
    std::int32_t columnU = 0, rowU = 0;
    std::int32_t columnV = 0, rowV = 0;
};

/// Turns and scales the source into a rectangle of the output; pixels that fall outside the source stay as they are.
void GsSoftBlitAffine(GsSoftBlendMode mode, const GsSoftAffineParam& param, const RECT& output,
                      const SSoftSampling& sampling, GsSoftPixelSet set = GsSoftPixelSet::Plain);

/// One colour over the base: the coverage plane stands for the source's alpha.
struct GsSoftFillParam {
    std::int32_t width = 0, height = 0;
    std::int32_t bytesPerPixel = 0;
    SSoftImage dst{}, dstAlpha{};
    SSoftImage base{}, baseAlpha{};
    std::uint32_t color = 0;  ///< In the pixels' format.
    SSoftImage coverage{};
    std::int32_t opacity = 256;
    std::array<std::uint32_t, 3> masks{};
};
void GsSoftFillRows(GsSoftBlendMode mode, const GsSoftFillParam& param);

/// A blend that is stronger in some places than in others: the rule plane holds a byte for each pixel, and a table says
/// which weight that byte stands for.
enum class GsSoftRule { CrossFade, Additive, Multiply, Screen };
/// `srcAlpha` is the rule plane.
void GsSoftBlitRule(GsSoftRule rule, const GsSoftBlitParam& param, const std::array<std::uint8_t, 256>& weights);
