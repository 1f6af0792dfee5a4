// Which texts the player has read: for each scenario a growing row of bits, one for each text's number.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "files/File.h"

class CBitSwitchDynamic {
public:
    /// Names are told apart by their first 64 characters, as the file keeps no more; the case counts.
    static constexpr std::size_t NameLength = 64;
    static constexpr std::uint32_t MaxWords = 160'000;

    bool TestBit(std::u16string_view name, std::uint32_t bit) const;
    /// E_FAIL for a bit beyond the largest row.
    HRESULT SetBit(std::u16string_view name, std::uint32_t bit);
    void Clear() { m_rows.clear(); }
    bool operator==(const CBitSwitchDynamic&) const = default;

    /// From the file's position on.
    HRESULT Save(const File& file) const;
    HRESULT Load(const File& file);  ///< What was read before a failure stays.

private:
    using Row = std::vector<std::uint32_t>;

    HRESULT LoadRow(const File& file);

    std::map<std::u16string, Row, std::less<>> m_rows;
};

extern CBitSwitchDynamic TheReadTextFlags;
extern CBitSwitchDynamic TheSpareTextFlags;  ///< Unused, but the global save holds it, too.
