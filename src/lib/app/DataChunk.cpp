#include "app/DataChunk.h"

#include <array>

#include "app/ByteReader.h"
#include "app/ByteWriter.h"
#include "app/Log.h"

namespace {

constexpr std::string_view Marker = "\xFA\xDA";
constexpr std::size_t HeaderSize = 8;

}  // namespace

HRESULT CDataChunk::Begin(const File& file) {
    if (!file.IsOpen()) {
        return LogFail(E_INVALIDARG);
    }
    HRESULT hr = End();
    if (Succeeded(hr)) {
        hr = file.Duplicate(m_file);
    }
    if (Succeeded(hr)) {
        hr = m_file.Tell(m_start);
    }
    if (Succeeded(hr)) {
        hr = WriteHeader(m_file, 0);
    }
    if (Failed(hr)) {
        m_file.Close();
        return LogHr(hr);
    }
    return S_OK;
}

HRESULT CDataChunk::End() {
    if (!m_file.IsOpen()) {
        return S_FALSE;
    }
    const File file = std::move(m_file);
    std::int64_t end = 0;
    TRY(LogHr(file.Tell(end)));
    TRY(LogHr(file.Seek(m_start, SeekFrom::Start)));
    TRY(LogHr(WriteHeader(file, static_cast<std::uint32_t>(end - m_start - static_cast<std::int64_t>(HeaderSize)))));
    return LogHr(file.Seek(end, SeekFrom::Start));
}

HRESULT CDataChunk::ReadHeader(const File& file, std::uint32_t& size) {
    std::array<std::byte, HeaderSize> header;
    std::uint16_t crc = 0;
    TRY(ReadFileCrc(file, header.data(), header.size(), crc));
    ByteReader reader(header);
    if (reader.ReadText(Marker.size()) != Marker || crc != 0) {
        return LogFail(E_FILE_CORRUPT);
    }
    size = reader.Read<std::uint32_t>();
    return S_OK;
}

HRESULT CDataChunk::WriteHeader(const File& file, std::uint32_t size) {
    ByteWriter header;
    header.WriteText(Marker);
    header.Write(size);
    header.WriteCrc();
    return LogHr(file.Write(header.Data().data(), header.Size()));
}
