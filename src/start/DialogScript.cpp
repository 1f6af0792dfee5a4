#include "DialogScript.h"

#include <charconv>
#include <cstdio>
#include <optional>

#include "dialogs/MessageBox.h"
#include "text/Text.h"

namespace {

/// The dialog itself, or the page that it shows, whichever has the control.
Dialog& OwnerOf(Dialog& dialog, std::int32_t control) {
    Dialog* const page = dialog.GetPage();
    return !dialog.Has(control) && page != nullptr ? *page : dialog;
}

}  // namespace

bool CDialogScript::Parse(const std::vector<std::string>& words) {
    const std::optional<std::int32_t> dialog = words.size() >= 3 ? ReadScriptNumber(words[0]) : std::nullopt;
    const std::optional<std::int32_t> control = dialog ? ReadScriptNumber(words[2]) : std::nullopt;
    if (!control) {
        return false;
    }
    const std::string& act = words[1];
    const std::optional<std::int32_t> value = words.size() == 4 ? ReadScriptNumber(words[3]) : std::nullopt;
    Step step;
    if (act == "click" && words.size() == 3) {
        step = [id = *control](Dialog& owner) { return owner.Click(id); };
    } else if (act == "choose" && value) {
        step = [id = *control, index = *value](Dialog& owner) { return owner.Choose(id, index); };
    } else if (act == "scroll" && value) {
        step = [id = *control, position = *value](Dialog& owner) { return owner.Scroll(id, position); };
    } else if (act == "type" && words.size() == 4) {
        step = [id = *control, text = FromUtf8(words[3])](Dialog& owner) { return owner.Type(id, text); };
    } else {
        return false;
    }
    m_steps[*dialog].push_back(
        [id = *control, step = std::move(step)](Dialog& opened) { return step(OwnerOf(opened, id)); });
    return true;
}

void CDialogScript::Play(Dialog& dialog) {
    std::deque<Step>& steps = m_steps[dialog.GetId()];
    if (steps.empty()) {
        dialog.Command(IDOK);
    }
    while (!steps.empty() && !dialog.HasEnded()) {
        const Step step = std::move(steps.front());
        steps.pop_front();
        if (!step(dialog)) {
            std::fprintf(stderr, "script: dialog %d refuses a step\n", dialog.GetId());
        }
    }
}

std::optional<std::int32_t> ReadScriptNumber(std::string_view word) {
    std::int32_t value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    return error == std::errc() && end == word.data() + word.size() ? std::optional(value) : std::nullopt;
}
