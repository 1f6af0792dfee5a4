#include "FieldMapBench.h"

#include <filesystem>
#include <fstream>

#include "BenchGame.h"
#include "FieldMap.h"
#include "FieldMapDefData.h"
#include "FieldMapSaveData.h"
#include "WindowBench.h"
#include "savecontrol/LocalSaveData.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"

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
        BenchGame::Frame();
    }
    return FieldMapIsFinished(map) ? S_OK : E_FAIL;
}

}  // namespace

std::string MeasureFieldMap() {
    const BenchGame game;
    if (!game.IsReady() || Failed(PrepareMap())) {
        return "no drawing device, or no sample game";
    }
    TaskSlot map;
    bool byMouse = false;
    const std::string result = Succeeded(OpenMap(map, byMouse)) ? MeasureTaskDrawing(map) : "the map doesn't open";
    TaskKill(map);
    TheFieldMapDefinition.Reset();
    return result;
}
