#include "skillinfo/BattleTables.h"

#include <algorithm>

HRESULT CExpMagnification::Load(std::u16string_view entry) {
    Release();
    TLsBinary2<SExpMagnification> table;
    TRY(LoadTable(table, DataCharArchive, entry));
    m_rows = table.Take();
    std::ranges::stable_sort(m_rows, {}, &SExpMagnification::threshold);
    return S_OK;
}

SExpMagnification CExpMagnification::GetRate(int difference) const {
    if (m_rows.empty()) {
        return {};
    }
    const auto row = std::ranges::lower_bound(m_rows, difference, {}, &SExpMagnification::threshold);
    return row == m_rows.end() ? m_rows.back() : *row;
}
