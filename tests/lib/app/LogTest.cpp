#include "app/Log.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

#include "TestFiles.h"
#include "app/Crc.h"
#include "app/LogText.h"
#include "threads/Clock.h"
#include "threads/Threads.h"

namespace {

std::u16string hooked;
int Hook(LogType, const char16_t* text) {
    hooked = text;
    return 0;
}

class Log : public testing::Test {
protected:
    void SetUp() override {
        Clock::StartStepping();
        LogInitialize();
        ASSERT_TRUE(LogFileOpen(path));
        LogSetHandler(Hook);
    }
    void TearDown() override {
        LogSetHandler(nullptr);
        LogTerminate();
        Clock::StopStepping();
    }
    /// What stands behind the header.
    std::string Records() const { return ReadAll(path).substr(26); }

    TempFolder folder;
    Path path = folder.Put("Sarvel.log", "from an earlier run");
};

}  // namespace

TEST_F(Log, WritesTheseBytes) {
    EXPECT_EQ(ToHex(Bytes(ReadAll(path))),
              "4C 4F 47 20 01 00 00 00 E7 07 0B 00 02 00 0E 00 16 00 0D 00 14 00 00 00 C2 29");
    LogPrint({"a.cpp", 7}, LogType::Information, u"100%%");
    std::vector<std::byte> record = Bytes(Records());
    ASSERT_EQ(record.size(), 51u);
    EXPECT_EQ(Crc16Update(record.data(), record.size()), 0);
    const std::uint32_t thread = CurrentThreadId();
    EXPECT_EQ(std::memcmp(&record[37], &thread, 4), 0);
    record.erase(record.begin() + 37, record.begin() + 41);
    record.resize(record.size() - 2);
    EXPECT_EQ(
        ToHex(record),
        "44 41 54 41 00 00 01 00 E7 07 0B 00 02 00 0E 00 16 00 0D 00 14 00 00 00 05 00 00 00 3B 74 39 2A 2A 07 00 00 "
        "00 04 00 00 00 6B 6A 6A 7F");
}

TEST(LogText, KeepsKana) {
    const std::u16string text = u"デフォルト値與してぁんァヶ、々ゝ失敗";
    std::u16string kept = text;
    std::ranges::replace(kept, u'値', u'?');  // the only one that the log can't hold
    EXPECT_EQ(LogTextFromBytes(LogTextToBytes(text)), kept);
    EXPECT_EQ(ToHex(Bytes(LogTextToBytes(u"ぁんァヶー"))), "C6 E7 C7 7A C7 7B C7 F2 C6 E3");
}

TEST_F(Log, HookGetsTheWholeLine) {
    LogPrintHr(E_FILE_CORRUPT, {"a.cpp", 7}, LogType::HookOnly, u"%s", u"50%");
    EXPECT_EQ(hooked, Format(u"a.cpp(7) : [0x%x] : hr=0x8007049C : 50%%\n", CurrentThreadId()));
    EXPECT_EQ(Records(), "");
    EXPECT_EQ(LogHr(E_FILE_CORRUPT), E_FILE_CORRUPT);
    EXPECT_TRUE(hooked.ends_with(u"error : hr=0x8007049c [E_FILE_CORRUPT]\n"));
}

TEST_F(Log, CutsLongTextsAndStopsAtItsSizeLimit) {
    LogPrint({"a", 1}, LogType::Error, u"%s", std::u16string(2000, u'中'));
    EXPECT_EQ(Records().size(), 4u + 4 + 16 + 4 + 1 + 4 + 4 + 4 + 1024 + 2);
    File file;
    ASSERT_EQ(file.Open(path, FileMode::ReadWrite), S_OK);
    std::uint64_t size = 0xA00000 - 1;
    ASSERT_EQ(file.SetSize(size), S_OK);
    for (int line = 0; line < 2; ++line) {
        LogPrint({"", 1}, LogType::Error, u"");
    }
    ASSERT_EQ(file.GetSize(size), S_OK);
    EXPECT_EQ(size, 0xA00000u - 1 + 42);
}

TEST_F(Log, WritesNothingWhenOff) {
    LogTerminate();
    LogTerminate();
    LogPrint(Here(), LogType::Error, u"error");
    EXPECT_EQ(Records(), "");
}
