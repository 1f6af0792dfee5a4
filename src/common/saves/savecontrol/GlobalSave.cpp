#include "savecontrol/GlobalSave.h"

#include "AppFolders.h"
#include "AppStrings.h"
#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/File.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"
#include "savecontrol/SaveWriter.h"
#include "savecontrol/ScenarioVariable.h"
#include "user/BitSwitchDynamic.h"

namespace {

constexpr std::uint32_t VoiceCount = 7;
constexpr std::uint32_t ClearFlagCount = 2;

template <std::uint32_t Count>
class BitSet {
public:
    bool Test(std::uint32_t bit) const { return Check(bit) && (m_words[bit / 32] >> (bit % 32) & 1) != 0; }
    void Set(std::uint32_t bit) {
        if (Check(bit)) {
            m_words[bit / 32] |= 1u << (bit % 32);
        }
    }
    std::span<std::uint32_t> Words() { return m_words; }
    std::span<const std::uint32_t> Words() const { return m_words; }

private:
    static bool Check(std::uint32_t bit) {
        if (bit >= Count) {
            LogFail(E_INVALIDARG);
        }
        return bit < Count;
    }
    std::array<std::uint32_t, (Count + 31) / 32> m_words{};
};

constexpr std::size_t NameLength = 3;
constexpr std::size_t StoredNameLength = 7;
constexpr std::u16string_view NoName = u"--";

struct SGlobalSaveData {
    BitSet<GlobalSaveCgCount> cgUnlocked;
    BitSet<GlobalSaveCgCount> cgViewed;
    BitSet<GlobalSaveSceneCount> scenesUnlocked;
    BitSet<GlobalSaveSceneCount> scenesViewed;
    BitSet<GlobalSaveSongCount> songsUnlocked;
    BitSet<GlobalSaveSongCount> spareSongs;  // only kept
    BitSet<VoiceCount> voicesHeard;
    BitSet<ClearFlagCount> clearFlags;
    std::uint32_t titleValue = 0;
    std::u16string name1;
    std::u16string name2;
    GlobalSaveLogoData logo{};
};

SGlobalSaveData save;

constexpr std::string_view FileTag = "GLBL";
constexpr std::uint32_t FileVersion = 0x00010000;
constexpr std::size_t FileHeadSize = 12;

constexpr SaveTag CgTag = 'C' | 'G' << 8;
constexpr SaveTag SceneTag = MakeTag("RMSN");
constexpr SaveTag SongTag = MakeTag("SONG");
constexpr SaveTag OtherTag = MakeTag("OTHR");
constexpr std::size_t OtherSize = 48;

/// Calls the function with the tag and the words of each bit set, in the file's order, until one fails.
template <typename Data, typename Function>
HRESULT ForEachBitSet(Data& data, Function&& function) {
    HRESULT hr = S_OK;
    const auto next = [&](SaveTag tag, auto& bits) { hr = Failed(hr) ? hr : function(tag, bits.Words()); };
    next(CgTag, data.cgUnlocked);
    next(CgTag, data.cgViewed);
    next(SceneTag, data.scenesUnlocked);
    next(SceneTag, data.scenesViewed);
    next(SongTag, data.songsUnlocked);
    next(SongTag, data.spareSongs);
    next(SceneTag, data.voicesHeard);
    return hr;
}

HRESULT WriteHead(File& file) {
    TRY(LogHr(file.Write(SaveFileMagic.data(), SaveFileMagic.size())));
    ByteWriter head;
    head.WriteText(FileTag);
    head.Write(FileVersion);
    head.Write(FileVersion);
    return WriteCheckedBlock(file, head);
}

HRESULT ReadHead(File& file) {
    TRY(ReadSaveFileMagic(file));
    std::array<std::byte, FileHeadSize> head;
    TRY(ReadCheckedBlock(file, head));
    ByteReader reader(head);
    const bool known = reader.ReadText(FileTag.size()) == FileTag && reader.Read<std::uint32_t>() == FileVersion;
    return known ? S_OK : LogFail(E_FILE_CORRUPT);
}

HRESULT WriteBits(File& file, SaveTag tag, std::span<const std::uint32_t> words) {
    ByteWriter block;
    block.Write(tag);
    block.Write(static_cast<std::uint32_t>(words.size_bytes()));
    block.WriteBytes(std::as_bytes(words));
    return WriteCheckedBlock(file, block);
}

HRESULT ReadBits(File& file, SaveTag tag, std::span<std::uint32_t> words) {
    constexpr std::size_t HeadSize = 8;
    std::vector<std::byte> block(HeadSize + words.size_bytes());
    TRY(ReadCheckedBlock(file, block));
    ByteReader reader(block);
    if (reader.Read<SaveTag>() != tag || reader.Read<std::uint32_t>() != words.size_bytes()) {
        return LogFail(E_FILE_CORRUPT);
    }
    std::ranges::copy(reader.ReadBytes(words.size_bytes()), std::as_writable_bytes(words).begin());
    return S_OK;
}

HRESULT WriteOther(File& file, const SGlobalSaveData& data) {
    ByteWriter block;
    block.Write(OtherTag);
    block.WriteFixedText(data.name1, StoredNameLength);
    block.WriteFixedText(data.name2, StoredNameLength);
    block.Write(data.titleValue);
    block.Write(data.clearFlags.Words()[0]);
    block.Write(data.logo);
    return WriteCheckedBlock(file, block);
}

HRESULT ReadOther(File& file, SGlobalSaveData& data) {
    std::array<std::byte, OtherSize> block;
    TRY(ReadCheckedBlock(file, block));
    ByteReader reader(block);
    if (reader.Read<SaveTag>() != OtherTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    data.name1 = reader.ReadFixedText(StoredNameLength).substr(0, NameLength);
    data.name2 = reader.ReadFixedText(StoredNameLength).substr(0, NameLength);
    data.titleValue = reader.Read<std::uint32_t>();
    data.clearFlags.Words()[0] = reader.Read<std::uint32_t>();
    data.logo = reader.Read<GlobalSaveLogoData>();
    return S_OK;
}

HRESULT PackAll(std::vector<std::byte>& content) {
    File file;
    TRY(LogHr(file.OpenInMemory()));
    TRY(WriteHead(file));
    TRY(ForEachBitSet(save, [&](SaveTag tag, auto words) { return WriteBits(file, tag, words); }));
    TRY(TheReadTextFlags.Save(file));
    TRY(TheSpareTextFlags.Save(file));
    TRY(GlobalVariables().WriteChunk(file));
    TRY(WriteOther(file, save));
    return LogHr(CRWFile(file).ReadAll(content));
}

HRESULT ReadAll(File& file, SGlobalSaveData& data) {
    TRY(ReadHead(file));
    TRY(ForEachBitSet(data, [&](SaveTag tag, auto words) { return ReadBits(file, tag, words); }));
    TRY(TheReadTextFlags.Load(file));
    TRY(TheSpareTextFlags.Load(file));
    TRY(GlobalVariables().ReadChunk(file));
    return ReadOther(file, data);
}

Path FilePath() {
    return AppFolders().save + Path(GlobalSaveFileName);
}

}  // namespace

bool GlobalSaveIsCgUnlocked(std::uint32_t cg) {
    return save.cgUnlocked.Test(cg);
}
void GlobalSaveUnlockCg(std::uint32_t cg) {
    save.cgUnlocked.Set(cg);
}
bool GlobalSaveIsCgViewed(std::uint32_t cg) {
    return save.cgViewed.Test(cg);
}
void GlobalSaveSetCgViewed(std::uint32_t cg) {
    save.cgViewed.Set(cg);
}
bool GlobalSaveIsSceneUnlocked(std::uint32_t scene) {
    return save.scenesUnlocked.Test(scene);
}
void GlobalSaveUnlockScene(std::uint32_t scene) {
    save.scenesUnlocked.Set(scene);
}
bool GlobalSaveIsSceneViewed(std::uint32_t scene) {
    return save.scenesViewed.Test(scene);
}
void GlobalSaveSetSceneViewed(std::uint32_t scene) {
    save.scenesViewed.Set(scene);
}
bool GlobalSaveIsSongUnlocked(std::uint32_t song) {
    return save.songsUnlocked.Test(song);
}
void GlobalSaveUnlockSong(std::uint32_t song) {
    save.songsUnlocked.Set(song);
}
bool GlobalSaveIsVoiceHeard(std::uint32_t speaker) {
    return save.voicesHeard.Test(speaker);
}
void GlobalSaveSetVoiceHeard(std::uint32_t speaker) {
    save.voicesHeard.Set(speaker);
}
bool GlobalSaveIsClearFlag(std::uint32_t flag) {
    return save.clearFlags.Test(flag);
}
void GlobalSaveSetClearFlag(std::uint32_t flag) {
    save.clearFlags.Set(flag);
}

void GlobalSaveSetTitleValue(std::uint32_t value) {
    save.titleValue = value;
}
std::uint32_t GlobalSaveGetTitleValue() {
    return save.titleValue;
}
void GlobalSaveSetLogoData(const GlobalSaveLogoData& data) {
    save.logo = data;
}
GlobalSaveLogoData GlobalSaveGetLogoData() {
    return save.logo;
}
void GlobalSaveSetName1(std::u16string_view name) {
    save.name1 = name.substr(0, NameLength);
}
void GlobalSaveSetName2(std::u16string_view name) {
    save.name2 = name.substr(0, NameLength);
}

void GlobalSaveReset() {
    save = {};
    save.name1 = NoName;
    save.name2 = NoName;
    for (std::uint32_t speaker = 0; speaker < VoiceCount; ++speaker) {
        save.voicesHeard.Set(speaker);
    }
    GlobalVariables().ClearValues();
}

HRESULT GlobalSaveSave() {
    std::vector<std::byte> content;
    TRY(PackAll(content));
    TheSaveWriter.Wait();
    return LogHr(ReplaceFile(FilePath(), content));
}

void GlobalSaveKeep() {
    std::vector<std::byte> content;
    if (Succeeded(PackAll(content))) {
        TheSaveWriter.Write(FilePath(), std::move(content));
    }
}

HRESULT GlobalSaveLoad() {
    File file;
    TRY(LogHr(file.Open(FilePath(), FileMode::Read)));
    SGlobalSaveData loaded;
    TRY(ReadAll(file, loaded));
    save = std::move(loaded);
    return S_OK;
}
