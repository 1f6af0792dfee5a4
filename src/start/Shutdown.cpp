#include "Shutdown.h"

#include "ExitErrorReport.h"
#include "Game.h"
#include "InputSetup.h"
#include "MainWindow.h"
#include "MsgBox.h"
#include "advobject/AdvObjectManager.h"
#include "app/Log.h"
#include "app/ThreadWorker.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/ScreenCopy.h"
#include "dx/360Controller.h"
#include "savecontrol/GlobalSave.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "textcontrol/Eudc.h"
#include "textcontrol/FontTable.h"
#include "userinterface/UIFControl.h"
#include "window/GameWindow.h"
#include "windowcontrol/SkinDatabase.h"

namespace {

/// The settings remember where the window stood and how the screen was used.
void StoreWindowInSettings(const GameWindow& window) {
    SBootSettings boot = TheSystemInf.GetBootSettings();
    if (TheSystemInf.IsWindowed()) {
        const POINT position = window.GetPosition();
        TheSystemInf.SetWindowPos(position.x, position.y);
        boot.screenFormat = 0;
    } else if (TheGraphics.GetFullScreenFormat() != D3DFMT_UNKNOWN) {  // else the start ended before there was a device
        boot.screenFormat = TheGraphics.GetFullScreenFormat();
    }
    TheSystemInf.SetBootSettings(boot);
}

}  // namespace

void SaveOrAsk(HRESULT (*save)(), std::u16string_view question) {
    for (HRESULT hr = save(); Failed(hr); hr = save()) {
        LogHrError(Here(), hr);
        if (MsgBox(MB_YESNO | MB_ICONQUESTION, u"%s", question) != IDYES) {
            return;
        }
    }
}

void ShutDown(SProgram& program) {
    if (program.window == nullptr) {
        ScenarioVariablesRelease();
        return;
    }
    program.window->StopTimer();
    if (TheTaskController != nullptr) {
        MayFail(TheTaskController->BroadcastMessage(TaskMsg_Shutdown, 0));
    }
    TheAppState.ready = {};

    // A job may still be building what the tasks own: it stops before anything goes.
    TheThreadWorker.Pause();
    TheThreadWorker.CancelAll();
    TheTaskController.reset();
    TheObjectManager.DeleteAll();
    TheThreadWorker.Stop();
    ThePad.StopThread();

    if (!ExitErrorIsPending()) {
        StoreWindowInSettings(*program.window);
        SaveOrAsk(SystemInfSave, SettingsNotSaved);
        SaveOrAsk(GlobalSaveSave, GlobalSaveNotSaved);
    }
    if (TheGame != nullptr) {
        TheGame->ReleaseSaveData();
        TheGame->Terminate();
    }
    GsUIF::TheUIControl.Clear();
    WindowSkinRelease();
    ScenarioVariablesRelease();
    StaticSeRelease();
    SoundShutdown();
    TheScreenCopyTexture.reset();
    TheGraphics.Release();
    program.direct3D.reset();
    AppResetInput();
    FontTableRemoveAll();
    EudcRelease();
    TheMainWindow = nullptr;
    program.window.reset();
}
