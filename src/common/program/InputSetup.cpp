#include "InputSetup.h"

#include "MainWindow.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "dx/360Controller.h"
#include "dx/JoyStick.h"
#include "systemoption/AnalogKeySetting.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"

CPadVibration ThePadVibration;

namespace {

constexpr std::uint16_t FirstRepeat = 400;  // ms
constexpr std::uint16_t NextRepeats = 33;

bool isControllerInHand = false;

float Share(std::uint32_t percent) {
    return static_cast<float>(percent) / 100.0f;
}

bool IsPadChosen() {
    return TheSystemInf.GetControllerType() == CSystemInf::PadController;
}

/// The one joystick that vibrates, if the player chose one.
CJoyStick* VibratingJoystick() {
    const std::uint32_t number = TheSystemInf.GetDiVibrationEffect();
    const bool chosen = TheSystemInf.GetControllerType() == CSystemInf::JoystickController && number > 0;
    return chosen && number <= TheJoysticks.size() ? &TheJoysticks[number - 1] : nullptr;
}

void ForgetJoystickEvents() {
    for (CJoyStick& joystick : TheJoysticks) {
        joystick.ForgetEvents();
    }
}

}  // namespace

void AppResetInput() {
    MayFail(ThePadVibration.Unregister());
    TheInput.ClearKeyMap();
    TheInput.ClearJoysticks();
    ThePadKeyMap.Clear();
    for (CJoyStick& joystick : TheJoysticks) {
        joystick.Release();
    }
    TheJoystickList.Release();
}

HRESULT AppStartInput() {
    AppResetInput();
    TRY(LogHr(TheJoystickList.Create()));
    for (std::uint32_t n = 0; n < TheJoystickList.GetDeviceCount(); ++n) {
        if (TheJoysticks[n].Setup(*TheJoystickList.GetDevice(n))) {
            TheInput.SetJoystick(n, &TheJoysticks[n]);
        }
    }
    AppApplyKeyAssign();
    TheInput.SetKeyRepeat(FirstRepeat, NextRepeats);
    ThePad.SetKeyRepeat(FirstRepeat, NextRepeats);
    MayFail(ThePadVibManager.Register(ThePadVibration));
    AppApplyPadSettings();
    return S_OK;
}

void AppApplyKeyAssign() {
    ThePadKeyMap.Clear();
    TheKeyAssign.ApplyToInput(
        TheInput, [](std::uint64_t action, std::uint32_t button) { ThePadKeyMap.Add(action, C360ButtonMask(button)); });
}

void AppApplyPadSettings() {
    ForgetJoystickEvents();  // nobody reads joysticks while another controller is chosen
    ThePadVibManager.Enable(TheSystemInf.IsVibrationEnabled());
    if (IsPadChosen()) {
        ThePadVibManager.SetPad(&ThePad);
    } else {
        ThePadVibManager.SetJoyStick(VibratingJoystick());
    }
    const ForceAxis high{TheSystemInf.GetDiHighFreqMode()};
    const ForceAxis low{TheSystemInf.GetDiLowFreqMode()};
    for (CJoyStick& joystick : TheJoysticks) {
        MayFail(joystick.SetForceAxes(high, low));
    }
    AnalogSettingsApply(
        TheAnalogSettings,
        [](std::size_t joystick, std::uint32_t axis, bool positive, std::int32_t value) {
            MayFail(TheJoysticks[joystick].SetAxisThreshold(axis, positive, value));
        },
        [](std::uint32_t level, std::int32_t value) { MayFail(ThePad.SetThreshold(level, value)); });
}

void AppUpdatePad(std::uint32_t elapsed, bool activated) {
    if (activated) {
        ForgetJoystickEvents();
    }
    ThePad.Update(elapsed, activated);
}

void AppAddPadButtons() {
    if (IsPadChosen() && TheAppState.windowFocused) {
        ThePadKeyMap.Apply(TheInput, ThePad);
    }
    if (TheInput.GetPushed() != 0) {
        isControllerInHand = !TheInput.IsPushedByKeyOrMouse();
    }
}

bool AppIsControllerInHand() {
    return isControllerInHand;
}

bool AppIsPadInHand() {
    return isControllerInHand && IsPadChosen();
}

void AppUpdateVibration(std::uint32_t elapsed) {
    ThePadVibManager.Update(elapsed, {.pad = Share(TheSystemInf.GetXiVibrationStrength()),
                                      .joystickFirst = Share(TheSystemInf.GetDiHighFreqStrength()),
                                      .joystickSecond = Share(TheSystemInf.GetDiLowFreqStrength())});
}
