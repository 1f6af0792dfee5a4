// Shows a Dialog with GTK.
#pragma once

#include <memory>
#include <optional>

#include "dialogs/Dialog.h"

enum class DialogMode : std::uint8_t { Modal, Modeless };

std::unique_ptr<DialogFace> MakeGtkDialogFace(Dialog& dialog, DialogMode mode, std::optional<POINT> popup = {});
DialogPicture GetGtkCursor();
std::optional<COLORREF> ChooseGtkColor(COLORREF start);
