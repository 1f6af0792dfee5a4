// Where the statements of a definition file come from: its text or its binary form.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "user/DefFileFormA.h"

namespace DefFormat {

inline constexpr std::string_view Tag = "DTFA";
inline constexpr std::uint32_t Version = 0x00020000;
inline constexpr std::size_t TokenLimit = 260;  ///< Bytes in code page 950.

}  // namespace DefFormat

/// What a reader tells the author of a definition file.
class CDefMessages {
public:
    CDefMessages(DefErrorCallback callback, void* context) : m_callback(callback), m_context(context) {}

    template <typename... Args>
    void Tell(const SSourceLocation& where, std::u16string_view format, const Args&... args) const {
        const std::u16string message = Format(format, args...);
        if (m_callback) {
            m_callback(where, message, m_context);
        } else {
            LogPrintDebug(where, u"%s", message);
        }
    }
    /// Also logs the failure, and returns it.
    template <typename... Args>
    HRESULT Fail(const SSourceLocation& where, HRESULT hr, std::u16string_view format, const Args&... args) const {
        LogPrint(where, LogType::Error, u"error");
        Tell(where, format, args...);
        return hr;
    }

private:
    DefErrorCallback m_callback;
    void* m_context;
};

class IDefStatements {
public:
    virtual ~IDefStatements() = default;
    /// Behind the last statement: EndOfData.
    virtual HRESULT Read(SDefStatement& statement, DefStatementKind& kind) = 0;
    /// For messages; 1 where no lines are known.
    virtual std::uint32_t Line() const { return 1; }
};

class CDefTextStatements : public IDefStatements {
public:
    CDefTextStatements(std::string_view text, const CDefMessages& messages) : m_text(text), m_messages(messages) {}

    HRESULT Read(SDefStatement& statement, DefStatementKind& kind) override;
    std::uint32_t Line() const override { return m_line; }

private:
    struct Token {
        std::string_view text;
        bool quoted = false;
    };
    void SkipBlanks();
    HRESULT ReadToken(Token& token);
    HRESULT ReadQuoted(Token& token);
    HRESULT AddArgument(SDefStatement& statement, const Token& token) const;

    std::string_view m_text;
    std::size_t m_at = 0;
    std::uint32_t m_line = 1;
    const CDefMessages& m_messages;
};

class CDefBinaryStatements : public IDefStatements {
public:
    CDefBinaryStatements(std::span<const std::byte> bytes, const CDefMessages& messages)
        : m_left(bytes), m_messages(messages) {}

    /// Comes before the first statement.
    HRESULT ReadHeader();
    HRESULT Read(SDefStatement& statement, DefStatementKind& kind) override;

private:
    HRESULT ReadBlock(std::size_t size, std::span<const std::byte>& block);
    HRESULT ReadToken(SDefArg& token);

    std::span<const std::byte> m_left;
    const CDefMessages& m_messages;
};

/// Decimal with or without a sign, or digits after 0b, 0o and 0x. "007" is no number.
bool DefIsNumber(std::u16string_view text);
