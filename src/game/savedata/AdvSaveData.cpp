#include "AdvSaveData.h"

#include "app/ByteReader.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"

namespace {

constexpr SaveTag ChunkTag = MakeTag("ADVC");
constexpr SaveTag HeaderTag = MakeTag("ADVs");
constexpr std::size_t HeaderSize = 3166;  // without its CRC
constexpr std::size_t SceneNameUnits = 261;
constexpr std::size_t PlaceNameUnits = 260;

/// The last unit of a field is always its terminator.
void WriteName(ByteWriter& out, std::u16string_view name, std::size_t units) {
    out.WriteFixedText(name.substr(0, units - 1), units);
}
std::u16string ReadName(ByteReader& in, std::size_t units) {
    return in.ReadFixedText(units).substr(0, units - 1);
}

template <typename Param>
HRESULT WriteEffect(File& file, const TAdvSavedEffect<Param>& effect, HRESULT (*save)(File&, const Param&)) {
    return effect.active ? save(file, effect.param) : S_OK;
}
template <typename Param>
HRESULT ReadEffect(File& file, TAdvSavedEffect<Param>& effect, HRESULT (*load)(File&, Param&)) {
    return effect.active ? load(file, effect.param) : S_OK;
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
    out.Write(firstEventCall);
    out.Fill(1);
    out.Write(dungeonActive);
    out.Write(fieldMapActive);
    ForEachEffect(*this, [&out](const auto& effect) {
        out.Write(effect.active);
        out.Write(effect.drawPriority);
    });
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
    TRY(WriteEffect(file, vibration, VibrateSave));
    TRY(WriteEffect(file, shake, ShakeSave));
    TRY(WriteEffect(file, focusLines, FocusLineSave));
    TRY(WriteEffect(file, smooth, SmoothSave));
    TRY(WriteEffect(file, object3D, AdvWedObjectWriteRecord));
    return chunk.End();
}

HRESULT CAdvSaveData::ReadChunk(File& file) {
    TRY(SaveDataOpenChunk(file, ChunkTag));
    CAdvSaveData loaded;
    TRY(loaded.ReadHeader(file));
    TRY(ReadEffect(file, loaded.vibration, VibrateLoad));
    TRY(ReadEffect(file, loaded.shake, ShakeLoad));
    TRY(ReadEffect(file, loaded.focusLines, FocusLineLoad));
    TRY(ReadEffect(file, loaded.smooth, SmoothLoad));
    TRY(ReadEffect(file, loaded.object3D, AdvWedObjectReadRecord));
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
    firstEventCall = in.Read<std::uint16_t>();
    in.ReadBytes(1);
    dungeonActive = readBool();
    fieldMapActive = readBool();
    ForEachEffect(*this, [&](auto& effect) {
        effect.active = readBool();
        effect.drawPriority = in.Read<std::uint32_t>();
    });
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
