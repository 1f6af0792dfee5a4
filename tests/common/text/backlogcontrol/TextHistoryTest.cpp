#include "backlogcontrol/TextHistory.h"

#include "RecordFile.h"
#include "savecontrol/LocalSaveData.h"

namespace {

using Texts = std::vector<std::string>;

Texts Lines(const CTextRecord& history) {
    Texts texts;
    for (std::size_t index = 0; index < history.GetLineCount(); ++index) {
        texts.push_back(history.GetLine(index)->text.Get());
    }
    return texts;
}

CTextRecord MakeHistory(std::uint32_t capacity = 500) {
    CTextRecord history;
    history.SetCapacity(capacity);
    EXPECT_EQ(history.SetMaxLineBytes(72), S_OK);
    return history;
}

}  // namespace

TEST(TextHistory, LongLinesAreCutBetweenCharactersWithTheirRuby) {
    CTextRecord history = MakeHistory();
    std::string text = "a";
    for (int character = 0; character < 40; ++character) {
        text += "\xA4\xA4";
    }
    CTextRubyInfoBuffer ruby;
    ruby.Add({.id = 1, .line = 3, .column = 5 + 2, .baseLength = 1, .text = "first piece"});
    ruby.Add({.id = 2, .line = 3, .column = 5 + 36, .baseLength = 1, .text = "second piece"});
    ruby.Add({.id = 3, .line = 3, .column = 4, .baseLength = 1, .text = "before the text"});
    ruby.Add({.id = 4, .line = 4, .column = 0, .baseLength = 1, .text = "next line"});
    ruby.Add({.id = 5, .line = 3, .column = 5 + 35, .baseLength = 2, .text = "over the cut"});
    const Texts page{"name", text, "end"};
    const std::vector<std::uint32_t> voices{100001, 200002};
    ASSERT_EQ(history.AddText({.records = page,
                               .voices = voices,
                               .nameFont = 1,
                               .startsWithName = true,
                               .ruby = &ruby,
                               .rubyLine = 3,
                               .rubyColumn = 5}),
              S_OK);
    EXPECT_EQ(Lines(history), (Texts{"name", text.substr(0, 71), text.substr(71), "end"}));
    EXPECT_EQ(history.GetLine(0)->kind, TextLineKind::First);
    EXPECT_EQ(history.GetLine(0)->font, 1);
    EXPECT_EQ(history.GetLine(1)->kind, TextLineKind::Further);
    EXPECT_EQ(history.GetLine(1)->font, 2) << "the standard font";
    EXPECT_EQ(history.GetLine(2)->voices, voices);
    EXPECT_EQ(history.GetLine(2)->pageNumber, 2);
    const std::vector<std::pair<std::uint32_t, std::uint16_t>> expected[] = {{}, {{1, 2}}, {{2, 0}}, {{4, 0}}};
    for (std::size_t line = 0; line < 4; ++line) {
        std::vector<std::pair<std::uint32_t, std::uint16_t>> found;
        for (const auto& entry : history.GetLine(line)->ruby.GetEntries()) {
            EXPECT_EQ(entry.info.line, 0);
            found.emplace_back(entry.info.id, entry.info.column);
        }
        EXPECT_EQ(found, expected[line]) << line;
    }
}

TEST(TextHistory, SavesKeepTheCommittedPages) {
    CTextRecord history = MakeHistory();
    CTextRubyInfoBuffer ruby;
    ruby.Add({.id = 1, .column = 1, .baseLength = 1, .text = "r"});
    const std::vector<std::uint32_t> voices{100001};
    history.AddText({.records = Texts{"one", "two"}, .voices = voices, .ruby = &ruby});
    history.SetMark();
    const std::vector<std::byte> committed = WriteRecord(history);
    history.AddBlankLines(0);
    history.AddText({.records = Texts{"three", "four", "five"}});
    EXPECT_EQ(history.GetLineCount(), 6u);
    EXPECT_EQ(WriteRecord(history), committed);

    CTextRecord copy = MakeHistory();
    ASSERT_EQ(copy.CopyFrom(history), S_OK);
    EXPECT_EQ(WriteRecord(copy), committed) << "a copy knows what is pending";
    ASSERT_EQ(ReadRecord(copy, committed), S_OK) << "over a longer one";
    EXPECT_EQ(Lines(copy), (Texts{"one", "two"}));
    EXPECT_EQ(*copy.GetLine(0), *history.GetLine(0));
    EXPECT_EQ(WriteRecord(copy), committed);
    ExpectDamageIsNoticed<CTextRecord>(committed);
}

TEST(TextHistory, BeginsWithAWholePage) {
    CTextRecord history = MakeHistory(6);
    history.AddBlankLines(0);
    EXPECT_EQ(history.GetLineCount(), 0u) << "nothing to separate";
    history.AddText({.records = Texts{"1", "2", "3"}});
    history.AddBlankLines(5);
    EXPECT_EQ(Lines(history), (Texts{"1", "2", "3", "", ""}));
    EXPECT_EQ(history.GetLine(3)->kind, TextLineKind::Separator);
    history.AddText({.records = Texts{"4", "5"}});
    EXPECT_EQ(Lines(history), (Texts{"4", "5"}));
    EXPECT_EQ(history.AddText({.records = Texts{}, .startsWithName = true}), S_OK);
    EXPECT_EQ(history.SetMaxLineBytes(0), E_INVALIDARG);
}

TEST(TextHistory, CanShrinkWhilePagesArePending) {
    CTextRecord history = MakeHistory();
    const std::vector<std::byte> empty = WriteRecord(history);
    history.AddText({.records = Texts{"1", "2", "3", "4", "5", "6"}});
    history.SetCapacity(4);
    EXPECT_EQ(WriteRecord(history), empty);
}

TEST(TextHistory, PageNumbersSkipZero) {
    CTextRecord history = MakeHistory();
    for (int page = 1; page < 0x10000; ++page) {
        history.AddText({.records = Texts{""}});
    }
    EXPECT_EQ(history.GetLine(history.GetLineCount() - 1)->pageNumber, 1);
    EXPECT_EQ(history.GetLine(history.GetLineCount() - 2)->pageNumber, 0xFFFF);
    EXPECT_EQ(history.GetLineCount(), 499u);
}

TEST(TextHistory, BelongsToTheRunningGame) {
    JoinTextRecordSavePart();
    TextHistoryClear();
    ASSERT_EQ(TextHistoryAddText({.records = Texts{std::string(100, 'a')}}), S_OK);
    EXPECT_EQ(Lines(TextHistory()), (Texts{std::string(60, 'a'), std::string(40, 'a')}));
    TheLocalSaveData().StoreRecoveryPoint1();
    TextHistoryClear();
    EXPECT_EQ(TextHistory().GetLineCount(), 0u);
    TheLocalSaveData().RestoreRecoveryPoint1();
    EXPECT_EQ(TextHistory().GetLineCount(), 2u);
    TextHistoryClear();
}
