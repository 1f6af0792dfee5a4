// The words of a command's line in a script's source.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Reads from the front. What is not as expected throws std::runtime_error.
class ScenarioTokens {
public:
    ScenarioTokens() = default;
    explicit ScenarioTokens(std::string_view line);

    static bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

    bool AtEnd() const { return m_at == m_tokens.size(); }
    void ExpectEnd() const;
    bool IsText() const { return !AtEnd() && m_tokens[m_at].kind == Kind::Text; }
    bool IsNumber() const;

    /// Whatever it is.
    std::string Next();
    /// A word that is no text in quotation marks.
    std::string Word();
    /// A word or a text.
    std::string Name();
    std::int32_t Number();
    float Decimal();
    /// Goes past the word if it comes next.
    bool Take(std::string_view word);
    void Expect(std::string_view word);
    /// How many things with commas between them are left; 1 also at the end.
    std::size_t CountList() const;

private:
    enum class Kind { Word, Text, Sign };
    struct Token {
        Kind kind;
        std::string text;
    };
    static Token ReadText(std::string_view& line);

    std::vector<Token> m_tokens;
    std::size_t m_at = 0;
};
