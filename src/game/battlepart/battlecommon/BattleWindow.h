// The message window of battles and their dialogs.
#pragma once

#include <string_view>

#include "textcontrol/AdvTextInfoPack.h"
#include "windowcontrol/Dialogs.h"

/// The page that the message window shows.
CAdvTextInfoPack& TheBattleText();

// Nothing happens without the window.
void ShowMessageWindow(bool animate);
void HideMessageWindow(bool animate);
/// Also the speaker's face; what a script has set for the next text stays set.
void BattleClearMessageWindow();

/// A notice, or with `question` something to agree to.
HRESULT OpenDialog(CTaskInfo& task, std::u16string_view text, bool question);
bool IsDialogYes();
bool IsDialogClosed();
