#include "savecontrol/StateBlock.h"

#include <array>

#include "app/CheckedBlock.h"
#include "app/Log.h"

namespace {

constexpr std::string_view ChunkTag = "AdvM";
constexpr std::size_t HeadSize = 8;  ///< Tag and size or count.
constexpr std::size_t CrcSize = 2;

}  // namespace

HRESULT GetBytesLeft(const File& file, std::uint64_t& left) {
    std::int64_t position = 0;
    TRY(LogHr(file.Tell(position)));
    const HRESULT hr = file.GetSize(left);
    left -= std::min(left, static_cast<std::uint64_t>(position));
    return Failed(hr) ? LogHr(hr) : S_OK;
}

ByteReader ReadStateBlock(ByteReader& in, std::string_view tag, std::size_t size) {
    const std::span<const std::byte> bytes = in.ReadBytes(size + CrcSize);
    ByteReader block(bytes.first(std::min(bytes.size(), size)));
    if (Crc16Update(bytes.data(), bytes.size()) != 0 || block.ReadText(tag.size()) != tag) {
        in.Fail();
    }
    return block;
}

void WriteStateListHead(ByteWriter& out, std::string_view tag, std::size_t count) {
    const std::size_t start = out.Size();
    out.WriteText(tag);
    out.Write(static_cast<std::uint32_t>(count));
    out.WriteCrc(start);
}

std::uint32_t ReadStateListHead(ByteReader& in, std::string_view tag) {
    return ReadStateBlock(in, tag, HeadSize).Read<std::uint32_t>();
}

/// The CRC behind the state covers the chunk's tag once more.
HRESULT WriteStateChunk(File& file, std::span<const std::byte> state) {
    ByteWriter body;
    body.WriteText(ChunkTag);
    body.WriteBytes(state);
    body.WriteCrc();

    ByteWriter chunk;
    WriteStateListHead(chunk, ChunkTag, state.size());
    chunk.WriteBytes(std::span(body.Data()).subspan(ChunkTag.size()));
    TRY(LogHr(file.Write(chunk.Data().data(), chunk.Size())));
    return S_OK;
}

HRESULT ReadStateChunk(const File& file, std::vector<std::byte>& state) {
    std::array<std::byte, HeadSize> head;
    TRY(ReadCheckedBlock(file, head));
    ByteReader headReader(head);
    if (headReader.ReadText(ChunkTag.size()) != ChunkTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    const auto size = headReader.Read<std::uint32_t>();
    std::uint64_t left = 0;
    TRY(GetBytesLeft(file, left));
    if (std::uint64_t{size} + CrcSize > left) {
        return LogFail(E_FILE_CORRUPT);
    }
    std::vector<std::byte> body(size + CrcSize);
    TRY(LogHr(file.Read(body.data(), body.size())));
    std::uint16_t crc = Crc16Update(ChunkTag.data(), ChunkTag.size());
    if (Crc16Update(body.data(), body.size(), &crc) != 0) {
        return LogFail(E_FILE_CORRUPT);
    }
    body.resize(size);
    state = std::move(body);
    return S_OK;
}
