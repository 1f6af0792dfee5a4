// The dungeon's own sounds, by number.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "EsoSound.h"

enum class DungeonSe : std::uint8_t {
    StagingEnds = 0,
    Spring = 1,
    ItemFound = 2,
    Stairs = 3,  ///< And every other way out of a floor.
    Bump = 4,
    Unused = 5,
    Step = 6,
    Encounter = 7,
    NothingThere = 8,
    ShutterFalls = 9,
    ShutterRises = 10,
    Surprise = 11,  ///< Something isn't what it looked like.
    Warning = 12,
    EmptyChest = 13,
    QuestObject = 14,
    RarePortrait = 15,
    ItemUsed = 16,
    Count = 17,
};

class CDungeonSound {
public:
    void LoadAll();
    /// As loud as the player wants his sound effects.
    void Play(DungeonSe number);

private:
    std::vector<std::unique_ptr<CEsoSound>> m_sounds;  // none without a sound device
};
