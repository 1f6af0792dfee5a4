#include "AdvSaveData.h"

#include "app/ByteReader.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"

namespace {

constexpr SaveTag ChunkTag = MakeSaveTag("ADVC");
constexpr SaveTag HeaderTag = MakeSaveTag("ADVs");
constexpr std::size_t HeaderSize = 3166;  // without its CRC
constexpr std::size_t SceneNameUnits = 261;
constexpr std::size_t PlaceNameUnits = 260;
constexpr std::size_t ReservedBytes = 3;

struct EffectBlock {
    SaveTag tag;
    std::size_t size;  // between tag and CRC
};
constexpr std::array<EffectBlock, CAdvSaveData::EffectCount> EffectBlocks{{{MakeSaveTag("VIBB"), 52},
                                                                           {MakeSaveTag("SHAK"), 21},
                                                                           {MakeSaveTag("FCSL"), 46},
                                                                           {MakeSaveTag("SMTH"), 12},
                                                                           {MakeSaveTag("AdWO"), 69}}};

/// The last unit of a field is always its terminator.
void WriteName(ByteWriter& out, std::u16string_view name, std::size_t units) {
    out.WriteFixedText(name.substr(0, units - 1), units);
}
std::u16string ReadName(ByteReader& in, std::size_t units) {
    return in.ReadFixedText(units).substr(0, units - 1);
}

HRESULT WriteEffect(File& file, const EffectBlock& block, const SAdvSavedEffect& effect) {
    if (effect.parameters.size() != block.size) {
        return LogFail(E_INVALIDARG);
    }
    ByteWriter out;
    out.Write(block.tag);
    out.WriteBytes(effect.parameters);
    return WriteCheckedBlock(file, out);
}

HRESULT ReadEffect(File& file, const EffectBlock& block, SAdvSavedEffect& effect) {
    std::vector<std::byte> bytes(sizeof(SaveTag) + block.size);
    TRY(ReadCheckedBlock(file, bytes));
    if (ByteReader(bytes).Read<SaveTag>() != block.tag) {
        return LogFail(E_FILE_CORRUPT);
    }
    effect.parameters.assign(bytes.begin() + sizeof(SaveTag), bytes.end());
    return S_OK;
}

}  // namespace

bool CAdvSaveData::GetFlag(std::uint32_t flag) const {
    if (flag >= FlagCount) {
        LogFail(E_INVALIDARG);
        return false;
    }
    return (actionFlags >> flag & 1) != 0;
}

void CAdvSaveData::SetFlag(std::uint32_t flag, bool on) {
    if (flag >= FlagCount) {
        LogFail(E_INVALIDARG);
        return;
    }
    const std::uint32_t bit = 1u << flag;
    actionFlags = on ? actionFlags | bit : actionFlags & ~bit;
}

HRESULT CAdvSaveData::WriteChunk(File& file) const {
    CSaveDataChunk chunk;
    TRY(chunk.Begin(file, ChunkTag, 0));
    ByteWriter out;
    out.Write(HeaderTag);
    out.Write(restoreMode);
    out.Fill(ReservedBytes);
    out.Write(dungeonActive);
    out.Write(fieldMapActive);
    for (const SAdvSavedEffect& effect : effects) {
        out.Write(effect.active);
        out.Write(effect.drawPriority);
    }
    WriteName(out, object3DName, SceneNameUnits);
    out.Write(object3DShown);
    WriteName(out, object3DAnimation, SceneNameUnits);
    out.Write(object3DAnimationOption);
    for (const std::u16string* name : {&dungeonFile, &dungeonLabel, &fieldMapFile, &fieldMapLabel}) {
        WriteName(out, *name, PlaceNameUnits);
    }
    out.Write(textFeedMode);
    out.Write(actionFlags);
    TRY(WriteCheckedBlock(file, out));
    for (std::size_t index = 0; index < EffectCount; ++index) {
        if (effects[index].active) {
            TRY(WriteEffect(file, EffectBlocks[index], effects[index]));
        }
    }
    return chunk.End();
}

HRESULT CAdvSaveData::ReadChunk(File& file) {
    TRY(SaveDataOpenChunk(file, ChunkTag));
    CAdvSaveData loaded;
    TRY(loaded.ReadHeader(file));
    for (std::size_t index = 0; index < EffectCount; ++index) {
        if (loaded.effects[index].active) {
            TRY(ReadEffect(file, EffectBlocks[index], loaded.effects[index]));
        }
    }
    *this = std::move(loaded);
    return S_OK;
}

HRESULT CAdvSaveData::ReadHeader(File& file) {
    std::array<std::byte, HeaderSize> bytes;
    TRY(ReadCheckedBlock(file, bytes, E_BAD_CHUNK));
    ByteReader in(bytes);
    const auto readBool = [&in] { return in.Read<std::uint8_t>() != 0; };
    if (in.Read<SaveTag>() != HeaderTag) {
        return LogFail(E_BAD_CHUNK);
    }
    restoreMode = in.Read<AdvRestoreMode>();
    if (restoreMode > AdvRestoreMode::Label) {
        return LogFail(E_BAD_CHUNK);
    }
    in.ReadBytes(ReservedBytes);
    dungeonActive = readBool();
    fieldMapActive = readBool();
    for (SAdvSavedEffect& effect : effects) {
        effect.active = readBool();
        effect.drawPriority = in.Read<std::int32_t>();
    }
    object3DName = ReadName(in, SceneNameUnits);
    object3DShown = readBool();
    object3DAnimation = ReadName(in, SceneNameUnits);
    object3DAnimationOption = in.Read<std::uint8_t>();
    for (std::u16string* name : {&dungeonFile, &dungeonLabel, &fieldMapFile, &fieldMapLabel}) {
        *name = ReadName(in, PlaceNameUnits);
    }
    textFeedMode = in.Read<std::uint8_t>();
    actionFlags = in.Read<std::uint32_t>();
    return S_OK;
}
