// Saved games in numbered slots, and the head under which the running game would be saved. Main thread only, but for
// LocalSaveOpenSlotFile, LocalSaveGetAttributes and LocalSaveIsSlotFile.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/Result.h"
#include "files/File.h"
#include "savecontrol/LocalSaveHeader.h"
#include "savecontrol/SaveWriter.h"

class CLocalSaveData;
class CLocalSaveInfo;
class CSSurface;

// Slots by number. There is no slot 0: the file of that name is the global save.
inline constexpr std::uint32_t ManualSlotCount = 100;
inline constexpr std::uint32_t FirstAutoSlot = 101;
inline constexpr std::uint32_t FirstQuickSlot = 111;
inline constexpr std::uint32_t RotationSlotCount = 10;
/// The last game, where it last waited for the player. Only the title's "continue" leads there.
inline constexpr std::uint32_t InterruptSlot = 121;

struct SSlotAttributes {
    bool exists = false;
    bool isFolder = false;
    bool isReadOnly = false;
};

Path LocalSaveGetSlotPath(std::uint32_t slot);
SSlotAttributes LocalSaveGetAttributes(std::uint32_t slot);
bool LocalSaveIsSlotFile(std::uint32_t slot);
HRESULT LocalSaveOpenSlotFile(File& file, std::uint32_t slot);
/// False for a slot without a readable save.
bool LocalSaveReadSlotHeader(std::uint32_t slot, SLocalSaveHeader& header);
/// Checks the whole file; see LocalSaveVerifyFile.
HRESULT LocalSaveVerifySlot(std::uint32_t slot);
/// The same for one that the player wants to load. False when it is damaged, and he was told.
bool LocalSaveCheckSlot(std::uint32_t slot);
/// Whether both saves stand at the same place of the same game, so that one of them is enough.
bool LocalSaveHoldSameGame(std::uint32_t first, std::uint32_t second);
bool LocalSaveDeleteSlot(std::uint32_t slot);

/// From here on this is the running game that is saved and loaded.
HRESULT LocalSaveRegisterData(CLocalSaveData& data);
void LocalSaveReleaseData();
/// Clears where the story stands, its variables and its text, and the head.
void LocalSaveResetState();

/// The head of the running game; its title and comment go into the next save.
SLocalSaveHeader& LocalSaveCurrentHeader();
void LocalSaveAddPlayTime(std::uint32_t milliseconds);
/// 0 to 3; more counts as 3.
void LocalSaveSetDifficulty(std::uint32_t difficulty);
std::uint32_t LocalSaveGetDifficulty();
/// The head gets the title that the story has given the scene.
void LocalSaveTakeSceneTitle();

/// What the next game starts from: a slot, or 0 for the beginning. Loading the slot sets it back to 0.
extern std::uint32_t TheRestoreSlot;
/// The running game becomes the saved one. After a failure it may be partly replaced: it can't go on.
HRESULT LocalSaveLoadSlot(std::uint32_t slot);
/// Has every task store its state first. After a failure the slot holds what it held before. Without a picture the game
/// state's own is taken.
HRESULT LocalSaveSaveSlot(std::uint32_t slot, CSSurface* thumbnail);
/// The same into the slot of `place`, which describes the new save from then on. The file is written in the background:
/// `written` receives how that ends.
HRESULT LocalSaveKeepInSlot(CLocalSaveInfo& place, CSaveWriter::Result& written);

// Keeping the game: while it is played, it saves itself into InterruptSlot whenever it waits for the player, and the
// global save with it. However the program ends, the title's "continue" leads back there.

/// Call it only where the story can go on from a save. The files are written in the background.
void LocalSaveKeepGame();
/// For shops and menus, after each thing that the player has done there: asks the story or the dungeon to keep the game,
/// which it does if it can go on from a save now.
void LocalSaveKeepChange();
/// Call it in every frame of a game. Tells the player when the game couldn't be kept: once, until it has worked again.
void LocalSaveTellFailedKeeping();
/// Call it before somebody looks at the slots. Waits until all files are written, and tells the player of a failure.
void LocalSaveFinishKeeping();
/// Sets TheRestoreSlot. If InterruptSlot holds another game, that one becomes the newest automatic save before the new
/// one is first kept there.
void LocalSaveBeginFromTitle(std::uint32_t slot);
/// Makes the game in InterruptSlot an automatic save at once. For the start of a new game, which may run for long
/// before it is first kept.
void LocalSaveKeepEarlierGame();
/// The slot of the newest save of a game that hasn't been played to its end, or with `finished` of one that has; 0 for
/// none.
std::uint32_t LocalSaveFindNewest(bool finished = false);

/// Saves the game with the last captured frame as its picture, and the settings and the global save as well. An empty
/// title or comment leaves the current one. S_FALSE when the save failed and the player was told: S_OK alone is
/// success.
HRESULT LocalSaveSaveWithTitle(std::u16string_view title, std::u16string_view comment, std::uint32_t slot);
/// Remembers the running game's head and picture in its state.
HRESULT LocalSaveAppendHistory(CSSurface* thumbnail);
/// Tells the player that the game can't go on from the save that he has chosen, and that the title is next.
void LocalSaveReportUnusable();
/// Tells the player why a save failed. `index` counts from 0, -1 for no slot.
void LocalSaveReportError(HRESULT hr, std::int32_t index);
