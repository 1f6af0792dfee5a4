// What the game calls to make sound. Nothing here stops the game: without a sound device all calls are harmless, and a
// kind of sound that can't be played is switched off in the settings, with one message to the player.
#pragma once

#include <cstdint>

#include "base/Result.h"

enum class SoundKind : std::uint8_t { Bgm, Se, Voice, CgVoice };
inline constexpr std::uint32_t SoundKindCount = 4;

enum class SoundAction { Stop = 0, Play = 1, ChangeVolume = 2 };
inline constexpr std::int32_t SoundFullVolume = 256;

/// Numbers count from 1 within their kind. Stopping number 0 stops every sound of the kind. `kindParam` is the speaker
/// of a voice. Without a fade time (ms) changes happen at once.
HRESULT SoundControl(SoundAction action, std::int32_t number, std::int32_t kindParam, bool loop, std::uint32_t fade,
                     std::int32_t volume, SoundKind kind);
HRESULT SoundControlBgm(SoundAction action, std::int32_t number, bool loop, std::uint32_t fade, std::int32_t volume);
HRESULT SoundControlSe(SoundAction action, std::int32_t number, bool loop, std::uint32_t fade, std::int32_t volume);
HRESULT SoundControlVoice(SoundAction action, std::int32_t number, std::int32_t speaker, bool loop, std::uint32_t fade);
// Number 0 keeps none.
void SoundStopBgmExcept(std::int32_t keep, std::uint32_t fade);
void SoundStopVoicesExcept(std::int32_t keep, std::uint32_t fade);

enum class SoundState { None = 0, Stopped = 1, Playing = 2, Fading = 3 };
/// Number 0 asks about all sounds of the kind; the answer is then Playing or Stopped.
SoundState SoundGetState(std::int32_t number, SoundKind kind);
bool SoundIsBgmPlaying(std::int32_t number);
bool SoundIsSePlaying(std::int32_t number);
bool SoundIsVoicePlaying(std::int32_t number);

// A voice id names the voice and its speaker.
inline constexpr std::uint32_t VoicesPerSpeaker = 100000;
constexpr std::uint32_t VoiceIdGetSpeaker(std::uint32_t id) {
    return id / VoicesPerSpeaker;
}
constexpr std::uint32_t VoiceIdGetNumber(std::uint32_t id) {
    return id % VoicesPerSpeaker;
}
constexpr std::uint32_t VoiceIdMake(std::uint32_t id, std::uint32_t speaker) {
    return id % VoicesPerSpeaker + speaker * VoicesPerSpeaker;
}

/// In each file of effects or voices but the last one.
inline constexpr std::uint32_t SoundsPerPack = 256;

/// Start-up, once: opens the device, or tells the player why the game is silent.
void SoundInitialize();
void SoundShutdown();
/// Whether anything can be heard at all.
bool SoundIsAvailable();
/// Every frame, before the tasks run.
void SoundFrame(std::uint32_t elapsed);

/// From a volume of 0 to 255 to hundredths of a decibel, as sound buffers take them.
std::int32_t VolumeToAttenuation(std::int32_t volume);
