#include "VGSIO.h"

#include <algorithm>

#include "app/ByteReader.h"
#include "app/Crc.h"
#include "app/Log.h"

namespace {

class RecordReader final : public IVGSFields {
public:
    explicit RecordReader(std::span<const std::byte> bytes) : m_bytes(bytes) {}

    void Bytes(std::span<std::byte> field) override {
        const std::span<const std::byte> bytes = m_bytes.ReadBytes(field.size());
        std::copy(bytes.begin(), bytes.end(), field.begin());
        Crc16Update(bytes.data(), bytes.size(), &m_crc);
    }

    /// Every unit is stored as its complement. The checksum counts the plain text, also what is cut.
    void Text(std::u16string& text) override {
        std::uint32_t count = 0;
        Count(count, sizeof(char16_t));
        std::vector<char16_t> units(count);
        const std::span<std::byte> plain = std::as_writable_bytes(std::span(units));
        const std::span<const std::byte> stored = m_bytes.ReadBytes(plain.size());
        std::transform(stored.begin(), stored.end(), plain.begin(), [](std::byte byte) { return ~byte; });
        Crc16Update(plain.data(), plain.size(), &m_crc);
        units.resize(std::min<std::size_t>(count, VGSTextCapacity));
        text.assign(units.begin(), std::find(units.begin(), units.end(), u'\0'));
    }

    void Count(std::uint32_t& count, std::size_t size) override {
        Value(count);
        if (!m_bytes.CheckCount(count, size)) {
            count = 0;
        }
    }

    bool Ok() const { return m_bytes.Ok(); }
    /// Call it after the last field.
    bool CheckCrc() {
        std::uint16_t stored = 0;
        Value(stored);
        return m_crc == 0;
    }

private:
    ByteReader m_bytes;
    std::uint16_t m_crc = 0;
};

}  // namespace

std::vector<SVGSChunk> ListVGSChunks(std::span<const std::byte> file) {
    std::vector<SVGSChunk> chunks;
    ByteReader bytes(file);
    while (bytes.Left() >= SVGSChunk::HeaderSize) {
        const auto size = bytes.Read<std::uint32_t>();
        const auto kind = bytes.Read<std::uint32_t>();
        const std::size_t present = std::min<std::size_t>(size, bytes.Left());
        chunks.push_back({kind, bytes.ReadBytes(present), present < size});
        const std::size_t padding = size % 2;  // Chunks start at even distances.
        bytes.ReadBytes(std::min(padding, bytes.Left()));
    }
    return chunks;
}

void CVGSIO::Exchange(IVGSFields& fields) {
    fields.Value(id);
    fields.Value(flags);
    fields.Text(name);
    ExchangeOwn(fields);
}

HRESULT CVGSIO::Load(const SVGSChunk& chunk) {
    RecordReader reader(chunk.data);
    Exchange(reader);
    const bool isCrcRight = reader.CheckCrc();
    if (!reader.Ok()) {
        return LogFail(chunk.isCut ? E_END_OF_FILE : E_FILE_CORRUPT);
    }
    if (!isCrcRight) {
        return LogFail(E_FAIL);
    }
    return IsValid() ? S_OK : LogFail(E_FILE_CORRUPT);
}
