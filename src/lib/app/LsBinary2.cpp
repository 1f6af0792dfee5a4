#include "app/LsBinary2.h"

#include <algorithm>
#include <bit>
#include <cstring>

#include "app/Crc.h"
#include "app/DataKeys.h"

namespace {

constexpr std::size_t AheadSize = 0x10000;
constexpr char16_t ByteOrderMark = 0xFEFF;

void MaskText(std::span<std::byte> bytes) {
    for (std::byte& byte : bytes) {
        byte ^= std::byte{DataKeys::TableSaveString};
    }
}

}  // namespace

HRESULT CLsBinary2::ReadStored(void* to, std::size_t count) {
    if (!m_readAhead) {
        return m_file.Read(to, count);
    }
    auto* out = static_cast<std::byte*>(to);
    while (count > 0) {
        if (m_aheadAt == m_ahead.size()) {
            std::size_t got = 0;
            m_ahead.resize(AheadSize);
            const HRESULT hr = m_file.ReadSome(m_ahead.data(), m_ahead.size(), got);
            m_ahead.resize(got);
            m_aheadAt = 0;
            if (Failed(hr) || got == 0) {
                return Failed(hr) ? hr : E_END_OF_FILE;
            }
        }
        const std::size_t piece = std::min(count, m_ahead.size() - m_aheadAt);
        std::memcpy(out, m_ahead.data() + m_aheadAt, piece);
        m_aheadAt += piece;
        out += piece;
        count -= piece;
    }
    return S_OK;
}

HRESULT CLsBinary2::EndReadAhead(File& file) {
    const auto unread = static_cast<std::int64_t>(m_ahead.size() - m_aheadAt);
    m_readAhead = false;
    m_ahead.clear();
    m_aheadAt = 0;
    return file.Seek(-unread, SeekFrom::Current);
}

HRESULT CLsBinary2::WriteStored(const void* from, std::size_t count) {
    if (!m_gather) {
        return m_file.Write(from, count);
    }
    const auto* const bytes = static_cast<const std::byte*>(from);
    m_gathered.insert(m_gathered.end(), bytes, bytes + count);
    return S_OK;
}

HRESULT CLsBinary2::Flush() {
    m_gather = false;
    const std::vector<std::byte> bytes = std::exchange(m_gathered, {});
    return m_file.Write(bytes.data(), bytes.size());
}

HRESULT CLsBinary2::Read(void* to, std::size_t count) {
    const HRESULT hr = ReadStored(to, count);
    if (Succeeded(hr)) {
        Crc16Update(to, count, &m_crc);
    }
    return hr;
}

HRESULT CLsBinary2::Write(const void* from, std::size_t count) {
    const HRESULT hr = WriteStored(from, count);
    if (Succeeded(hr)) {
        Crc16Update(from, count, &m_crc);
    }
    return hr;
}

HRESULT CLsBinary2::CheckCrc() {
    std::array<std::uint8_t, 2> stored{};
    TRY(ReadStored(stored.data(), stored.size()));
    return (stored[0] << 8 | stored[1]) == m_crc ? S_OK : E_FILE_CORRUPT;
}

HRESULT CLsBinary2::WriteCrc() {
    const std::array<std::uint8_t, 2> stored{static_cast<std::uint8_t>(m_crc >> 8), static_cast<std::uint8_t>(m_crc)};
    return WriteStored(stored.data(), stored.size());
}

HRESULT CLsBinary2::ReadStringA(std::u16string& text) {
    std::int32_t length = 0;
    HRESULT hr = Read(&length, sizeof length);
    if (Failed(hr) || length == 0) {
        return hr;
    }
    if (length < 0 || length > TextLimit) {
        return E_FILE_CORRUPT;
    }
    std::string narrow(static_cast<std::size_t>(length) + 1, '\0');  // its terminator is stored too
    hr = ReadStored(narrow.data(), narrow.size());
    if (Failed(hr)) {
        return hr;
    }
    for (char& c : narrow) {
        c = static_cast<char>(std::rotl(static_cast<std::uint8_t>(c), DataKeys::TableTextRotation));
    }
    Crc16Update(narrow.data(), narrow.size(), &m_crc);
    text = MbToWide(narrow.c_str(), m_codePage);
    if (m_codePage == CodePage::Utf8 && text.starts_with(ByteOrderMark)) {
        text.erase(0, 1);
    }
    return hr;
}

HRESULT CLsBinary2::ReadStringW(std::u16string& text, std::size_t limit) {
    text.clear();
    std::int32_t length = 0;
    HRESULT hr = Read(&length, sizeof length);
    if (Failed(hr) || length <= 0) {
        return hr;
    }
    const std::size_t size = static_cast<std::size_t>(length);
    if (size % sizeof(char16_t) != 0 || size / sizeof(char16_t) > limit) {
        return E_FILE_CORRUPT;
    }
    std::u16string stored(size / sizeof(char16_t), u'\0');
    hr = ReadStored(stored.data(), size);
    if (Failed(hr)) {
        return hr;
    }
    MaskText(std::as_writable_bytes(std::span(stored)));
    Crc16Update(stored.data(), size, &m_crc);
    text = std::move(stored);
    return hr;
}

HRESULT CLsBinary2::WriteStringW(std::u16string_view text) {
    std::u16string stored(text);
    const std::size_t size = stored.size() * sizeof(char16_t);
    const auto length = static_cast<std::int32_t>(size);
    TRY(Write(&length, sizeof length));
    Crc16Update(stored.data(), size, &m_crc);
    MaskText(std::as_writable_bytes(std::span(stored)));
    return WriteStored(stored.data(), size);
}
