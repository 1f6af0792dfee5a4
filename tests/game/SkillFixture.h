#pragma once

#include "GameTables.h"
#include "datachar/DataCharFixture.h"

/// A few skills and items in the program's tables.
class SkillFixture : public DataCharFixture {
protected:
    void SetUp() override;
    void TearDown() override;
};

/// Writes a control or a slot, and reads it into another one.
template <typename Record>
std::vector<std::byte> WriteColumns(const Record& record) {
    const TempFolder folder;
    const Path path = folder.Put("record", "");
    File file;
    EXPECT_EQ(file.Open(path, FileMode::Create), S_OK);
    CLsBinary2 out(file);
    EXPECT_EQ(record.Write(out), S_OK);
    return Bytes(ReadAll(path));
}
template <typename Record, typename... Arguments>
HRESULT ReadColumns(Record& record, std::span<const std::byte> bytes, Arguments&&... arguments) {
    const TempFolder folder;
    File file;
    EXPECT_EQ(file.Open(folder.Put("record", bytes), FileMode::Read), S_OK);
    CLsBinary2 in(file);
    return record.Read(in, arguments...);
}
