// The text form of definition files, cut into tokens and statements.
#include "text/Text.h"
#include "user/DefStatements.h"

namespace {

bool IsLead(char c) {
    return IsLeadByte(static_cast<std::uint8_t>(c));
}
bool IsBlank(char c) {
    return c == ' ' || (c >= '\t' && c <= '\r');
}
bool IsLetter(char16_t c) {
    return (c >= u'a' && c <= u'z') || (c >= u'A' && c <= u'Z') || c == u'_';
}
bool IsWordByte(char c) {
    return IsLetter(static_cast<std::uint8_t>(c)) || (c >= '0' && c <= '9');
}

/// The kind of statement that the token ends, or EndOfData for a token that ends none.
DefStatementKind EndedBy(std::string_view token) {
    return token == ";"   ? DefStatementKind::Statement
           : token == "{" ? DefStatementKind::BlockStart
           : token == "}" ? DefStatementKind::BlockEnd
                          : DefStatementKind::EndOfData;
}

}  // namespace

void CDefTextStatements::SkipBlanks() {
    bool comment = false;
    for (; m_at < m_text.size(); ++m_at) {
        const char c = m_text[m_at];
        if (c == '\r' || c == '\n') {
            comment = false;
            m_line += c == '\n' ? 1 : 0;
        } else if (c == '#') {
            comment = true;
        } else if (!comment && !IsBlank(c)) {
            return;
        }
    }
}

HRESULT CDefTextStatements::ReadToken(Token& token) {
    const std::size_t start = m_at;
    const char first = m_text[m_at];
    if (IsLead(first)) {
        return LogFail(E_FILE_CORRUPT);
    }
    if (first == '"') {
        return ReadQuoted(token);
    }
    ++m_at;
    const bool alone = EndedBy(m_text.substr(start, 1)) != DefStatementKind::EndOfData;
    while (!alone && m_at < m_text.size() && IsWordByte(m_text[m_at])) {
        ++m_at;
    }
    token = {m_text.substr(start, m_at - start), false};
    return token.text.size() <= DefFormat::TokenLimit ? S_OK : LogFail(E_FILE_CORRUPT);
}

HRESULT CDefTextStatements::ReadQuoted(Token& token) {
    const std::size_t start = ++m_at;
    while (m_at < m_text.size() && m_text[m_at] != '"') {
        m_at += IsLead(m_text[m_at]) ? 2 : 1;
    }
    if (m_at > m_text.size()) {
        return LogFail(E_FILE_CORRUPT);  // half a character
    }
    token = {m_text.substr(start, m_at - start), true};
    if (m_at < m_text.size()) {
        ++m_at;
    }
    return token.text.size() <= DefFormat::TokenLimit ? S_OK : LogFail(E_FILE_CORRUPT);
}

HRESULT CDefTextStatements::AddArgument(SDefStatement& statement, const Token& token) const {
    SDefArg argument{MbToWide(token.text), DefArgKind::String};
    if (!token.quoted) {
        const char16_t first = argument.text[0];
        if (first >= 0x80 || IsLetter(first)) {
            argument.kind = DefArgKind::Identifier;
        } else if (DefIsNumber(argument.text)) {
            argument.kind = DefArgKind::Number;
        } else {
            return m_messages.Fail(Here(), E_FILE_CORRUPT, u"%u 行目 : \"%s\" は使用できない文字を含んでいます。",
                                   m_line, argument.text);
        }
    }
    statement.push_back(std::move(argument));
    return S_OK;
}

HRESULT CDefTextStatements::Read(SDefStatement& statement, DefStatementKind& kind) {
    statement.clear();
    for (SkipBlanks(); m_at < m_text.size(); SkipBlanks()) {
        Token token;
        HRESULT hr = ReadToken(token);
        if (Failed(hr)) {
            return hr;
        }
        kind = token.quoted ? DefStatementKind::EndOfData : EndedBy(token.text);
        if (kind != DefStatementKind::EndOfData) {
            return S_OK;
        }
        hr = AddArgument(statement, token);
        if (Failed(hr)) {
            return hr;
        }
    }
    kind = DefStatementKind::EndOfData;
    if (!statement.empty()) {
        return m_messages.Fail(Here(), E_FILE_CORRUPT,
                               u"%u 行目 : ステートメント終端 ';' がありません。予期しないファイル終端です。", m_line);
    }
    return S_OK;
}
