// The table of contents of a picture container.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "user/wag/Gaf004Utility.h"

class C4agContentsInfo {
public:
    struct Entry {
        std::uint32_t index = 0;
        std::u16string name{};  ///< Empty when it has none.
        std::uint32_t width = 0, height = 0;
    };

    /// The container starts where the file stands. A container without entries gives E_FILE_CORRUPT.
    HRESULT Load(File& file, std::u16string_view fileName, const WagKey& key = {});
    /// Without regard to case; -1 without a match. Unless `fullPath`, the folders in the entries' names don't count.
    std::int32_t FindByName(std::u16string_view name, bool fullPath) const;

    const std::vector<Entry>& Entries() const { return m_entries; }

private:
    std::vector<Entry> m_entries;
};
