// The one way to take apart bytes from outside. Counts and offsets are checked here; whoever reads past the end gets
// zeros, and Ok() says so. The caller reads a whole record, asks Ok() once, and names the result code of its format.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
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
    requires std::is_trivially_copyable_v<T> T Read() {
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

    /// The text of a field of so many UTF-16 units, up to its terminator if it has one.
    std::u16string ReadFixedText(std::size_t units) {
        const std::span<const std::byte> bytes = ReadBytes(std::uint64_t{units} * sizeof(char16_t));
        std::u16string text(bytes.size() / sizeof(char16_t), u'\0');
        if (!bytes.empty()) {
            std::memcpy(text.data(), bytes.data(), bytes.size());
        }
        text.resize(std::min(text.size(), text.find(u'\0')));
        return text;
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
