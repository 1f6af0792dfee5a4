#include <gtest/gtest.h>

#include <limits>

#include "SceneAssembler.h"
#include "VGScene.h"

namespace {

/// An object whose first track has the keys, after the updates.
SVGSTransform PlayObject(const std::string& keys, std::initializer_list<int> updates) {
    const std::u16string pictures[] = {u""};
    CVGScene scene;
    EXPECT_EQ(scene.Load(AssembleScene("mesh m\nobject o mesh m at 5 0 0\n" + keys, pictures)), S_OK);
    for (const int elapsed : updates) {
        scene.UpdateAnimation(elapsed);
    }
    return scene.GetObjects()[0].offset;
}

/// The first corner of a plane whose material has the keys, after the updates.
SVGSVertex PlayMaterial(const std::string& keys, std::initializer_list<int> updates) {
    const std::u16string pictures[] = {u""};
    CVGScene scene;
    EXPECT_EQ(scene.Load(AssembleScene("mesh m\n plane p color 255 255 255 200\nmaterial p\n" + keys, pictures)), S_OK);
    for (const int elapsed : updates) {
        scene.UpdateAnimation(elapsed);
    }
    return scene.FindMesh(u"m")->vertices[0];
}

}  // namespace

TEST(VGSKeyTrack, PlaysObjects) {
    struct Case {
        const char* keys;
        std::initializer_list<int> updates;
        float x;
    };
    const Case cases[] = {
        // The second key comes first, and the first update only begins it.
        {" move 1 10 0 0\n wait 1\n", {500, 999}, 0},
        {" move 1 10 0 0\n wait 1\n", {500, 1000, 500}, 5},
        {" move 1 10 0 0\n", {500, 250}, 2.5f},
        // What a key leaves of the time goes to the next one.
        {" move 0.5 10 0 0\n wait 0.5\n", {0, 500, 1200}, 14},
        {" move 1 accelerating 10 0 0\n", {0, 500}, 2.5f},
        {" move 1 decelerating 10 0 0\n", {0, 500}, 7.5f},
        {" move 1 10 0 0\n", {0, 500}, 5},
        {" moveStep 1 every 100 1 0 0\n", {0, 250, 60, 100}, 3},
        {" recoverPos\n move 1 10 0 0\n", {0, 1500}, 5},
        {" wait -3\n move 1 10 0 0\n", {0, 500}, 5},
        {" moveStep 1 every -5 1 0 0\n", {0, 10, 10}, 3},
        // Tracks that take no time go round once and end.
        {" move 0 10 0 0\n wait 0\n recoverPos\n", {0, 500}, 0},
        {" moveStep 0 1 0 0\n", {0, 500}, 2},
    };
    for (const auto& [keys, updates, x] : cases) {
        EXPECT_FLOAT_EQ(PlayObject(keys, updates).position.x, x) << keys;
    }
    EXPECT_FLOAT_EQ(PlayObject(" rotate 1 0 90 0\n track 2\n scale 1 0 0 2\n", {0, 500}).rotation.y, 45);
    EXPECT_FLOAT_EQ(PlayObject(" rotate 1 0 90 0\n track 2\n scale 1 0 0 2\n", {0, 500}).scale.z, 1);
}

TEST(VGSKeyTrack, PlaysMaterials) {
    struct Case {
        const char* keys;
        std::initializer_list<int> updates;
        float u, v;
        int alpha;
    };
    const Case cases[] = {
        {" texMove 1 0.5 1\n", {500}, 0.25f, 0.5f, 200},
        {" texMove 1 0.5 1\n wait 1\n", {1600, 100}, 0.5f, 1, 200},  // Nothing is left for the next key.
        {" texMove2 1 0 1 0 0\n", {500, 250}, 0.4375f, 0, 200},
        {" texStep 1 every 100 0.25 0.5\n", {100, 50, 50}, 0.5f, 1, 200},
        {" texStepEx 9 every 100 0.25 0.5\n", {100, 100, 100}, 0.75f, 0, 200},
        {" texStepEx 9 every 100 0.25 0.5\n", {100, 100, 100, 100}, 1, 0.5f, 200},
        {" texStepEx 9 every 100 down 0.25 0.5\n", {100, 100}, 0.25f, 1, 200},
        {" texMove 1 0.5 1\n UVRecover\n wait 1\n", {1000}, 0, 0, 200},
        {" AlphaChange 1 -1\n", {500}, 0, 0, 73},
        {" AlphaChange 1 -1\n", {900}, 0, 0, 0},
        {" AlphaChange 1 1\n", {500}, 0, 0, 255},
        {" AlphaChange 1 -1\n AlphaRecover\n wait 1\n", {1000}, 0, 0, 200},
        {" track 2\n texMove 1 0.5 1\n", {500}, 0, 0, 200},
    };
    for (const auto& [keys, updates, u, v, alpha] : cases) {
        const SVGSVertex vertex = PlayMaterial(keys, updates);
        EXPECT_FLOAT_EQ(vertex.coordinates[0].u, u) << keys;
        EXPECT_FLOAT_EQ(vertex.coordinates[0].v, v) << keys;
        EXPECT_EQ(vertex.color.Alpha(), alpha) << keys;
    }
}

TEST(VGSKeyTrack, WaitsForUnknownCommandsAndStrangeTimes) {
    CVGSMesh mesh;
    CVGSObject object;
    object.mesh = &mesh;
    const auto move = std::array<std::uint32_t, 8>{0, 0, std::bit_cast<std::uint32_t>(10.0f)};
    constexpr float NoNumber = std::numeric_limits<float>::quiet_NaN();
    object.keys[0] = {{1, 1, move}, {99, 0.5f, move}, {0, NoNumber, move}};
    object.UpdateAnimation(0);
    object.UpdateAnimation(400);
    EXPECT_EQ(object.offset.position.x, 0);
    object.UpdateAnimation(600);
    EXPECT_FLOAT_EQ(object.offset.position.x, 5);
    object.keys[0] = {{1, std::numeric_limits<float>::infinity(), move}};
    object.UpdateAnimation(1000000);
}
