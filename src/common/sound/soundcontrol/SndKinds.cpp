#include "soundcontrol/SndKinds.h"

#include "AppFolders.h"
#include "app/Log.h"
#include "soundcontrol/VoiceFade.h"
#include "systemoption/SystemInf.h"
#include "user/pelariaudio/PelariAudioPlayer.h"

namespace AdvSound {

namespace {

std::int32_t VoiceVolume(std::int32_t speaker) {
    const auto index = static_cast<std::uint32_t>(speaker);
    if (!TheSystemInf.IsCharacterVoiceEnabled(index)) {
        return 0;
    }
    const std::uint32_t volume = TheSystemInf.GetVolume(SoundChannel::Voice);
    return static_cast<std::int32_t>(volume * TheSystemInf.GetCharacterVoiceVolume(index) / 255);
}

template <std::uint32_t Channel>
std::int32_t ChannelVolume(std::int32_t) {
    return static_cast<std::int32_t>(TheSystemInf.GetVolume(Channel));
}

template <std::uint32_t Channel>
bool IsChannelOn() {
    return TheSystemInf.TestSoundFlag(Channel);
}

template <std::uint32_t Channel>
void SetChannelOn(bool on) {
    TheSystemInf.SetSoundFlag(Channel, on);
}

/// In the order of SoundKind. Voices of the gallery share the switch of the others.
constexpr std::array<SndKind, SoundKindCount> Kinds{{
    {u"BGM", [](std::int32_t) { return VoiceFadeApply(ChannelVolume<SoundChannel::Bgm>(0)); },
     IsChannelOn<SoundChannel::Bgm>, SetChannelOn<SoundChannel::Bgm>,
     [](std::uint32_t) { return AppFolders().data + u"bgm0000.bin"; }, 0},
    {u"SE", ChannelVolume<SoundChannel::Se>, IsChannelOn<SoundChannel::Se>, SetChannelOn<SoundChannel::Se>,
     [](std::uint32_t index) { return Format(u"%sse%04d.bin", AppFolders().data, index / SoundsPerPack); },
     SoundsPerPack},
    {u"Voice", VoiceVolume, IsChannelOn<SoundChannel::Voice>, SetChannelOn<SoundChannel::Voice>,
     [](std::uint32_t index) { return Format(u"%sv%04d", AppFolders().voice, index / SoundsPerPack); }, SoundsPerPack},
    {u"CgVoice", ChannelVolume<SoundChannel::Voice>, IsChannelOn<SoundChannel::Voice>,
     SetChannelOn<SoundChannel::Voice>, [](std::uint32_t) { return AppFolders().data + u"cgv.bin"; }, 0},
}};

}  // namespace

const SndKind* FindKind(SoundKey key) {
    const std::uint32_t kind = key >> 24;
    return kind < Kinds.size() ? &Kinds[kind] : nullptr;
}

bool IsKindMuted(SoundKey key) {
    const SndKind* kind = FindKind(key);
    return kind && (!SoundIsAvailable() || !kind->isOn());
}

std::int32_t GetKindVolume(SoundKey key, std::int32_t kindParam) {
    const SndKind* kind = FindKind(key);
    return kind ? kind->getVolume(kindParam) : 0;
}

HRESULT OpenSound(SoundKey file, CPelariAudioPlayer& player, std::u16string& name) {
    name = u"???";
    player.Close();
    const SndKind* kind = FindKind(file);
    if (!kind) {
        return LogFail(E_NOT_FOUND);
    }
    const std::uint32_t index = KeyIndex(file);
    const Path pack = kind->packPath(index);
    const std::uint32_t entry = kind->soundsPerPack != 0 ? index % kind->soundsPerPack : index;
    name = Format(u"%s(%u)", pack, kind->soundsPerPack != 0 ? index / kind->soundsPerPack : index);
    const HRESULT hr = PelariLoadPackEntry(player, pack, entry, PelariLoad::Stream);
    const bool isFirstPack = entry == index;
    return hr == E_FILE_NOT_FOUND && !isFirstPack ? E_NOT_FOUND : hr;  // the number lies behind the last pack
}

}  // namespace AdvSound
