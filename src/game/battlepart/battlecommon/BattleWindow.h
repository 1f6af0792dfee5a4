// The message window of battles and their dialogs.
#pragma once

#include <array>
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

using DialogLabels = std::array<std::u16string_view, 4>;
inline constexpr DialogLabels YesOrNo{u"是", u"否"};
/// A notice, or with `question` something to agree to.
HRESULT OpenDialog(CTaskInfo& task, std::u16string_view text, bool question, const DialogLabels& labels = YesOrNo);
bool IsDialogYes();
bool IsDialogClosed();
