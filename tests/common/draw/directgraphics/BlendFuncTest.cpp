#include "directgraphics/BlendFunc.h"

#include <gtest/gtest.h>

TEST(BlendFunc, PacksColoursAsItsStatesNeedThem) {
    const COLORREF red{0x0000FF};
    const COLORREF mixed = COLORREF::Rgb(0x12, 0x34, 0x56);
    struct Case {
        std::uint32_t blend;
        COLORREF color;
        std::uint16_t alpha;
        std::uint32_t expected;
    };
    const Case cases[] = {
        {GsBlendNormal, red, 128, 0x80FF0000}, {GsBlendNormal, red, 300, 0xFFFF0000},
        {GsBlendSub, mixed, 0x80, 0x80123456}, {GsBlendAlphaKey, mixed, 0x80, 0xFF123456},
        {GsBlendMulti, red, 255, 0xFFFF0000},  {GsBlendMulti, red, 0, 0xFFFFFFFF},
        {GsBlendMulti, red, 128, 0xFFFF7F7F},
    };
    for (const Case& row : cases) {
        EXPECT_EQ(GsGetBlendFunc(row.blend)->PackColor(row.color, row.alpha).value, row.expected);
    }
}

TEST(BlendFunc, RefusesUnassignedModes) {
    const GsBlendFunc* blend = nullptr;
    EXPECT_EQ(GsFindBlendFunc(4, blend), E_NOTIMPL);
    EXPECT_EQ(GsFindBlendFunc(7, blend), E_INVALIDARG);
    EXPECT_EQ(GsGetBlendFunc(5), nullptr);
    EXPECT_EQ(GsGetBlendFunc(GsBlendAdd)->SetRenderStates(nullptr, 0), E_INVALIDARG);
}
