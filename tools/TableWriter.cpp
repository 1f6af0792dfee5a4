#include "TableWriter.h"

#include <bit>
#include <stdexcept>
#include <utility>

#include "app/DataKeys.h"
#include "app/LsBinary2.h"

void TableWriter::AddText(const std::u16string& text) {
    std::string narrow = WideToMb(text, m_page);
    if (narrow.size() > CLsBinary2::TextLimit) {
        throw std::invalid_argument("a text too long for a table: " + ToUtf8(text));
    }
    AddColumn(static_cast<std::int32_t>(narrow.size()));
    if (narrow.empty()) {
        return;
    }
    narrow += '\0';
    Crc16Update(narrow.data(), narrow.size(), &m_crc);
    for (const char c : narrow) {
        m_records.Write(std::rotl(static_cast<std::uint8_t>(c), DataKeys::TableTextRotation));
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
