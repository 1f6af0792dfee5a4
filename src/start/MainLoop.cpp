#include "MainLoop.h"

#include "ExitErrorReport.h"
#include "Frame.h"
#include "MainWindow.h"
#include "MsgBox.h"
#include "ScreenMode.h"
#include "ScriptedRun.h"
#include "SettingDialog.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "dialogs/AboveGame.h"
#include "directgraphics/Graphics.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "threads/EndRequest.h"
#include "threads/SingleInstance.h"
#include "window/GameWindow.h"
#include "window/KeyCodes.h"

namespace {

constexpr std::uint32_t InactiveWait = 1000;  // ms; the window's timer usually ends it earlier
constexpr std::uint32_t HighColor = 16;

/// Hides the cursor over the picture once the mouse has rested for as long as the settings say.
void RefreshCursor(GameWindow& window) {
    const POINT cursor = window.GetCursor();
    const bool inside =
        cursor.x >= 0 && cursor.x < GameWindow::ClientWidth && cursor.y >= 0 && cursor.y < GameWindow::ClientHeight;
    const bool rests = TheInput.GetIdleTime() >= TheSystemInf.GetCursorHideDelay(false);
    window.ShowCursor(!(TheAppState.windowFocused && inside && rests));
}

/// The game is active, or has lost its device: a frame brings that back, since a game that waits in the background may
/// still be seen.
bool NeedsFrame() {
    return AppIsActive() || (TheAppState.ready.All() && TheGraphics.IsDeviceLost());
}

void OnFocus(bool focused) {
    TheAppState.windowFocused = focused;
    TheAppState.justActivated |= focused;
    if (TheSystemInf.IsPauseWhenInactive() && TheTaskController != nullptr && !TheAppState.configuring) {
        MayFail(TheTaskController->BroadcastMessage(TaskMsg_FocusChanged, focused ? 1 : 0));
    }
    if (focused && TheAppState.configuring && !TaskIsQuitDialogActive()) {
        SettingDialogShow(true);  // the keyboard is for the dialog, which Alt+Tab may not offer
    }
}

/// A window needs a desktop with enough colours; until it has them, the game waits minimised.
void OnDisplayChanged(GameWindow& window) {
    if (!TheSystemInf.IsWindowed()) {
        return;
    }
    const std::optional<DesktopInfo> desktop = GetDesktopInfo();
    if (!desktop) {
        return;  // the only monitor was switched off: the game goes on until it is there again
    }
    TheAppState.ready.desktopUsable = desktop->bitsPerPixel >= HighColor;
    if (TheAppState.ready.desktopUsable) {
        MayFail(TheGraphics.TestCooperativeLevel());
    } else {
        window.Minimise();
    }
}

void OnRestored(GameWindow& window) {
    TheAppState.ready.notMinimised = true;
    if (TheAppState.fullScreenOnly) {
        return;
    }
    if (TheAppState.ready.desktopUsable) {
        MayFail(TheGraphics.TestCooperativeLevel());
        return;
    }
    MsgBox(MB_ICONINFORMATION, u"請使用 16bit 以上的High color 設定。");
    window.Minimise();
}

void BringToFront(GameWindow& window) {
    if (!GetDesktopInfo()) {
        return;  // without a monitor SDL crashes when the focus brings back a minimised full screen
    }
    if (window.IsMinimised()) {
        window.Restore();
    }
    window.Raise();
    FocusGame(window.Native());
}

/// False: close the window now.
bool OnCloseRequested(GameWindow& window) {
    if (TheTaskController == nullptr || !TheSystemInf.IsConfirmEnabled(Confirm::Quit)) {
        return false;
    }
    TheTaskController->RequestQuitDialog();
    if (!AppIsActive()) {
        BringToFront(window);  // closed from the taskbar: a paused game would never ask
    }
    return true;
}

/// False: close the window now.
bool OnKeyDown(GameWindow& window, const WindowEvent& event) {
    if (event.alt && (event.key == VK_F4 || event.key == VK_RETURN)) {
        window.ForgetKey(event.key);  // the game has its own use for these keys
    }
    if (event.key == VK_F4 && event.alt) {
        return !event.control && OnCloseRequested(window);
    }
    if (event.key == VK_RETURN && event.alt) {
        if (!event.repeated) {
            ToggleScreenMode(window);
        }
        return true;
    }
    if (!event.alt && !event.repeated) {
        TheInput.OnKeyDown(event.key);
    }
    return true;
}

void OnTimer(GameWindow& window, const SingleInstance& instance) {
    if (TheAppState.windowFocused) {
        RefreshCursor(window);
    }
    window.HoldOffSleep(TheSystemInf.IsDenySuspend());
    if (instance.TakeFrontRequest()) {
        BringToFront(window);
    }
}

void OnMouseMove(GameWindow& window, POINT position) {
    if (TheSystemInf.IsGlideCancelledByMouse() && position != TheInput.GetMousePos()) {
        CursorGlideCancel();
    }
    RefreshCursor(window);
}

/// False: close the window now.
bool OnPosted(GameWindow& window, std::uint32_t message) {
    if (message == static_cast<std::uint32_t>(MainWindowMessage::ToggleScreenMode)) {
        ToggleScreenMode(window);
    }
    return message != static_cast<std::uint32_t>(MainWindowMessage::Quit);
}

/// False: close the window now.
bool HandleEvent(GameWindow& window, const WindowEvent& event, const SingleInstance& instance) {
    using Type = WindowEvent::Type;
    switch (event.type) {
        case Type::FocusGained:
        case Type::FocusLost:
            OnFocus(event.type == Type::FocusGained);
            [[fallthrough]];  // a tile that another window makes smaller is exposed before it loses the focus
        case Type::Exposed:
            if (TheAppState.ready.All() && !NeedsFrame()) {
                MayFail(TheGraphics.Present());  // no frame will do it
            }
            break;
        case Type::CloseRequested:
            return OnCloseRequested(window);
        case Type::Minimised:
            TheAppState.ready.notMinimised = false;
            break;
        case Type::Restored:
            OnRestored(window);
            break;
        case Type::MaximiseRequested:
            ToggleScreenMode(window);
            break;
        case Type::DisplayChanged:
            OnDisplayChanged(window);
            break;
        case Type::KeyDown:
            return OnKeyDown(window, event);
        case Type::MouseDown:
            TheInput.OnMouseButton(event.key);
            RefreshCursor(window);
            break;
        case Type::MouseMove:
            OnMouseMove(window, event.position);
            break;
        case Type::MouseWheel:
            if (AppIsActive()) {  // else the page would turn when the game goes on
                MouseWheelTurned(event.wheel);
            }
            break;
        case Type::Timer:
            OnTimer(window, instance);
            break;
        case Type::Suspend:
            LogPrint(Here(), LogType::Information, u"APM suspend.");
            break;
        case Type::Resume:
            LogPrint(Here(), LogType::Information, u"APM resume suspend.");
            TheGraphics.LoseDevice();  // some drivers forget in sleep whatever was drawn
            break;
        case Type::Posted:
            return OnPosted(window, event.message);
        case Type::MouseLeave:
        case Type::None:
            break;
    }
    return true;
}

}  // namespace

void RunMainLoop(SProgram& program, const SingleInstance& instance, CScriptedRun* script) {
    GameWindow& window = *program.window;
    CMsgBoxServer boxes;
    TheAppState.ready.loopRunning = true;
    TheAppState.ready.modeInPlace = true;
    KeepEndRequests();
    while (!IsEndRequested()) {
        boxes.ShowWaiting();
        if (const WindowEvent event = window.PollEvent(); event.type != WindowEvent::Type::None) {
            if (!HandleEvent(window, event, instance)) {
                return;
            }
            continue;
        }
        if (script != nullptr && script->Act(program)) {
            continue;
        }
        if (!NeedsFrame()) {
            window.HoldOffScreenSaver(TheSystemInf.IsKeepDisplayOn());  // a frame may have held it off
            window.WaitEvent(InactiveWait);
        } else if (!AppFrame(window)) {
            program.failed |= ExitErrorIsPending();
            AppRequestQuit();
        }
        if (script != nullptr) {
            script->EndTurn();
        }
    }
}
