#include "EsoCamera.h"

#include <gtest/gtest.h>

#include <limits>

#include "EsoFileCameras.h"
#include "Test3DObject.h"
#include "app/CrtRand.h"
#include "app/FrameTimer.h"
#include "direct3d/Direct3DX.h"
#include "threads/Clock.h"

namespace {

void ExpectNear(const D3DVECTOR& a, const D3DVECTOR& b) {
    EXPECT_LT(D3DXVec3Length(a - b), 0.01f) << a.x << ' ' << a.y << ' ' << a.z;
}

}  // namespace

TEST(EsoCamera, ZoomMovesTheEyeAndMirroringChangesSides) {
    CEsoCamera camera;
    camera.SetAt({100, 0, 0});
    camera.SetEye({100, 0, -750});
    camera.SetZoom(2);
    camera.Update();
    ExpectNear(camera.GetComputedEye(), {100, 0, -375});
    camera.SetZoom(0.5f);
    camera.SetRoll(30);
    camera.SetMirror(true);
    camera.Update();
    ExpectNear(camera.GetComputedEye(), {-100, 0, -1500});
    ExpectNear(camera.GetComputedAt(), {-100, 0, 0});
    EXPECT_EQ(camera.GetComputedRoll(), -30);
}

TEST(EsoCamera, KeepsItsLastViewWhereANewOneMakesNoSense) {
    const std::function<void(CEsoCamera&)> senseless[] = {
        [](CEsoCamera& camera) { camera.SetEye(camera.GetAt()); },
        [](CEsoCamera& camera) {
            camera.SetEye(camera.GetAt() + D3DVECTOR{0, 500, 0});
        },
        [](CEsoCamera& camera) { camera.SetZoomValue(0); },
        [](CEsoCamera& camera) { camera.SetPitch(std::numeric_limits<float>::quiet_NaN()); },
    };
    for (const auto& change : senseless) {
        CEsoCamera camera;
        camera.SetAt({0, 100, 0});
        camera.SetEye({0, 100, -500});
        camera.Update();
        change(camera);
        camera.Update();
        camera.UpdateOrbit();
        ExpectNear(camera.GetComputedAt(), {0, 100, 0});
        EXPECT_LT(camera.GetComputedEye().z, -400);
    }
}

TEST(EsoCamera, ShakesAtTheAnimationsPaceAndComesToRest) {
    Clock::StartStepping();
    TheFrameTimer.Update();
    CEsoCamera camera;
    camera.SetShake({.interval = 3, .x = 50, .y = 0, .z = 0, .length = 7});
    std::vector<float> places;
    for (int frame = 0; frame < 8; ++frame) {
        Clock::Advance(33);
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        camera.UpdateShake();
        camera.UpdateShake();
        camera.Update();
        places.push_back(camera.GetComputedEye().x);
    }
    EXPECT_EQ(places[0], places[2]);
    EXPECT_NE(places[2], places[3]);
    EXPECT_EQ(places[3], places[5]);
    ExpectNear(camera.GetComputedEye(), {0, 0, -750});
    Clock::StopStepping();
    TheFrameTimer = {};
}

TEST(EsoCamera, GlidesToAPlace) {
    CEsoCamera camera;
    camera.StartMove({100, 0, -750}, {}, 4);
    for (const float x : {0.0f, 25.0f, 50.0f, 75.0f, 100.0f, 100.0f}) {
        camera.UpdateMove();
        EXPECT_EQ(camera.GetEye().x, x);
    }
    camera.StartMove({300, 0, -750}, {}, 0);
    camera.UpdateMove();
    EXPECT_EQ(camera.GetEye().x, 300);
}

TEST(EsoFileCameras, ChanceChoosesByWeightAndTheNextChoiceGoesBack) {
    CTest3DObject first, second;
    CEsoCamera live;
    CEsoFileCameras cameras;
    cameras.Add(1, 30, first, live);
    cameras.Add(2, 70, second, live);
    EXPECT_EQ(live.GetTarget(), &first);
    int seconds = 0;
    for (int pass = 0; pass < 1000; ++pass) {
        cameras.ForgetChoice();
        cameras.Choose(live);
        seconds += cameras.GetSelected() == 2;
        cameras.Choose(live);
        EXPECT_EQ(cameras.GetSelected(), 1);
    }
    EXPECT_NEAR(seconds, 700, 60);
    cameras.Select(19, live);
    EXPECT_EQ(cameras.GetSelected(), 1);
    cameras.Clear(live);
    EXPECT_EQ(live.GetTarget(), nullptr);
}

TEST(EsoFileCameras, LeaveTheSceneEvenWhenTwoObjectsShareANumber) {
    const CTest3DObject first, second;
    CEsoCamera live;
    CEsoFileCameras cameras;
    cameras.Add(1, 0, first, live);
    cameras.Add(1, 0, second, live);
    cameras.Clear(live);
    EXPECT_EQ(live.GetTarget(), nullptr);
}
