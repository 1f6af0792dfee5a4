#include "FuzzReader.h"
#include "SceneAssembler.h"
#include "VGScene.h"

namespace {

constexpr std::string_view Source = R"(
background sky color 60 80 120
light sun direction 0.3 -1 0.5 diffuse 220 210 190
fog haze start 900 end 2600 color 60 80 120
camera main view 43.5 near 1 far 4000
glow soft blur 4 power 90 shade 0
material water picture water.png transparent
    texMove 4 accelerating 0.5 0
mesh ground
    plane water size 20 0 15 tiles 2 2
    cylinder water size 60 200 60 sides 5
object ground mesh ground at 0 -20 0
    rotate 8 0 360 0
)";

/// Reads a 3D scene and lets it move for some seconds.
const FuzzReader scene(
    "scene",
    [](const MemoryFile& input) {
        constexpr int FrameTime = 100, Frames = 50;
        CVGScene scene;
        if (Failed(scene.Load(input.Bytes()))) {
            return;
        }
        for (int frame = 0; frame < Frames; ++frame) {
            scene.UpdateAnimation(FrameTime);
        }
        scene.UpdateMeshes();
    },
    [] {
        const std::u16string pictures[] = {u"water.png"};
        return FuzzSeeds{AssembleScene(Source, pictures)};
    });

}  // namespace
