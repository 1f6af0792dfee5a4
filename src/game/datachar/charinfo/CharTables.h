// The tables that characters are made from.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "NamedTable.h"
#include "charinfo/CharDefine.h"
#include "charinfo/CharGrowth.h"
#include "charinfo/CharSetting.h"

using CCharDefineDataList = TNamedTable<SCharDefineData, &SCharDefineData::key>;

/// A row for each level: row 0 is level 1.
using CCharGrowthTable = std::vector<SCharGrowth>;

class CCharGrowthList {
public:
    /// The table of that name, loaded when it is first asked for. Characters share it.
    HRESULT Load(std::u16string_view name, const CCharGrowthTable*& table);
    /// Null when it isn't loaded.
    const CCharGrowthTable* Find(std::u16string_view name) const {
        const auto found = m_tables.find(name);
        return found == m_tables.end() ? nullptr : &found->second;
    }
    void Release() { m_tables.clear(); }

private:
    std::map<std::u16string, CCharGrowthTable, std::less<>> m_tables;
};

class CCharSettingDataList {
public:
    HRESULT Load(std::u16string_view entry) { return LoadTable(m_table, DataCharArchive, entry); }
    void Release() { m_table.Clear(); }

    /// Counted from 1. Null, with a line in the log, for a row that isn't there, or whose `id` is counted from 0.
    const SCharSettingData* GetAt(std::uint32_t number) const;

private:
    TLsBinary2<SCharSettingData> m_table;
};
