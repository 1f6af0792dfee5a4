#include "Transition.h"

#include "EffectFixture.h"
#include "Smooth.h"

namespace {

constexpr D3DCOLOR Red = D3DCOLOR::Argb(255, 255, 0, 0);
constexpr D3DCOLOR Green = D3DCOLOR::Argb(255, 0, 255, 0);
constexpr D3DCOLOR Yellow = D3DCOLOR::Argb(255, 255, 255, 0);
constexpr D3DCOLOR Half = D3DCOLOR::Argb(255, 127, 128, 0);

/// From a red scene to a green one in 100 ms.
class Transition : public EffectFixture {
protected:
    void TearDown() override {
        paint = nullptr;
        EffectFixture::TearDown();
    }

    /// Up to the first frame of the new scene, which still shows the old one.
    void Begin(const std::function<HRESULT(const STransition&)>& start) {
        paint = [] { MayFail(GsFillRect(TheGraphics, std::nullopt, {}, COLORREF::Rgb(255, 0, 0))); };
        ASSERT_EQ(start({slot, nullptr, 100, 100}), S_OK);
        Frame(0);
        paint = [] { MayFail(GsFillRect(TheGraphics, std::nullopt, {}, COLORREF::Rgb(0, 255, 0))); };
        Frame(100);  // neither the frame that takes the old screen nor the one that changes the scene counts
        Frame(100);
    }
};

void ExpectNear(D3DCOLOR actual, D3DCOLOR expected, const char* what) {
    EXPECT_NEAR(actual.Red(), expected.Red(), 3) << what;
    EXPECT_NEAR(actual.Green(), expected.Green(), 3) << what;
}

}  // namespace

TEST_F(Transition, LeadsFromTheOldSceneToTheNewOne) {
    constexpr POINT Centre{400, 300}, TopLeft{50, 50}, Left{50, 300}, Right{750, 300}, Top{400, 50}, Bottom{400, 550},
        BottomRight{750, 550};
    struct Case {
        const char* name;
        std::function<HRESULT(const STransition&)> start;
        std::vector<std::pair<POINT, D3DCOLOR>> atHalfTime;
    };
    const std::vector<Case> cases{
        {"cross-fade", TransCrossFadeStart, {{Centre, Half}}},
        {"dissolve", TransDissolveStart, {{Centre, Yellow}}},
        {"mosaic", TransMosaicStart, {{Centre, Green}}},
        {"new turns in", [](auto& t) { return TransRollFlipStart(t, 0); }, {{Centre, Green}, {Right, Red}}},
        {"new rolls in", [](auto& t) { return TransRollFlipStart(t, 1); }, {{Centre, Green}, {Bottom, Red}}},
        {"old turns away", [](auto& t) { return TransRollFlipStart(t, 2); }, {{Centre, Red}, {Right, Green}}},
        {"old rolls away", [](auto& t) { return TransRollFlipStart(t, 3); }, {{Centre, Red}, {Bottom, Green}}},
        {"scroll up", [](auto& t) { return TransScrollStart(t, 4); }, {{Top, Red}, {Bottom, Green}}},
        {"scroll right", [](auto& t) { return TransScrollStart(t, 1); }, {{Left, Green}, {Right, Red}}},
        {"scroll a little", [](auto& t) { return TransScrollStart(t, 3, 200); }, {{Right, Green}, {{690, 300}, Red}}},
        {"slide in",
         [](auto& t) { return TransSlideInStart(t, 3); },
         {{TopLeft, Red}, {Top, Red}, {BottomRight, Green}}},
        {"slide out", [](auto& t) { return TransSlideOutStart(t, 6); }, {{Left, Red}, {Right, Green}}},
        {"wipe", [](auto& t) { return TransWipeStart(t, 0, 0); }, {{{395, 0}, Green}, {{405, 599}, Red}}},
        {"soft wipe",
         [](auto& t) { return TransWipeStart(t, 0, 100); },
         {{{340, 300}, Green}, {Centre, Half}, {{455, 300}, Red}}},
        {"wipe aslant",
         [](auto& t) { return TransWipeStart(t, 0.7853982f, 0); },
         {{TopLeft, Green}, {{380, 300}, Green}, {{420, 300}, Red}, {BottomRight, Red}}},
        {"zoom", [](auto& t) { return TransZoomStart(t, TransZoomNewShrinks, 1); }, {{Centre, Half}}},
        {"zoom old", [](auto& t) { return TransZoomStart(t, TransZoomOldGrows, 60); }, {{Centre, Half}}},
        {"zoom through", [](auto& t) { return TransZoomStart(t, TransZoomThrough, 2); }, {{Centre, Red}}},
        {"zoom late",
         [](auto& t) { return TransZoomStart(t, TransZoomBoth | TransZoomLate, 2); },
         {{Centre, D3DCOLOR::Argb(255, 7, 248, 0)}}},
    };
    for (const auto& [name, start, atHalfTime] : cases) {
        Begin(start);
        ExpectNear(Screen().At(400, 300), Red, name);
        Frame(50);
        const Pixels half = Screen();
        for (const auto& [place, color] : atHalfTime) {
            ExpectNear(half.At(place.x, place.y), color, name);
        }
        Frame(50);
        EXPECT_EQ(slot.Get(), nullptr) << name;
        EXPECT_EQ(Screen().At(400, 300), Green) << name;
    }
}

TEST_F(Transition, MosaicHasBlocksUpToTheEdges) {
    Begin(TransMosaicStart);
    paint = [] {
        MayFail(GsFillRect(TheGraphics, std::nullopt, {}, COLORREF::Rgb(255, 0, 0)));
        MayFail(GsFillRect(TheGraphics, RECT{600, 0, 800, 600}, {}, COLORREF::Rgb(0, 255, 0)));
        MayFail(GsFillRect(TheGraphics, RECT{0, 400, 800, 600}, {}, COLORREF::Rgb(0, 255, 0)));
    };
    Frame(55);  // blocks of 72 pixels, the last ones cut off before their middle
    const Pixels screen = Screen();
    EXPECT_EQ(screen.At(100, 100), Red);
    EXPECT_EQ(screen.At(799, 100), Green);
    EXPECT_EQ(screen.At(100, 599), Green);
    EXPECT_EQ(screen.At(799, 599), Green);
}

TEST_F(Transition, LeavesARunningOneAlone) {
    Begin(TransCrossFadeStart);
    EXPECT_EQ(TransMosaicStart({slot, nullptr, 100, 100}), E_TRANSITION_RUNNING);
    TaskDeactivate(slot);
    EXPECT_EQ(TransMosaicStart({slot, nullptr, 100, 100}), S_OK) << "one that ends in this frame makes room";
    Frame(0);
    EXPECT_NE(slot.Get(), nullptr);

    TaskSlot other;
    ASSERT_EQ(SmoothStart({other, nullptr, 10, 100}, {1, 1, 255}), S_OK);
    EXPECT_EQ(TransCrossFadeStart({other, nullptr, 100, 100}), E_WRONG_TYPE);
}

TEST_F(Transition, RunsBesideAnother) {
    TaskSlot second;
    Begin([&](const STransition& first) {
        EXPECT_EQ(TransSlideOutStart({second, nullptr, 200, 100}, 4), S_OK);
        return TransSlideOutStart(first, 6);
    });
    Frame(50);
    const Pixels screen = Screen();
    EXPECT_EQ(screen.At(700, 100), Green);
    EXPECT_EQ(screen.At(100, 100), Red);
    EXPECT_EQ(screen.At(700, 500), Red);
}

TEST_F(Transition, EndsWithItsDevice) {
    Begin(TransCrossFadeStart);
    EXPECT_TRUE(TheTaskController->NotifyDeviceLost());
    ASSERT_EQ(TheGraphics.ChangeDisplayMode(DisplayMode::Window, true), S_OK);
    Frame(0);
    EXPECT_EQ(slot.Get(), nullptr);
    EXPECT_EQ(Screen().At(400, 300), Green);
    Begin(TransCrossFadeStart);
    EXPECT_EQ(Screen().At(400, 300), Red);
}
