#include "MaskFade.h"

#include "AppFolders.h"
#include "EffectFixture.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "WagWriter.h"

namespace {

/// A grey screen, and a mask whose left half is bright.
class MaskFade : public EffectFixture {
protected:
    void SetUp() override {
        EffectFixture::SetUp();
        m_oldFolders = AppFolders();
        AppFolders().data = m_folder.Root();
        const Picture mask(80, 60, [](int x, int) { return D3DCOLOR::From(x < 40 ? White : Black, 255); });
        const WagEntry entry{.picture = EncodePng(mask), .names = {u"EFMSK_06.png"}};
        m_folder.Put("DG/efmask.wag", MakeWag(u"efmask.wag", {&entry, 1}));
        paint = [] { MayFail(GsFillRect(TheGraphics, std::nullopt, {}, COLORREF::Rgb(100, 100, 100))); };
    }
    void TearDown() override {
        paint = nullptr;
        AppFolders() = m_oldFolders;
        EffectFixture::TearDown();
    }

    TempFolder m_folder;
    SAppFolders m_oldFolders;
};

}  // namespace

TEST_F(MaskFade, WhatIsBrightInTheMaskGoesFirst) {
    struct Case {
        SMaskFade fade;
        std::vector<std::uint32_t> frames;
        std::uint8_t left, right;
    };
    const std::vector<Case> cases{
        {{.duration = 200}, {0}, 100, 100},
        {{.duration = 200}, {100}, 255, 100},
        {{.duration = 200}, {100, 100}, 255, 255},
        {{.duration = 0}, {0}, 255, 255},
        {{.duration = 200, .reveal = true}, {0}, 255, 255},
        {{.duration = 200, .reveal = true}, {100, 100}, 100, 100},
        {{.duration = 200, .color = Black}, {50}, 50, 0},
        {{.duration = 200, .color = Black}, {100, 100}, 0, 0},
        {{.duration = 200, .reveal = true, .color = Black}, {100, 100}, 100, 100},
        {{.duration = 200, .mask = 35}, {100}, 177, 177},  // It is missing: everything goes at once.
    };
    for (const Case& test : cases) {
        ASSERT_EQ(MaskFadeStart(Place(), test.fade), S_OK);
        Frame(0);  // It begins with the next one.
        for (const std::uint32_t milliseconds : test.frames) {
            Frame(milliseconds);
        }
        const Pixels screen = Screen();
        EXPECT_NEAR(screen.At(100, 300).Red(), test.left, 3) << &test - cases.data();
        EXPECT_NEAR(screen.At(700, 300).Red(), test.right, 3) << &test - cases.data();
    }
}

TEST_F(MaskFade, RefusesMasksThatDontExist) {
    EXPECT_EQ(MaskFadeStart(Place(), {.mask = 0}), E_INVALIDARG);
    EXPECT_EQ(MaskFadeStart(Place(), {.mask = 78}), E_INVALIDARG);
    EXPECT_FALSE(MaskFadeIsRunning(slot));
}
