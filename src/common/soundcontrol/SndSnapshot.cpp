#include "soundcontrol/SndSnapshot.h"

#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"

namespace AdvSound {

namespace {

constexpr std::string_view ChunkTag = "AdvM";
constexpr std::string_view PresetsTag = "AdPr";
constexpr std::string_view SoundsTag = "AdvO";
constexpr std::string_view SoundTag = "OBJC";
constexpr std::string_view ModuleTag = "OMod";
constexpr std::string_view ModuleBodyTag = "Modl";

constexpr std::size_t HeadSize = 8;    ///< Of the chunk and of its two lists: tag, size or count.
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
    out.WriteText(ModuleTag);
    out.Write(ModuleType::Fade);
    out.WriteCrc(start);
    start = out.Size();
    out.WriteText(ModuleBodyTag);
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
    out.WriteText(SoundTag);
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
    const std::size_t start = out.Size();
    out.WriteText(tag);
    out.Write(static_cast<std::uint32_t>(sounds.size()));
    out.WriteCrc(start);
    for (const SndParams& sound : sounds) {
        WriteSound(out, sound);
    }
}

/// The next block with its tag and CRC checked; what is wrong fails the reader that it comes from.
ByteReader ReadBlock(ByteReader& in, std::string_view tag, std::size_t size) {
    const std::span<const std::byte> bytes = in.ReadBytes(size + CrcSize);
    ByteReader block(bytes.first(std::min(bytes.size(), size)));
    if (Crc16Update(bytes.data(), bytes.size()) != 0 || block.ReadText(tag.size()) != tag) {
        in.Fail();
    }
    return block;
}

void ReadModule(ByteReader& in, SndParams& sound) {
    const auto type = ReadBlock(in, ModuleTag, ModuleSize).Read<ModuleType>();
    const bool isFade = type == ModuleType::Fade;
    if ((!isFade && type != ModuleType::Null) || (isFade && sound.fade)) {
        in.Fail();
        return;
    }
    ByteReader body = ReadBlock(in, ModuleBodyTag, ModuleBodySize + (isFade ? FadeSize : 0));
    if (!isFade) {
        return;
    }
    body.ReadBytes(ModuleBodySize - ModuleBodyTag.size());  // key and order
    SndFade fade;
    fade.begin = std::clamp(body.Read<std::int32_t>(), 0, SoundFullVolume);
    fade.end = std::clamp(body.Read<std::int32_t>(), 0, SoundFullVolume);
    fade.duration = body.Read<std::uint32_t>();
    fade.stopsSound = (body.Read<std::uint32_t>() & FadeStopsSoundFlag) != 0;
    sound.fade = fade;
}

SndParams ReadSound(ByteReader& in) {
    ByteReader block = ReadBlock(in, SoundTag, SoundSize);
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
    const auto count = ReadBlock(in, tag, HeadSize).Read<std::uint32_t>();
    std::vector<SndParams> sounds;
    if (in.CheckCount(count, SoundSize + CrcSize)) {
        sounds.reserve(count);
    }
    while (in.Ok() && sounds.size() < count) {
        sounds.push_back(ReadSound(in));
    }
    return sounds;
}

/// How many bytes the file still has.
HRESULT GetBytesLeft(const File& file, std::uint64_t& left) {
    std::int64_t position = 0;
    if (const HRESULT hr = file.Tell(position); Failed(hr)) {
        return LogHr(hr);
    }
    const HRESULT hr = file.GetSize(left);
    left -= std::min(left, static_cast<std::uint64_t>(position));
    return Failed(hr) ? LogHr(hr) : S_OK;
}

}  // namespace

HRESULT CSndSnapshot::WriteChunk(File& file) const {
    ByteWriter state;
    state.WriteText(ChunkTag);  // the CRC covers the tag once more
    WriteList(state, PresetsTag, presets);
    WriteList(state, SoundsTag, sounds);
    state.WriteCrc();

    ByteWriter chunk;
    chunk.WriteText(ChunkTag);
    chunk.Write(static_cast<std::uint32_t>(state.Size() - ChunkTag.size() - CrcSize));
    chunk.WriteCrc();
    chunk.WriteBytes(std::span(state.Data()).subspan(ChunkTag.size()));
    const HRESULT hr = file.Write(chunk.Data().data(), chunk.Size());
    return Failed(hr) ? LogHr(hr) : S_OK;
}

HRESULT CSndSnapshot::ReadChunk(File& file) {
    std::array<std::byte, HeadSize> head;
    if (const HRESULT hr = ReadCheckedBlock(file, head); Failed(hr)) {
        return hr;
    }
    ByteReader headReader(head);
    if (headReader.ReadText(ChunkTag.size()) != ChunkTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    const auto size = headReader.Read<std::uint32_t>();
    std::uint64_t left = 0;
    if (const HRESULT hr = GetBytesLeft(file, left); Failed(hr)) {
        return hr;
    }
    if (std::uint64_t{size} + CrcSize > left) {
        return LogFail(E_FILE_CORRUPT);
    }
    std::vector<std::byte> state(ChunkTag.size() + size + CrcSize);
    std::ranges::copy(std::as_bytes(std::span(ChunkTag)), state.begin());
    if (const HRESULT hr = file.Read(state.data() + ChunkTag.size(), size + CrcSize); Failed(hr)) {
        return LogHr(hr);
    }
    CSndSnapshot read;
    ByteReader reader(std::span<const std::byte>(state).subspan(ChunkTag.size(), size));
    if (size != 0) {
        read.presets = ReadList(reader, PresetsTag);
        read.sounds = ReadList(reader, SoundsTag);
    }
    if (Crc16Update(state.data(), state.size()) != 0 || !reader.Ok()) {
        return LogFail(E_FILE_CORRUPT);
    }
    *this = std::move(read);
    return S_OK;
}

}  // namespace AdvSound
