#include "Fade.h"

#include "EffectFixture.h"

namespace {

class Fade : public EffectFixture {
protected:
    static std::uint8_t Brightness() { return Screen().At(400, 300).Red(); }
};

}  // namespace

TEST_F(Fade, CoversAndRevealsInItsTimeAndStays) {
    struct Case {
        SFade fade;
        std::vector<std::uint32_t> frames;
        std::uint8_t brightness;
        bool running;
    };
    const std::vector<Case> cases{
        {{.duration = 0}, {0}, 0, false},
        {{.duration = 0, .reveal = true}, {0}, 255, false},
        {{.duration = 150}, {0}, 255, true},
        {{.duration = 150}, {0, 100}, 255 - 169, true},
        {{.duration = 200}, {0, 100}, 255 - 127, true},
        {{.duration = 200, .reveal = true}, {0, 100}, 255 - 127, true},
        {{.duration = 150}, {0, 100, 100, 100}, 0, false},
        {{.duration = 150, .reveal = true}, {0, 100, 100}, 255, false},
        {{.duration = 150, .color = White}, {0, 100, 100}, 255, false},
        {{.duration = 0xFFFFFFFF}, {0, 100}, 255, true},
    };
    for (const Case& test : cases) {
        ASSERT_EQ(FadeStart(Place(), test.fade), S_OK) << "also over the last one";
        for (const std::uint32_t milliseconds : test.frames) {
            Frame(milliseconds);
        }
        EXPECT_NEAR(Brightness(), test.brightness, 1) << &test - cases.data();
        EXPECT_EQ(FadeIsRunning(slot), test.running) << &test - cases.data();
    }
}

TEST_F(Fade, WaitsWhilePaused) {
    FadeStart(Place(), {.duration = 100});
    Frame(0);
    EXPECT_EQ(FadeSetPause(slot, true), S_OK);
    Frame(100);
    Frame(100);
    EXPECT_TRUE(FadeIsRunning(slot));
    EXPECT_EQ(Brightness(), 255);
    FadeSetPause(slot, false);
    Frame(100);
    EXPECT_FALSE(FadeIsRunning(slot));
}

TEST_F(Fade, BlackCoversAllUntilItEnds) {
    ASSERT_EQ(FadeCoverBlack(slot, nullptr), S_OK);
    Frame(0);
    EXPECT_EQ(Brightness(), 0);
    TaskDestroy(slot);
    Frame(0);
    EXPECT_EQ(Brightness(), 255);
    EXPECT_FALSE(FadeIsRunning(slot));
    EXPECT_EQ(FadeSetPause(slot, true), S_FALSE);
    EXPECT_EQ(FadeStart(Place(), {.blend = GsBlendCount}), E_INVALIDARG);
    EXPECT_EQ(slot.Get(), nullptr);
}
