// Writes binary table files of records whose columns Columns.h describes.
//
//     WriteDataFile(path, MakeTable<SWeapon>(weapons));
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "app/ByteWriter.h"
#include "app/LsBinary2.h"

class TableWriter {
public:
    explicit TableWriter(CodePage page) : m_page(page) {}

    template <HasColumns T>
    void Add(const T& record) {
        m_crc = 0;
        ForEachStored(record, [this](const auto& value) {
            if constexpr (IsFixedText<std::remove_cvref_t<decltype(value)>>) {
                AddText(value);
            } else {
                AddNumber(value);
            }
        });
        EndRecord();
    }

    /// The finished file. The writer is empty afterwards.
    std::vector<std::byte> Take();

private:
    template <typename T>
    void AddNumber(T number) {
        static_assert(std::is_arithmetic_v<T>);
        Crc16Update(&number, sizeof number, &m_crc);
        m_records.Write(number);
    }
    void AddText(std::u16string_view text);
    void EndRecord();

    CodePage m_page;
    ByteWriter m_records;
    std::uint32_t m_count = 0;
    std::uint16_t m_crc = 0;
};

template <HasColumns T>
std::vector<std::byte> MakeTable(std::span<const T> records) {
    TableWriter writer(TableCodePage<T>());
    for (const T& record : records) {
        writer.Add(record);
    }
    return writer.Take();
}
