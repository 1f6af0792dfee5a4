// What saves keep of the adventure itself: how it goes on after loading, what ran on top, and which effects were on.
#pragma once

#include <cstdint>
#include <string>

#include "FocusLine.h"
#include "Shake.h"
#include "Smooth.h"
#include "Vibrate.h"
#include "WedObjectParams.h"
#include "savecontrol/SavePart.h"

/// How the adventure starts from a record.
enum class AdvRestoreMode : std::uint8_t {
    Continue = 0,       ///< At the saved command.
    NewGame = 1,        ///< At the start of the scenario.
    RecoveryPoint = 2,  ///< At the recovery point's label.
    Label = 3,          ///< At the scene's label, on an empty stage: so the title leads to the epilogue.
};

/// Something on the screen that starts again after loading.
template <typename Param>
struct TAdvSavedEffect {
    bool active = false;
    std::uint32_t drawPriority = 0;
    Param param;
    bool operator==(const TAdvSavedEffect&) const = default;
};

class CAdvSaveData {
public:
    enum Flag : std::uint32_t { SaveAllowed, QuickSaveAllowed, SpareFlag, FlagCount };

    void Reset() { *this = {}; }
    HRESULT CopyFrom(const CAdvSaveData& other) {
        *this = other;
        return S_OK;
    }
    bool operator==(const CAdvSaveData&) const = default;

    bool GetFlag(std::uint32_t flag) const;
    void SetFlag(std::uint32_t flag, bool on);

    HRESULT WriteChunk(File& file) const;
    /// The record stays as it was when something in the file is wrong.
    HRESULT ReadChunk(File& file);

    AdvRestoreMode restoreMode = AdvRestoreMode::NewGame;
    bool dungeonActive = false;
    /// Which of the script's open calls is the first that belongs to an event of the dungeon, from 1. 0: not known yet.
    std::uint16_t firstEventCall = 0;
    bool fieldMapActive = false;

    TAdvSavedEffect<SVibrateParam> vibration;
    TAdvSavedEffect<SShakeParam> shake;
    TAdvSavedEffect<SFocusLineParam> focusLines;
    TAdvSavedEffect<SSmoothParam> smooth;
    TAdvSavedEffect<SWedObjectParams> object3D;
    static void ForEachEffect(auto& record, auto function) {
        function(record.vibration);
        function(record.shake);
        function(record.focusLines);
        function(record.smooth);
        function(record.object3D);
    }

    // The 3D background.
    std::u16string object3DName;
    bool object3DShown = false;
    std::u16string object3DAnimation;  ///< Empty when it has none.
    std::uint8_t object3DAnimationOption = 0;

    // Where the scenario goes on behind the dungeon; without a file, in the current one. What is noted of the field map
    // is only kept: the event that the player chooses says where to go on.
    std::u16string dungeonFile;
    std::u16string dungeonLabel;
    std::u16string fieldMapFile;
    std::u16string fieldMapLabel;

    std::uint8_t textFeedMode = 0;
    std::uint32_t actionFlags = 0xFFFFFFFF;

private:
    HRESULT ReadHeader(File& file);
};

inline constexpr SavePartKey<CAdvSaveData> AdventureSavePart{SavePart::Adventure};
