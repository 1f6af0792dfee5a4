// The text that tables are written from. Columns have the names that their records give them; what is left out has its
// default.
//
//     [skills SkillUI201]              a table: what it holds, and the name of its file
//
//     always                           for all records that follow
//         hpThreshold: -1
//
//     key: CUT                         a record: its first line stands alone at the left, or is "next"
//         power1: 120
//         flags: active attack         numbers and words are added up
//         own.attack1: 10              a column inside a column
//     again                            the record before, but:
//         level: 2
//     again 20                         so many more of it
//
//     | level | exp | hp  |            many records, one a row below the names of their columns
//     | 1     | 0   | 120 |
//     | level | power |                other columns for the rows that follow: the first one is the same
//
// Arrays are numbers with spaces between them. Arrays of records have commas between these, and spaces inside them. A
// '#' at the start of a line makes it a comment. Each table stands in one text.
#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "SourceText.h"
#include "app/LsBinary2.h"

struct TextRecord {
    struct Field {
        std::string column;
        std::string value;
        std::size_t line;
    };
    enum class Start { Defaults, Always, Again };

    std::size_t line = 0;
    Start start = Start::Defaults;
    std::vector<Field> fields;
};

struct TextTable {
    std::string kind;
    std::string name;
    std::size_t line = 0;
    std::vector<TextRecord> records;
};

/// Throws SourceMistake, as all readers of tables do.
std::vector<TextTable> ParseTableText(std::string_view text);

/// Fills the columns of records from text.
class TableTextReader {
public:
    explicit TableTextReader(CodePage page) : m_page(page) {}

    template <HasColumns T>
    std::vector<T> Read(const TextTable& table) const {
        std::vector<T> records;
        ForEachRecord<T>(table, [&](const T& record) { records.push_back(record); });
        return records;
    }

    /// Calls `take` with one record after the other.
    template <HasColumns T>
    void ForEachRecord(const TextTable& table, const auto& take) const {
        T always;
        std::optional<T> last;
        for (const TextRecord& text : table.records) {
            T record = text.start == TextRecord::Start::Again && last ? *last : always;
            for (const TextRecord::Field& field : text.fields) {
                AtSourceLine(field.line, [&] { SetColumn(record, field.column, field.value); });
            }
            if (text.start == TextRecord::Start::Always) {
                always = record;
            } else {
                AtSourceLine(text.line, [&] { take(record); });
                last = record;
            }
        }
    }

private:
    using Words = std::span<const SColumnWord>;

    template <typename T>
    void SetColumn(T& record, std::string_view name, std::string_view value) const {
        bool found = false;
        const std::string_view outer = name.substr(0, name.find('.'));
        std::remove_const_t<T>::Columns(record, [&](std::string_view column, auto&& target, auto&... words) {
            if (column == name) {
                found = true;
                Set(target, value, Words(words)...);
            } else if constexpr (HasColumns<std::remove_reference_t<decltype(target)>>) {
                if (column == outer) {
                    found = true;
                    SetColumn(target, name.substr(outer.size() + 1), value);
                }
            }
        });
        if (!found) {
            throw std::invalid_argument("there is no column " + std::string(name));
        }
    }

    template <typename T>
    void Set(T& target, std::string_view value, Words words = {}) const {
        if constexpr (IsFixedText<T>) {
            target = ToText(value, T::Capacity);
        } else if constexpr (HasColumns<T>) {
            SetRecord(target, value);
        } else if constexpr (ColumnArray<T>) {
            SetArray(target, value);
        } else {
            using Limits = std::numeric_limits<T>;
            target = static_cast<T>(ToNumber(value, words, static_cast<std::int64_t>(Limits::min()),
                                             static_cast<std::int64_t>(Limits::max())));
        }
    }

    void SetArray(auto& target, std::string_view value) const {
        using Element = std::remove_reference_t<decltype(target[0])>;
        const std::vector<std::string_view> parts = Split(value, HasColumns<Element> ? ',' : ' ');
        if (parts.size() > std::size(target)) {
            throw std::invalid_argument("only " + std::to_string(std::size(target)) + " fit here");
        }
        for (std::size_t i = 0; i < parts.size(); ++i) {
            Set(target[i], parts[i]);
        }
    }

    template <typename T>
    void SetRecord(T& target, std::string_view value) const {
        std::size_t count = 0;
        T::Columns(target, [&](auto&&...) { ++count; });
        const std::vector<std::string_view> parts = SplitInto(count, value);
        std::size_t next = 0;
        T::Columns(target, [&](std::string_view, auto&& column, auto&... words) {
            if (next < parts.size()) {
                Set(column, parts[next++], Words(words)...);
            }
        });
    }

    static std::vector<std::string_view> Split(std::string_view text, char separator);
    /// At most so many parts. What is too much belongs to the first: names have spaces.
    static std::vector<std::string_view> SplitInto(std::size_t count, std::string_view text);
    static std::int64_t ToNumber(std::string_view text, Words words, std::int64_t least, std::int64_t most);
    std::u16string ToText(std::string_view text, std::size_t limit) const;

    CodePage m_page;
};

/// The same, in the code page that the record's tables have.
template <HasColumns T>
void ForEachRecord(const TextTable& table, const auto& take) {
    TableTextReader(TableCodePage<T>()).template ForEachRecord<T>(table, take);
}
