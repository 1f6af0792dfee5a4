// What saves keep of the adventure itself: how it goes on after loading, what ran on top of it, and which effects were on.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "savecontrol/SavePart.h"

/// How the adventure starts from a record.
enum class AdvRestoreMode : std::uint8_t {
    Continue = 0,       ///< At the saved command.
    NewGame = 1,        ///< At the start of the scenario.
    RecoveryPoint = 2,  ///< At the recovery point's label: the script has changed since.
    Label = 3,          ///< At the recorded label.
};

/// Something on the screen that starts again after loading. Its parameters are those of its own save block, without tag
/// and CRC; whoever runs the effect knows what they mean.
struct SAdvSavedEffect {
    bool active = false;
    std::int32_t drawPriority = 0;
    std::vector<std::byte> parameters;
    bool operator==(const SAdvSavedEffect&) const = default;
};

class CAdvSaveData {
public:
    enum Effect : std::uint8_t { Vibrate, Shake, FocusLine, Smooth, Object3D, EffectCount };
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
    bool fieldMapActive = false;
    std::array<SAdvSavedEffect, EffectCount> effects;

    // Of the 3D background.
    std::u16string object3DName;
    bool object3DShown = false;
    std::u16string object3DAnimation;  ///< Empty when it has none.
    std::uint8_t object3DAnimationOption = 0;

    // Where the scenario goes on behind the dungeon (without a file: in the current one), and behind the field map.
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
