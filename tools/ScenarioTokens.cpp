#include "ScenarioTokens.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "SourceText.h"

namespace {

constexpr std::string_view Signs = ",:";
constexpr std::string_view Comparison = "=!<>";
constexpr std::string_view WordEnds = " \t\r,:=!<>\"";

}  // namespace

ScenarioTokens::ScenarioTokens(std::string_view line) {
    while (true) {
        line = Trim(line);
        if (line.empty() || line.front() == '#') {
            return;
        }
        if (line.front() == '"') {
            m_tokens.push_back(ReadText(line));
            continue;
        }
        Kind kind = Kind::Sign;
        std::size_t length = 1;
        if (Comparison.find(line.front()) != std::string_view::npos) {
            length = std::min(line.find_first_not_of(Comparison), line.size());
        } else if (Signs.find(line.front()) == std::string_view::npos) {
            kind = Kind::Word;
            length = std::min({line.find_first_of(WordEnds), line.find(WideBlank), line.size()});
        }
        m_tokens.push_back({kind, std::string(line.substr(0, length))});
        line.remove_prefix(length);
    }
}

ScenarioTokens::Token ScenarioTokens::ReadText(std::string_view& line) {
    Token token{Kind::Text, {}};
    for (std::size_t i = 1; i < line.size(); ++i) {
        if (line[i] == '"') {
            line.remove_prefix(i + 1);
            return token;
        }
        if (line[i] == '\\' && i + 1 < line.size()) {
            ++i;
            token.text += line[i] == 'n' ? '\n' : line[i];
        } else {
            token.text += line[i];
        }
    }
    throw std::runtime_error("a text lacks its last quotation mark");
}

void ScenarioTokens::ExpectEnd() const {
    if (!AtEnd()) {
        throw std::runtime_error("\"" + m_tokens[m_at].text + "\" is too much");
    }
}

bool ScenarioTokens::IsNumber() const {
    if (AtEnd() || m_tokens[m_at].kind != Kind::Word) {
        return false;
    }
    const char first = m_tokens[m_at].text.front();
    return first == '-' || (first >= '0' && first <= '9');
}

std::string ScenarioTokens::Next() {
    if (AtEnd()) {
        throw std::runtime_error("the line ends too early");
    }
    return m_tokens[m_at++].text;
}

std::string ScenarioTokens::Word() {
    if (!AtEnd() && m_tokens[m_at].kind != Kind::Word) {
        throw std::runtime_error("a word expected in place of \"" + m_tokens[m_at].text + "\"");
    }
    return Next();
}

std::string ScenarioTokens::Name() {
    return IsText() ? Next() : Word();
}

std::int32_t ScenarioTokens::Number() {
    const std::string word = Word();
    std::string_view digits = word;
    const bool negative = digits.starts_with('-');
    digits.remove_prefix(negative ? 1 : 0);
    const bool isHexadecimal = digits.starts_with("0x");
    digits.remove_prefix(isHexadecimal ? 2 : 0);
    std::int64_t value = 0;
    const auto [end, error] =
        std::from_chars(digits.data(), digits.data() + digits.size(), value, isHexadecimal ? 16 : 10);
    value = negative ? -value : value;
    if (error != std::errc() || end != digits.data() + digits.size() || value < INT32_MIN || value > UINT32_MAX) {
        throw std::runtime_error("\"" + word + "\" is no number");
    }
    return static_cast<std::int32_t>(value);
}

float ScenarioTokens::Decimal() {
    const std::string word = Word();
    float value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    if (error != std::errc() || end != word.data() + word.size()) {
        throw std::runtime_error("\"" + word + "\" is no number");
    }
    return value;
}

bool ScenarioTokens::Take(std::string_view word) {
    if (AtEnd() || IsText() || m_tokens[m_at].text != word) {
        return false;
    }
    ++m_at;
    return true;
}

void ScenarioTokens::Expect(std::string_view word) {
    if (!Take(word)) {
        throw std::runtime_error("\"" + std::string(word) + "\" expected" +
                                 (AtEnd() ? "" : " in place of \"" + m_tokens[m_at].text + "\""));
    }
}

std::size_t ScenarioTokens::CountList() const {
    const auto isComma = [](const Token& token) { return token.kind == Kind::Sign && token.text == ","; };
    return 1 + static_cast<std::size_t>(
                   std::count_if(m_tokens.begin() + static_cast<std::ptrdiff_t>(m_at), m_tokens.end(), isComma));
}
