#include "dialogs/MessageBox.h"

#include <gtk/gtk.h>

#include <cstdio>
#include <deque>
#include <optional>
#include <span>

#include "dialogs/GtkLoop.h"
#include "text/Text.h"

namespace {

constexpr std::uint32_t ButtonsMask = 0xF;
constexpr std::uint32_t IconMask = 0xF0;

struct Button {
    int id;
    const char* label;
};

struct Script {
    std::deque<int> answers;
    std::vector<ShownMessageBox> shown;
};

std::optional<Script> script;

/// In the order in which they stand; the last is the cautious answer.
std::span<const Button> ButtonsOf(std::uint32_t style) {
    static constexpr Button Ok[] = {{IDOK, "確定(_O)"}};
    static constexpr Button OkCancel[] = {{IDOK, "確定(_O)"}, {IDCANCEL, "取消(_C)"}};
    static constexpr Button YesNo[] = {{IDYES, "是(_Y)"}, {IDNO, "否(_N)"}};
    switch (style & ButtonsMask) {
        case MB_OKCANCEL:
            return OkCancel;
        case MB_YESNO:
            return YesNo;
        default:
            return Ok;
    }
}

GtkMessageType IconOf(std::uint32_t style) {
    switch (style & IconMask) {
        case MB_ICONSTOP:
            return GTK_MESSAGE_ERROR;
        case MB_ICONQUESTION:
            return GTK_MESSAGE_QUESTION;
        case MB_ICONEXCLAMATION:
            return GTK_MESSAGE_WARNING;
        case MB_ICONINFORMATION:
            return GTK_MESSAGE_INFO;
        default:
            return GTK_MESSAGE_OTHER;
    }
}

int TakeScriptedAnswer(std::u16string_view text, std::u16string_view caption, std::uint32_t style) {
    script->shown.push_back({std::u16string(text), std::u16string(caption), style});
    if (script->answers.empty()) {
        return ButtonsOf(style).back().id;
    }
    const int answer = script->answers.front();
    script->answers.pop_front();
    return answer;
}

int ShowOnScreen(std::u16string_view text, std::u16string_view caption, std::uint32_t style) {
    const std::span<const Button> buttons = ButtonsOf(style);
    GtkWidget* box =
        gtk_message_dialog_new(nullptr, GTK_DIALOG_MODAL, IconOf(style), GTK_BUTTONS_NONE, "%s", ToUtf8(text).c_str());
    for (const Button& button : buttons) {
        gtk_dialog_add_button(GTK_DIALOG(box), button.label, button.id);
    }
    const std::size_t defaultButton = (style & MB_DEFBUTTON2) && buttons.size() > 1 ? 1 : 0;
    gtk_dialog_set_default_response(GTK_DIALOG(box), buttons[defaultButton].id);
    gtk_window_set_title(GTK_WINDOW(box), ToUtf8(caption).c_str());
    gtk_window_set_position(GTK_WINDOW(box), GTK_WIN_POS_CENTER);
    gtk_window_set_skip_taskbar_hint(GTK_WINDOW(box), FALSE);
    const int response = RunGtkDialog(GTK_DIALOG(box));
    return response > 0 ? response : buttons.back().id;  // closed without a button
}

}  // namespace

int ShowMessageBox(std::u16string_view text, std::u16string_view caption, std::uint32_t style) {
    std::fprintf(stderr, "%s: %s\n", ToUtf8(caption).c_str(), ToUtf8(text).c_str());
    if (script) {
        return TakeScriptedAnswer(text, caption, style);
    }
    if (StartGtk()) {
        return ShowOnScreen(text, caption, style);
    }
    return ButtonsOf(style).back().id;
}

void ScriptMessageBoxAnswers(std::vector<int> answers) {
    script.emplace();
    script->answers.assign(answers.begin(), answers.end());
}

const std::vector<ShownMessageBox>& ShownMessageBoxes() {
    static const std::vector<ShownMessageBox> none;
    return script ? script->shown : none;
}
