#include "AppFolders.h"
#include "EsoOnePlay.h"
#include "FuzzReader.h"

namespace {

/// Samples have a layer "main".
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

const FuzzReader animation("animation", PlayAnimation);

}  // namespace
