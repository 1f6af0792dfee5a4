#include "AnimationWriter.h"
#include "AppFolders.h"
#include "EsoOnePlay.h"
#include "FuzzReader.h"

namespace {

/// Plays the input's layer "main".
void PlayAnimation(const MemoryFile& input) {
    const Path path = input.GetPath();
    const std::size_t name = path.rfind(u'/') + 1, folder = path.rfind(u'/', name - 2) + 1;
    AppFolders().data = path.substr(0, folder);
    CEsoOnePlay::SetArchive(u"none.arc", path.substr(folder, name - folder));
    CEsoOnePlay player;
    player.Initialize();
    if (Failed(player.Load(path.substr(name), u"main"))) {
        return;
    }
    player.SetMode(3);
    player.SetLoop(true);
    for (int frame = 0; frame < 50; ++frame) {
        player.Update(-1, false);
        TheEsoScene.UpdateTree();
        player.UpdateCamera();
    }
}

constexpr std::string_view Source = R"(
layer main 800 600 2
object star add screen
camera view 1 1
texture star star.png
show star
0..1 move star 100 300 0 to 700 300 0
0.5..1.5 curve star 0 0 0 to 9 9 9 by 1 2 3 and 3 2 1
1..2 eye view 0 0 -700 to 0 0 -300
nested glow sparks from 0 to 1.5
layer sparks 64 64 2
object spark
texture spark star.png
show spark
0..2 alpha spark 0 to 100
)";

const FuzzReader animation("animation", PlayAnimation, [] { return FuzzSeeds{MakeAnimation(Source)}; });

}  // namespace
