// Puts together little-endian records in memory, with their CRC, before they are written in one go.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

#include "app/Crc.h"

class ByteWriter {
public:
    template <typename T>
    requires std::is_trivially_copyable_v<T>
    void Write(const T& value) { WriteBytes(std::as_bytes(std::span(&value, 1))); }
    void WriteBytes(std::span<const std::byte> bytes) {
        if (!bytes.empty()) {
            m_bytes.resize(m_bytes.size() + bytes.size());
            std::memcpy(m_bytes.data() + m_bytes.size() - bytes.size(), bytes.data(), bytes.size());
        }
    }
    void WriteText(std::string_view text) { WriteBytes(std::as_bytes(std::span(text))); }
    /// A field of so many UTF-16 units: what fits, then zeros. A text that fills it has no terminator.
    void WriteFixedText(std::u16string_view text, std::size_t units) {
        text = text.substr(0, units);
        WriteBytes(std::as_bytes(std::span(text)));
        Fill((units - text.size()) * sizeof(char16_t));
    }
    void Fill(std::size_t count, std::byte value = std::byte{0}) { m_bytes.insert(m_bytes.end(), count, value); }

    /// The CRC of everything since `start`, high byte first.
    void WriteCrc(std::size_t start = 0) {
        const std::uint16_t crc = Crc16Update(m_bytes.data() + start, m_bytes.size() - start);
        Write(static_cast<std::uint8_t>(crc >> 8));
        Write(static_cast<std::uint8_t>(crc));
    }
    /// Writes over what stands at the offset.
    template <typename T>
    requires std::is_trivially_copyable_v<T>
    void Patch(std::size_t offset, const T& value) { std::memcpy(m_bytes.data() + offset, &value, sizeof(T)); }

    std::size_t Size() const { return m_bytes.size(); }
    const std::vector<std::byte>& Data() const { return m_bytes; }
    std::vector<std::byte> Take() { return std::move(m_bytes); }

private:
    std::vector<std::byte> m_bytes;
};
