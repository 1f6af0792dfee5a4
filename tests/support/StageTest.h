// Scripts that put pictures on a real screen, frame by frame.
#pragma once

#include "MainWindow.h"
#include "PictureWriter.h"
#include "ScriptTest.h"
#include "TestGraphics.h"
#include "WagWriter.h"
#include "advobject/AdvObjectManager.h"
#include "advobject/AdvObjectScript.h"
#include "advobject/AdvObjectSnapshot.h"
#include "app/FrameTimer.h"
#include "app/ThreadWorker.h"
#include "systemoption/SystemInf.h"
#include "threads/Clock.h"

inline constexpr D3DCOLOR Nothing{0xFF000000}, Grey{0xFF808080}, Red{0xFFFF0000}, Green{0xFF00FF00}, Blue{0xFF0000FF};

class StageTest : public ScriptTest, protected TestScreen {
protected:
    void SetUp() override {
        MarkMainThread();
        JoinObjectsSavePart();
        Clock::StartStepping();
        TheFrameTimer.Update();
        OpenScreen();
        TheThreadWorker.Start();
        TheSystemInf.SetDefaults();
        ScriptTest::SetUp();
        commands.Add(ObjectCommands());
        commands.Add(ObjectMotionCommands());
        StartController();

        static const std::vector<std::byte> backgrounds =
            MakePictures(u"bg0000.wag", {{{800, 600}, Grey}, {{800, 600}, Blue}});
        static const std::vector<std::byte> bustups =
            MakePictures(u"bu0000.wag", {{{100, 200}, Red}, {{40, 40}, Green}});
        folder.Put("data/bg0000.wag", backgrounds);
        folder.Put("data/bu0000.wag", bustups);
        ASSERT_EQ(AdvObject::InitImageBuffer(2), S_OK);
    }
    void TearDown() override {
        ScriptTest::TearDown();
        TheObjectManager.DeleteAll();
        TheThreadWorker.Stop();
        CloseScreen();
        Clock::StopStepping();
        TheFrameTimer = {};
    }

    struct Plain {
        SIZE size;
        D3DCOLOR color;
    };
    static std::vector<std::byte> MakePictures(std::u16string_view file, const std::vector<Plain>& pictures) {
        std::vector<WagEntry> entries;
        for (const Plain& plain : pictures) {
            entries.push_back({.picture = EncodePng({static_cast<std::uint32_t>(plain.size.cx),
                                                     static_cast<std::uint32_t>(plain.size.cy),
                                                     [&](int, int) { return plain.color; }})});
        }
        return MakeWag(file, entries);
    }

    void StartController() {
        TheTaskController = std::make_unique<CTaskController>(control, TheGraphics);
        TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
        CreateInterpreter();
        task->Set(TaskFlag::Paused);
        TheTaskController->Frame();  // new tasks move from the next one on
    }

    STaskResult Run(std::string_view source) {
        const STaskResult result = ScriptTest::Run(source);
        task->Set(TaskFlag::Paused);
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        TheTaskController->Frame();  // it takes no time; new objects move from the next one on
        task->Set(TaskFlag::Paused, false);
        return result;
    }

    /// Runs a frame. Background jobs that are under way end before it.
    Pixels Frame(std::uint32_t milliseconds = 10) {
        Clock::Advance(milliseconds);
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        TheThreadWorker.AccountFrameTime(milliseconds);
        EXPECT_TRUE(TheTaskController->Frame());
        return ReadScreen(*TheGraphics.GetDevice());
    }

    /// A green square of 40 pixels with its corner in the middle of the screen.
    AdvObject::CObject& CreatePicture(std::uint32_t id) {
        AdvObject::CObject& object = *TheObjectManager.CreateObject(id, 0, 0, u"picture");
        object.SetImage(AdvObject::MakeImageId(AdvObject::ImageBank::Bustup, 1));
        object.SetPosition({400, 300});
        EXPECT_EQ(object.LoadImage(), S_OK);
        EXPECT_EQ(object.WaitImageLoad(true), S_OK);
        Frame(0);
        return object;
    }
    static AdvObject::CObject& Object(std::uint32_t id) { return *TheObjectManager.FindObject(id); }
};
