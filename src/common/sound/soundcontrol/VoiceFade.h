// Music steps back while voices speak: it slides to a lower level when a voice is registered, stays there as long as
// one waits or plays, and slides back afterwards.
#pragma once

#include <cstdint>

enum class VoiceFadeState {
    Inactive = 0,  ///< Only from VoiceFadeGetState: there is no music to lower, or the player doesn't want it.
    Normal = 1,
    Moving = 2,
    Lowered = 3,
};
enum class VoiceEntryState { Registered = 1, Playing = 2 };

void VoiceFadeInitialize();
/// False with a line in the log when the voice is known already.
bool VoiceFadeRegister(std::uint32_t voiceId);
/// A registered voice keeps the music low until it has been set to Playing and has ended, or is unregistered.
bool VoiceFadeSetEntryState(std::uint32_t voiceId, VoiceEntryState state);
void VoiceFadeUnregister(std::uint32_t voiceId);  ///< 0: all of them.
void VoiceFadeUpdate(std::uint32_t elapsed);
VoiceFadeState VoiceFadeGetState();
/// The level for the music whose own volume (0 to 255) is given.
std::int32_t VoiceFadeApply(std::int32_t volume);
/// After the fade time has changed in the settings.
void VoiceFadeReloadSetting();
