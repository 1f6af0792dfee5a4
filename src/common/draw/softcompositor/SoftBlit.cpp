#include "softcompositor/SoftBlit.h"

#include <algorithm>
#include <cstring>
#include <vector>

namespace {

std::uint8_t* RowOf(const SSoftImage& image, std::int32_t y) {
    return image.bits ? image.bits + std::ptrdiff_t{y} * image.pitch : nullptr;
}

bool IsPlainCopy(GsSoftBlendMode mode, std::int32_t bytesPerPixel, const SSoftImage& alpha, std::int32_t opacity) {
    if (mode == GsSoftBlendMode::Copy) {
        return bytesPerPixel >= 1;
    }
    return GsRunsNormal(mode) && bytesPerPixel >= 2 && !alpha.bits && opacity == 256;
}

/// Gathers the source pixels under one output row, so that the operators see neighbours.
class Sampler {
public:
    Sampler(const GsSoftAffineParam& param, std::int32_t width)
        : m_param(param),
          m_pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(param.bytesPerPixel)),
          m_alpha(static_cast<std::size_t>(width)) {}

    /// The samples inside the source are neighbours, since a straight line enters and leaves a rectangle once. Returns
    /// the first column and the number of columns.
    std::pair<std::int32_t, std::int32_t> Gather(std::int64_t u, std::int64_t v, const SSoftSampling& sampling,
                                                 std::int32_t width) {
        std::int32_t first = 0;
        std::int32_t count = 0;
        for (std::int32_t x = 0; x < width; ++x, u += sampling.columnU, v += sampling.columnV) {
            const std::int64_t column = u >> 16;
            const std::int64_t row = v >> 16;
            if (column < 0 || column >= m_param.srcWidth || row < 0 || row >= m_param.srcHeight) {
                continue;
            }
            if (count == 0) {
                first = x;
            }
            Take(static_cast<std::int32_t>(column), static_cast<std::int32_t>(row), count++);
        }
        return {first, count};
    }
    const std::uint8_t* Pixels() const { return m_pixels.data(); }
    const std::uint8_t* Alpha() const { return m_param.srcAlpha.bits ? m_alpha.data() : nullptr; }

private:
    void Take(std::int32_t column, std::int32_t row, std::int32_t index) {
        const std::ptrdiff_t size = m_param.bytesPerPixel;
        std::memcpy(m_pixels.data() + index * size, RowOf(m_param.src, row) + column * size,
                    static_cast<std::size_t>(size));
        if (m_param.srcAlpha.bits) {
            m_alpha[static_cast<std::size_t>(index)] = RowOf(m_param.srcAlpha, row)[column];
        }
    }

    const GsSoftAffineParam& m_param;
    std::vector<std::uint8_t> m_pixels;
    std::vector<std::uint8_t> m_alpha;
};

/// Copied samples leave the fourth byte alone.
void CopySamples(const SSoftRun& run) {
    const auto bytes = static_cast<std::size_t>(std::min(run.pixelSize, 3));
    for (std::int32_t x = 0; x < run.count; ++x) {
        std::memcpy(run.output + x * run.pixelSize, run.source + x * run.sourceStep, bytes);
    }
}

/// One channel under a rule; max is the channel's full value, which for 16-bit pixels is its mask.
struct RuleChannel {
    std::int64_t source, base, max;
    int shift;
};

std::int64_t ApplyRule(GsSoftRule rule, const RuleChannel& c, std::int64_t weight) {
    const auto towardsBase = [&](std::int64_t value) { return value + (((c.base - value) * (256 - weight)) >> 8); };
    switch (rule) {
        case GsSoftRule::CrossFade:
            return towardsBase(c.source);
        case GsSoftRule::Additive:
            return std::min(c.max, c.base + (((c.source * weight) >> 8) & c.max));
        case GsSoftRule::Multiply:
            return towardsBase(((c.source * c.base) >> c.shift) & c.max);
        case GsSoftRule::Screen:
            return towardsBase((c.max & ~((((c.max - c.source) * (c.max - c.base))) >> c.shift)));
    }
    return c.base;
}

void RuleWord(GsSoftRule rule, const SSoftChannels& channels, const std::uint8_t* source, const std::uint8_t* base,
              std::uint8_t* output, std::int64_t weight) {
    std::uint16_t from, over;
    std::memcpy(&from, source, sizeof from);
    std::memcpy(&over, base, sizeof over);
    if (rule == GsSoftRule::CrossFade && (weight == 0 || weight == 256)) {
        std::memcpy(output, weight == 0 ? &over : &from, sizeof over);
        return;
    }
    std::int64_t pixel = 0;
    for (std::size_t i = 0; i < channels.masks.size(); ++i) {
        const std::int64_t mask = channels.masks[i];
        // In a cross-fade the source's lower channels can carry into this one. Without that, pictures would change.
        const std::int64_t beside = rule == GsSoftRule::CrossFade ? from & ~mask : 0;
        pixel |= (beside + ApplyRule(rule, {from & mask, over & mask, mask, channels.shifts[i]}, weight)) & mask;
    }
    const auto word = static_cast<std::uint16_t>(pixel);
    std::memcpy(output, &word, sizeof word);
}

void RuleBytes(GsSoftRule rule, const std::uint8_t* source, const std::uint8_t* base, std::uint8_t* output,
               std::int64_t weight) {
    for (int i = 0; i < 3; ++i) {
        output[i] = static_cast<std::uint8_t>(ApplyRule(rule, {source[i], base[i], 255, 8}, weight));
    }
}

}  // namespace

void GsSoftCopyRows(const GsSoftBlitParam& param) {
    if (param.width <= 0) {
        return;
    }
    const auto width = static_cast<std::size_t>(param.width);
    for (std::int32_t y = 0; y < param.height; ++y) {
        std::memcpy(RowOf(param.dst, y), RowOf(param.src, y), width * static_cast<std::size_t>(param.bytesPerPixel));
        if (param.srcAlpha.bits && param.dstAlpha.bits) {
            std::memcpy(RowOf(param.dstAlpha, y), RowOf(param.srcAlpha, y), width);
        }
    }
}

void GsSoftBlitRows(GsSoftBlendMode mode, const GsSoftBlitParam& param, GsSoftPixelSet set) {
    if (IsPlainCopy(mode, param.bytesPerPixel, param.srcAlpha, param.opacity)) {
        GsSoftCopyRows(param);
        return;
    }
    const GsSoftOperator blend = GsFindSoftOperator(mode, param.bytesPerPixel, set);
    if (!blend) {
        return;
    }
    SSoftRun run{.count = param.width,
                 .pixelSize = param.bytesPerPixel,
                 .sourceStep = param.bytesPerPixel,
                 .opacity = param.opacity,
                 .channels = SSoftChannels(param.masks)};
    for (std::int32_t y = 0; y < param.height; ++y) {
        run.source = RowOf(param.src, y);
        run.sourceAlpha = RowOf(param.srcAlpha, y);
        run.base = RowOf(param.base, y);
        run.baseAlpha = RowOf(param.baseAlpha, y);
        run.output = RowOf(param.dst, y);
        run.outputAlpha = RowOf(param.dstAlpha, y);
        blend(run);
    }
}

void GsSoftBlitAffine(GsSoftBlendMode mode, const GsSoftAffineParam& param, const RECT& output,
                      const SSoftSampling& sampling, GsSoftPixelSet set) {
    const bool copies = IsPlainCopy(mode, param.bytesPerPixel, param.srcAlpha, param.opacity);
    const GsSoftOperator blend = copies ? &CopySamples : GsFindSoftOperator(mode, param.bytesPerPixel, set);
    if (!blend || param.bytesPerPixel <= 0 || output.Width() <= 0) {
        return;
    }
    Sampler sampler(param, output.Width());
    SSoftRun run{.pixelSize = param.bytesPerPixel,
                 .sourceStep = param.bytesPerPixel,
                 .source = sampler.Pixels(),
                 .sourceAlpha = sampler.Alpha(),
                 .opacity = param.opacity,
                 .channels = SSoftChannels(param.masks)};
    std::int64_t u = sampling.startU;
    std::int64_t v = sampling.startV;
    for (std::int32_t y = output.top; y < output.bottom; ++y, u += sampling.rowU, v += sampling.rowV) {
        const auto [first, count] = sampler.Gather(u, v, sampling, output.Width());
        const std::ptrdiff_t offset =
            std::ptrdiff_t{y} * param.dst.pitch + std::ptrdiff_t{output.left + first} * param.bytesPerPixel;
        run.count = count;
        run.base = param.base + offset;
        run.output = param.dst.bits + offset;
        blend(run);
    }
}

void GsSoftFillRows(GsSoftBlendMode mode, const GsSoftFillParam& param) {
    const GsSoftOperator blend = GsFindSoftOperator(mode, param.bytesPerPixel, GsSoftPixelSet::Plain);
    if (!blend) {
        return;
    }
    std::array<std::uint8_t, sizeof param.color> color;
    std::memcpy(color.data(), &param.color, color.size());
    SSoftRun run{.count = param.width,
                 .pixelSize = param.bytesPerPixel,
                 .sourceStep = 0,
                 .source = color.data(),
                 .opacity = param.opacity,
                 .channels = SSoftChannels(param.masks)};
    for (std::int32_t y = 0; y < param.height; ++y) {
        run.sourceAlpha = RowOf(param.coverage, y);
        run.base = RowOf(param.base, y);
        run.baseAlpha = RowOf(param.baseAlpha, y);
        run.output = RowOf(param.dst, y);
        run.outputAlpha = RowOf(param.dstAlpha, y);
        blend(run);
    }
}

void GsSoftBlitRule(GsSoftRule rule, const GsSoftBlitParam& param, const std::array<std::uint8_t, 256>& weights) {
    if (param.bytesPerPixel < 2) {
        return;
    }
    const SSoftChannels channels(param.masks);
    for (std::int32_t y = 0; y < param.height; ++y) {
        const std::uint8_t* plane = RowOf(param.srcAlpha, y);
        for (std::int32_t x = 0; x < param.width; ++x) {
            const std::ptrdiff_t offset = std::ptrdiff_t{x} * param.bytesPerPixel;
            const std::uint8_t* source = RowOf(param.src, y) + offset;
            const std::uint8_t* base = RowOf(param.base, y) + offset;
            std::uint8_t* output = RowOf(param.dst, y) + offset;
            const std::int32_t level = param.opacity * weights[plane[x]];
            // The highest level gives a weight of 255, but only 256 shows the source alone.
            const std::int64_t weight = rule == GsSoftRule::CrossFade && level >= 65280 ? 256 : level >> 8;
            if (param.bytesPerPixel == 2) {
                RuleWord(rule, channels, source, base, output, weight);
            } else {
                RuleBytes(rule, source, base, output, weight);
            }
        }
    }
}
