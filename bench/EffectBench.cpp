#include "EffectBench.h"

#include <cstdio>
#include <ctime>

#include "BenchScreen.h"
#include "Counters.h"
#include "FocusLine.h"
#include "Transition.h"
#include "app/FrameTimer.h"
#include "directgraphics/ScreenCopy.h"
#include "tasksystem/TaskControler.h"
#include "threads/Clock.h"
#include "userinterface/UIFControl.h"

namespace {

constexpr int Frames = 100;

/// The game's drawing device with one effect on it.
class EffectBench {
public:
    EffectBench() {
        m_open = m_screen.OpenOn(TheGraphics) && Succeeded(GsCreateScreenCopyTexture(TheGraphics));
        Clock::StartStepping();
        m_control.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(m_control, TheGraphics);
        TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
        TaskSlot other;
        CTaskInfo* const task = TaskCreate(&other);
        task->SetStep(TaskIdleProc);
        task->SetReleaseCallback(TaskIdleProc);
        TaskAttach(nullptr, task);
        m_allocationsWithout = m_open ? CountFrameAllocations() : 0;
        TaskDeactivate(other);
    }
    ~EffectBench() {
        TheTaskController.reset();
        TheScreenCopyTexture.reset();
        TheGraphics.Release();
        Clock::StopStepping();
    }

    static void Frame(std::uint32_t milliseconds) {
        Clock::Advance(milliseconds);
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        TheTaskController->Frame();
        MayFail(TheGraphics.Present());
    }

    /// The frames lie a millisecond apart: one that equals the last isn't drawn.
    std::string Measure() const {
        if (!m_open || !slot) {
            return "no drawing device";
        }
        const std::clock_t start = std::clock();
        const std::size_t allocations = CountFrameAllocations();
        const double seconds = double(std::clock() - start) / CLOCKS_PER_SEC;
        char text[80];
        std::snprintf(text, sizeof text, "%.2f ms, %d allocations more than without", seconds * 1000 / Frames,
                      static_cast<int>(allocations / Frames) - static_cast<int>(m_allocationsWithout / Frames));
        return text;
    }

    TaskSlot slot;

private:
    /// Runs the frames and counts the allocations that they make.
    static std::size_t CountFrameAllocations() {
        const std::size_t before = AllocationsSoFar();
        for (int frame = 0; frame < Frames; ++frame) {
            Frame(1);
        }
        return AllocationsSoFar() - before;
    }

    BenchScreen m_screen;
    GsUIF::CControl m_control;
    bool m_open = false;
    std::size_t m_allocationsWithout = 0;
};

}  // namespace

std::string MeasureTransition() {
    EffectBench bench;
    MayFail(TransMosaicStart({bench.slot, nullptr, 0, 2000}));
    for (int frame = 0; frame < 6; ++frame) {
        EffectBench::Frame(100);
    }
    return bench.Measure();
}

std::string MeasureFocusLines() {
    EffectBench bench;
    SFocusLineParam param;
    MayFail(FocusLineSetPreset(param, 11, std::nullopt, White, false, false));
    param.linesPerSpawn = 100;
    MayFail(FocusLineStart({bench.slot, nullptr, 0, 0}, 0, param));
    EffectBench::Frame(0);
    EffectBench::Frame(100);
    EffectBench::Frame(50);
    return bench.Measure();
}
