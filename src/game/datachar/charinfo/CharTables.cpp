#include "charinfo/CharTables.h"

HRESULT CCharGrowthList::Load(std::u16string_view name, const CCharGrowthTable*& table) {
    auto found = m_tables.find(name);
    if (found == m_tables.end()) {
        TLsBinary2<SCharGrowth> file;
        TRY(LoadTable(file, DataCharArchive, std::u16string(name) + u".bin"));
        found = m_tables.emplace(name, file.Take()).first;
        std::int16_t level = 0;
        for (SCharGrowth& row : found->second) {
            row.level = ++level;  // whatever the table says: levels are found by their place
        }
    }
    table = &found->second;
    return S_OK;
}

const SCharSettingData* CCharSettingDataList::GetAt(std::uint32_t number) const {
    const std::span<const SCharSettingData> rows = m_table.Elements();
    const std::size_t place = std::size_t{number} - 1;
    if (place >= rows.size()) {
        MayFail(LogFail(E_INVALIDARG));
        return nullptr;
    }
    if (rows[place].id == static_cast<std::int32_t>(place)) {
        MayFail(LogPrintHr(E_FAIL, Here(), LogType::Error, u"%s - Index Error. ( data = %d dwindex = %d)", u"",
                           rows[place].id, place));
        return nullptr;
    }
    return &rows[place];
}
