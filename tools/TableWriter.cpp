#include "TableWriter.h"

#include <bit>
#include <utility>

#include "app/Crc.h"
#include "app/DataKeys.h"

void TableWriter::AddText(std::u16string_view text) {
    std::string narrow = WideToMb(text, m_page);
    AddNumber(static_cast<std::int32_t>(narrow.size()));
    if (narrow.empty()) {
        return;
    }
    narrow += '\0';
    Crc16Update(narrow.data(), narrow.size(), &m_crc);
    for (const char c : narrow) {
        m_records.Write(std::rotr(static_cast<std::uint8_t>(c), DataKeys::TableTextRotation));
    }
}

void TableWriter::EndRecord() {
    m_records.Write(static_cast<std::uint8_t>(m_crc >> 8));
    m_records.Write(static_cast<std::uint8_t>(m_crc));
    ++m_count;
}

std::vector<std::byte> TableWriter::Take() {
    ByteWriter file;
    file.Write(STableHeader{.tag = 0x20202020, .versionFirst = 1, .versionSecond = 0, .count = m_count, .unused = {}});
    file.WriteBytes(m_records.Data());
    *this = TableWriter(m_page);
    return file.Take();
}
