#include "soundcontrol/SoundControl.h"

#include <algorithm>
#include <cmath>

#include "MsgBox.h"
#include "app/Log.h"
#include "sound/SoundDevice.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/VoiceFade.h"
#include "threads/Clock.h"

using AdvSound::MakeKey;

namespace {

HRESULT ChangeVolume(AdvSound::SoundKey key, std::uint32_t fade, std::int32_t volume) {
    AdvSound::CSndObject* object = TheSndManager.FindObject(key);
    if (!object) {
        return S_FALSE;
    }
    if (fade != 0 || !object->IsFadingOut()) {  // what is about to end still ends
        object->GoToVolume(fade, volume);
    }
    return S_OK;
}

/// Null once the device is open.
const char16_t* OpenDevice() {
    if (Clock::IsStepping()) {
        SoundDevice::OpenStepped();
        return nullptr;
    }
    const bool opened = SoundDevice::Open();
    const unsigned outputs = SoundDevice::CountOutputs();  // some systems list none and play all the same
    LogPrint(Here(), LogType::Information, u"Wave out devices : num=%u", outputs);
    if (opened) {
        return nullptr;
    }
    return outputs == 0 ? u"沒有音效裝置" : u"DirectSound 初始化失敗";
}

}  // namespace

HRESULT SoundControl(SoundAction action, std::int32_t number, std::int32_t kindParam, bool loop, std::uint32_t fade,
                     std::int32_t volume, SoundKind kind) {
    if (action == SoundAction::Stop && number <= 0) {
        TheSndManager.StopKind(kind, fade);
        return S_OK;
    }
    if (number <= 0) {
        return LogFail(E_INVALIDARG);
    }
    switch (action) {
        case SoundAction::Stop:
            TheSndManager.Stop(MakeKey(kind, number), fade);
            return S_OK;
        case SoundAction::Play:
            return TheSndManager.Play(MakeKey(kind, number), kindParam, fade, volume, loop);
        case SoundAction::ChangeVolume:
            return ChangeVolume(MakeKey(kind, number), fade, volume);
    }
    return LogFail(E_INVALIDARG);
}

HRESULT SoundControlBgm(SoundAction action, std::int32_t number, bool loop, std::uint32_t fade, std::int32_t volume) {
    return SoundControl(action, number, 0, loop, fade, volume, SoundKind::Bgm);
}

HRESULT SoundControlSe(SoundAction action, std::int32_t number, bool loop, std::uint32_t fade, std::int32_t volume) {
    return SoundControl(action, number, 0, loop, fade, volume, SoundKind::Se);
}

HRESULT SoundControlVoice(SoundAction action, std::int32_t number, std::int32_t speaker, bool loop,
                          std::uint32_t fade) {
    return SoundControl(action, number, speaker, loop, fade, SoundFullVolume, SoundKind::Voice);
}

void SoundStopBgmExcept(std::int32_t keep, std::uint32_t fade) {
    TheSndManager.StopKind(SoundKind::Bgm, fade, keep);
}

void SoundStopVoicesExcept(std::int32_t keep, std::uint32_t fade) {
    TheSndManager.StopKind(SoundKind::Voice, fade, keep);
}

SoundState SoundGetState(std::int32_t number, SoundKind kind) {
    if (number < 0) {
        return SoundState::None;
    }
    if (number == 0) {
        const bool any = std::ranges::any_of(TheSndManager.GetObjects(), [&](const auto& entry) {
            return AdvSound::IsKind(entry.first, kind) && entry.second->IsPlaying();
        });
        return any ? SoundState::Playing : SoundState::Stopped;
    }
    const AdvSound::CSndObject* object = TheSndManager.FindObject(MakeKey(kind, number));
    if (!object) {
        return SoundState::None;
    }
    if (object->IsFading()) {
        return SoundState::Fading;
    }
    return object->IsPlaying() ? SoundState::Playing : SoundState::Stopped;
}

namespace {

bool IsSounding(std::int32_t number, SoundKind kind) {
    return SoundGetState(number, kind) >= SoundState::Playing;
}

}  // namespace

bool SoundIsBgmPlaying(std::int32_t number) {
    return IsSounding(number, SoundKind::Bgm);
}
bool SoundIsSePlaying(std::int32_t number) {
    return IsSounding(number, SoundKind::Se);
}
bool SoundIsVoicePlaying(std::int32_t number) {
    return IsSounding(number, SoundKind::Voice);
}

void SoundInitialize() {
    if (const char16_t* reason = OpenDevice()) {
        LogPrint(Here(), LogType::Error, u"因為下列原因，無法播放聲音。\n%s", reason);
        MsgBox(MB_ICONINFORMATION, u"因為下列原因，無法播放聲音。\n%s。", reason);
        return;
    }
    LogPrint(Here(), LogType::Information, u"Soundの再生が可能です。");
}

void SoundShutdown() {
    TheSndManager.DeleteAllObjects();
    SoundDevice::Close();
}

bool SoundIsAvailable() {
    return SoundDevice::IsOpen();
}

void SoundFrame(std::uint32_t elapsed) {
    SoundDevice::Update();
    TheSndManager.Update(elapsed);
    VoiceFadeUpdate(elapsed);
}

std::int32_t VolumeToAttenuation(std::int32_t volume) {
    constexpr std::int32_t Loudest = 255;
    constexpr double AttenuationPerDecade = 4000;
    if (volume <= 0) {
        return SoundBuffer::Silence;
    }
    return volume >= Loudest ? SoundBuffer::FullVolume
                             : static_cast<std::int32_t>(std::log10(volume / double{Loudest}) * AttenuationPerDecade);
}
