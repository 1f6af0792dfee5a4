#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "app/ByteReader.h"
#include "app/File.h"

/// A small compiled data file: records, an index of places among them, and a pool of their values.
class CCdReader1CRC {
public:
    struct Record {
        std::uint16_t opcode = 0;
        std::uint16_t word = 0;
        std::uint32_t values = NoValues;  ///< Their place in the pool.
    };
    static constexpr std::uint32_t NoValues = 0xFFFFFFFF;

    /// From the file's position on; it stays open. E_FILE_CORRUPT for a damaged file, and nothing is loaded then.
    HRESULT Load(IRFile& file);
    void Release() { *this = {}; }

    std::span<const Record> GetRecords() const { return m_records; }
    /// The number of a record by its index entry.
    std::optional<std::size_t> FindRecord(std::size_t entry) const;
    /// The number of the record that lies at a byte offset.
    std::optional<std::size_t> FindRecordAt(std::uint32_t offset) const;

    /// What a record's values are read with: 32-bit numbers, and texts with ReadString. A failed reader for a record
    /// without values.
    ByteReader GetValues(const Record& record) const;
    static std::u16string ReadString(ByteReader& values, std::uint8_t key);

private:
    std::vector<std::uint32_t> m_index;
    std::vector<Record> m_records;
    std::vector<std::byte> m_pool;
};
