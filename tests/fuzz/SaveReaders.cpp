#include <cstdio>

#include "AppFolders.h"
#include "DataChar.h"
#include "FuzzReader.h"
#include "FuzzScreen.h"
#include "GameTables.h"
#include "SaveParts.h"
#include "TestFiles.h"
#include "VariableWriter.h"
#include "advobject/AdvObjectManager.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ParamAccess3.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundStack.h"
#include "systemoption/AnalogKeySetting.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"
#include "user/BitSwitchDynamic.h"

namespace {

/// What the writer puts into a file.
template <typename Write>
FuzzSeeds Written(Write&& write) {
    const TempFolder folder;
    const Path path = folder.Root() + u"seed";
    File file;
    if (Failed(file.Open(path, FileMode::Create)) || Failed(write(file))) {
        std::abort();
    }
    return {Bytes(ReadAll(path))};
}
template <typename Record>
FuzzSeeds WriteEmpty() {
    return Written([](File& file) { return Record().WriteChunk(file); });
}

/// The running game, with one variable.
CLocalSaveData& Save() {
    static const TempFolder folder;
    static const bool ready = [] {
        OpenFuzzScreen();  // for the picture in the save
        AppFolders().data = folder.Root();
        folder.Put("tev/sarvel.var", WriteVariableFile(ParseVariableSource("local gold")));
        JoinSaveParts();
        return Succeeded(ScenarioVariablesInit()) && Succeeded(TheLocalSaveData().Initialize());
    }();
    return ready ? TheLocalSaveData() : (std::abort(), TheLocalSaveData());
}

const FuzzReader settings(
    "settings",
    [](const MemoryFile& input) {
        CSystemInf record;
        CKeyAssignInfo keys;
        CAnalogKeySettingPack analog;
        SystemInfReadFile(input.GetPath(), record, keys, analog);
    },
    [] {
        return Written(
            [](File& file) { return SystemInfWrite(file, CSystemInf(), CKeyAssignInfo(), CAnalogKeySettingPack()); });
    });
const FuzzReader readText(
    "read-text", [](const MemoryFile& input) { CBitSwitchDynamic().Load(input.Open()); },
    [] {
        CBitSwitchDynamic flags;
        flags.SetBit(u"main", 3);
        return Written([&flags](File& file) { return flags.Save(file); });
    });
const FuzzReader scene(
    "save-scene",
    [](const MemoryFile& input) {
        File file = input.Open();
        CLocalSceneParam().ReadChunk(file);
    },
    WriteEmpty<CLocalSceneParam>);
const FuzzReader soundStates(
    "sound-states",
    [](const MemoryFile& input) {
        File file = input.Open();
        AdvSound::CSoundStack().ReadChunk(file);
    },
    WriteEmpty<AdvSound::CSoundStack>);
/// With one variable.
void MakeStore(CScenarioVariable& store) {
    static CScenarioVariableNameList names;
    static const HRESULT added = names.Add(u"a", 0);
    if (Failed(added) || Failed(store.Create(1, &names))) {
        std::abort();
    }
}
const FuzzReader savedVariables(
    "saved-variables",
    [](const MemoryFile& input) {
        CScenarioVariable store;
        MakeStore(store);
        File file = input.Open();
        store.ReadChunk(file);
    },
    [] {
        CScenarioVariable store;
        MakeStore(store);
        return Written([&store](File& file) { return store.WriteChunk(file); });
    });
const FuzzReader savedCalls(
    "saved-calls",
    [](const MemoryFile& input) {
        ScriptParamStack stack;
        File file = input.Open();
        CParamAccess3::Read(file, stack);
    },
    [] {
        const ScriptParamStack stack{{{ParamType::Parameter, 0}}, {{ParamType::Integer, 1}}};
        return Written([&stack](File& file) { return CParamAccess3::Write(file, stack); });
    });
const FuzzReader save(
    "save",
    [](const MemoryFile& input) {
        File file = input.Open();
        Save().Read(file);
    },
    [] { return Written([](File& file) { return Save().Write(file); }); });
/// Without the game's tables it reaches little: run it in the folder where the same build's sample game has its "data".
const FuzzReader gameData(
    "game-data",
    [](const MemoryFile& input) {
        static const bool loaded = [] {
            AppFolders().data = u"data/";
            const bool hasTables = Succeeded(LoadDataChar());
            if (!hasTables) {
                std::fputs("There are no tables in \"data\".\n", stderr);
            }
            return hasTables;
        }();
        static_cast<void>(loaded);
        File file = input.Open();
        CDataChar().Read(file);
    },
    [] { return Written([](File& file) { return CDataChar().Write(file); }); });
const FuzzReader stage(
    "save-stage",
    [](const MemoryFile& input) {
        File file = input.Open();
        AdvObject::CObjectSnapshot snapshot;
        if (Succeeded(snapshot.ReadChunk(file))) {
            TheObjectManager.LoadState(snapshot);
            TheObjectManager.SaveState();
        }
    },
    [] {
        TheObjectManager.CreateObject(1, 2, 0, u"figure");
        return Written([](File& file) { return TheObjectManager.SaveState().WriteChunk(file); });
    });
const FuzzReader sounds(
    "save-sounds",
    [](const MemoryFile& input) {
        File file = input.Open();
        AdvSound::CSndSnapshot snapshot;
        if (Succeeded(snapshot.ReadChunk(file))) {
            TheSndManager.LoadState(snapshot);
            TheSndManager.SaveState();
        }
    },
    [] {
        TheSndManager.Play(AdvSound::MakeKey(SoundKind::Bgm, 1), 0, 0, 200, true);
        return Written([](File& file) { return TheSndManager.SaveState().WriteChunk(file); });
    });

}  // namespace
