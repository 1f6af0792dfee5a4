#include "FieldMapBench.h"

#include <filesystem>
#include <fstream>

#include "AppFolders.h"
#include "BenchScreen.h"
#include "FieldMap.h"
#include "FieldMapDefData.h"
#include "FieldMapSaveData.h"
#include "SaveParts.h"
#include "WindowBench.h"
#include "app/FrameTimer.h"
#include "app/ThreadWorker.h"
#include "files/Folders.h"
#include "savecontrol/LocalSaveData.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"
#include "textcontrol/FontTable.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/ControlGuide.h"

namespace {

constexpr int PlaceCount = 10;

/// Ten places below each other, a face at each.
HRESULT PrepareMap() {
    CFieldMapSaveData& record = *CurrentGameState().Find(FieldMapSavePart);
    std::string map = "Bg \"town.wag\";\n";
    for (int n = 0; n < PlaceCount; ++n) {
        const std::string name = "Place " + std::to_string(n);
        map += "Place \"" + name + "\" { Position 20 " + std::to_string(50 * n) + "; }\n";
        TRY(record.AddEvent({1, n % 3, u"event", FromUtf8(name), u"", u""}));
    }
    const std::string path = std::filesystem::temp_directory_path() / "kestrova-bench-map.dtax";
    std::ofstream(path) << map;
    File file;
    TRY(file.Open(FromUtf8(path), FileMode::Read));
    std::filesystem::remove(path);
    return TheFieldMapDefinition.Parse(file, static_cast<std::uint32_t>(map.size()), false);
}

/// Until the player could choose.
HRESULT OpenMap(TaskSlot& map, bool& byMouse) {
    constexpr int Frames = 100;
    TRY(FieldMapTaskCreate(map, *TheTaskController->GetFirstRoot(), byMouse, 0));
    TRY(FieldMapSetInputEnable(map, true));
    for (int frame = 0; frame < Frames; ++frame) {
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        TheTaskController->Frame();
    }
    return FieldMapIsFinished(map) ? S_OK : E_FAIL;
}

}  // namespace

std::string MeasureFieldMap() {
    BenchScreen screen(TheGraphics);
    const std::u16string program = ProgramPath();
    AppFolders().data = program.substr(0, program.rfind(u'/')) + u"/../game/data/";
    JoinSaveParts();
    if (!screen.Open() || Failed(PrepareMap()) || Failed(TheControlGuide.Load())) {
        return "no drawing device, or no sample game";
    }
    FontTableRegisterAll(u"");
    TheThreadWorker.Start();
    TheSystemInf.SetScreenAnimation(false);
    GsUIF::TheUIControl.ResetRoot();
    TheTaskController = std::make_unique<CTaskController>(GsUIF::TheUIControl, TheGraphics);
    TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);

    TaskSlot map;
    bool byMouse = false;
    const std::string result = Succeeded(OpenMap(map, byMouse)) ? MeasureTaskDrawing(map) : "the map doesn't open";

    TheTaskController.reset();
    TheFieldMapDefinition.Reset();
    TheLocalSaveData().Reset();
    GsUIF::TheUIControl.Clear();
    TheControlGuide.Release();
    TheThreadWorker.Stop();
    FontTableRemoveAll();
    TheGraphics.Release();
    return result;
}
