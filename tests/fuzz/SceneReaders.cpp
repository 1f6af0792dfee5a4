#include "FuzzReader.h"
#include "VGScene.h"

namespace {

/// Reads a 3D scene and lets it move for some seconds.
const FuzzReader scene("scene", [](const MemoryFile& input) {
    constexpr int FrameTime = 100, Frames = 50;
    CVGScene scene;
    if (Failed(scene.Load(input.Bytes()))) {
        return;
    }
    for (int frame = 0; frame < Frames; ++frame) {
        scene.UpdateAnimation(FrameTime);
    }
    scene.UpdateMeshes();
});

}  // namespace
