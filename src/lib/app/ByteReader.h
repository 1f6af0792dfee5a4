// The one way to take apart bytes from outside. Counts and offsets are checked here; whoever reads past the end gets
// zeros, and Ok() says so. The caller reads a whole record, asks Ok() once, and names the result code of its format.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <type_traits>

class ByteReader {
public:
    ByteReader() = default;
    explicit ByteReader(std::span<const std::byte> bytes) : m_bytes(bytes) {}

    bool Ok() const { return m_ok; }
    std::size_t Position() const { return m_position; }
    std::size_t Left() const { return m_bytes.size() - m_position; }
    void Fail() { m_ok = false; }

    /// A little-endian number, or any record of plain fields whose layout is the file's.
    template <typename T>
        requires std::is_trivially_copyable_v<T>
    T Read() {
        T value{};
        const std::span<const std::byte> bytes = ReadBytes(sizeof(T));
        if (!bytes.empty()) {
            std::memcpy(&value, bytes.data(), sizeof(T));
        }
        return value;
    }

    /// The next bytes, or nothing when fewer are left.
    std::span<const std::byte> ReadBytes(std::uint64_t count) {
        if (!m_ok || count > Left()) {
            m_ok = false;
            return {};
        }
        const std::span<const std::byte> bytes = m_bytes.subspan(m_position, static_cast<std::size_t>(count));
        m_position += bytes.size();
        return bytes;
    }

    std::string_view ReadText(std::uint64_t count) {
        const std::span<const std::byte> bytes = ReadBytes(count);
        return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
    }

    bool Seek(std::uint64_t position) {
        if (position > m_bytes.size()) {
            m_ok = false;
            return false;
        }
        m_position = static_cast<std::size_t>(position);
        return m_ok;
    }

    /// Whether so many records of this size can still follow; a hostile count fails the reader.
    bool CheckCount(std::uint64_t count, std::size_t recordSize) {
        m_ok = m_ok && (recordSize == 0 || count <= Left() / recordSize);
        return m_ok;
    }

private:
    std::span<const std::byte> m_bytes;
    std::size_t m_position = 0;
    bool m_ok = true;
};
