// Dialogs on the screen, or played by a script.
#pragma once

#include <functional>
#include <optional>

#include "dialogs/Dialog.h"

/// Shows the dialog above all others and waits until it has ended; the game window stays alive behind it. The result
/// that it ended with; nothing when it can't be shown.
std::optional<std::int32_t> RunDialog(Dialog& dialog);
/// Shows the dialog and returns. It closes by itself when it has ended; Dialog::IsOpen tells. False when it can't be
/// shown.
bool OpenDialog(Dialog& dialog);

/// The same without a frame, with the middle of its upper edge at the place on the screen. The player leaves it by
/// clicking elsewhere.
bool OpenPopup(Dialog& dialog, POINT place);

/// The cursor of the desktop; empty where there is no screen.
DialogPicture GetDesktopCursor();

/// The system's colour chooser; nothing when the player cancels.
std::optional<COLORREF> ChooseColor(COLORREF start);

/// From here on dialogs don't appear. `play` takes the player's place in each one as soon as it is open. What it leaves
/// open although RunDialog waits for it is accepted as it stands.
using DialogPlayer = std::function<void(Dialog& dialog)>;
void ScriptDialogs(DialogPlayer play);
void ScriptColorChoice(std::optional<COLORREF> color);
