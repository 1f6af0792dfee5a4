// Records of one or more tables of the archive "dc.arc", found by a name.
#pragma once

#include <ranges>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "DataTable.h"
#include "app/NameMap.h"

inline constexpr std::u16string_view DataCharArchive = u"dc.arc";

using CTableNames = std::vector<std::u16string>;

/// Records stay where they are until the table is cleared. Of several with the same name, Find gives the first loaded.
template <typename Record, auto Name>
class TNamedTable {
public:
    /// Replaces what it had. After a failure it is empty.
    HRESULT Load(const CTableNames& entries) {
        Clear();
        for (const std::u16string& entry : entries) {
            if (const HRESULT hr = Append(entry); Failed(hr)) {
                Clear();
                return hr;
            }
        }
        return S_OK;
    }
    /// Adds to what it has.
    HRESULT Append(std::u16string_view entry) {
        TLsBinary2<Record> table;
        TRY(LoadTable(table, DataCharArchive, entry));
        for (Record& record : m_tables.emplace_back(table.Take())) {
            m_byName.Add(record.*Name, &record);
        }
        return S_OK;
    }
    void Clear() {
        m_byName.RemoveAll();
        m_tables.clear();
    }

    const Record* Find(std::u16string_view name) const { return m_byName.Get(name); }
    /// In the order of their names: for (const auto& [name, record] : table.ByName()).
    const CNameMap<Record>& ByName() const { return m_byName; }

    /// In the order of the files.
    auto Records() { return std::views::join(m_tables); }

private:
    std::vector<std::vector<Record>> m_tables;
    CNameMap<Record> m_byName;
};
