// Effects over a picture, frame by frame.
#pragma once

#include "EffectTask.h"
#include "TestGraphics.h"
#include "app/FrameTimer.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "directgraphics/ScreenCopy.h"
#include "tasksystem/TaskControler.h"
#include "threads/Clock.h"
#include "userinterface/UIFControl.h"

class EffectFixture : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        Clock::StartStepping();
        control.ResetRoot();
        ASSERT_EQ(GsCreateScreenCopyTexture(TheGraphics), S_OK);
        TheTaskController = std::make_unique<CTaskController>(control, TheGraphics);
        TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
        CTaskInfo* const scene = TaskCreate(nullptr, u"scene");
        scene->SetReleaseCallback(TaskIdleProc);
        scene->SetStep(TaskIdleProc);
        scene->SetDrawProc(DrawScene);
        scene->Show();
        TaskAttach(nullptr, scene);
        Frame(0);
    }
    void TearDown() override {
        TheTaskController.reset();
        TheScreenCopyTexture.reset();
        Clock::StopStepping();
        GraphicsFixture::TearDown();
    }

    /// The next frame, so many milliseconds after the last one.
    static void Frame(std::uint32_t milliseconds) {
        Clock::Advance(milliseconds);
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        ASSERT_TRUE(TheTaskController->Frame());
    }
    static Pixels Screen() { return ReadScreen(*TheGraphics.GetDevice()); }

    SEffectPlace Place() { return {slot, nullptr, 10, 100}; }

    /// Paints the picture that the effects change. Without it, that is plain white.
    static inline void (*paint)() = nullptr;

    GsUIF::CControl control;
    TaskSlot slot;

private:
    static STaskResult DrawScene(CTaskInfo& /*task*/) {
        const CScene scene;
        MayFail(GsFillRect(TheGraphics, std::nullopt, {}, White));
        if (paint) {
            paint();
        }
        return TaskResult_Yield;
    }
};
