#include "soundcontrol/SndSnapshot.h"

#include "app/Log.h"
#include "savecontrol/StateBlock.h"

namespace AdvSound {

namespace {

constexpr std::size_t SoundSize = 96;  ///< Without the CRC, as all sizes here.
constexpr std::size_t ModuleSize = 5;
constexpr std::size_t ModuleBodySize = 12;
constexpr std::size_t FadeSize = 16;
constexpr std::size_t CrcSize = 2;

constexpr std::uint32_t LoopFlag = 1;
constexpr std::uint32_t PlayingFlag = 4;
constexpr std::uint32_t FadeStopsSoundFlag = 1;

/// Effects that a sound carries along. Only the fade is one that does anything.
enum class ModuleType : std::uint8_t { Null = 0, Fade = 100 };
constexpr std::uint32_t FadeModuleKey = 1;

void WriteFade(ByteWriter& out, const SndFade& fade) {
    std::size_t start = out.Size();
    out.WriteText(StateModuleTag);
    out.Write(ModuleType::Fade);
    out.WriteCrc(start);
    start = out.Size();
    out.WriteText(StateModuleBodyTag);
    out.Write(FadeModuleKey);
    out.Write(std::uint32_t{0});  // its order among the modules
    out.Write(fade.begin);
    out.Write(fade.end);
    out.Write(fade.duration);
    out.Write(fade.stopsSound ? FadeStopsSoundFlag : 0);
    out.WriteCrc(start);
}

void WriteSound(ByteWriter& out, const SndParams& sound) {
    const std::size_t start = out.Size();
    out.WriteText(StateObjectTag);
    out.Write(sound.key);
    out.Write((sound.loop ? LoopFlag : 0) | (sound.playing ? PlayingFlag : 0));
    out.Write(sound.file);
    out.Write(sound.kindParam);
    out.Write(sound.volume);
    out.Write(sound.pan);
    out.WriteFixedText(sound.name, SndParams::NameLength);
    out.Write(std::uint32_t{sound.fade ? 1u : 0u});
    out.WriteCrc(start);
    if (sound.fade) {
        WriteFade(out, *sound.fade);
    }
}

void WriteList(ByteWriter& out, std::string_view tag, const std::vector<SndParams>& sounds) {
    WriteStateListHead(out, tag, sounds.size());
    for (const SndParams& sound : sounds) {
        WriteSound(out, sound);
    }
}

void ReadModule(ByteReader& in, SndParams& sound) {
    const auto type = ReadStateBlock(in, StateModuleTag, ModuleSize).Read<ModuleType>();
    const bool isFade = type == ModuleType::Fade;
    if ((!isFade && type != ModuleType::Null) || (isFade && sound.fade)) {
        in.Fail();
        return;
    }
    ByteReader body = ReadStateBlock(in, StateModuleBodyTag, ModuleBodySize + (isFade ? FadeSize : 0));
    if (!isFade) {
        return;
    }
    body.ReadBytes(ModuleBodySize - StateModuleBodyTag.size());  // key and order
    SndFade fade;
    fade.begin = std::clamp(body.Read<std::int32_t>(), 0, SoundFullVolume);
    fade.end = std::clamp(body.Read<std::int32_t>(), 0, SoundFullVolume);
    fade.duration = body.Read<std::uint32_t>();
    fade.stopsSound = (body.Read<std::uint32_t>() & FadeStopsSoundFlag) != 0;
    sound.fade = fade;
}

SndParams ReadSound(ByteReader& in) {
    ByteReader block = ReadStateBlock(in, StateObjectTag, SoundSize);
    SndParams sound;
    sound.key = block.Read<std::uint32_t>();
    const auto flags = block.Read<std::uint32_t>();
    sound.loop = (flags & LoopFlag) != 0;
    sound.playing = (flags & PlayingFlag) != 0;
    sound.file = block.Read<std::uint32_t>();
    sound.kindParam = block.Read<std::int32_t>();
    sound.volume = std::clamp(block.Read<std::int32_t>(), 0, SoundFullVolume);
    sound.pan = block.Read<std::int32_t>();
    sound.name = block.ReadFixedText(SndParams::NameLength);
    for (auto modules = block.Read<std::uint32_t>(); modules > 0 && in.Ok(); --modules) {
        ReadModule(in, sound);
    }
    return sound;
}

std::vector<SndParams> ReadList(ByteReader& in, std::string_view tag) {
    const std::uint32_t count = ReadStateListHead(in, tag);
    std::vector<SndParams> sounds;
    if (in.CheckCount(count, SoundSize + CrcSize)) {
        sounds.reserve(count);
    }
    while (in.Ok() && sounds.size() < count) {
        sounds.push_back(ReadSound(in));
    }
    return sounds;
}

}  // namespace

HRESULT CSndSnapshot::WriteChunk(File& file) const {
    ByteWriter state;
    WriteList(state, StatePresetsTag, presets);
    WriteList(state, StateObjectsTag, sounds);
    return WriteStateChunk(file, state.Data());
}

HRESULT CSndSnapshot::ReadChunk(File& file) {
    std::vector<std::byte> state;
    TRY(ReadStateChunk(file, state));
    CSndSnapshot read;
    ByteReader reader(state);
    if (!state.empty()) {
        read.presets = ReadList(reader, StatePresetsTag);
        read.sounds = ReadList(reader, StateObjectsTag);
    }
    if (!reader.Ok()) {
        return LogFail(E_FILE_CORRUPT);
    }
    *this = std::move(read);
    return S_OK;
}

}  // namespace AdvSound

void JoinSoundsSavePart() {
    SavePartJoin(SoundsSavePart, {.write = &AdvSound::CSndSnapshot::WriteChunk,
                                  .read = &AdvSound::CSndSnapshot::ReadChunk,
                                  .clear = &AdvSound::CSndSnapshot::Reset,
                                  .copy = &AdvSound::CSndSnapshot::CopyFrom,
                                  .startStory = &AdvSound::CSndSnapshot::Reset});
}
