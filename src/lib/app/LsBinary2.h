// Binary records: columns one after the other, then a CRC over them. Table files and the game data inside saves use
// them. A table is TLsBinary2 of its record, whose columns Columns.h describes.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "app/Columns.h"
#include "app/Log.h"
#include "files/File.h"
#include "text/Text.h"

template <typename T>
inline constexpr bool IsNumberArray = false;
template <typename T, std::size_t Size>
inline constexpr bool IsNumberArray<std::array<T, Size>> = std::is_arithmetic_v<T>;
template <typename T>
concept StoredNumbers = std::is_arithmetic_v<T> || IsNumberArray<T>;

/// Reads and writes columns of one file with a running CRC. The file must outlive it.
class CLsBinary2 {
public:
    static constexpr std::int32_t TextLimit = 30000;  ///< Bytes of a narrow text.

    explicit CLsBinary2(const File& file) : m_file(file) {}

    void ResetCrc() { m_crc = 0; }
    /// Reads the CRC that follows a record; E_FILE_CORRUPT when it is not the running one.
    HRESULT CheckCrc();
    HRESULT WriteCrc();

    HRESULT Read(void* to, std::size_t count);
    HRESULT Write(const void* from, std::size_t count);

    /// Numbers, and arrays of them, one behind the other.
    template <StoredNumbers... T>
    HRESULT ReadNumbers(T&... values) {
        HRESULT hr = S_OK;
        (void)(Succeeded(hr = Read(&values, sizeof values)) && ...);
        return hr;
    }
    template <StoredNumbers... T>
    HRESULT WriteNumbers(const T&... values) {
        HRESULT hr = S_OK;
        (void)(Succeeded(hr = Write(&values, sizeof values)) && ...);
        return hr;
    }

    /// Text of table files. A stored text of length 0 leaves the string as it is.
    HRESULT ReadStringA(std::u16string& text);
    void SetCodePage(CodePage page) { m_codePage = page; }

    /// Text of saves. With more than `limit` characters it is no text of ours: E_FILE_CORRUPT.
    HRESULT ReadStringW(std::u16string& text, std::size_t limit);
    HRESULT WriteStringW(std::u16string_view text);

    /// Reads the columns of a table's record until one fails.
    template <HasColumns T>
    HRESULT ReadRecord(T& record) {
        HRESULT hr = S_OK;
        ForEachStored(record, [&](auto& value) {
            if (Succeeded(hr)) {
                hr = ReadValue(value);
            }
        });
        return hr;
    }

    /// From here on the file is read in large pieces, and its own position means nothing until EndReadAhead.
    void ReadAhead() { m_readAhead = true; }
    /// Leaves the file behind what was read.
    HRESULT EndReadAhead(File& file);

    /// From here on everything is kept until Flush writes it.
    void Gather() { m_gather = true; }
    HRESULT Flush();

private:
    template <typename T>
    HRESULT ReadValue(T& value) {
        if constexpr (IsFixedText<T>) {
            std::u16string text;
            const HRESULT hr = ReadStringA(text);
            value = text;
            return hr;
        } else {
            static_assert(std::is_arithmetic_v<T>);
            return Read(&value, sizeof value);
        }
    }
    HRESULT ReadStored(void* to, std::size_t count);
    HRESULT WriteStored(const void* from, std::size_t count);

    const File& m_file;
    CodePage m_codePage = CodePage::Chinese;
    std::uint16_t m_crc = 0;
    bool m_readAhead = false;
    std::vector<std::byte> m_ahead;
    std::size_t m_aheadAt = 0;
    bool m_gather = false;
    std::vector<std::byte> m_gathered;
};

struct STableHeader {
    std::uint32_t tag;
    std::uint16_t versionFirst;
    std::uint16_t versionSecond;
    std::uint32_t count;
    std::array<std::uint8_t, 20> unused;
};
static_assert(sizeof(STableHeader) == 32);

/// The table's texts are in the code page that the record names, or else in that of the game's data.
template <HasColumns T>
constexpr CodePage TableCodePage() {
    if constexpr (requires { T::TableTexts; }) {
        return T::TableTexts;
    } else {
        return CodePage::Chinese;
    }
}

/// A table of records.
template <HasColumns T>
class TLsBinary2 {
public:
    static constexpr std::uint32_t CountLimit = 0xFFFF;

    /// From the file's position on. After a failure the table is empty.
    HRESULT Load(const File& file) {
        Clear();
        if (!file.IsOpen()) {
            return LogFail(E_INVALIDARG);
        }
        const HRESULT hr = LoadElements(file);
        if (Failed(hr)) {
            Clear();
            return LogHr(hr);
        }
        return hr;
    }
    void Clear() { m_elements.clear(); }

    std::span<const T> Elements() const { return m_elements; }
    std::vector<T> Take() { return std::exchange(m_elements, {}); }

private:
    HRESULT LoadElements(const File& file) {
        STableHeader header{};
        if (Failed(file.Read(&header, sizeof header))) {
            return E_FAIL;
        }
        CLsBinary2 in(file);
        in.SetCodePage(TableCodePage<T>());
        in.ReadAhead();
        for (std::uint32_t i = 0; i < std::min(header.count, CountLimit); ++i) {
            in.ResetCrc();
            TRY(in.ReadRecord(m_elements.emplace_back()));
            TRY(in.CheckCrc());
        }
        return S_OK;
    }

    std::vector<T> m_elements;
};
