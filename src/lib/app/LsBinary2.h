// Binary records: columns one after the other, then a CRC over them. Table files and the game data inside saves use
// them.
//
// A table is a class of its own with one operation:
//
//     class CCoefficientLoader : public TLsBinary2<SCoefficient> {
//         HRESULT ReadElement(CLsBinary2& in, SCoefficient& element) override {
//             return in.ReadColumns(element.id, element.name, element.values);
//         }
//     };
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "app/Log.h"
#include "files/File.h"
#include "text/Text.h"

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

    /// Text of table files. A stored text of length 0 leaves the string as it is.
    HRESULT ReadStringA(std::u16string& text);
    void SetCodePage(CodePage page) { m_codePage = page; }

    /// Text of saves. With more than `limit` characters it is no text of ours: E_FILE_CORRUPT.
    HRESULT ReadStringW(std::u16string& text, std::size_t limit);
    HRESULT WriteStringW(std::u16string_view text);

    /// Reads columns in order until one fails: numbers and plain arrays as they are stored, strings as ReadStringA.
    template <typename... Columns>
    HRESULT ReadColumns(Columns&... columns) {
        HRESULT hr = S_OK;
        static_cast<void>((Succeeded(hr = ReadColumn(columns)) && ...));
        return hr;
    }

    /// From here on the file is read in large pieces, and its own position no longer means anything.
    void ReadAhead() { m_readAhead = true; }

private:
    template <typename T>
    HRESULT ReadColumn(T& column) {
        if constexpr (std::is_same_v<T, std::u16string>) {
            return ReadStringA(column);
        } else {
            static_assert(std::is_trivially_copyable_v<T>);
            return Read(&column, sizeof column);
        }
    }
    HRESULT ReadStored(void* to, std::size_t count);

    const File& m_file;
    CodePage m_codePage = CodePage::Chinese;
    std::uint16_t m_crc = 0;
    bool m_readAhead = false;
    std::vector<std::byte> m_ahead;
    std::size_t m_aheadAt = 0;
};

struct STableHeader {
    std::uint32_t tag;
    std::uint16_t versionFirst;
    std::uint16_t versionSecond;
    std::uint32_t count;
    std::array<std::uint8_t, 20> unused;
};
static_assert(sizeof(STableHeader) == 32);

/// A table of records of type T.
template <typename T>
class TLsBinary2 {
public:
    static constexpr std::uint32_t CountLimit = 0xFFFF;

    virtual ~TLsBinary2() = default;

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
    void Clear() {
        m_header = {};
        m_elements.clear();
    }

    const STableHeader& Header() const { return m_header; }
    std::span<const T> Elements() const { return m_elements; }
    std::span<T> Elements() { return m_elements; }

protected:
    virtual bool CheckTag(std::uint32_t) const { return true; }
    virtual bool CheckVersion(std::uint16_t, std::uint16_t) const { return true; }
    /// Fills an element that was made new. The CRC is checked behind it.
    virtual HRESULT ReadElement(CLsBinary2& in, T& element) = 0;

private:
    HRESULT LoadElements(const File& file) {
        if (Failed(file.Read(&m_header, sizeof m_header))) {
            return E_FAIL;
        }
        if (m_header.count == 0) {
            return S_OK;
        }
        if (!CheckTag(m_header.tag) || !CheckVersion(m_header.versionFirst, m_header.versionSecond)) {
            return E_FAIL;
        }
        const std::uint32_t count = m_header.count < CountLimit ? m_header.count : CountLimit;
        CLsBinary2 in(file);
        in.ReadAhead();
        for (std::uint32_t i = 0; i < count; ++i) {
            in.ResetCrc();
            TRY(ReadElement(in, m_elements.emplace_back()));
            TRY(in.CheckCrc());
        }
        m_header.count = count;
        return S_OK;
    }

    STableHeader m_header{};
    std::vector<T> m_elements;
};
