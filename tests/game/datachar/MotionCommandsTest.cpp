#include "MotionCommands.h"

#include <gtest/gtest.h>

namespace {

SMotionKey Key(std::uint32_t command, float milliseconds, std::int32_t first, D3DVECTOR vector = {}) {
    return {command, milliseconds, {std::bit_cast<float>(first), 0, vector.x, vector.y, vector.z}};
}

}  // namespace

TEST(MotionCommands, ObjectsGoOnWithWhatAKeyLeaves) {
    SPlacedMotion object;
    object.base.position = {7, 0, 0};
    TMotionTrack<SPlacedMotion> track(ObjectKeyCommands(),
                                      {Key(1, 1000, 0, {10, 0, 0}), Key(2, 1000, 250, {0, 1, 0}), Key(7, 500, 0)});
    track.Update(object, 0.5f);
    EXPECT_EQ(object.offset.position, (D3DVECTOR{5, 0, 0}));
    track.Update(object, 0.8f);
    EXPECT_EQ(object.offset.position, (D3DVECTOR{10, 1, 0})) << "the first step's 250 ms are over";
    track.Update(object, 0.8f);
    EXPECT_EQ(object.current.position.x, 7) << "recovered at once";
    EXPECT_NEAR(object.offset.position.x, 1, 0.0001) << "and moving again";
}

TEST(MotionCommands, TexturesMoveByTheirCoordinates) {
    std::array<float, 10> vertices{};  // two, each a number and two pairs of coordinates
    STextureMotion texture{std::as_writable_bytes(std::span(vertices)), 20, 1, {1}};
    TMotionTrack<STextureMotion> track(TextureKeyCommands(), {Key(1, 1000, 2, {1, 2, 0})});
    track.Update(texture, 0.5f);
    EXPECT_EQ(vertices, (std::array<float, 10>{0, 0, 0, 0, 0, 0, 0, 0, 0.75f, 1.5f}));
}

TEST(MotionCommands, TheCameraTurnsAboutItself) {
    SCameraMotion camera;
    TMotionTrack<SCameraMotion> track(CameraKeyCommands(), {Key(2, 1000, 0, {0, 90, 0})});
    track.Update(camera, 1);
    EXPECT_NEAR(camera.lookAt.x, 100, 0.001);
    EXPECT_NEAR(camera.lookAt.z, 0, 0.001);
    EXPECT_NEAR(camera.direction.x, -1, 0.001);
    EXPECT_FLOAT_EQ(camera.distance, 100);
}
