#include "scenariocontrol/ScenarioInput.h"

#include "MainWindow.h"
#include "app/InputPlus.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"

namespace {

constexpr std::uint64_t Modes = Button::Skip | Button::Auto;
constexpr std::uint64_t Choices = Button::Confirm | Button::Cancel | Button::Menu;
constexpr std::uint64_t AdvanceButtons =
    Button::MouseLeft | Button::MouseRight | Choices | Modes | Button::Backlog | Button::ToggleWindows;
constexpr std::uint64_t AnyButtons = Button::MouseLeft | Button::MouseRight | Button::Up | Button::Down | Button::Left |
                                     Button::Right | Choices | Modes | Button::ToggleWindows | Button::Settings;
constexpr std::uint64_t TurnButtons = Button::MouseLeft | Button::Confirm;

bool skipMode = false;
bool autoMode = false;
bool skipState = false;
bool isInputTaken = false;

/// Only the first notch of a movement counts (IsMouseWheelStart): the wheel reads on once, and not at all when that
/// notch has closed the backlog.
std::int32_t Wheel() {
    return TheSystemInf.IsWheelAdvancesText() && IsMouseWheelStart() ? GetMouseWheelNotches() : 0;
}

/// Whoever answers the question whether to quit doesn't mean the story behind it.
bool IsInput(std::uint64_t buttons) {
    return !TaskIsQuitDialogActive() && (Wheel() != 0 || TheInput.IsButtonDown(Button::FastForward) ||
                                         (!isInputTaken && TheInput.IsButtonPushed(buttons)));
}

}  // namespace

bool IsSkipMode() {
    return skipMode;
}
void SetSkipMode(bool on) {
    skipMode = on;
}
bool IsAutoMode() {
    return autoMode;
}
void SetAutoMode(bool on) {
    autoMode = on;
}
void ClearSkipAuto() {
    skipMode = autoMode = false;
}
bool GetSkipState() {
    return skipState;
}
void SetSkipState(bool on) {
    skipState = on;
}

void ScenarioSetInputTaken(bool taken) {
    isInputTaken = taken;
}

bool ScenarioIsAdvanceInput() {
    return IsInput(AdvanceButtons);
}
bool ScenarioIsAnyInput() {
    return IsInput(AnyButtons);
}

bool ScenarioIsPageAdvanceInput(bool* byUser) {
    if (TaskIsQuitDialogActive()) {
        return false;
    }
    const bool turned = Wheel() < 0 || TheInput.IsButtonPushed(TurnButtons);
    const bool advances = turned || TheInput.IsButtonDown(Button::FastForward) || ScenarioIsSkipping();
    if (advances && byUser) {
        *byUser = turned;
    }
    return advances;
}

void ScenarioCancelAutoSkip() {
    autoMode = autoMode && !TheSystemInf.IsCancelAutoOnKey();
    skipMode = skipMode && !TheSystemInf.IsCancelSkipOnKey();
}

void ScenarioCancelModesOnInput() {
    if (ScenarioIsAdvanceInput()) {
        ScenarioCancelAutoSkip();
    }
}

bool ScenarioCheckSkip() {
    if (ScenarioIsAdvanceInput()) {
        ScenarioCancelAutoSkip();
        skipState = true;
    }
    return skipState;
}

bool ScenarioPollSkip() {
    skipState = skipState || ScenarioIsAdvanceInput();
    return skipState;
}

bool ScenarioIsSkipping() {
    return skipState || skipMode;
}
