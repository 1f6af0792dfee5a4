// Tables out of the game's archives.
#pragma once

#include <source_location>
#include <string_view>

#include "DataFile.h"
#include "app/LsBinary2.h"

/// Loads a whole table, and names it in the log when it can't be read.
template <HasColumns T>
HRESULT LoadTable(TLsBinary2<T>& table, std::u16string_view archive, std::u16string_view entry,
                  std::source_location where = std::source_location::current()) {
    table.Clear();
    CPartialFile file;
    if (const HRESULT hr = OpenDataFile(file, archive, entry); Failed(hr)) {
        return LogPrintHr(hr, Here(where), LogType::Error, u"%s - File Open Error. (%s - %s)", u"", archive, entry);
    }
    if (const HRESULT hr = table.Load(file.GetHandle()); Failed(hr)) {
        return LogPrintHr(NameDataFile(hr, archive, entry), Here(where), LogType::Error,
                          u"%s - DataLoad Error. (%s - %s)", u"", archive, entry);
    }
    return S_OK;
}
