#include "ScreenMode.h"

#include "ExitErrorReport.h"
#include "MainWindow.h"
#include "SettingDialog.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "window/GameWindow.h"

namespace {

HRESULT SwitchMode(GameWindow& window) {
    const bool toFullScreen = TheSystemInf.IsWindowed();
    TheSystemInf.SetWindowed(!toFullScreen);
    if (toFullScreen) {
        const POINT position = window.GetPosition();
        TheSystemInf.SetWindowPos(position.x, position.y);
    } else {
        TheGraphics.SetWindowPosition(TheSystemInf.GetWindowPos());
    }
    return TheGraphics.ChangeDisplayMode(toFullScreen ? DisplayMode::FullScreen : DisplayMode::Window, false);
}

}  // namespace

void ToggleScreenMode(GameWindow& window) {
    if (TheAppState.fullScreenOnly || TheGraphics.IsWindowedOnly() || window.IsMinimised() || !GetDesktopInfo()) {
        return;
    }
    TheAppState.ready.modeInPlace = false;
    window.SetBusyCursor();
    SettingDialogShow(false);
    const HRESULT hr = SwitchMode(window);
    SetCursorShape(TheSystemInf.GetCursorShape());
    if (Failed(hr)) {
        ExitErrorReportEntry(Here(), ExitMessage::Error, ExitCodeType::Result, static_cast<std::uint32_t>(hr));
        PostToMainWindow(MainWindowMessage::Quit);
        return;
    }
    TheAppState.ready.modeInPlace = true;
    if (!TaskIsQuitDialogActive()) {
        SettingDialogShow(true);
    }
}
