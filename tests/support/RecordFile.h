// Records that write themselves to a file and read themselves back, as bytes in memory.
#pragma once

#include <gtest/gtest.h>

#include "TestFiles.h"

template <typename Record, typename Method = decltype(&Record::Write)>
std::vector<std::byte> WriteRecord(const Record& record, Method write = &Record::Write) {
    const TempFolder folder;
    const Path path = folder.Put("record", "");
    File file;
    EXPECT_EQ(file.Open(path, FileMode::Create), S_OK);
    EXPECT_EQ((record.*write)(file), S_OK);
    return Bytes(ReadAll(path));
}

/// The record must take exactly what there is when it succeeds.
template <typename Record, typename Method = decltype(&Record::Read)>
HRESULT ReadRecord(Record& record, std::span<const std::byte> bytes, Method read = &Record::Read) {
    const TempFolder folder;
    File file;
    EXPECT_EQ(file.Open(folder.Put("record", bytes), FileMode::Read), S_OK);
    const HRESULT hr = (record.*read)(file);
    std::int64_t position = 0;
    EXPECT_EQ(file.Tell(position), S_OK);
    EXPECT_TRUE(Failed(hr) || position == static_cast<std::int64_t>(bytes.size())) << position;
    return hr;
}

/// Cut anywhere or changed in any byte, it must be refused. Of long ones a hundred places are tried.
template <typename Record>
void ExpectDamageIsNoticed(const std::vector<std::byte>& good) {
    for (std::size_t at = 0; at < good.size(); at += 1 + good.size() / 100) {
        std::vector<std::byte> bad = good;
        bad[at] ^= std::byte{0x41};
        Record record;
        EXPECT_TRUE(Failed(ReadRecord(record, bad))) << "byte " << at;
        bad.resize(at);
        EXPECT_TRUE(Failed(ReadRecord(record, bad))) << "cut at " << at;
    }
}
