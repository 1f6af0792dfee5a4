#include "TableText.h"

#include <algorithm>
#include <charconv>

#include "ScenarioWriter.h"

namespace {

/// Takes what stands before the separator away from the text.
std::string_view TakeUntil(std::string_view& text, char separator) {
    const std::size_t end = text.find(separator);
    const std::string_view part = text.substr(0, end);
    text = end == text.npos ? std::string_view() : text.substr(end + 1);
    return part;
}

class Parser {
public:
    std::vector<TextTable> Parse(std::string_view text) {
        ReadSourceLines(text, [this](std::string_view line, std::size_t number) {
            m_line = number;
            const std::string_view content = Trim(line);
            if (!content.empty() && content.front() != '#') {
                Read(content, line.front() != content.front());
            }
        });
        return std::move(m_tables);
    }

private:
    void Read(std::string_view content, bool isIndented) {
        if (content.front() == '[') {
            StartTable(content);
            return;
        }
        if (m_tables.empty()) {
            throw std::runtime_error("a table starts with [its kind and its name]");
        }
        if (content.front() == '|') {
            ReadRow(content.substr(1));
            return;
        }
        std::vector<TextRecord>& records = m_tables.back().records;
        if (!isIndented) {
            records.emplace_back().line = m_line;
            if (content == "next") {
                return;
            }
            if (content == "always") {
                records.back().start = TextRecord::Start::Always;
                return;
            }
            if (content == "again" || content.starts_with("again ") || content.starts_with("again\u3000")) {
                Repeat(records, Trim(content.substr(std::string_view("again").size())));
                return;
            }
        }
        if (records.empty()) {
            throw std::runtime_error("a record's first line stands at the left");
        }
        const std::size_t colon = content.find(':');
        if (colon == content.npos) {
            throw std::runtime_error("a column is written as its name, a colon and its value");
        }
        AddField(records.back(), content.substr(0, colon), content.substr(colon + 1));
    }

    void Repeat(std::vector<TextRecord>& records, std::string_view times) {
        std::size_t count = 1;
        if (!times.empty()) {
            const auto [end, error] = std::from_chars(times.data(), times.data() + times.size(), count);
            if (error != std::errc() || end != times.data() + times.size() || count == 0 || count > 0xFFFF) {
                throw std::runtime_error("behind \"again\" may stand how many times");
            }
        }
        records.back().start = TextRecord::Start::Again;
        records.insert(records.end(), count - 1, TextRecord(records.back()));
    }

    void StartTable(std::string_view content) {
        if (content.back() != ']') {
            throw std::runtime_error("a ] is missing");
        }
        const std::string_view name = Trim(content.substr(1, content.size() - 2));
        const std::string_view kind = name.substr(0, std::min(name.find(' '), name.find(WideBlank)));
        m_tables.push_back({std::string(kind), std::string(Trim(name.substr(kind.size()))), m_line, {}});
        m_columns.clear();
    }

    void ReadRow(std::string_view content) {
        std::vector<std::string> cells;
        while (!Trim(content).empty()) {
            cells.emplace_back(Trim(TakeUntil(content, '|')));
        }
        if (m_columns.empty() || (!cells.empty() && cells.front() == m_columns.front())) {
            m_columns = std::move(cells);
            return;
        }
        if (cells.size() > m_columns.size()) {
            throw std::runtime_error("the row has more cells than its head");
        }
        TextRecord& record = m_tables.back().records.emplace_back();
        record.line = m_line;
        for (std::size_t i = 0; i < cells.size(); ++i) {
            if (!cells[i].empty()) {
                AddField(record, m_columns[i], cells[i]);
            }
        }
    }

    void AddField(TextRecord& record, std::string_view column, std::string_view value) {
        record.fields.push_back({std::string(Trim(column)), std::string(Trim(value)), m_line});
    }

    std::vector<TextTable> m_tables;
    std::vector<std::string> m_columns;  // of the rows that follow
    std::size_t m_line = 0;
};

}  // namespace

std::vector<TextTable> ParseTableText(std::string_view text) {
    return Parser().Parse(text);
}

std::vector<std::string_view> TableTextReader::Split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    while (!text.empty()) {
        if (const std::string_view part = Trim(TakeUntil(text, separator)); !part.empty()) {
            parts.push_back(part);
        }
    }
    return parts;
}

std::vector<std::string_view> TableTextReader::SplitInto(std::size_t count, std::string_view text) {
    std::vector<std::string_view> parts = Split(text, ' ');
    if (parts.size() > count) {
        const auto firstEnd = parts.end() - static_cast<std::ptrdiff_t>(count);
        const std::string_view first(
            parts.front().data(), static_cast<std::size_t>(firstEnd->data() + firstEnd->size() - parts.front().data()));
        parts.erase(parts.begin(), firstEnd);
        parts.front() = first;
    }
    return parts;
}

std::int64_t TableTextReader::ToNumber(std::string_view text, Words words, std::int64_t least, std::int64_t most) {
    std::int64_t sum = 0;
    for (const std::string_view part : Split(text, ' ')) {
        const auto word = std::ranges::find(words, part, &SColumnWord::word);
        if (word != words.end()) {
            sum += word->value;
            continue;
        }
        const bool isHex = part.starts_with("0x");
        const std::string_view digits = part.substr(isHex ? 2 : 0);
        std::int64_t number = 0;
        const auto [end, error] =
            std::from_chars(digits.data(), digits.data() + digits.size(), number, isHex ? 16 : 10);
        if (error != std::errc() || end != digits.data() + digits.size()) {
            throw std::invalid_argument(std::string(part) + " is no number" +
                                        (words.empty() ? "" : " and no known word"));
        }
        sum += number;
    }
    if (sum < least || most < sum) {
        throw std::invalid_argument(std::string(text) + " doesn't fit: it must lie between " + std::to_string(least) +
                                    " and " + std::to_string(most));
    }
    return sum;
}

std::u16string TableTextReader::ToText(std::string_view text, std::size_t limit) const {
    const std::u16string wide = FromUtf8(text);
    if (wide.size() > limit) {
        throw std::invalid_argument("the text has " + std::to_string(wide.size()) + " characters, and only " +
                                    std::to_string(limit) + " fit");
    }
    EncodeGameText(wide, m_page);  // throws when something is lost
    return wide;
}
