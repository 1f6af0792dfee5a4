// What the scheduler costs.
#include "TaskBench.h"

#include <sstream>

#include "Bench.h"
#include "BenchScreen.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "userinterface/UIFControl.h"

namespace {

constexpr int Tasks = 200;
constexpr int Frames = 500;

double MicrosecondsPerFrame() {
    const double seconds = BestOf(5, [] {
        for (int frame = 0; frame < Frames; ++frame) {
            TheTaskController->Frame();
        }
    });
    return seconds * 1e6 / Frames;
}

void AddIdleTask() {
    CTaskInfo* const task = TaskCreate(nullptr);
    task->SetReleaseCallback(TaskIdleProc);
    task->SetStep(TaskIdleProc);
    task->SetDrawProc(TaskIdleProc);
    task->Show();
    TaskAttach(nullptr, task);
}

}  // namespace

std::string MeasureTaskFrame() {
    BenchScreen screen;
    if (!screen.Open()) {
        return "no drawing device";
    }
    GsUIF::CControl control;
    control.ResetRoot();
    TheTaskController = std::make_unique<CTaskController>(control, screen.graphics);
    TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
    const double without = MicrosecondsPerFrame();
    for (int i = 0; i < Tasks; ++i) {
        AddIdleTask();
    }
    const double with = MicrosecondsPerFrame();
    TheTaskController.reset();

    std::ostringstream line;
    line.precision(3);
    line << with / without << "  (" << with << " us, " << without << " us)";
    return line.str();
}
