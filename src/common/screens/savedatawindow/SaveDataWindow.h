// The screen on which the player saves, loads and deletes games. It holds the running game, shows its last picture
// behind itself, and leaves its outcome in the opener's record:
//
//     m_saveWindow = {.mode = SaveWindowMode::Load, .noSave = true};
//     hr = SaveDataWindowOpen(m_saveWindow);
//
// The opener stands still meanwhile. When it moves again, the record holds the outcome.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/Result.h"

struct SLocalSaveHeader;

enum class SaveWindowMode : std::uint8_t {
    Save = 0,
    Load = 1,
    Delete = 2,
    ReturnToMenu = 5,  ///< Only as an outcome: the player wants to go back to the game's menu.
};

/// Whether a save may be loaded here. Null stands for an empty slot, and for a save that can't be read or hasn't been
/// read yet. Also asked on the job thread.
using SaveSlotFilter = bool (*)(const SLocalSaveHeader* header);

struct SSaveDataWindowParam {
    static constexpr std::int32_t FromBeginning = 0;
    static constexpr std::int32_t Closed = -1;

    SaveWindowMode mode = SaveWindowMode::Save;  ///< Afterwards the one that was shown last, or ReturnToMenu.
    /// The outcome: a slot to load, FromBeginning or Closed.
    std::int32_t resultSlot = Closed;

    bool noSave = false;
    bool noLoad = false;
    bool noMenu = false;         ///< The button for the game's menu is dimmed.
    bool noQuit = false;         ///< So is the one that ends the game.
    bool gameClear = false;      ///< Saves are marked as those of a finished game.
    bool captureScreen = false;  ///< The picture of saves is this frame's; else the one that was captured last.
    bool leaveInBlack = false;   ///< The screen ends in black when the game doesn't go on afterwards.
    bool openedByMouse = false;
    SaveSlotFilter isUsable = nullptr;
    std::u16string_view wanted{};   ///< What the help line says of saves that may not be loaded.
    std::u16string_view message{};  ///< Shown first.
};

/// From a task's step. The record must live as long as the screen. E_ROOT_PENDING while another modal screen is about
/// to open.
HRESULT SaveDataWindowOpen(SSaveDataWindowParam& param);

/// S_FALSE when the player doesn't want to be asked: that is a yes. Else the answer is 1 for yes. Without a quick save
/// that can be loaded nothing is asked, and the answer is 0.
HRESULT SaveDataWindowQuickLoadQuery(std::int32_t& answer, bool* byMouse);
/// After a quick save that worked.
HRESULT SaveDataWindowQuickSaveNotice(bool* byMouse);
