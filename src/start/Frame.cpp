#include "Frame.h"

#include <algorithm>

#include "AppStrings.h"
#include "ExitErrorReport.h"
#include "InputSetup.h"
#include "MainWindow.h"
#include "WaitScreen.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/ThreadWorker.h"
#include "directgraphics/Graphics.h"
#include "savecontrol/LocalSave.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "threads/Clock.h"
#include "window/GameWindow.h"

namespace {

constexpr std::uint32_t ShortestSleep = 4;       // ms that the other threads always get
constexpr std::uint32_t LoadingInterval = 33;    // ms
constexpr std::uint32_t PadKeepsAwake = 300000;  // ms after its last button

enum class DeviceState { Ready, Lost, Failed };

/// Brings a lost device back as soon as that is possible.
DeviceState RecoverDevice() {
    MayFail(TheGraphics.TestCooperativeLevel());
    if (!TheGraphics.IsDeviceLost()) {
        return DeviceState::Ready;
    }
    if (const HRESULT hr = TheGraphics.CheckDeviceState(true); Failed(hr)) {
        ExitErrorReportEntry(Here(), ExitMessage::Error, ExitCodeType::Result, static_cast<std::uint32_t>(hr));
        return DeviceState::Failed;
    }
    if (TheGraphics.IsDeviceLost()) {
        return DeviceState::Lost;
    }
    TheGraphics.ClearDeviceReset();
    TheFrameTimer.Skip();
    return DeviceState::Ready;
}

void ReadInput(GameWindow& window, bool glideEnded) {
    const POINT mouseBefore = TheInput.GetMousePos();
    TheInput.SetMousePos(window.GetCursor());
    TheAppState.mouseMode = (TheInput.GetMousePos() != mouseBefore || glideEnded) && !CursorGlideIsActive();

    const GameWindow::KeyTable keys = window.GetKeyTable();
    SInputFrame frame{keys};
    frame.readDevices = TheAppState.windowFocused;
    frame.justActivated = TheAppState.justActivated;
    frame.elapsed = TheFrameTimer.GetElapsed();
    frame.readJoysticks = TheSystemInf.GetControllerType() == CSystemInf::JoystickController;
    frame.ignoreSliders = !TheSystemInf.IsSliderInputAccepted();
    TheInput.Update(frame);
    AppAddPadButtons();

    if (TheInput.IsButtonDown(Button::MouseLeft | Button::MouseRight)) {
        TheAppState.mouseMode = true;
    } else if (TheInput.IsButtonDown(~(Button::MouseLeft | Button::MouseRight | Button::FastForward))) {
        TheAppState.mouseMode = false;
    }
}

/// The system doesn't notice pads: while one is used, the screen must stay on as it does for keys.
void KeepAwake(GameWindow& window, std::uint32_t elapsed) {
    static std::uint32_t left = 0;
    left = TheInput.GetHeld() != 0 && TheAppState.windowFocused ? PadKeepsAwake : left - std::min(left, elapsed);
    window.HoldOffScreenSaver(left > 0 || TheSystemInf.IsKeepDisplayOn());
}

void SleepUntilNextFrame() {
    SPacing pacing;
    pacing.interval = TheSystemInf.GetFrameInterval();
    pacing.fixedInterval = TheAppState.frameInterval;
    pacing.hurry = IsSkipMode() || TheInput.IsButtonDown(Button::FastForward) || TheFrameTimer.IsSkipSet();
    pacing.verticalSync = TheGraphics.IsVSyncEnabled();
    pacing.loading = TheThreadWorker.IsJobRunning() || WaitScreenIsShowing();
    Clock::Sleep(FrameSleep(pacing, Clock::Now() - TheFrameTimer.GetFrameStart()));
}

}  // namespace

std::uint32_t FrameSleep(const SPacing& pacing, std::uint32_t spent) {
    std::uint32_t interval = pacing.fixedInterval != 0 ? pacing.fixedInterval : pacing.interval;
    if (pacing.loading) {
        interval = std::max(interval, LoadingInterval);
    }
    const bool noWait = pacing.verticalSync || (pacing.hurry && !pacing.loading);
    return noWait || spent >= interval ? ShortestSleep : std::max(interval - spent, ShortestSleep);
}

bool AppFrame(GameWindow& window) {
    if (const DeviceState device = RecoverDevice(); device != DeviceState::Ready) {
        return device == DeviceState::Lost;
    }
    TheFrameTimer.Update();
    const std::uint32_t rawElapsed = TheFrameTimer.GetRawElapsed();
    const bool glideEnded = CursorGlideUpdate(rawElapsed);
    TheThreadWorker.AccountFrameTime(rawElapsed);
    if (TheAppState.adventureRunning) {
        LocalSaveAddPlayTime(rawElapsed);
        LocalSaveTellFailedKeeping();
    }
    if (TheGraphics.GetDevice() == nullptr) {
        return false;
    }
    if (TheAppState.drawsOnlyWhatIsRead) {
        TheGraphics.GetDevice()->SkipFrame();  // the last one, which could be read until now
    }
    AppUpdatePad(TheFrameTimer.GetElapsed(), TheAppState.justActivated);
    ReadInput(window, glideEnded);
    KeepAwake(window, rawElapsed);
    SoundFrame(TheFrameTimer.GetElapsed());
    if (!TheTaskController->Frame()) {
        return false;
    }
    if (!TheAppState.drawsOnlyWhatIsRead && Failed(TheGraphics.Present())) {
        MayFail(TheGraphics.TestCooperativeLevel());  // the next frame looks after a lost device
    }
    SleepUntilNextFrame();

    AppUpdateVibration(TheFrameTimer.GetElapsed());
    MouseWheelEndFrame(Clock::Now() - TheFrameTimer.GetFrameStart());
    TheInput.ClearState();
    if (TheAppState.windowFocused) {
        TheInput.UpdateIdleTime();
    }
    TheFrameTimer.EndFrame();
    TheAppState.justActivated = false;
    return true;
}
