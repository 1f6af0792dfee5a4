#include "Program.h"

#include <string_view>

#include "ActiveQuests.h"
#include "AppStrings.h"
#include "BootSettingDialog.h"
#include "Devices.h"
#include "ExitErrorReport.h"
#include "GameParts.h"
#include "Initial.h"
#include "Initialize.h"
#include "Installation.h"
#include "MainLoop.h"
#include "MainWindow.h"
#include "ScriptedRun.h"
#include "Shutdown.h"
#include "StaffRole.h"
#include "ThisGame.h"
#include "TitlePart.h"
#include "app/Log.h"
#include "app/SysMemLog.h"
#include "base/FailWithoutMemory.h"
#include "files/File.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "threads/SingleInstance.h"
#include "window/GameWindow.h"

namespace {

/// Tells the player about the recorded error, if there is one.
void ShowExitError(SProgram& program) {
    program.failed |= ExitErrorIsPending();
    ExitErrorReportShow();
}

HRESULT ChooseDevice(const SProgram& program, bool showDialog, SBootMode& setting) {
    setting.fullScreenOnly = TheAppState.fullScreenOnly;
    setting.device = TheSystemInf.GetBootSettings();
    if (showDialog) {
        TheSystemInf.SetShowBootDialog(true);
    }
    POINT centre;
    if (!BootSettingDialogRun(*program.direct3D, setting, TheDeviceInfoList, centre)) {
        return E_CANCELLED;
    }
    TheSystemInf.SetWindowPos(centre.x - GameWindow::ClientWidth / 2, centre.y - GameWindow::ClientHeight / 2);
    return S_OK;
}

HRESULT AppMain(SProgram& program, std::string_view option) {
    if (!AppStartup()) {  // the player has been told why, or will be at the end
        program.failed = true;
        return E_CANCELLED;
    }
    SysMemLog();
    if (option == "setting" || option == "boot" || option == "cheat") {
        LogPrint(Here(), LogType::Information, u"command line option : %s",
                 std::u16string(option.begin(), option.end()));
    }
    if (option == "setting") {
        AppSettingsOnly();
        return E_CANCELLED;
    }
    TheAppState.cheat = option == "cheat";

    SysMemLog();
    TRY(AppInitialize(program));
    SysMemLog();
    SBootMode setting;
    const std::uint32_t adapterBefore = TheSystemInf.GetBootSettings().adapter;
    TRY(ChooseDevice(program, option == "boot", setting));
    program.window->SetBusyCursor();
    SysMemLog();
    const HRESULT hr = AppStartDevices(program, setting, setting.device.adapter != adapterBefore);
    SysMemLog();
    return hr;
}

}  // namespace

int GameMain(int argc, char** argv) {
    TurnWriteSignalsIntoErrors();
    static CThisGame game;
    TheGame = &game;
    ListActiveQuests = GetActiveQuests;
    TheGameParts = {.newGame = InitialRestartProc, .title = TitlePartEntry, .staffRoll = StaffRoleStart};
    const std::unique_ptr<CScriptedRun> script = CScriptedRun::FromEnvironment();
    const SingleInstance instance(SingleInstanceName);
    if (!instance.IsFirst()) {
        instance.AskToFront();
        return 0;
    }
    LogInitialize();
    MarkMainThread();

    SProgram program;
    const HRESULT started = FailWithoutMemory([&] { return AppMain(program, argc > 1 ? argv[1] : ""); });
    if (started == E_CANCELLED) {
        LogPrint(Here(), LogType::HookOnly, u"cancel");
    } else if (Failed(started) && !ExitErrorIsPending()) {
        ExitErrorReportHr(Here(), started);
    } else if (Succeeded(started)) {
        TheTaskController->GetFirstRoot()->SetStep(InitialFirstProc);
        LogPrint(Here(), LogType::Information, u"main massage loop - enter");
        const HRESULT run = FailWithoutMemory([&] {
            RunMainLoop(program, instance, script.get());
            return S_OK;
        });
        if (Failed(run)) {
            ExitErrorReportHr(Here(), run);
        }
        LogPrint(Here(), LogType::Information, u"main massage loop - leave");
    }
    if (Failed(started)) {
        ShowExitError(program);  // before the window goes, so that it stands behind the message
    }
    ShutDown(program);
    ShowExitError(program);
    LogPrint(Here(), LogType::Information, u"GameMain leave");
    LogTerminate();
    return program.failed ? 1 : 0;
}
