// Writes binary table files.
//
//     TableWriter table;
//     table.AddRecord(std::int32_t{1}, std::u16string(u"sword"), std::uint16_t{20});
//     WriteDataFile(path, table.Take());
#pragma once

#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

#include "app/ByteWriter.h"
#include "text/Text.h"

class TableWriter {
public:
    explicit TableWriter(CodePage page = CodePage::Chinese) : m_page(page) {}

    /// The columns in the order in which the table's reader takes them: numbers and plain arrays of exactly the
    /// reader's types, and texts as std::u16string.
    template <typename... Columns>
    void AddRecord(const Columns&... columns) {
        m_crc = 0;
        (AddColumn(columns), ...);
        EndRecord();
    }

    /// The finished file. The writer is empty afterwards.
    std::vector<std::byte> Take();

private:
    template <typename T>
    void AddColumn(const T& column) {
        if constexpr (std::is_same_v<T, std::u16string>) {
            AddText(column);
        } else {
            static_assert(std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>);
            Crc16Update(&column, sizeof column, &m_crc);
            m_records.Write(column);
        }
    }
    void AddText(const std::u16string& text);
    void EndRecord();

    CodePage m_page;
    ByteWriter m_records;
    std::uint32_t m_count = 0;
    std::uint16_t m_crc = 0;
};
