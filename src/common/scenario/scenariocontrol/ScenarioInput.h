// When the player's input advances the story: shared by everything that waits for him.
#pragma once

/// Text and most waits finish at once, but the command `wait` lasts its time. The fast-forward key does the same while
/// it is held, and also ends a `wait` that may be skipped.
bool IsSkipMode();
void SetSkipMode(bool on);
/// Pages of text advance by themselves.
bool IsAutoMode();
void SetAutoMode(bool on);
void ClearSkipAuto();  ///< Both off.

/// The running wait is to finish now. Whoever begins a wait that the player must be able to see clears it.
bool GetSkipState();
void SetSkipState(bool on);

/// What the player pushes in this frame is meant for something else, such as the system buttons: it neither advances
/// the story nor ends a mode. Whoever says so takes it back before the next frame.
void ScenarioSetInputTaken(bool taken);

/// The wheel moved, the fast-forward key is held, or an advance button was pressed in this frame. Never while the game
/// asks whether to quit.
bool ScenarioIsAdvanceInput();
/// The same for other buttons: the directions and the settings count, too, but not the backlog.
bool ScenarioIsAnyInput();
/// Whether a page of text is to be turned. `byUser` learns, if so, whether the player did it; otherwise it was
/// skipping or fast-forwarding.
bool ScenarioIsPageAdvanceInput(bool* byUser = nullptr);

/// Switches auto mode and skip mode off, each where the settings let input do that.
void ScenarioCancelAutoSkip();
/// The same when there is an advance input.
void ScenarioCancelModesOnInput();

/// An advance input marks the running wait as skipped. Returns whether it is marked, now or before.
bool ScenarioCheckSkip();
/// The same without switching modes off.
bool ScenarioPollSkip();
/// The running wait is marked as skipped, or skip mode is on.
bool ScenarioIsSkipping();
