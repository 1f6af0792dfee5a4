#include "TableText.h"

#include <gtest/gtest.h>

namespace {

struct Entry {
    TFixedText<12> name = u"none";
    std::int16_t level = 0;

    static void Columns(auto& self, auto&& column) {
        column("name", self.name);
        column("level", self.level);
    }
    bool operator==(const Entry&) const = default;
};

struct Record {
    TFixedText<6> key;
    std::uint8_t flags = 0;
    std::array<std::int16_t, 3> values{};
    std::array<Entry, 2> entries;
    Entry one;

    static void Columns(auto& self, auto&& column) {
        static constexpr SColumnWord words[] = {{"red", 1}, {"blue", 4}};
        column("key", self.key);
        column("flags", self.flags, words);
        column("values", self.values);
        column("entries", self.entries);
        column("one", self.one);
    }
    bool operator==(const Record&) const = default;
};

std::vector<Record> Read(std::string_view text) {
    return TableTextReader(CodePage::Chinese).Read<Record>(ParseTableText(text).at(0));
}

}  // namespace

TEST(TableText, RecordsStandInLinesOrInRows) {
    const std::vector<Record> records = Read(R"(# A comment.
[things First]

always
    one.level: 9

key: a
    flags: red blue 0x10
    entries: Long Name 3, b
again 2
    values: 1 -2

| key | flags |
|     | blue  |

| 劍  |

| key | one.level |
| 盾  | 3         |
)");
    const Entry nine{u"none", 9};
    const Record a{u"a", 21, {}, {Entry{u"Long Name", 3}, Entry{u"b", 0}}, nine};
    Record again = a;
    again.values = {1, -2, 0};
    EXPECT_EQ(
        records,
        (std::vector<Record>{
            a, a, again, {u"", 4, {}, {}, nine}, {u"劍", 0, {}, {}, nine}, {u"盾", 0, {}, {}, Entry{u"none", 3}}}));
}

TEST(TableText, MistakesNameTheirLine) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"key: a", "1: a table starts with [its kind and its name]"},
        {"[a b]\n\nkeys: a", "3: there is no column keys"},
        {"[a b]\nkey: abcdef", "2: the text has 6 characters, and only 5 fit"},
        {"[a b]\nkey: \xE2\x82\xAC\xF0\x9F\x98\x80",
         "2: the game can't write the \"\xF0\x9F\x98\x80\" of \"\xE2\x82\xAC\xF0\x9F\x98\x80\""},
        {"[a b]\nflags: green", "2: green is no number and no known word"},
        {"[a b]\nflags: 256", "2: 256 doesn't fit: it must lie between 0 and 255"},
        {"[a b]\nvalues: 1 2 3 4", "2: only 3 fit here"},
        {"[a b]\n  key: a", "2: a record's first line stands at the left"},
        {"[a b]\n| key |\n| a | b |", "3: the row has more cells than its head"},
    };
    for (const auto& [text, expected] : cases) {
        try {
            Read(text);
            ADD_FAILURE() << text;
        } catch (const SourceMistake& mistake) {
            EXPECT_EQ(mistake.what(), expected);
        }
    }
}
