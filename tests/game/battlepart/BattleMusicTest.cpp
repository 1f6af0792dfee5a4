#include <gtest/gtest.h>

#include "AppFolders.h"
#include "BattleFlow.h"
#include "SoundWriter.h"
#include "TestFiles.h"
#include "sound/SoundDevice.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"

TEST(BattleMusic, ComesBackWhileItStillFadesOut) {
    const TempFolder folder;
    const std::vector<std::byte> tune =
        MakePelariStream({.channels = 1, .samples = std::vector<std::int16_t>(44100, 8000)});
    folder.Put("data/bgm0000.bin", MakePelariPack(std::vector<std::vector<std::byte>>(4, tune)));
    AppFolders().data = folder.Root() + u"data/";
    SystemInfResetAll();
    SoundDevice::OpenStepped();
    BattlePlayBgm(3);
    BattlePlayBgm(0);
    BattlePlayBgm(3);  // the next battle follows at once
    SoundFrame(1000);
    EXPECT_EQ(SoundGetState(3, SoundKind::Bgm), SoundState::Playing);
    SoundShutdown();
    AppFolders() = {};
}
