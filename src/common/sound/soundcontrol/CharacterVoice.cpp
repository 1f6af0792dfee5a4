#include "soundcontrol/CharacterVoice.h"

#include "savecontrol/GlobalSave.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"

HRESULT PlayCharacterVoice(std::uint32_t voiceId) {
    const std::uint32_t speaker = VoiceIdGetSpeaker(voiceId);
    GlobalSaveSetVoiceHeard(speaker);
    if (!TheSystemInf.IsCharacterVoiceEnabled(speaker)) {
        return S_FALSE;
    }
    return SoundControlVoice(SoundAction::Play, static_cast<std::int32_t>(VoiceIdGetNumber(voiceId)),
                             static_cast<std::int32_t>(speaker), false, 0);
}
