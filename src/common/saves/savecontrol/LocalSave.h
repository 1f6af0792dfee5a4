// Saved games in numbered slots, and the head under which the running game would be saved. Main thread only, but for
// LocalSaveOpenSlotFile and LocalSaveGetAttributes.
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

// Slots by number. The global save has the name of slot 0, which is none.
inline constexpr std::uint32_t ManualSlotCount = 100;
inline constexpr std::uint32_t FirstAutoSlot = 101;
inline constexpr std::uint32_t FirstQuickSlot = 111;
inline constexpr std::uint32_t RotationSlotCount = 10;
inline constexpr std::uint32_t InterruptSlot = 121;  ///< The last rest of the last game; only "continue" leads there.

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
/// Both saves stand at the same place of the same game: whoever has one of them needs no other.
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

/// What the next game starts from: a slot, or 0 for the beginning. The start takes it away.
extern std::uint32_t TheRestoreSlot;
/// The running game becomes the saved one. After a failure it may be partly replaced: it can't go on.
HRESULT LocalSaveLoadSlot(std::uint32_t slot);
/// Has every task store its state first. After a failure the slot holds what it held before. Without a picture the game
/// state's own is taken.
HRESULT LocalSaveSaveSlot(std::uint32_t slot, CSSurface* thumbnail);
/// The same into the place's slot, while the game goes on. The place knows the new save already.
HRESULT LocalSaveKeepInSlot(CLocalSaveInfo& place, CSaveWriter::Result& written);

// The game keeps itself in InterruptSlot while it is played, wherever it comes to rest, together with the player's
// progress. However it ends, the title's "continue" leads back there.

/// Only where the story can go on from a save. The bytes are written while the game goes on.
void LocalSaveKeepGame();
/// In shops and menus, behind each thing that the player has done: whoever runs the story keeps the game, if he may.
void LocalSaveKeepChange();
/// Once, until a rest comes through. In every frame of a game.
void LocalSaveTellFailedKeeping();
/// Before somebody looks at the slots: all that was kept is there, or its failure is told.
void LocalSaveFinishKeeping();
/// Sets TheRestoreSlot. A game that is left for another one becomes the newest automatic save when that one first rests.
void LocalSaveBeginFromTitle(std::uint32_t slot);
/// The same at once, before a new game: it may be long until that one rests.
void LocalSaveKeepLeftGame();
/// Of the games that haven't been played to their end, or of those that have; 0 when there is none.
std::uint32_t LocalSaveFindNewest(bool finished = false);

/// With the last captured frame as picture, the settings and the global save. An empty title or comment leaves the
/// current one. S_FALSE when the save failed and the player was told: S_OK alone is success.
HRESULT LocalSaveSaveWithTitle(std::u16string_view title, std::u16string_view comment, std::uint32_t slot);
/// Remembers the running game's head and picture in its state.
HRESULT LocalSaveAppendHistory(CSSurface* thumbnail);
/// Tells the player that the game which he wants to go on with can't: the title is next.
void LocalSaveReportUnusable();
/// Tells the player why a save failed. `index` counts from 0, -1 for no slot.
void LocalSaveReportError(HRESULT hr, std::int32_t index);
