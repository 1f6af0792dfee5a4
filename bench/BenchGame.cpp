#include "BenchGame.h"

#include "AppFolders.h"
#include "SaveParts.h"
#include "TableBench.h"
#include "app/FrameTimer.h"
#include "app/ThreadWorker.h"
#include "savecontrol/LocalSaveData.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/FontTable.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/ControlGuide.h"

BenchGame::BenchGame() {
    AppFolders().data = SampleDataFolder();
    JoinSaveParts();
    m_isReady = m_screen.Open() && Succeeded(TheControlGuide.Load());
    if (!m_isReady) {
        return;
    }
    FontTableRegisterAll(u"");
    TheThreadWorker.Start();
    TheSystemInf.SetScreenAnimation(false);
    GsUIF::TheUIControl.ResetRoot();
    TheTaskController = std::make_unique<CTaskController>(GsUIF::TheUIControl, TheGraphics);
    TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
}

BenchGame::~BenchGame() {
    TheTaskController.reset();
    TheLocalSaveData().Reset();
    GsUIF::TheUIControl.Clear();
    TheControlGuide.Release();
    TheThreadWorker.Stop();
    FontTableRemoveAll();
    TheGraphics.Release();
    AppFolders() = {};
}

void BenchGame::Frame() {
    TheFrameTimer.EndFrame();
    TheFrameTimer.Update();
    TheTaskController->Frame();
}
