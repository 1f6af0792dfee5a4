#include "SceneWriter.h"

#include <algorithm>

namespace {

class RecordWriter final : public IVGSFields {
public:
    void Bytes(std::span<std::byte> field) override {
        m_bytes.WriteBytes(field);
        Crc16Update(field.data(), field.size(), &m_crc);
    }
    void Text(std::u16string& text) override {
        auto count = static_cast<std::uint32_t>(text.size());
        Value(count);
        const std::span<std::byte> plain = std::as_writable_bytes(std::span(text));
        Crc16Update(plain.data(), plain.size(), &m_crc);
        std::vector<std::byte> stored(plain.size());
        std::transform(plain.begin(), plain.end(), stored.begin(), [](std::byte byte) { return ~byte; });
        m_bytes.WriteBytes(stored);
    }
    void Count(std::uint32_t& count, std::size_t) override { Value(count); }

    const std::vector<std::byte>& Finish() {
        m_bytes.Write(static_cast<std::uint8_t>(m_crc >> 8));
        m_bytes.Write(static_cast<std::uint8_t>(m_crc));
        return m_bytes.Data();
    }

private:
    ByteWriter m_bytes;
    std::uint16_t m_crc = 0;
};

}  // namespace

void SceneWriter::AddRecord(std::uint32_t kind, CVGSIO& record) {
    RecordWriter writer;
    record.Exchange(writer);
    const std::vector<std::byte>& bytes = writer.Finish();
    m_file.Write(static_cast<std::uint32_t>(bytes.size()));
    m_file.Write(kind);
    m_file.WriteBytes(bytes);
    m_file.Fill(bytes.size() % 2);
}
