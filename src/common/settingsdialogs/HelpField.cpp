#include "HelpField.h"

#include <algorithm>

namespace {

constexpr std::uint32_t HelpTime = 500;  // ms that a text stays when the mouse has left

}  // namespace

void CHelpField::Hover(std::span<const SSettingHelpEntry> help, std::int32_t control, bool inside) {
    if (!inside) {
        if (control == m_shown && !m_dialog.IsTimerRunning(Timer)) {
            m_dialog.StartTimer(Timer, HelpTime);
        }
        return;
    }
    const auto row = std::ranges::find_if(
        help, [control](const SSettingHelpEntry& entry) { return std::ranges::count(entry.controls, control) > 0; });
    if (row != help.end()) {
        m_dialog.StopTimer(Timer);
        m_shown = control;
        m_dialog.Control(m_field).SetText(row->text);
    }
}

void CHelpField::Clear() {
    m_dialog.StopTimer(Timer);
    m_shown = -1;
    m_dialog.Control(m_field).SetText({});
}
