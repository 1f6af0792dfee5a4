// Writes 3D scene files, record by record.
#pragma once

#include "VGSIO.h"
#include "app/ByteWriter.h"

class SceneWriter {
public:
    template <typename Record>
    void Add(Record& record) {
        AddRecord(Record::Kind, record);
    }

    /// The finished file. The writer is empty afterwards.
    std::vector<std::byte> Take() { return m_file.Take(); }

private:
    void AddRecord(std::uint32_t kind, CVGSIO& record);

    ByteWriter m_file;
};
