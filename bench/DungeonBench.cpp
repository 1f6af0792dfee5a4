#include "DungeonBench.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <thread>

#include "AppFolders.h"
#include "Bench.h"
#include "BenchScreen.h"
#include "Counters.h"
#include "DungeonEncounters.h"
#include "DungeonFloors.h"
#include "DungeonQuests.h"
#include "FrameCost.h"
#include "GameSaveParts.h"
#include "MazeView.h"
#include "TableBench.h"
#include "app/ThreadWorker.h"
#include "directgraphics/Scene.h"
#include "savecontrol/LocalSaveData.h"

namespace {

HRESULT LoadView(CMazeView& view) {
    TRY(view.Load(1));
    for (HRESULT failure = S_OK; !view.IsLoaded(failure);) {
        TRY(failure);
        std::this_thread::yield();
    }
    return view.LoadScenes(false);
}

/// While the party turns, it sees what lies ahead and what lies to the right.
void DrawFrame(CMazeView& view, SDungeonState& dungeon, DrawsNeeded& needed, bool isTurning) {
    constexpr std::int32_t Ahead = 1, ToTheRight = 2;
    view.BuildView(dungeon, Ahead);
    view.ResetCamera(Ahead);
    if (isTurning) {
        view.BuildView(dungeon, ToTheRight, true);
        view.TurnCamera(Ahead, 45);
    }
    view.Update(dungeon.floor.maze);
    if (const CScene scene; scene) {
        MayFail(view.Draw());
        MayFail(view.DrawMap(dungeon));
    }
    needed.Draw();
}

/// Without presenting: there a software driver fills the pixels.
double SecondsOfCalls(const std::function<void()>& draw) {
    constexpr int Frames = 300;
    double least = 1e30;
    for (int frame = 0; frame < Frames; ++frame) {
        least = std::min(least, BestOf(1, draw));
        MayFail(TheGraphics.Present());
    }
    return least;
}

std::string MeasureFrames(CMazeView& view, SDungeonState& dungeon) {
    DrawsNeeded needed(*TheGraphics.GetDevice());
    std::string result;
    for (const bool isTurning : {false, true}) {
        const auto draw = [&] { DrawFrame(view, dungeon, needed, isTurning); };
        const double seconds = SecondsOfCalls(draw);
        const std::size_t before = AllocationsSoFar();
        draw();
        char part[64];
        std::snprintf(part, sizeof(part), "%s%.2f ms, %zu allocations", isTurning ? "; turning: " : "", seconds * 1000,
                      AllocationsSoFar() - before);
        result += part;
    }
    return result;
}

/// How long it takes to draw the first frame of a new floor, and the first one after ReleaseScenes.
std::string MeasureArrivals(CMazeView& view, SDungeonState& dungeon) {
    constexpr int Runs = 20;
    DrawsNeeded needed(*TheGraphics.GetDevice());
    bool isWhole = true;
    const auto arrive = [&] {
        isWhole = Succeeded(view.LoadScenes(false)) && isWhole;
        DrawFrame(view, dungeon, needed, false);
        MayFail(TheGraphics.Present());
    };
    const double descent = BestOf(Runs, [&] {
        isWhole = Succeeded(SetupRandomFloor(dungeon)) && isWhole;
        arrive();
    });
    double wayBack = 1e30;
    for (int run = 0; run < Runs; ++run) {
        view.ReleaseScenes();
        wayBack = std::min(wayBack, BestOf(1, arrive));
    }
    if (!isWhole) {
        return "a floor can't be loaded";
    }
    char result[64];
    std::snprintf(result, sizeof(result), "%.1f ms; %.1f ms", descent * 1000, wayBack * 1000);
    return result;
}

std::string MeasureInDungeon(std::string (*measure)(CMazeView& view, SDungeonState& dungeon)) {
    AppFolders().data = SampleDataFolder();
    JoinGameSaveParts();
    BenchScreen screen(TheGraphics);
    SDungeonState dungeon(DungeonRecord());
    dungeon.record.place = dungeon.record.floor = 1;
    TheThreadWorker.Start();
    std::string result = "no drawing device, or no sample game";
    if (screen.Open() && Succeeded(dungeon.tables.Load(1, 1)) && Succeeded(SetupRandomFloor(dungeon))) {
        CMazeView view;
        result = Succeeded(LoadView(view)) ? measure(view, dungeon) : "the view can't be loaded";
    }
    TheThreadWorker.Stop();
    TheGraphics.Release();
    AppFolders() = {};
    return result;
}

}  // namespace

std::string MeasureDungeonFloor() {
    constexpr int Floors = 500;
    AppFolders().data = SampleDataFolder();
    JoinGameSaveParts();
    SDungeonState dungeon(DungeonRecord());
    dungeon.record.place = 1;
    bool isMade = Succeeded(dungeon.tables.Load(1, 1)) && Succeeded(LoadFloorPartyTables(dungeon.record));
    const SEnemyChoiceTable* const contents = RowAt(dungeon.tables.contents, 0);
    const double seconds = isMade && contents ? BestOf(3,
                                                       [&] {
                                                           for (int i = 0; i < Floors; ++i) {
                                                               MakeRandomFloor(dungeon, *contents);
                                                           }
                                                       })
                                              : 0;
    isMade = isMade && !dungeon.floor.maze.objects.Of(MazeObjectKind::Enemy).empty();
    AppFolders() = {};
    if (!isMade) {
        return "the sample's dungeon can't be made";
    }
    char line[64];
    std::snprintf(line, sizeof(line), "%.2f ms", seconds * 1000 / Floors);
    return line;
}

std::string MeasureDungeonView() {
    return MeasureInDungeon(MeasureFrames);
}

std::string MeasureDungeonArrivals() {
    return MeasureInDungeon(MeasureArrivals);
}
