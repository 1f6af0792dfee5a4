// Message boxes of the system, usable before any window exists. A script can answer in place of the player.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Buttons (lowest four bits) and icons (next four) of a box.
inline constexpr std::uint32_t MB_OK = 0x0;
inline constexpr std::uint32_t MB_OKCANCEL = 0x1;
inline constexpr std::uint32_t MB_YESNO = 0x4;
inline constexpr std::uint32_t MB_ICONSTOP = 0x10;
inline constexpr std::uint32_t MB_ICONQUESTION = 0x20;
inline constexpr std::uint32_t MB_ICONEXCLAMATION = 0x30;
inline constexpr std::uint32_t MB_ICONINFORMATION = 0x40;
inline constexpr std::uint32_t MB_DEFBUTTON2 = 0x100;  ///< Enter means the second button, not the first.
inline constexpr std::uint32_t MB_SETFOREGROUND = 0x10000;

inline constexpr int IDOK = 1;
inline constexpr int IDCANCEL = 2;
inline constexpr int IDYES = 6;
inline constexpr int IDNO = 7;

/// Blocks until a button was pressed and returns its id. Main thread only. The text goes to the standard error output
/// as well; where there is neither a screen nor a script, that is all, and the cautious answer is taken.
int ShowMessageBox(std::u16string_view text, std::u16string_view caption, std::uint32_t style);

/// What was shown while answers are scripted, in order.
struct ShownMessageBox {
    std::u16string text;
    std::u16string caption;
    std::uint32_t style = 0;
};

/// From here on boxes don't appear: each takes the next answer; when none is left, IDCANCEL, IDNO or IDOK, the first
/// that the box has.
void ScriptMessageBoxAnswers(std::vector<int> answers);
const std::vector<ShownMessageBox>& ShownMessageBoxes();
