// The environment settings: every setting of the player but those of the start-up dialog.
#pragma once

#include "base/Result.h"

/// Before the game, when there is neither a window nor sound. True when it was accepted.
bool SettingDialogRun();

/// Beside the running game. Nothing changes until it is accepted, but for volumes and the switches of music and
/// effects, which are heard at once.
bool SettingDialogOpenModeless();
bool SettingDialogIsOpen();
void SettingDialogShow(bool visible);
/// From outside: as if it had been cancelled, without a question.
void SettingDialogClose();

/// After the settings in force, the keys or the analog thresholds have changed: tells everybody, and saves them.
HRESULT SettingApplyToSystem();
