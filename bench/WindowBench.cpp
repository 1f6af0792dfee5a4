#include "WindowBench.h"

#include <algorithm>
#include <cstdio>

#include "AppFolders.h"
#include "Bench.h"
#include "BenchScreen.h"
#include "Counters.h"
#include "app/ThreadWorker.h"
#include "directgraphics/ScreenCopy.h"
#include "files/Folders.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "textcontrol/FontTable.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/AdvWindow.h"
#include "windowcontrol/SkinDatabase.h"

namespace {

constexpr int Frames = 100;

/// Needs the sample game beside the program.
HRESULT LoadSkins() {
    const std::u16string program = ProgramPath();
    AppFolders().data = program.substr(0, program.rfind(u'/')) + u"/../game/data/";
    TheThreadWorker.Start();
    JobId job = 0;
    TRY(WindowSkinInitStart(job));
    TRY(JobWait(job));
    return JobPoll(job);
}

}  // namespace

std::string MeasureTaskDrawing(TaskSlot& task) {
    std::size_t allocations = 0;
    double frame = 1e30;
    for (int i = 0; i < Frames; ++i) {
        TheGraphics.Present();  // outside of what is measured: there a software driver fills the pixels
        const std::size_t before = AllocationsSoFar();
        frame = std::min(frame, BestOf(1, [&] { task->RunDraw(); }));
        allocations += i == 0 ? 0 : AllocationsSoFar() - before;  // the first frame makes the glyphs
    }
    char text[128];
    std::snprintf(text, sizeof text, "%.0f us a frame; %zu allocations in %d frames", frame * 1e6, allocations,
                  Frames - 1);
    return text;
}

std::string MeasureMessageWindow() {
    BenchScreen screen(TheGraphics);
    if (!screen.Open() || Failed(LoadSkins())) {
        return "no drawing device, or no sample game";
    }
    FontTableRegisterAll(u"");
    GsCreateScreenCopyTexture(TheGraphics);
    GsUIF::TheUIControl.ResetRoot();
    TheTaskController = std::make_unique<CTaskController>(GsUIF::TheUIControl, TheGraphics);

    const std::string line = WideToMb(u"沒有光，出海的船就找不到回家的路。");
    const std::vector<std::string> page{WideToMb(u"艾莉希亞"), line, line, line};
    const CAdvTextInfoPack pack;
    TaskSlot window;
    AdvWindowCreate(window, nullptr, {.pack = &pack, .faceEdge = 256});
    AdvWindowSetSkinByName(window, u"Normal");
    AdvWindowSetPlacement(window, POINT{0, 436}, SIZE{-1, -1});
    AdvWindowSetText(window, {.records = page, .startsWithName = true});
    AdvWindowSetFace(window, 1);
    AdvWindowFinishText(window);
    AdvWindowShow(window, false);
    const std::string result = MeasureTaskDrawing(window);

    TheTaskController.reset();
    GsUIF::TheUIControl.Clear();
    WindowSkinRelease();
    TheThreadWorker.Stop();
    TheScreenCopyTexture.reset();
    FontTableRemoveAll();
    TheGraphics.Release();
    return result;
}
