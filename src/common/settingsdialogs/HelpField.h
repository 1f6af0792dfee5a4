// A field of a dialog that explains what lies under the mouse.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

#include "dialogs/Dialog.h"

/// What the help field says about up to four controls.
struct SSettingHelpEntry {
    std::array<std::int32_t, 4> controls;
    std::u16string_view text;
};

class CHelpField {
public:
    static constexpr std::int32_t Timer = 1;  ///< Runs in the dialog, whose OnTimer has to call Clear.

    CHelpField(Dialog& dialog, std::int32_t field) : m_dialog(dialog), m_field(field) {}
    /// A control that nobody explains leaves the field as it is.
    void Hover(std::span<const SSettingHelpEntry> help, std::int32_t control, bool inside);
    void Clear();

private:
    Dialog& m_dialog;
    std::int32_t m_field;
    std::int32_t m_shown = -1;
};
