// What belongs to the player rather than to one saved game: unlocked pictures, scenes and songs, heard voices, read
// text. The scenarios' global variables, GlobalVariables() in ScenarioVariable.h, are in the same file.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "base/Result.h"

inline constexpr std::uint32_t GlobalSaveCgCount = 544;
inline constexpr std::uint32_t GlobalSaveSceneCount = 32;
inline constexpr std::uint32_t GlobalSaveSongCount = 96;

// An index out of range is logged; tests then say false and setters do nothing.
bool GlobalSaveIsCgUnlocked(std::uint32_t cg);
void GlobalSaveUnlockCg(std::uint32_t cg);
bool GlobalSaveIsCgViewed(std::uint32_t cg);
void GlobalSaveSetCgViewed(std::uint32_t cg);
bool GlobalSaveIsSceneUnlocked(std::uint32_t scene);
void GlobalSaveUnlockScene(std::uint32_t scene);
bool GlobalSaveIsSceneViewed(std::uint32_t scene);
void GlobalSaveSetSceneViewed(std::uint32_t scene);
bool GlobalSaveIsSongUnlocked(std::uint32_t song);
void GlobalSaveUnlockSong(std::uint32_t song);
bool GlobalSaveIsVoiceHeard(std::uint32_t speaker);
void GlobalSaveSetVoiceHeard(std::uint32_t speaker);
bool GlobalSaveIsClearFlag(std::uint32_t flag);
void GlobalSaveSetClearFlag(std::uint32_t flag);

/// The picture that the story has chosen for the title: a single bit, or 0 for none.
void GlobalSaveSetTitleValue(std::uint32_t value);
std::uint32_t GlobalSaveGetTitleValue();
// The logo's data and the names are only kept: nothing uses them.
using GlobalSaveLogoData = std::array<std::byte, 8>;
void GlobalSaveSetLogoData(const GlobalSaveLogoData& data);
GlobalSaveLogoData GlobalSaveGetLogoData();
void GlobalSaveSetName1(std::u16string_view name);  ///< The first three characters.
void GlobalSaveSetName2(std::u16string_view name);

/// The state of a new player, for whom all voices count as heard. The read-text flags stay.
void GlobalSaveReset();
/// A failure leaves the old file as it was.
HRESULT GlobalSaveSave();
/// The same in the background, while the game goes on.
void GlobalSaveKeep();
HRESULT GlobalSaveLoad();
