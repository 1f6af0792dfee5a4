#include "AppFolders.h"
#include "DataChar.h"
#include "FuzzReader.h"
#include "GameTables.h"
#include "savecontrol/LocalSceneParam.h"
#include "soundcontrol/SoundStack.h"
#include "systemoption/AnalogKeySetting.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"
#include "user/BitSwitchDynamic.h"

namespace {

const FuzzReader settings("settings", [](const MemoryFile& input) {
    CSystemInf record;
    CKeyAssignInfo keys;
    CAnalogKeySettingPack analog;
    SystemInfReadFile(input.GetPath(), record, keys, analog);
});
const FuzzReader readText("read-text", [](const MemoryFile& input) { CBitSwitchDynamic().Load(input.Open()); });
const FuzzReader scene("scene", [](const MemoryFile& input) {
    File file = input.Open();
    CLocalSceneParam().ReadChunk(file);
});
const FuzzReader soundStates("sound-states", [](const MemoryFile& input) {
    File file = input.Open();
    AdvSound::CSoundStack().ReadChunk(file);
});
/// With tables it reaches everything: run it where the sample's data lies in "data".
const FuzzReader gameData("game-data", [](const MemoryFile& input) {
    static const bool loaded = [] {
        AppFolders().data = u"data/";
        return Succeeded(LoadDataChar());
    }();
    static_cast<void>(loaded);
    File file = input.Open();
    CDataChar().Read(file);
});

}  // namespace
