#include "user/pelariaudio/PelariFormat.h"

#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"

namespace {

HRESULT ReadMagic(IRFile& file, std::string_view magic) {
    std::array<std::byte, PelariFormat::MagicSize> block;
    TRY(ReadCheckedBlock(file, block));
    ByteReader reader(block);
    const bool known = reader.ReadText(magic.size()) == magic &&
                       reader.Read<std::uint32_t>() == PelariFormat::MagicTag &&
                       reader.Read<std::int32_t>() == PelariFormat::Version;
    return known ? S_OK : LogFail(E_FILE_CORRUPT);
}

}  // namespace

HRESULT PelariReadStreamHeader(IRFile& file, PelariStreamInfo& info) {
    TRY(ReadMagic(file, PelariFormat::StreamMagic));
    std::array<std::byte, PelariFormat::StreamSize> block;
    TRY(ReadCheckedBlock(file, block));
    ByteReader reader(block);
    if (reader.Read<std::uint32_t>() != PelariFormat::HeaderTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    reader.Read<std::uint32_t>();  // the length, which the stream itself knows better
    info.loopStart = reader.Read<std::uint32_t>();
    info.loopEnd = reader.Read<std::uint32_t>();
    info.key = reader.Read<VorbisReader::Key>();
    return file.Tell64(info.payloadStart);
}

HRESULT PelariReadPackHeader(IRFile& file, std::uint32_t& entryCount) {
    TRY(ReadMagic(file, PelariFormat::PackMagic));
    std::array<std::byte, PelariFormat::PackSize> block;
    TRY(ReadCheckedBlock(file, block));
    ByteReader reader(block);
    if (reader.Read<std::uint32_t>() != PelariFormat::HeaderTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    entryCount = reader.Read<std::uint16_t>();
    return S_OK;
}

HRESULT PelariReadPackEntry(IRFile& file, std::uint32_t& offset) {
    std::array<std::byte, PelariFormat::EntrySize> block;
    TRY(ReadCheckedBlock(file, block));
    offset = ByteReader(block).Read<std::uint32_t>();
    return offset != 0 ? S_OK : LogFail(E_FILE_CORRUPT);
}

HRESULT PelariOpenPackEntry(CPartialFile& pack, std::uint32_t entry) {
    std::uint32_t count = 0, size = 0, start = 0;
    TRY(LogHr(pack.Seek64(0, SeekFrom::Start)));
    TRY(PelariReadPackHeader(pack, count));
    if (entry >= count) {
        return LogFail(E_NOT_FOUND);
    }
    TRY(LogHr(pack.GetSize32(size)));
    const std::size_t place = PelariFormat::PackTableStart + entry * (PelariFormat::EntrySize + PelariFormat::CrcSize);
    TRY(LogHr(pack.Seek64(static_cast<std::int64_t>(place), SeekFrom::Start)));
    TRY(PelariReadPackEntry(pack, start));
    std::uint32_t end = size;
    TRY(entry + 1 < count ? PelariReadPackEntry(pack, end) : S_OK);
    if (start > end || end > size) {
        return LogFail(E_FILE_CORRUPT);
    }
    if (start == end) {
        return LogFail(E_NOT_FOUND);  // a number that is left free
    }
    TRY(LogHr(pack.Seek64(start, SeekFrom::Start)));
    CPartialFile window;
    TRY(LogHr(window.Open(pack.GetHandle(), end - start)));
    pack = std::move(window);
    return S_OK;
}

HRESULT PelariOpenPackEntryFile(CPartialFile& file, const Path& pack, std::uint32_t entry) {
    CRWFile source;
    TRY(LogHr(source.Open(pack, FileMode::Read)));
    std::uint32_t size = 0;
    TRY(LogHr(source.GetSize32(size)));
    TRY(LogHr(file.Open(source.GetHandle(), size)));
    return PelariOpenPackEntry(file, entry);
}
