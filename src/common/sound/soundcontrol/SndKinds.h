// The kinds of sound that the game has: what the settings say about each, and which file holds which sound.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Result.h"
#include "files/File.h"
#include "soundcontrol/SoundControl.h"

class CPelariAudioPlayer;

namespace AdvSound {

/// A sound within its kind: the kind in the top byte, below it the number counted from 0.
using SoundKey = std::uint32_t;
inline constexpr SoundKey NoSound = 0xFFFFFFFF;
constexpr SoundKey MakeKey(SoundKind kind, std::int32_t number) {
    return static_cast<std::uint32_t>(kind) << 24 | ((static_cast<std::uint32_t>(number) - 1) & 0xFFFFFF);
}
constexpr bool IsKind(SoundKey key, SoundKind kind) {
    return key >> 24 == static_cast<std::uint32_t>(kind);
}
constexpr std::uint32_t KeyIndex(SoundKey key) {
    return key & 0xFFFFFF;
}

struct SndKind {
    std::u16string_view name;
    /// 0 to 255. For a voice `kindParam` is the speaker; other kinds don't look at it.
    std::int32_t (*getVolume)(std::int32_t kindParam);
    bool (*isOn)();
    void (*setOn)(bool on);
    Path (*packPath)(std::uint32_t index);  ///< For the sound's number, counted from 0.
    std::uint32_t soundsPerPack;            ///< 0: one pack holds them all.
};

/// Null for a key of no known kind.
const SndKind* FindKind(SoundKey key);

/// Without a sound device every kind is muted.
bool IsKindMuted(SoundKey key);
std::int32_t GetKindVolume(SoundKey key, std::int32_t kindParam);

/// Opens the sound into the player and names its file.
HRESULT OpenSound(SoundKey file, CPelariAudioPlayer& player, std::u16string& name);

}  // namespace AdvSound
