#include "soundcontrol/VoiceFade.h"

#include <algorithm>

#include "app/Log.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"

namespace {

constexpr std::uint32_t LongestStep = 100000;  // ms

struct VoiceFade {
    VoiceFadeState state = VoiceFadeState::Normal;
    std::uint32_t progress = 0;  ///< ms towards the lowered level.
    std::uint32_t fadeTime = 0;
    std::map<std::uint32_t, VoiceEntryState> voices;
};

VoiceFade fade;

/// Keeps the level where it is when the player changes the fade time.
void FollowFadeTime() {
    const std::uint32_t fadeTime = TheSystemInf.GetBgmFadeTime();
    if (fadeTime != fade.fadeTime) {
        fade.progress = static_cast<std::uint32_t>(std::uint64_t{fade.progress} * fadeTime / fade.fadeTime);
        fade.fadeTime = fadeTime;
    }
}

void ForgetEndedVoices() {
    std::erase_if(fade.voices, [](const auto& voice) {
        const auto number = static_cast<std::int32_t>(VoiceIdGetNumber(voice.first));
        return voice.second == VoiceEntryState::Playing && !SoundIsVoicePlaying(number);
    });
}

void MoveOn(std::uint32_t elapsed) {
    if (!fade.voices.empty()) {
        fade.progress = std::min(fade.progress + elapsed, fade.fadeTime);
        fade.state = fade.progress < fade.fadeTime ? VoiceFadeState::Moving : VoiceFadeState::Lowered;
    } else {
        fade.progress -= std::min(fade.progress, elapsed);
        fade.state = fade.progress > 0 ? VoiceFadeState::Moving : VoiceFadeState::Normal;
    }
}

}  // namespace

void VoiceFadeInitialize() {
    fade = {};
    fade.fadeTime = TheSystemInf.GetBgmFadeTime();
}

bool VoiceFadeRegister(std::uint32_t voiceId) {
    if (!TheSystemInf.IsVoiceEnabled()) {
        return true;
    }
    if (!fade.voices.emplace(voiceId, VoiceEntryState::Registered).second) {
        LogPrint(Here(), LogType::Warning, u"warning");
        return false;
    }
    if (fade.state == VoiceFadeState::Normal) {
        fade.state = VoiceFadeState::Moving;
    }
    return true;
}

bool VoiceFadeSetEntryState(std::uint32_t voiceId, VoiceEntryState state) {
    const auto found = fade.voices.find(voiceId);
    if (found == fade.voices.end()) {
        return false;
    }
    found->second = state;
    return true;
}

void VoiceFadeUnregister(std::uint32_t voiceId) {
    if (voiceId == 0) {
        fade.voices.clear();
    } else {
        fade.voices.erase(voiceId);
    }
    if (fade.voices.empty() && fade.state == VoiceFadeState::Lowered) {
        fade.state = VoiceFadeState::Moving;
    }
}

void VoiceFadeUpdate(std::uint32_t elapsed) {
    if (!SoundIsAvailable() || fade.fadeTime == 0) {
        fade.voices.clear();
        return;
    }
    const std::uint32_t before = fade.progress;
    FollowFadeTime();
    ForgetEndedVoices();
    MoveOn(std::min(elapsed, LongestStep));
    if (fade.progress != before) {
        TheSndManager.ApplyVolumes();
    }
}

VoiceFadeState VoiceFadeGetState() {
    const bool active =
        SoundIsAvailable() && TheSystemInf.IsBgmFadeOnVoice() && TheSystemInf.IsBgmEnabled() && SoundIsBgmPlaying(0);
    return active ? fade.state : VoiceFadeState::Inactive;
}

std::int32_t VoiceFadeApply(std::int32_t volume) {
    if (!TheSystemInf.IsBgmFadeOnVoice() || fade.fadeTime == 0) {
        return volume;
    }
    const std::int64_t ratio = std::int64_t{fade.progress} * 1024 / fade.fadeTime;
    const auto level = static_cast<std::int32_t>(TheSystemInf.GetVolume(SoundChannel::BgmUnderVoice));
    const std::int32_t lowered = volume * level / 255;
    return volume + static_cast<std::int32_t>(ratio * (lowered - volume) >> 10);
}

void VoiceFadeReloadSetting() {
    if (fade.fadeTime != 0) {
        FollowFadeTime();
    }
}
