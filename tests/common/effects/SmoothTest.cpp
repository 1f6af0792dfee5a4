#include "Smooth.h"

#include "EffectFixture.h"
#include "systemoption/SystemInf.h"

namespace {

class Smooth : public EffectFixture {
protected:
    void SetUp() override {
        EffectFixture::SetUp();
        paint = [] { MayFail(GsFillRect(TheGraphics, RECT{0, 0, 400, 600}, {}, Black)); };
    }
    void TearDown() override {
        paint = nullptr;
        TheSystemInf.SetDefaults();
        EffectFixture::TearDown();
    }
};

}  // namespace

TEST_F(Smooth, BlursEdgesWhileThePlayerWantsIt) {
    // One step: the copy to the right has alpha 73, the one to the left 40; between them the edge is soft.
    ASSERT_EQ(SmoothStart(Place(), {.steps = 1, .offset = 10, .strength = 1000}), S_OK);
    Frame(0);
    const Pixels soft = Screen();
    EXPECT_NEAR(soft.At(395, 300).Red(), 40, 2);
    EXPECT_NEAR(soft.At(405, 300).Red(), (255 - 73) * (255 - 40) / 255 + 40, 2);
    EXPECT_EQ(soft.At(380, 300).Red(), 0);
    EXPECT_EQ(soft.At(420, 300).Red(), 255);

    TheSystemInf.SetGradualEffect(false);
    Frame(0);
    EXPECT_EQ(Screen().At(395, 300).Red(), 0);
}

TEST_F(Smooth, RefusesWhatItCannotDraw) {
    CSmooth smooth;
    EXPECT_EQ(smooth.Draw(1, 255), E_NOT_INITIALISED);
    EXPECT_EQ(smooth.Init(11), E_INVALIDARG);
    EXPECT_EQ(smooth.Init(10), S_OK);
    EXPECT_EQ(SmoothStart(Place(), {.steps = 0, .offset = 1, .strength = 1}), E_INVALIDARG);
    EXPECT_EQ(slot.Get(), nullptr);
}
