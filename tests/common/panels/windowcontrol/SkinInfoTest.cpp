#include "windowcontrol/SkinInfo.h"

#include <gtest/gtest.h>

#include "systemoption/SystemInf.h"

using namespace AdvWindow;

TEST(SkinInfo, AnchorsLieWithinAnExtent) {
    EXPECT_EQ(SkinResolveAlign(10, 21, {SkinAlign::Begin, 3}), 13);
    EXPECT_EQ(SkinResolveAlign(10, 21, {SkinAlign::Center, 0}), 15);
    EXPECT_EQ(SkinResolveAlign(0, -7, {SkinAlign::Center, 0}), -3);
    EXPECT_EQ(SkinResolveAlign(10, 21, {SkinAlign::End, -5}), 16);
}

TEST(SkinInfo, PageWaitsComeFromTheSkinOrTheSettings) {
    const std::int32_t before = TheSystemInf.GetAutoWaitPerChar();
    TheSystemInf.SetAutoWaitPerChar(50);
    CWindowSkinInfo window;
    window.textStyle.pageWaitBase = 1000;
    EXPECT_EQ(window.CalcAutoWait(40), 3000);
    window.textStyle.pageWaitPerChar = 0;
    EXPECT_EQ(window.CalcAutoWait(40), 1000);
    TheSystemInf.SetAutoWaitPerChar(before);
}

TEST(SkinInfo, RefusesWhatCouldNotBeDrawn) {
    CWindowSkinInfo window;
    EXPECT_EQ(window.SetDefaultSize(SIZE{-1, 5}), E_INVALIDARG);
    EXPECT_EQ(window.SetDefaultSize({}), S_OK);
    EXPECT_EQ(window.GetDefaultSize(), (SIZE{100, 100}));

    CSkinInfo skin;
    const SWaitIconImage good{.opacity = 257, .blend = 6, .cellCount = 1, .interval = 1};
    EXPECT_EQ(skin.SetWaitIconImage(false, WaitIconState::Voice, good), S_OK);
    for (const auto& spoil : std::initializer_list<void (*)(SWaitIconImage&)>{
             [](SWaitIconImage& image) { image.cellCount = 0; }, [](SWaitIconImage& image) { image.interval = 0; },
             [](SWaitIconImage& image) { image.blend = 7; }, [](SWaitIconImage& image) { image.opacity = 258; },
             [](SWaitIconImage& image) { image.size.cx = -1; }}) {
        SWaitIconImage bad = good;
        spoil(bad);
        EXPECT_EQ(skin.SetWaitIconImage(false, WaitIconState::Voice, bad), E_INVALIDARG);
    }
    EXPECT_EQ(skin.GetWaitIconImage(false, WaitIconState::Voice), good);
    EXPECT_EQ(skin.GetWaitIconImage(true, WaitIconState::Voice).cellCount, 0);
    EXPECT_EQ(skin.SetImageSetName(std::u16string(261, u'i')), E_INVALIDARG);
}
