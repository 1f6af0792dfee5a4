#include <algorithm>
#include <limits>

#include "EffectFixture.h"
#include "Flash.h"
#include "FocusLine.h"
#include "Shake.h"
#include "Surprise.h"
#include "Vibrate.h"
#include "VirtualJoystick.h"
#include "dx/360Controller.h"
#include "systemoption/SystemInf.h"
#include "user/PadVibration.h"

namespace {

constexpr std::uint32_t FrameTime = 50;  // ms
constexpr std::int32_t One = 0x10000;    // fixed-point, with 16 fractional bits
constexpr int Never = 0;

class Effect : public EffectFixture {
protected:
    void TearDown() override {
        paint = nullptr;
        TheSystemInf.SetDefaults();
        EffectFixture::TearDown();
    }

    /// How many frames it moves until it ends.
    int CountFrames() {
        constexpr int Patience = 15;
        Frame(0);
        for (int frame = 1; frame < Patience; ++frame) {
            Frame(FrameTime);
            if (!slot) {
                return frame;
            }
        }
        return Never;
    }

    /// Where a black line stands that is drawn at x = 400; -1 when it isn't there.
    static std::int32_t LineX() {
        const Pixels screen = Screen();
        for (std::int32_t x = 0; x < 800; ++x) {
            if (screen.At(x, 300).Red() < 128) {
                return x;
            }
        }
        return -1;
    }
    static void PaintLine() { MayFail(GsFillRect(TheGraphics, RECT{400, 0, 401, 600}, {}, Black)); }
};

}  // namespace

TEST_F(Effect, EndsWhenSomebodyWaitsForIt) {
    const auto shake = [](const SShakeParam& param) {
        return [param](const SEffectPlace& place) { return ShakeStart(place, param); };
    };
    const auto vibrate = [](const SVibrateParam& param) {
        return [param](const SEffectPlace& place) { return VibrateStart(place, param); };
    };
    const auto stopped = [](auto start, auto stop) {
        return [start, stop](const SEffectPlace& place) {
            EXPECT_EQ(start(place), S_OK);
            Frame(0);
            return stop(place.slot.Get());
        };
    };
    const SVibrateParam weak{
        .amplitudeX = -10 * One, .decayX = 101 * One, .speed = 21 * One, .sustain = 100, .cycles = 3};
    SVibrateParam still = weak;
    still.speed = 0;
    SVibrateParam endless = weak;
    endless.cycles = SVibrateParam::Endless;
    SVibrateParam endlessAndStill = endless;
    endlessAndStill.speed = 0;
    SFocusLineParam lines;
    FocusLineSetPreset(lines, 11, std::nullopt, Black, true, true);

    struct Case {
        const char* name;
        std::function<HRESULT(const SEffectPlace&)> start;
        int frames;
    };
    const std::vector<Case> cases{
        {"shake", shake({10, 0, 200, 2, 0, true}), 4},
        {"shake without a period", shake({10, 0, 0, 3, 1, false}), 6},
        {"endless shake", shake({10, 0, 200, 0, 0, false}), Never},
        {"endless shake that dies away",
         stopped(shake({10, 0, 200, 0, 0, false}), [](CTaskInfo* task) { return ShakeSetAmount(task, 2); }), 4},
        {"endless shake that ends at once",
         stopped(shake({10, 0, 200, 0, 0, false}), [](CTaskInfo* task) { return ShakeSetAmount(task, 0); }), 2},
        {"vibration", vibrate(weak), 6},
        {"vibration without speed", vibrate(still), 4},
        {"endless vibration", vibrate(endless), Never},
        {"stopped vibration", stopped(vibrate(endless), VibrateStop), 4},
        {"stopped vibration without speed", stopped(vibrate(endlessAndStill), VibrateStop), 2},
        {"vibration that decays at once", vibrate({.speed = One, .sustain = 1}), 2},
        {"flash", [](auto& place) { return FlashStart(place, {.rise = 100, .fall = 100}); }, 4},
        {"flash of no time", [](auto& place) { return FlashStart(place, {.repetitions = 3}); }, 4},
        {"surprise", [](auto& place) { return SurpriseStart(place, {.duration = 100}); }, 3},
        {"surprise of no time", [](auto& place) { return SurpriseStart(place, {}); }, 2},
        {"focus lines", [&](auto& place) { return FocusLineStart(place, 100, lines); }, 6},
        {"endless focus lines", [&](auto& place) { return FocusLineStart(place, 0, lines); }, Never},
        {"stopped focus lines", stopped([&](auto& place) { return FocusLineStart(place, 0, lines); }, FocusLineStop),
         1},
    };
    for (const auto& [name, start, frames] : cases) {
        ASSERT_EQ(start(Place()), S_OK) << name;
        EXPECT_EQ(CountFrames(), frames) << name;
        TaskDestroy(slot);
    }
}

TEST_F(Effect, ShakesTheScreenToAndFro) {
    paint = PaintLine;
    ShakeStart(Place(), {.amplitudeX = 100, .period = 200, .swings = 4, .wave = 0, .decay = true}, true);
    Frame(0);
    std::vector<std::int32_t> places;
    for (int frame = 0; frame < 7; ++frame) {
        Frame(FrameTime);
        places.push_back(LineX());
    }
    EXPECT_EQ(places, (std::vector<std::int32_t>{500, 400, 350, 400, 429, 400, 387}));
    ShakeStart(Place(), {.amplitudeX = 100, .period = 200}, true);
    Frame(0);
    TheSystemInf.SetScreenEffect(false);
    Frame(FrameTime);
    EXPECT_EQ(LineX(), 400) << "the player doesn't want it";
}

TEST_F(Effect, VibratesFromPointToPoint) {
    paint = PaintLine;
    const SVibrateParam param{.amplitudeX = 100 * One, .speed = 10 * One, .sustain = 1000, .cycles = 7};
    VibrateStart(Place(), param);
    ASSERT_EQ(VibrateStart(Place(), param), S_OK) << "again in its slot";
    Frame(0);
    Frame(50);
    EXPECT_NEAR(LineX(), 350, 1);
    Frame(51);
    EXPECT_NEAR(LineX(), 300, 1);
    Frame(50);
    EXPECT_NEAR(LineX(), 400, 1);
}

TEST_F(Effect, ThePadRumblesAsLongAsTheScreenVibrates) {
    const VirtualJoystick joystick(VirtualJoystick::Kind::GamePad);
    C360Controller pad;
    ThePadVibManager.SetPad(&pad);
    ThePadVibManager.Enable(true);
    ASSERT_EQ(VibrateStart(Place(), {.speed = One}), S_OK);
    ThePadVibManager.Update(FrameTime, {.pad = 1});
    EXPECT_EQ(joystick.motors[0], 0x7FFF);
    TaskDestroy(slot);
    ThePadVibManager.Update(FrameTime, {.pad = 1});
    EXPECT_EQ(joystick.motors[0], 0);
    ThePadVibManager.Enable(false);
    ThePadVibManager.SetPad(nullptr);
}

TEST_F(Effect, FlashesInItsPhases) {
    FlashStart(Place(), {.color = Black, .rise = 100, .hold = 10, .fall = 100, .repetitions = 1});
    Frame(0);
    std::vector<int> darkness;
    while (slot) {
        Frame(FrameTime);
        darkness.push_back(255 - Screen().At(400, 300).Red());
    }
    EXPECT_EQ(darkness, (std::vector<int>{127, 255, 255, 255, 128, 0}));
}

TEST_F(Effect, DrawsFocusLinesFromOutside) {
    SFocusLineParam param;
    EXPECT_EQ(FocusLineSetPreset(param, 12, std::nullopt, Black, false, false), E_INVALIDARG);
    ASSERT_EQ(FocusLineSetPreset(param, 9, std::nullopt, Black, false, true), S_OK);
    EXPECT_EQ(param.flags, 0u) << "only a blur flickers";
    param.lengthMax = std::numeric_limits<float>::quiet_NaN();
    FocusLineStart(Place(), 0, param);
    for (int frame = 0; frame < 5; ++frame) {
        Frame(FrameTime);
    }
    const Pixels screen = Screen();
    const auto isDark = [](D3DCOLOR pixel) { return pixel.Red() < 250; };
    EXPECT_GT(std::count_if(screen.colors.begin(), screen.colors.begin() + 800, isDark), 50);
    EXPECT_EQ(screen.At(400, 300).Red(), 255);
    param.lifetime = 0;
    EXPECT_EQ(FocusLineStart(Place(), 0, param), E_INVALIDARG);
    EXPECT_EQ(slot.Get(), nullptr);
}
