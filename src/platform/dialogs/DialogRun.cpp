#include "dialogs/DialogRun.h"

#include "dialogs/GtkDialogFace.h"
#include "dialogs/GtkLoop.h"
#include "dialogs/MessageBox.h"

namespace {

std::optional<DialogPlayer> script;
std::optional<COLORREF> scriptedColor;

/// A dialog that refuses to be accepted or cancelled is closed from outside.
void PlayToItsEnd(Dialog& dialog) {
    (*script)(dialog);
    for (const std::int32_t answer : {IDOK, IDCANCEL}) {
        if (!dialog.HasEnded()) {
            dialog.Command(answer);
        }
    }
    dialog.End(IDCANCEL);
}

/// False when there is neither a screen nor a script.
bool CanShowDialogs() {
    return script || StartGtk();
}

}  // namespace

std::optional<std::int32_t> RunDialog(Dialog& dialog) {
    if (!CanShowDialogs()) {
        return std::nullopt;
    }
    dialog.Open();
    if (!dialog.HasEnded()) {
        if (script) {
            PlayToItsEnd(dialog);
        } else {
            dialog.Attach(MakeGtkDialogFace(dialog, DialogMode::Modal));
            ServeGtkUntil([&dialog] { return dialog.HasEnded(); });
        }
    }
    dialog.Close();
    return dialog.GetResult();
}

namespace {

bool Open(Dialog& dialog, std::optional<POINT> popup) {
    if (!CanShowDialogs()) {
        return false;
    }
    dialog.CloseWhenEnded();
    dialog.Open();
    if (dialog.HasEnded()) {
        dialog.Close();
    } else if (script) {
        (*script)(dialog);
    } else {
        dialog.Attach(MakeGtkDialogFace(dialog, DialogMode::Modeless, popup));
    }
    return true;
}

}  // namespace

bool OpenDialog(Dialog& dialog) {
    return Open(dialog, std::nullopt);
}

bool OpenPopup(Dialog& dialog, POINT place) {
    return Open(dialog, place);
}

DialogPicture GetDesktopCursor() {
    return !script && StartGtk() ? GetGtkCursor() : DialogPicture{};
}

std::optional<COLORREF> ChooseColor(COLORREF start) {
    return script ? scriptedColor : StartGtk() ? ChooseGtkColor(start) : std::nullopt;
}

void ScriptDialogs(DialogPlayer play) {
    script = std::move(play);
}

void ScriptColorChoice(std::optional<COLORREF> color) {
    scriptedColor = color;
}
