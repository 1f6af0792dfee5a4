// The end of the program, in order.
#pragma once

#include <string_view>

#include "Program.h"
#include "base/Result.h"

/// Ends everything that start-up began, also when it came only half-way.
void ShutDown(SProgram& program);

inline constexpr std::u16string_view SettingsNotSaved = u"系統設定檔案修改失敗。\n［是］再次試著修改。［否］結束。";
inline constexpr std::u16string_view GlobalSaveNotSaved = u"整體儲存檔案修改失敗。\n［是］再次試著修改。［否］結束。";
/// Tries again for as long as the player wants. What could not be saved keeps its old file.
void SaveOrAsk(HRESULT (*save)(), std::u16string_view question);
