#include "softcompositor/SoftOperators.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "softcompositor/PixelMath.h"

namespace {

std::int32_t EffectiveAlpha(const SSoftRun& run, std::int32_t x) {
    return run.sourceAlpha ? (run.opacity * run.sourceAlpha[x]) >> 8 : run.opacity;
}

std::int32_t Mix(std::int32_t base, std::int32_t value, std::int32_t alpha) {
    return base + (((value - base) * alpha) >> 8);
}

/// Multiplies dark values and screens bright ones, both doubled. Overlay tests the base, HardLight the source.
std::int32_t BendByte(std::int32_t source, std::int32_t base, std::int32_t tested) {
    return tested < 128 ? (source * base) >> 7 : 255 - (((255 - source) * (255 - base)) >> 7);
}

/// One channel of a 16-bit pixel, in its place.
struct Channel {
    std::uint32_t source, base, mask;
    int shift;

    std::uint32_t Screen(int by) const { return ~(((mask & ~source) * (mask & ~base)) >> by); }
    std::uint32_t Bend(std::uint32_t tested) const {
        return tested < mask / 2 + 1 ? (source * base) >> (shift - 1) : Screen(shift - 1);
    }
};

// A mode: what a source and a base channel make, before the result is mixed into the base. Byte for channels of a byte,
// Word for those of 16-bit pixels.

struct Normal {
    static std::int32_t Byte(std::int32_t source, std::int32_t) { return source; }
    static std::uint32_t Word(const Channel& c) { return c.source; }
};

struct Add {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) { return std::min(255, source + base); }
    static std::uint32_t Word(const Channel& c) { return std::min(c.mask, c.source + c.base); }
};

struct Multiply {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) { return (source * base) >> 8; }
    static std::uint32_t Word(const Channel& c) { return (c.source * c.base) >> c.shift; }
};

struct Screen {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) {
        return 255 - (((255 - source) * (255 - base)) >> 8);
    }
    static std::uint32_t Word(const Channel& c) { return c.Screen(c.shift); }
};

struct SignedAdd {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) {
        return std::clamp(base + 2 * source - 254, 0, 255);
    }
    static std::uint32_t Word(const Channel& c) {
        const auto mask = static_cast<std::int32_t>(c.mask);
        const std::int32_t sum = static_cast<std::int32_t>(c.base + 2 * c.source) - mask;
        return static_cast<std::uint32_t>(std::clamp(sum, 0, mask));
    }
};

/// Mixes towards a sum that may leave the range; only the result is clamped.
struct SignedAddUnclamped {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) { return base + 2 * source - 254; }
};

struct Subtract {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) { return std::max(0, base - source); }
    static std::uint32_t Word(const Channel& c) { return c.base > c.source ? c.base - c.source : 0; }
};

struct Overlay {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) { return BendByte(source, base, base); }
    static std::uint32_t Word(const Channel& c) { return c.Bend(c.base); }
};

struct HardLight {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) { return BendByte(source, base, source); }
    static std::uint32_t Word(const Channel& c) { return c.Bend(c.source); }
};

struct Darken {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) { return std::min(source, base); }
    static std::uint32_t Word(const Channel& c) { return std::min(c.source, c.base); }
};

struct Lighten {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) { return std::max(source, base); }
    static std::uint32_t Word(const Channel& c) { return std::max(c.source, c.base); }
};

struct VividLight {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) {
        if (source >= 128) {
            const std::int32_t room = 2 * (255 - source);
            return base >= room ? 255 : base * 256 / room;
        }
        const std::int32_t threshold = 255 - 2 * source;
        if (base < threshold || source == 0) {
            return 0;
        }
        return std::min(255, (base - threshold) * 128 / source);
    }
    static std::uint32_t Word(const Channel& c) { return Lighten::Word(c); }
};

struct Difference {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) { return std::abs(base - source); }
    static std::uint32_t Word(const Channel& c) { return std::max(c.source, c.base) - std::min(c.source, c.base); }
};

struct Exclusion {
    static std::int32_t Byte(std::int32_t source, std::int32_t base) {
        return std::min(255, std::abs((((128 - source) * (128 - base)) >> 7) - 127));
    }
    static std::uint32_t Word(const Channel& c) {
        const std::int64_t half = (c.mask >> 1) & c.mask;
        const std::int64_t value = (((half - c.source) * (half - c.base)) >> (c.shift - 1)) - half;
        return static_cast<std::uint32_t>(std::min<std::int64_t>(std::abs(value), c.mask));
    }
};

std::uint16_t ReadWord(const std::uint8_t* pixel) {
    std::uint16_t word;
    std::memcpy(&word, pixel, sizeof word);
    return word;
}

void WriteWord(std::uint8_t* pixel, std::uint32_t value) {
    const auto word = static_cast<std::uint16_t>(value);
    std::memcpy(pixel, &word, sizeof word);
}

template <typename Mode, GsSoftPixelSet Set>
void BlendBytes(const SSoftRun& run) {
    const std::int32_t channels = Set == GsSoftPixelSet::AllBytes ? run.pixelSize : 3;
    const std::uint8_t* source = run.source;
    const std::uint8_t* base = run.base;
    std::uint8_t* output = run.output;
    for (std::int32_t x = 0; x < run.count; ++x) {
        const std::int32_t alpha = EffectiveAlpha(run, x);
        for (std::int32_t i = 0; i < channels; ++i) {
            const std::int32_t mixed = Mix(base[i], Mode::Byte(source[i], base[i]), alpha);
            output[i] = static_cast<std::uint8_t>(std::clamp(mixed, 0, 255));
        }
        source += run.sourceStep;
        base += run.pixelSize;
        output += run.pixelSize;
    }
}

/// Adds the source weighted by its alpha; nothing is mixed.
void DissolveBytes(const SSoftRun& run) {
    for (std::int32_t x = 0; x < run.count; ++x) {
        const std::int32_t alpha = EffectiveAlpha(run, x);
        const std::uint8_t* source = run.source + x * run.sourceStep;
        for (std::int32_t i = 0; i < 3; ++i) {
            const std::int32_t sum = run.base[x * run.pixelSize + i] + ((source[i] * alpha) >> 8);
            run.output[x * run.pixelSize + i] = static_cast<std::uint8_t>(std::min(255, sum));
        }
    }
}

/// The source over a base that may be transparent itself. Only this and ComposeWords write the output's alpha.
template <GsSoftPixelSet Set>
void ComposeBytes(const SSoftRun& run) {
    const std::int32_t channels = Set == GsSoftPixelSet::AllBytes ? run.pixelSize : 3;
    for (std::int32_t x = 0; x < run.count; ++x) {
        const std::int32_t alpha = EffectiveAlpha(run, x);
        const std::int32_t total = alpha + (((256 - alpha) * run.baseAlpha[x]) >> 8);
        run.outputAlpha[x] = static_cast<std::uint8_t>(total);
        if (total == 0) {
            continue;
        }
        const std::uint8_t* source = run.source + x * run.sourceStep;
        const std::uint8_t* base = run.base + x * run.pixelSize;
        std::uint8_t* output = run.output + x * run.pixelSize;
        for (std::int32_t i = 0; i < channels; ++i) {
            const std::int32_t weighted = (source[i] - base[i]) * alpha;
            const std::int32_t change =
                Set == GsSoftPixelSet::AllBytes ? ((weighted >> 8) * (65536 / total)) >> 8 : weighted / total;
            output[i] = static_cast<std::uint8_t>(std::clamp(base[i] + change, 0, 255));
        }
    }
}

template <GsSoftPixelSet Set>
void NormalBytes(const SSoftRun& run) {
    if (run.sourceAlpha && run.baseAlpha && run.outputAlpha) {
        ComposeBytes<Set>(run);
    } else {
        BlendBytes<Normal, Set>(run);
    }
}

/// Writes combine(x, source pixel, base pixel) for each pixel.
template <typename Combine>
void ForEachWord(const SSoftRun& run, Combine&& combine) {
    for (std::int32_t x = 0; x < run.count; ++x) {
        const std::uint32_t source = ReadWord(run.source + x * run.sourceStep);
        const std::uint32_t base = ReadWord(run.base + x * run.pixelSize);
        WriteWord(run.output + x * run.pixelSize, combine(x, source, base));
    }
}

/// Calls combine(channel) for the three channels and puts the results together.
template <typename Combine>
std::uint32_t CombineChannels(const SSoftChannels& channels, std::uint32_t source, std::uint32_t base,
                              Combine&& combine) {
    std::uint32_t pixel = 0;
    for (std::size_t i = 0; i < channels.masks.size(); ++i) {
        const std::uint32_t mask = channels.masks[i];
        pixel |= combine(Channel{source & mask, base & mask, mask, channels.shifts[i]}) & mask;
    }
    return pixel;
}

/// Adds to the whole base pixel, whose lower channels can carry into this one. Without that, pictures would change.
std::uint32_t MixWord(std::uint32_t basePixel, const Channel& channel, std::uint32_t value, std::int32_t alpha) {
    const auto change = static_cast<std::int32_t>(value & channel.mask) - static_cast<std::int32_t>(channel.base);
    return basePixel + static_cast<std::uint32_t>((change * alpha) >> 8);
}

/// From the given alpha on the value is written unmixed.
template <typename Mode>
void BlendWordsUpTo(const SSoftRun& run, std::int32_t unmixed) {
    ForEachWord(run, [&](std::int32_t x, std::uint32_t source, std::uint32_t base) {
        const std::int32_t alpha = EffectiveAlpha(run, x);
        return CombineChannels(run.channels, source, base, [&](const Channel& channel) {
            const std::uint32_t value = Mode::Word(channel);
            return alpha >= unmixed ? value : MixWord(base, channel, value, alpha);
        });
    });
}

template <typename Mode>
void BlendWords(const SSoftRun& run) {
    constexpr bool opaqueEarly = std::is_same_v<Mode, Multiply> || std::is_same_v<Mode, Screen>;
    BlendWordsUpTo<Mode>(run, opaqueEarly ? 255 : 256);
}

void DissolveWords(const SSoftRun& run) {
    ForEachWord(run, [&](std::int32_t x, std::uint32_t source, std::uint32_t base) {
        const auto alpha = static_cast<std::uint32_t>(EffectiveAlpha(run, x));
        return CombineChannels(run.channels, source, base, [&](const Channel& c) {
            return std::min(c.mask, c.base + (c.mask & ((c.source * alpha) >> 8)));
        });
    });
}

void ComposeWords(const SSoftRun& run) {
    for (std::int32_t x = 0; x < run.count; ++x) {
        const std::int32_t alpha = EffectiveAlpha(run, x);
        const std::int32_t total = alpha + (((256 - alpha) * run.baseAlpha[x]) >> 8);
        run.outputAlpha[x] = static_cast<std::uint8_t>(total);
        if (total == 0) {
            continue;
        }
        const std::uint32_t source = ReadWord(run.source + x * run.sourceStep);
        const std::uint32_t base = ReadWord(run.base + x * run.pixelSize);
        const auto compose = [&](const Channel& c) {
            const auto change = static_cast<std::int32_t>(c.source) - static_cast<std::int32_t>(c.base);
            return base + static_cast<std::uint32_t>(change * alpha / total);
        };
        WriteWord(run.output + x * run.pixelSize,
                  total == alpha ? source : CombineChannels(run.channels, source, base, compose));
    }
}

void NormalWords(const SSoftRun& run) {
    if (run.sourceAlpha && run.baseAlpha && run.outputAlpha) {
        ComposeWords(run);
        return;
    }
    const std::int32_t whole = run.sourceAlpha ? 255 : 256;
    ForEachWord(run, [&](std::int32_t x, std::uint32_t source, std::uint32_t base) {
        const std::int32_t alpha = EffectiveAlpha(run, x);
        if (alpha >= whole) {
            return source;  // With the bits that belong to no channel.
        }
        return CombineChannels(run.channels, source, base,
                               [&](const Channel& channel) { return MixWord(base, channel, channel.source, alpha); });
    });
}

struct OperatorRow {
    GsSoftOperator words;
    GsSoftOperator bytes;
    GsSoftOperator allBytes;
};

template <typename Mode>
constexpr OperatorRow Row{&BlendWords<Mode>, &BlendBytes<Mode, GsSoftPixelSet::Plain>,
                          &BlendBytes<Mode, GsSoftPixelSet::Plain>};
constexpr OperatorRow NormalRow{&NormalWords, &NormalBytes<GsSoftPixelSet::Plain>,
                                &NormalBytes<GsSoftPixelSet::AllBytes>};
/// For the modes that have no operator of their own.
constexpr OperatorRow SubstituteRow{&NormalWords, &NormalBytes<GsSoftPixelSet::Plain>,
                                    &NormalBytes<GsSoftPixelSet::Plain>};
constexpr OperatorRow AddRow{&BlendWords<Add>, &BlendBytes<Add, GsSoftPixelSet::Plain>,
                             &BlendBytes<Add, GsSoftPixelSet::AllBytes>};
constexpr OperatorRow SignedAddRow{&BlendWords<SignedAdd>, &BlendBytes<SignedAdd, GsSoftPixelSet::Plain>,
                                   &BlendBytes<SignedAddUnclamped, GsSoftPixelSet::AllBytes>};
constexpr OperatorRow DissolveRow{&DissolveWords, &DissolveBytes, &DissolveBytes};

const OperatorRow& FindRow(GsSoftBlendMode mode) {
    switch (mode) {
        case GsSoftBlendMode::Normal:
            return NormalRow;
        case GsSoftBlendMode::Add:
            return AddRow;
        case GsSoftBlendMode::Multiply:
            return Row<Multiply>;
        case GsSoftBlendMode::Screen:
            return Row<Screen>;
        case GsSoftBlendMode::SignedAdd:
            return SignedAddRow;
        case GsSoftBlendMode::Dissolve:
            return DissolveRow;
        case GsSoftBlendMode::Subtract:
            return Row<Subtract>;
        case GsSoftBlendMode::Overlay:
            return Row<Overlay>;
        case GsSoftBlendMode::HardLight:
            return Row<HardLight>;
        case GsSoftBlendMode::VividLight:
            return Row<VividLight>;
        case GsSoftBlendMode::Darken:
            return Row<Darken>;
        case GsSoftBlendMode::Lighten:
            return Row<Lighten>;
        case GsSoftBlendMode::Difference:
            return Row<Difference>;
        case GsSoftBlendMode::Exclusion:
            return Row<Exclusion>;
        default:
            return SubstituteRow;
    }
}

}  // namespace

SSoftChannels::SSoftChannels(const std::array<std::uint32_t, 3>& channelMasks) : masks(channelMasks) {
    for (std::size_t i = 0; i < masks.size(); ++i) {
        const SMaskShift shift = MaskToShift(masks[i], 2);
        shifts[i] = shift.width + shift.left;
    }
}

bool GsRunsNormal(GsSoftBlendMode mode) {
    return FindRow(mode).words == &NormalWords;
}

GsSoftOperator GsFindSoftOperator(GsSoftBlendMode mode, std::int32_t bytesPerPixel, GsSoftPixelSet set) {
    const OperatorRow& row = FindRow(mode);
    switch (bytesPerPixel) {
        case 2:
            return row.words;
        case 3:
        case 4:
            return set == GsSoftPixelSet::AllBytes ? row.allBytes : row.bytes;
        default:
            return nullptr;
    }
}
