#include "user/pelariaudio/PelariFormat.h"

#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"

namespace {

HRESULT ReadMagic(IRFile& file, std::string_view magic) {
    std::array<std::byte, PelariFormat::MagicSize> block;
    if (const HRESULT hr = ReadCheckedBlock(file, block); Failed(hr)) {
        return hr;
    }
    ByteReader reader(block);
    const bool known = reader.ReadText(magic.size()) == magic &&
                       reader.Read<std::uint32_t>() == PelariFormat::MagicTag &&
                       reader.Read<std::int32_t>() == PelariFormat::Version;
    return known ? S_OK : LogFail(E_FILE_CORRUPT);
}

}  // namespace

HRESULT PelariReadStreamHeader(IRFile& file, PelariStreamInfo& info) {
    if (const HRESULT hr = ReadMagic(file, PelariFormat::StreamMagic); Failed(hr)) {
        return hr;
    }
    std::array<std::byte, PelariFormat::StreamSize> block;
    if (const HRESULT hr = ReadCheckedBlock(file, block); Failed(hr)) {
        return hr;
    }
    ByteReader reader(block);
    if (reader.Read<std::uint32_t>() != PelariFormat::HeaderTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    info.total = reader.Read<std::uint32_t>();
    info.loopStart = reader.Read<std::uint32_t>();
    info.loopEnd = reader.Read<std::uint32_t>();
    info.key = reader.Read<VorbisReader::Key>();
    return file.Tell64(info.payload);
}

HRESULT PelariReadPackHeader(IRFile& file, std::uint32_t& entryCount) {
    if (const HRESULT hr = ReadMagic(file, PelariFormat::PackMagic); Failed(hr)) {
        return hr;
    }
    std::array<std::byte, PelariFormat::PackSize> block;
    if (const HRESULT hr = ReadCheckedBlock(file, block); Failed(hr)) {
        return hr;
    }
    ByteReader reader(block);
    if (reader.Read<std::uint32_t>() != PelariFormat::HeaderTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    entryCount = reader.Read<std::uint16_t>();
    return S_OK;
}

HRESULT PelariReadPackEntry(IRFile& file, std::uint32_t& offset) {
    std::array<std::byte, PelariFormat::EntrySize> block;
    if (const HRESULT hr = ReadCheckedBlock(file, block); Failed(hr)) {
        return hr;
    }
    offset = ByteReader(block).Read<std::uint32_t>();
    return offset != 0 ? S_OK : LogFail(E_FILE_CORRUPT);
}

HRESULT PelariOpenPackEntry(CPartialFile& pack, std::uint32_t entry) {
    std::uint32_t count = 0, size = 0, start = 0;
    if (const HRESULT hr = pack.Seek64(0, SeekFrom::Start); Failed(hr)) {
        return LogHr(hr);
    }
    if (const HRESULT hr = PelariReadPackHeader(pack, count); Failed(hr)) {
        return hr;
    }
    if (entry >= count) {
        return LogFail(E_NOT_FOUND);
    }
    if (const HRESULT hr = pack.GetSize32(size); Failed(hr)) {
        return LogHr(hr);
    }
    const std::size_t place = PelariFormat::PackTableStart + entry * (PelariFormat::EntrySize + PelariFormat::CrcSize);
    if (const HRESULT hr = pack.Seek64(static_cast<std::int64_t>(place), SeekFrom::Start); Failed(hr)) {
        return LogHr(hr);
    }
    if (const HRESULT hr = PelariReadPackEntry(pack, start); Failed(hr)) {
        return hr;
    }
    std::uint32_t end = size;
    if (const HRESULT hr = entry + 1 < count ? PelariReadPackEntry(pack, end) : S_OK; Failed(hr)) {
        return hr;
    }
    if (start > end || end > size) {
        return LogFail(E_FILE_CORRUPT);
    }
    if (const HRESULT hr = pack.Seek64(start, SeekFrom::Start); Failed(hr)) {
        return LogHr(hr);
    }
    CPartialFile window;
    if (const HRESULT hr = window.Open(pack.GetHandle(), end - start); Failed(hr)) {
        return LogHr(hr);
    }
    pack = std::move(window);
    return S_OK;
}

HRESULT PelariOpenPackEntryFile(CPartialFile& file, const Path& pack, std::uint32_t entry) {
    CRWFile source;
    if (const HRESULT hr = source.Open(pack, FileMode::Read); Failed(hr)) {
        return LogHr(hr);
    }
    std::uint32_t size = 0;
    if (const HRESULT hr = source.GetSize32(size); Failed(hr)) {
        return LogHr(hr);
    }
    const HRESULT hr = file.Open(source.GetHandle(), size);
    return Failed(hr) ? LogHr(hr) : PelariOpenPackEntry(file, entry);
}
