// What a scripted run does in dialogs: lines that are played as soon as the dialog they name opens.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "dialogs/Dialog.h"

class CDialogScript {
public:
    /// "<dialog> click|choose|scroll|type <control> ..."; false when it is none of these.
    bool Parse(const std::vector<std::string>& words);
    /// Plays the lines for the dialog up to the one that ends it. Without any it is accepted as it stands.
    void Play(Dialog& dialog);

private:
    using Step = std::function<bool(Dialog&)>;
    std::map<std::int32_t, std::deque<Step>> m_steps;
};

/// A whole number; nothing for any other word.
std::optional<std::int32_t> ReadScriptNumber(std::string_view word);
