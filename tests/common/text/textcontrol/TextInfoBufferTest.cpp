#include "textcontrol/TextInfoBuffer.h"

#include "RecordFile.h"
#include "textcontrol/TextCharDefColor.h"
#include "textcontrol/TextFieldUtility.h"
#include "textcontrol/TextFont.h"
#include "textcontrol/TextHyperlink.h"
#include "textcontrol/TextIndent.h"
#include "textcontrol/TextRuby.h"

namespace {

/// What comes back is what was committed, also over something longer.
template <typename Buffer, typename Info>
void ExpectComesBack(const Info& info, std::string_view golden) {
    Buffer buffer;
    ASSERT_EQ(buffer.Add(info), S_OK);
    buffer.Commit();
    const Buffer committed = buffer;
    const std::vector<std::byte> bytes = WriteRecord(committed);
    EXPECT_EQ(ToHex(std::span(bytes).subspan(10, bytes.size() - 12)), ToHex(FromHex(golden)));
    buffer.Add(info);
    buffer.Add(info);
    ASSERT_EQ(ReadRecord(buffer, bytes), S_OK);
    EXPECT_EQ(buffer, committed);
    ExpectDamageIsNoticed<Buffer>(bytes);
}

std::vector<std::uint32_t> Ids(const CTextRubyInfoBuffer& buffer) {
    std::vector<std::uint32_t> ids;
    for (const auto& entry : buffer.GetEntries()) {
        ids.push_back(entry.info.id);
    }
    return ids;
}

}  // namespace

TEST(TextInfoBuffer, EveryKindComesBack) {
    ExpectComesBack<CTextRubyInfoBuffer>(
        STextRubyInfo{.id = 9, .line = 1, .column = 2, .baseLength = 3, .placement = 1, .text = "ab"},
        "0100 0200 0300 0100 09000000 02000000 6162");
    ExpectComesBack<CTextFontInfoBuffer>(STextFontInfo{.face = 3, .line = 1, .column = 2, .count = 4, .sizeCode = 5},
                                         "03000000 0100 0200 0400 0500 000000FF 000000FF");
    ExpectComesBack<CTextHyperlinkInfoBuffer>(
        STextHyperlinkInfo{
            .id = 7, .line = 1, .column = 2, .count = 3, .valueA = 4, .valueB = 5, .payload = std::string("\0x", 2)},
        "07000000 0100 0200 0300 04000000 05000000 02000000 0078");
    ExpectComesBack<CTextIndentInfoBuffer>(STextIndentInfo{1, 2}, "0100 0200");
    ExpectComesBack<CTextCharDefColorInfoBuffer>(STextCharDefColorInfo{1, 2, -1}, "0100 0200 FFFFFFFF");
}

TEST(TextInfoBuffer, SavesLeaveOutWhatIsPending) {
    CTextRubyInfoBuffer ruby;
    EXPECT_EQ(ruby.Add({.id = 1, .baseLength = 1, .text = "a"}), S_OK);
    EXPECT_EQ(WriteRecord(ruby).size(), 10u);
    EXPECT_EQ(ruby.Add({.id = 1, .baseLength = 1}), E_INVALIDARG) << "no text";
    EXPECT_EQ(ruby.Add({.id = 1, .baseLength = 1, .text = std::string(1025, 'a')}), E_INVALIDARG)
        << "could not be read back";
    CTextFontInfoBuffer fonts;
    fonts.Add({});
    EXPECT_EQ(fonts.CountCommitted(), 1u) << "font changes need no commit";
}

TEST(TextRuby, RemovalsReachTheBufferThatTheyAreMergedInto) {
    CTextRubyInfoBuffer page, added;
    page.Add({.id = 1, .baseLength = 1, .text = "a"});
    page.Add({.id = 2, .baseLength = 1, .text = "b"});
    page.Commit();
    added.Add({.id = 1});
    added.Add({.id = 3, .line = 0, .column = 4, .baseLength = 1, .text = "c"});
    added.Add({.id = 4, .line = 1, .column = 4, .baseLength = 1, .text = "d"});
    ASSERT_EQ(page.Merge(added, 2, 10), S_OK);
    EXPECT_EQ(Ids(page), (std::vector<std::uint32_t>{2, 1, 3, 4}));
    EXPECT_EQ(page.CountCommitted(), 1u);
    EXPECT_EQ(page.GetEntries()[2].info.line, 2);
    EXPECT_EQ(page.GetEntries()[2].info.column, 14);
    EXPECT_EQ(page.GetEntries()[3].info.line, 3);
    EXPECT_EQ(page.GetEntries()[3].info.column, 4);
    added.Clear();
    added.Add({.id = 0});
    ASSERT_EQ(page.Merge(added, 0, 0), S_OK);
    EXPECT_EQ(Ids(page), std::vector<std::uint32_t>{0});
}

TEST(TextFont, CodesStandForSizesAndColours) {
    std::optional<std::int32_t> size;
    EXPECT_TRUE(TextFontResolveSize(size, 24, 30, 7) && size == 72);
    EXPECT_TRUE(TextFontResolveSize(size, 24, 30, 1) && size == 6);
    EXPECT_EQ(TextSizeCodePercent(24, 0), 6);
    EXPECT_EQ(TextSizeCodePercent(24, 9), 72);
    EXPECT_TRUE(TextFontResolveSize(size, 24, 30, TextSizeCode::Base) && size == 24);
    EXPECT_TRUE(TextFontResolveSize(size, 24, 30, TextSizeCode::Alternate) && size == 30);
    EXPECT_TRUE(TextFontResolveSize(size, 24, 30, TextSizeCode::Keep) && !size);
    EXPECT_FALSE(TextFontResolveSize(size, 24, 30, 0));
    EXPECT_FALSE(TextFontResolveSize(size, 24, 30, 8));
    std::optional<COLORREF> color;
    EXPECT_TRUE(TextFontResolveColour(color, {1}, {2}, 0xFFFFFF) && color == COLORREF{0xFFFFFF});
    EXPECT_TRUE(TextFontResolveColour(color, {1}, {2}, TextColorCode::Default) && color == COLORREF{1});
    EXPECT_TRUE(TextFontResolveColour(color, {1}, {2}, TextColorCode::Alternate) && color == COLORREF{2});
    EXPECT_TRUE(TextFontResolveColour(color, {1}, {2}, TextColorCode::Keep) && !color);
    EXPECT_FALSE(TextFontResolveColour(color, {1}, {2}, 0xFF000003));
    EXPECT_FALSE(TextFontResolveColour(color, {1}, {2}, 0x1000000));
}
