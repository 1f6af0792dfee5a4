#include "softcompositor/SoftBlit.h"

#include <gtest/gtest.h>

#include <cstring>
#include <optional>

namespace {

constexpr std::array<std::uint32_t, 3> R5G6B5{0xF800, 0x07E0, 0x001F};

/// Blends one pixel of four equal bytes; the fourth byte of the output was 0x77.
std::array<std::uint8_t, 4> BlendPixel(GsSoftBlendMode mode, std::uint8_t source, std::uint8_t base,
                                       std::int32_t opacity = 256, std::optional<std::uint8_t> alpha = {},
                                       GsSoftPixelSet set = GsSoftPixelSet::Plain) {
    std::array<std::uint8_t, 4> from, over, output{0, 0, 0, 0x77};
    from.fill(source);
    over.fill(base);
    std::uint8_t plane = alpha.value_or(0);
    GsSoftBlitParam param{.width = 1, .height = 1, .bytesPerPixel = 4, .opacity = opacity};
    param.src.bits = from.data();
    param.base.bits = over.data();
    param.dst.bits = output.data();
    param.srcAlpha.bits = alpha ? &plane : nullptr;
    GsSoftBlitRows(mode, param, set);
    return output;
}

std::uint16_t BlendWord(GsSoftBlendMode mode, std::uint16_t source, std::uint16_t base, std::int32_t opacity = 256,
                        std::optional<std::uint8_t> alpha = {}) {
    std::uint16_t output = 0;
    std::uint8_t plane = alpha.value_or(0);
    GsSoftBlitParam param{.width = 1, .height = 1, .bytesPerPixel = 2, .opacity = opacity, .masks = R5G6B5};
    param.src.bits = reinterpret_cast<std::uint8_t*>(&source);
    param.base.bits = reinterpret_cast<std::uint8_t*>(&base);
    param.dst.bits = reinterpret_cast<std::uint8_t*>(&output);
    param.srcAlpha.bits = alpha ? &plane : nullptr;
    GsSoftBlitRows(mode, param);
    return output;
}

}  // namespace

TEST(SoftBlit, ByteChannelsComeOutExactly) {
    using enum GsSoftBlendMode;
    struct Case {
        GsSoftBlendMode mode;
        std::uint8_t source, base;
        std::int32_t opacity;
        std::uint8_t expected;
    };
    const Case cases[] = {
        {Normal, 200, 100, 128, 150},    {Add, 200, 100, 128, 177},       {Multiply, 255, 255, 256, 254},
        {Screen, 0, 0, 256, 1},          {SignedAdd, 127, 90, 256, 90},   {SignedAdd, 0, 100, 256, 0},
        {Dissolve, 200, 100, 128, 200},  {Subtract, 100, 50, 256, 0},     {Overlay, 255, 127, 256, 253},
        {Overlay, 0, 128, 256, 2},       {HardLight, 127, 255, 256, 253}, {VividLight, 255, 0, 256, 255},
        {VividLight, 0, 255, 256, 0},    {VividLight, 192, 63, 256, 128}, {VividLight, 64, 191, 256, 128},
        {Darken, 9, 7, 256, 7},          {Lighten, 9, 7, 256, 9},         {Difference, 7, 9, 256, 2},
        {Exclusion, 0, 0, 256, 1},       {Exclusion, 255, 0, 256, 254},   {Exclusion, 255, 255, 256, 1},
        {SoftLight, 200, 100, 128, 150}, {Unnamed, 200, 100, 128, 150},   {Normal, 0, 1, 128, 0},
    };
    for (const Case& row : cases) {
        const auto output = BlendPixel(row.mode, row.source, row.base, row.opacity);
        EXPECT_EQ(int{output[0]}, int{row.expected}) << "mode " << static_cast<int>(row.mode);
        EXPECT_EQ(output[2], row.expected);
        EXPECT_EQ(output[3], 0x77) << "mode " << static_cast<int>(row.mode);
    }
}

TEST(SoftBlit, AllBytesBlendsTheFourthAndMixesBeforeClamping) {
    const auto set = GsSoftPixelSet::AllBytes;
    EXPECT_EQ(BlendPixel(GsSoftBlendMode::Add, 200, 100, 128, {}, set)[3], 177);
    // 100 + (((100 + 2 * 200 - 254) - 100) * 128 >> 8): the sum may not be clamped before it is mixed.
    EXPECT_EQ(BlendPixel(GsSoftBlendMode::SignedAdd, 250, 200, 128, {}, set)[0], 255);
    EXPECT_EQ(BlendPixel(GsSoftBlendMode::SignedAdd, 250, 200, 128)[0], 227);
}

TEST(SoftBlit, SixteenBitChannelsComeOutExactly) {
    using enum GsSoftBlendMode;
    EXPECT_EQ(BlendWord(Normal, 0xABCD, 0x1234, 256, 255), 0xABCD);
    EXPECT_EQ(BlendWord(Normal, 0xFFFF, 0x0000, 128), 0x7BEF);
    EXPECT_EQ(BlendWord(Add, 0x8410, 0x8410), 0xFFFF);
    EXPECT_EQ(BlendWord(Multiply, 0xFFFF, 0xFFFF), 0xF7DE);
    EXPECT_EQ(BlendWord(Subtract, 0x0841, 0x1082), 0x0841);
    EXPECT_EQ(BlendWord(Difference, 0x1082, 0x0841), 0x0841);
    EXPECT_EQ(BlendWord(VividLight, 0x1082, 0x0841), BlendWord(Lighten, 0x1082, 0x0841));
    EXPECT_EQ(BlendWord(SignedAdd, 0xFFFF, 0x0841), 0xFFFF);
    EXPECT_EQ(BlendWord(SignedAdd, 0x0000, 0x0841), 0x0000);
}

TEST(SoftBlit, NormalKeepsTheAlphaOfTheOutput) {
    struct Case {
        std::uint8_t sourceAlpha, baseAlpha, expected, expectedAlpha;
    };
    // 200 over 100; an untouched output is 7.
    const Case cases[] = {{255, 0, 200, 255}, {0, 0, 7, 0}, {128, 255, 150, 255}, {0, 128, 100, 128}};
    for (const Case& row : cases) {
        std::uint8_t source[3] = {200, 200, 200}, base[3] = {100, 100, 100}, output[3] = {7, 7, 7};
        std::uint8_t sourceAlpha = row.sourceAlpha, baseAlpha = row.baseAlpha, outputAlpha = 9;
        GsSoftBlitRows(GsSoftBlendMode::Normal, {.width = 1,
                                                 .height = 1,
                                                 .bytesPerPixel = 3,
                                                 .src = {source},
                                                 .srcAlpha = {&sourceAlpha},
                                                 .base = {base},
                                                 .baseAlpha = {&baseAlpha},
                                                 .dst = {output},
                                                 .dstAlpha = {&outputAlpha}});
        EXPECT_EQ(int{output[1]}, int{row.expected});
        EXPECT_EQ(int{outputAlpha}, int{row.expectedAlpha});
    }
}

TEST(SoftBlit, CopiesWholePixelsOfBottomUpImages) {
    std::uint32_t source[2] = {0x11111111, 0x22222222}, output[2] = {};
    const auto bytes = [](std::uint32_t* pixel) { return reinterpret_cast<std::uint8_t*>(pixel); };
    GsSoftBlitRows(GsSoftBlendMode::Normal, {.width = 1,
                                             .height = 2,
                                             .bytesPerPixel = 4,
                                             .src = {bytes(source + 1), -4},
                                             .base = {bytes(output), 4},
                                             .dst = {bytes(output), 4}});
    EXPECT_EQ(output[0], 0x22222222u);
    EXPECT_EQ(output[1], 0x11111111u);
}

TEST(SoftBlit, ModesWithoutAnOperatorCopyAndBlendAsNormalDoes) {
    for (const GsSoftBlendMode mode : {GsSoftBlendMode::Normal, GsSoftBlendMode::SoftLight, GsSoftBlendMode::Unnamed}) {
        EXPECT_EQ(BlendPixel(mode, 200, 100)[3], 200) << "an opaque picture is copied whole";
        EXPECT_EQ(BlendPixel(mode, 200, 100, 255)[3], 0x77);
    }
    EXPECT_EQ(BlendPixel(GsSoftBlendMode::SoftLight, 200, 100, 255, {}, GsSoftPixelSet::AllBytes)[3], 0x77);
}

TEST(SoftBlit, AffineSamplesStayInsideTheSource) {
    std::uint8_t source[2 * 3] = {1, 1, 1, 2, 2, 2};
    std::uint8_t output[6 * 3] = {};
    const GsSoftAffineParam param{
        .bytesPerPixel = 3, .srcWidth = 2, .srcHeight = 1, .src = {source, 6}, .base = output, .dst = {output, 18}};
    // Doubled, starting one source pixel to the left: two pixels untouched, then 1 1 2 2.
    GsSoftBlitAffine(GsSoftBlendMode::Add, param, {0, 0, 6, 1}, {.startU = -0x10000, .columnU = 0x8000});
    const std::uint8_t expected[6] = {0, 0, 1, 1, 2, 2};
    for (int x = 0; x < 6; ++x) {
        EXPECT_EQ(output[x * 3], expected[x]) << x;
    }
}

TEST(SoftBlit, FillsThroughACoveragePlane) {
    std::uint8_t pixels[3 * 4] = {10, 10, 10, 10, 10, 10, 10, 10, 10, 10, 10, 10};
    std::uint8_t coverage[3] = {0, 128, 255};
    GsSoftFillRows(GsSoftBlendMode::Normal, {.width = 3,
                                             .height = 1,
                                             .bytesPerPixel = 4,
                                             .dst = {pixels},
                                             .base = {pixels},
                                             .color = 0x00FF0A6E,
                                             .coverage = {coverage}});
    EXPECT_EQ(pixels[0], 10);
    EXPECT_EQ(pixels[4], 60);
    EXPECT_EQ(pixels[5], 10);
    EXPECT_EQ(pixels[8], 109);
    EXPECT_EQ(pixels[11], 10);
}

TEST(SoftBlit, RulesWeighEachPixel) {
    std::array<std::uint8_t, 256> weights{};
    for (std::size_t i = 0; i < weights.size(); ++i) {
        weights[i] = static_cast<std::uint8_t>(i);
    }
    std::uint8_t rule[3] = {0, 128, 255};
    std::uint8_t source[9], base[9], output[9];
    std::memset(source, 200, sizeof source);
    std::memset(base, 100, sizeof base);
    const GsSoftBlitParam param{.width = 3,
                                .height = 1,
                                .bytesPerPixel = 3,
                                .src = {source},
                                .srcAlpha = {rule},
                                .base = {base},
                                .dst = {output}};
    struct Case {
        GsSoftRule rule;
        std::array<int, 3> expected;
    };
    const Case cases[] = {{GsSoftRule::CrossFade, {100, 150, 200}},
                          {GsSoftRule::Additive, {100, 200, 255}},
                          {GsSoftRule::Multiply, {100, 89, 78}},
                          {GsSoftRule::Screen, {100, 161, 221}}};
    for (const Case& row : cases) {
        GsSoftBlitRule(row.rule, param, weights);
        for (int x = 0; x < 3; ++x) {
            EXPECT_EQ(output[x * 3], row.expected[static_cast<std::size_t>(x)])
                << "rule " << static_cast<int>(row.rule) << " pixel " << x;
        }
    }
}
