#include "ApsSound.h"

#include <algorithm>

#include "EffectCommand.h"
#include "IconWait.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "scenariocontrol/ScenarioInput.h"
#include "soundcontrol/CharacterVoice.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/SoundStack.h"
#include "soundcontrol/VoiceFade.h"

namespace {

/// Sounds are cut short only while the player skips or fast-forwards, not by the input that ended a wait before.
bool IsFastForwarding() {
    ScenarioCancelModesOnInput();
    return IsSkipMode() || TheInput.IsButtonDown(Button::FastForward);
}

std::uint32_t FadeTimeUnlessSkipped(std::int32_t milliseconds) {
    return IsFastForwarding() ? 0 : GetEffectTime(milliseconds);
}

std::int32_t Volume(std::int32_t volume) {
    return std::clamp(volume, 0, SoundFullVolume);
}

HRESULT NextIfDone(ScriptCall& call, HRESULT done) {
    if (done == E_NOT_FOUND) {
        call.ReportMistake(Here(), u"there is no such sound");
        return call.Next();
    }
    return Failed(done) ? LogHr(done) : call.Next();
}

template <bool Loop>
HRESULT PlayMusic(ScriptCall& call, std::int32_t music, std::int32_t time, std::int32_t volume) {
    return NextIfDone(call,
                      SoundControlBgm(SoundAction::Play, music, Loop, FadeTimeUnlessSkipped(time), Volume(volume)));
}

HRESULT StopMusic(ScriptCall& call, std::int32_t music, std::int32_t time) {
    return NextIfDone(call,
                      SoundControlBgm(SoundAction::Stop, music, false, FadeTimeUnlessSkipped(time), SoundFullVolume));
}

HRESULT CrossMusic(ScriptCall& call, std::int32_t from, std::int32_t to, std::int32_t time) {
    const std::uint32_t fade = FadeTimeUnlessSkipped(std::max(time, 0));
    const HRESULT hr = SoundControlBgm(SoundAction::Play, to, true, fade, SoundFullVolume);
    if (from == 0) {
        SoundStopBgmExcept(to, fade);
    } else {
        MayFail(SoundControlBgm(SoundAction::Stop, from, false, fade, SoundFullVolume));
    }
    return NextIfDone(call, hr);
}

HRESULT SetMusicVolume(ScriptCall& call, std::int32_t music, std::int32_t time, std::int32_t volume) {
    return NextIfDone(
        call, SoundControlBgm(SoundAction::ChangeVolume, music, true, FadeTimeUnlessSkipped(time), Volume(volume)));
}

HRESULT PlayEffect(ScriptCall& call, std::int32_t effect, std::int32_t time, std::int32_t volume, bool loop) {
    if (effect == 0) {
        call.ReportMistake(Here(), u"script se : ＳＥの番号には１以上の値を指定してください。");
        return NextIfDone(call, SoundControlSe(SoundAction::Play, 1, false, 0, 0));
    }
    const bool skipped = IsFastForwarding();
    if (skipped && !loop) {
        return call.Next();
    }
    return NextIfDone(
        call, SoundControlSe(SoundAction::Play, effect, loop, skipped ? 0 : GetEffectTime(time), Volume(volume)));
}

HRESULT StopEffect(ScriptCall& call, std::int32_t effect, std::int32_t time) {
    ScenarioCancelModesOnInput();
    return NextIfDone(call, SoundControlSe(SoundAction::Stop, effect, false, GetEffectTime(time), SoundFullVolume));
}

HRESULT SetEffectVolume(ScriptCall& call, std::int32_t effect, std::int32_t time, std::int32_t volume) {
    return NextIfDone(
        call, SoundControlSe(SoundAction::ChangeVolume, effect, false, FadeTimeUnlessSkipped(time), Volume(volume)));
}

HRESULT PlayVoice(ScriptCall& call, RecordValue voice) {
    const auto id = static_cast<std::uint32_t>(voice.value);
    if (id == 0 || IsFastForwarding()) {
        return call.Next();
    }
    const HRESULT hr = PlayCharacterVoice(id);
    VoiceFadeRegister(id);
    VoiceFadeSetEntryState(id, VoiceEntryState::Playing);
    return NextIfDone(call, hr);
}

void StopAllVoices() {
    MayFail(SoundControlVoice(SoundAction::Stop, 0, 0, false, 0));
}

HRESULT StopVoices(ScriptCall& call) {
    StopAllVoices();
    return call.Next();
}

HRESULT PushSounds(ScriptCall& call) {
    if (TheSoundStack.GetCount() == AdvSound::CSoundStack::MaxCount) {
        call.ReportMistake(Here(),
                           u"script SoundPush : Soundスタックが満杯です。これ以上Soundを退避するこ與はできません。");
        return call.Next();
    }
    return NextIfDone(call, TheSoundStack.Push(TheSndManager));
}

HRESULT PopSounds(ScriptCall& call, std::int32_t time, std::int32_t restore) {
    if (TheSoundStack.GetCount() == 0) {
        call.ReportMistake(Here(), u"script SoundPop : Soundスタックが空です。これ以上Soundを戻すこ與はできません。");
        return call.Next();
    }
    return NextIfDone(call, TheSoundStack.Pop(TheSndManager, static_cast<std::uint32_t>(restore), GetEffectTime(time)));
}

HRESULT ClearSounds(ScriptCall& call) {
    TheSoundStack.ClearSlots();
    return call.Next();
}

HRESULT PollEffects(ScriptCall& call) {
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetOwner(adventure));
    ScenarioCheckSkip();
    bool taken = false;
    TRY(CheckIconWait(*adventure, taken));
    if (taken) {
        return S_OK;
    }
    if (!SoundIsSePlaying(0)) {
        EndIconWait(*adventure);
        return call.NextFrame();
    }
    if (ScenarioIsAdvanceInput() || IsSkipMode()) {
        MayFail(SoundControlSe(SoundAction::Stop, 0, false, 0, SoundFullVolume));
    }
    return S_OK;
}

/// The player may cut the effects short.
HRESULT WaitForEffects(ScriptCall& call, CTWork_Adventure& adventure) {
    BeginIconWait(adventure);
    return call.Wait(PollEffects);
}

HRESULT WaitForVoices(ScriptCall& call) {
    SetSkipState(false);
    return call.WaitUntil(
        [] {
            ScenarioCheckSkip();
            if (!SoundIsVoicePlaying(0)) {
                return true;
            }
            if (ScenarioIsAdvanceInput()) {
                StopAllVoices();
            }
            return false;
        },
        AfterWait::NextFrame);
}

constexpr ScriptCommand Commands[] = {
    Command<PlayMusic<true>, SkipCheck::No>(85, "music"),
    Command<StopMusic, SkipCheck::No>(86, "music-stop"),
    Command<CrossMusic, SkipCheck::No>(87, "music-cross"),
    Command<SetMusicVolume, SkipCheck::No>(88, "music-volume"),
    Command<PlayEffect, SkipCheck::No>(89, "sound"),
    Command<StopEffect, SkipCheck::No>(90, "sound-stop"),
    Command<SetEffectVolume, SkipCheck::No>(91, "sound-volume"),
    Command<PlayVoice, SkipCheck::No>(92, "voice"),
    Command<StopVoices, SkipCheck::No>(93, "voice-stop"),
    Command<PushSounds, SkipCheck::No>(94, "sounds-push"),
    Command<PopSounds, SkipCheck::No>(95, "sounds-pop"),
    Command<ClearSounds, SkipCheck::No>(96, "sounds-forget"),
    Command<WaitForEffects, SkipCheck::No>(105, "sound-wait"),
    Command<WaitForVoices, SkipCheck::No>(106, "voice-wait"),
    Command<PlayMusic<false>, SkipCheck::No>(287, "music-once"),
};

}  // namespace

std::span<const ScriptCommand> ApsSoundCommands() {
    return Commands;
}
