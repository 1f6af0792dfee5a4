#include "app/SaveDataChunk.h"

#include <utility>

#include "app/ByteReader.h"
#include "app/Log.h"

HRESULT ReadSaveFileMagic(File& file) {
    std::array<char, SaveFileMagic.size()> magic;
    TRY(LogHr(file.Read(magic.data(), magic.size())));
    return std::string_view(magic.data(), magic.size()) == SaveFileMagic ? S_OK : LogFail(E_FILE_CORRUPT);
}

HRESULT CSaveDataChunk::Begin(File& file, SaveTag tag, std::uint32_t version) {
    if (tag == 0) {
        return LogFail(E_INVALIDARG);
    }
    m_file = nullptr;
    TRY(LogHr(file.Tell(m_start)));
    constexpr std::array<std::byte, SChunkHeader::StoredSize> Placeholder{};
    TRY(LogHr(file.Write(Placeholder.data(), Placeholder.size())));
    m_header = {tag, version, 0};
    m_file = &file;
    return S_OK;
}

HRESULT CSaveDataChunk::End() {
    File* file = std::exchange(m_file, nullptr);
    if (!file) {
        return LogFail(E_WRONG_STATE);
    }
    std::int64_t end = 0;
    TRY(LogHr(file->Tell(end)));
    const std::int64_t size = end - m_start - static_cast<std::int64_t>(SChunkHeader::StoredSize);
    if (size > SChunkHeader::MaxDataSize) {
        return LogFail(E_INVALID_DATA);
    }
    TRY(LogHr(file->Seek(m_start, SeekFrom::Start)));
    ByteWriter header;
    header.Write(m_header.tag);
    header.Write(m_header.version);
    header.Write(static_cast<std::uint32_t>(size));
    TRY(WriteCheckedBlock(*file, header));
    TRY(LogHr(file->Seek(end, SeekFrom::Start)));
    return S_OK;
}

HRESULT SaveDataReadChunkHeader(File& file, SaveTag& tag, std::uint32_t& version, std::uint32_t& size) {
    std::array<std::byte, SChunkHeader::StoredSize - sizeof(std::uint16_t)> block;
    TRY(ReadCheckedBlock(file, block, E_BAD_CHUNK));
    ByteReader reader(block);
    tag = reader.Read<SaveTag>();
    version = reader.Read<std::uint32_t>();
    size = reader.Read<std::uint32_t>();
    return S_OK;
}

HRESULT SaveDataOpenChunk(File& file, SaveTag tag, std::uint32_t version, std::int64_t* end) {
    SChunkHeader header;
    TRY(SaveDataReadChunkHeader(file, header.tag, header.version, header.size));
    if (header.tag != tag) {
        return LogFail(E_FILE_CORRUPT);
    }
    if (end) {
        TRY(LogHr(file.Tell(*end)));
        *end += header.size;
    }
    return header.version == version ? S_OK : LogFail(E_BAD_VERSION);
}
