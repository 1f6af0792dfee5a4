#include "savecontrol/LocalSaveFile.h"

#include <algorithm>

#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"
#include "savecontrol/LocalSaveData.h"
#include "savecontrol/SaveThumbnail.h"

namespace {

constexpr SaveTag FileTag = MakeTag("LOCL");
constexpr SaveTag HeaderTag = MakeTag("HDR_");
constexpr std::uint32_t FirstVersion = 0x00010000;
constexpr std::uint32_t Version = 0x00010100;
constexpr std::uint32_t Version2 = 0x00010000;

// Blocks without their CRC.
constexpr std::size_t FileBlockSize = 16;
constexpr std::size_t HeaderBlockSize = 137;
constexpr std::size_t CrcSize = 2;
constexpr std::uint64_t LargestFile = 64 << 20;  // far above every save: reading what is no save must not take seconds

// UTF-16 units that files have room for; a text that fills them has no terminator there.
constexpr std::size_t StoredTitleLength = 18;
constexpr std::size_t StoredCommentLength = 32;

HRESULT WriteHead(File& file, const SLocalSaveHeader& header, std::uint32_t bodyOffset) {
    ByteWriter out;
    out.WriteText(SaveFileMagic);
    out.Write(FileTag);
    out.Write(Version);
    out.Write(Version2);
    out.Write(bodyOffset);
    out.WriteCrc(SaveFileMagic.size());

    const std::size_t start = out.Size();
    out.Write(HeaderTag);
    out.Write(header.reserved);
    out.Write(header.saveTime);
    out.Write(header.playTime);
    out.Write(header.difficulty);
    out.Write(header.spare);
    out.Write(header.bits);
    out.Write(header.value);
    out.Write(header.flags);
    out.WriteFixedText(header.title, StoredTitleLength);
    out.WriteFixedText(header.comment, StoredCommentLength);
    out.WriteCrc(start);
    return LogHr(file.Write(out.Data().data(), out.Size()));
}

/// A block that says where the game state lies: right behind itself.
HRESULT WriteDataOffset(File& file, std::int64_t bodyOffset) {
    ByteWriter out;
    out.Write(static_cast<std::uint32_t>(bodyOffset + sizeof(std::uint32_t) + CrcSize));
    return WriteCheckedBlock(file, out);
}

HRESULT WriteDigest(File& file) {
    CRWFile whole;
    Md5Digest digest;
    TRY(LogHr(whole.Attach(file)));
    TRY(LogHr(whole.CalcMd5(digest)));
    TRY(LogHr(file.Seek(0, SeekFrom::End)));
    return LogHr(file.Write(digest.data(), digest.size()));
}

HRESULT WriteFile(File& file, const SLocalSaveHeader& header, CSSurface& thumbnail, ILocalSaveData& data) {
    TRY(WriteHead(file, header, 0));
    TRY(LocalSaveWriteThumbnail(file, thumbnail));
    std::int64_t bodyOffset = 0;
    TRY(LogHr(file.Tell(bodyOffset)));
    TRY(LogHr(file.Seek(0, SeekFrom::Start)));
    TRY(WriteHead(file, header, static_cast<std::uint32_t>(bodyOffset)));
    TRY(LogHr(file.Seek(bodyOffset, SeekFrom::Start)));
    TRY(WriteDataOffset(file, bodyOffset));
    TRY(LogHr(data.Write(file)));
    return WriteDigest(file);
}

HRESULT ReadFileBlock(File& file, SLocalSaveHeader& header, std::uint32_t& bodyOffset) {
    std::array<std::byte, FileBlockSize> bytes;
    TRY(ReadCheckedBlock(file, bytes));
    ByteReader in(bytes);
    if (in.Read<SaveTag>() != FileTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    header.version = in.Read<std::uint32_t>();
    header.version2 = in.Read<std::uint32_t>();
    bodyOffset = in.Read<std::uint32_t>();
    if (header.version != FirstVersion && header.version != Version) {
        return LogFail(E_BAD_VERSION);
    }
    return header.version2 == Version2 ? S_OK : LogFail(E_FILE_CORRUPT);
}

HRESULT ReadHeaderBlock(File& file, SLocalSaveHeader& header) {
    std::array<std::byte, HeaderBlockSize> bytes;
    TRY(ReadCheckedBlock(file, bytes));
    ByteReader in(bytes);
    if (in.Read<SaveTag>() != HeaderTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    header.reserved = in.Read<decltype(header.reserved)>();
    header.saveTime = in.Read<std::uint64_t>();
    header.playTime = in.Read<std::uint64_t>();
    header.difficulty = in.Read<std::uint8_t>();
    header.spare = in.Read<std::uint16_t>();
    header.bits = in.Read<std::uint32_t>();
    header.value = in.Read<std::uint8_t>();
    header.flags = in.Read<std::uint8_t>();
    header.title = in.ReadFixedText(StoredTitleLength);
    header.comment = in.ReadFixedText(StoredCommentLength);
    return S_OK;
}

HRESULT CheckDigest(IRFile& file) {
    std::uint64_t size = 0;
    Md5Digest stored, digest;
    TRY(LogHr(file.GetSize64(size)));
    if (size < stored.size() || size > LargestFile) {
        return LogFail(E_FILE_CORRUPT);
    }
    CMD5 md5;
    std::vector<std::byte> piece(0x10000);
    for (std::uint64_t left = size - stored.size(); left > 0;) {
        const std::size_t count = std::min<std::uint64_t>(left, piece.size());
        TRY(LogHr(file.ReadMd5(piece.data(), count, md5)));
        left -= count;
    }
    digest = md5.GetDigest();
    TRY(LogHr(file.Read(stored.data(), stored.size())));
    return stored == digest ? S_OK : LogFail(E_FILE_CORRUPT);
}

/// The file stands before the game state afterwards.
HRESULT OpenState(File& file, const Path& path, SLocalSaveHeader& header) {
    std::uint32_t bodyOffset = 0;
    TRY(LogHr(file.Open(path, FileMode::Read)));
    TRY(LocalSaveReadHeader(file, header, &bodyOffset));
    TRY(LogHr(file.Seek(bodyOffset, SeekFrom::Start)));
    std::array<std::byte, sizeof(std::uint32_t)> dataOffset;  // the data follows it anyway
    return ReadCheckedBlock(file, dataOffset);
}

}  // namespace

HRESULT LocalSavePackFile(const SLocalSaveHeader& header, CSSurface* thumbnail, ILocalSaveData& data,
                          std::vector<std::byte>& content) {
    File file;
    TRY(LogHr(file.OpenInMemory()));
    TRY(WriteFile(file, header, thumbnail ? *thumbnail : data.GetPrivateDataSet().GetThumbnail(), data));
    return LogHr(CRWFile(file).ReadAll(content));
}

HRESULT LocalSaveReadFile(const Path& path, SLocalSaveHeader& header, ILocalSaveData& data) {
    File file;
    SLocalSaveHeader loaded;
    TRY(OpenState(file, path, loaded));
    TRY(LogHr(data.Read(file)));
    header = std::move(loaded);
    return S_OK;
}

HRESULT LocalSaveReadForComparison(const Path& path, std::vector<std::byte>& game) {
    File file;
    SLocalSaveHeader header;
    std::int64_t start = 0, end = 0;
    TRY(OpenState(file, path, header));
    TRY(CLocalSaveData::FindStates(file, start, end));
    TRY(LogHr(CRWFile(file).ReadAll(game)));
    if (game.size() < static_cast<std::uint64_t>(end)) {
        return LogFail(E_FILE_CORRUPT);
    }
    game.resize(static_cast<std::size_t>(end));
    game.erase(game.begin(), game.begin() + start);
    ByteWriter told;  // what only the head knows
    told.Write(header.difficulty);
    told.Write(header.bits);
    told.Write(header.value);
    game.insert(game.end(), told.Data().begin(), told.Data().end());
    return S_OK;
}

HRESULT LocalSaveVerifyFile(const Path& path) {
    CRWFile file;
    SLocalSaveHeader header;
    TRY(LogHr(file.Open(path, FileMode::Read)));
    TRY(CheckDigest(file));
    TRY(LogHr(file.Seek64(0, SeekFrom::Start)));
    return LocalSaveReadHeader(file.GetHandle(), header);
}

HRESULT LocalSaveReadHeader(File& file, SLocalSaveHeader& header, std::uint32_t* bodyOffset) {
    TRY(ReadSaveFileMagic(file));
    SLocalSaveHeader loaded;
    std::uint32_t offset = 0;
    TRY(ReadFileBlock(file, loaded, offset));
    TRY(ReadHeaderBlock(file, loaded));
    header = std::move(loaded);
    if (bodyOffset) {
        *bodyOffset = offset;
    }
    return S_OK;
}
