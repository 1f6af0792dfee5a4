#include "user/DefFileFormA.h"

#include <vector>

#include "user/DefStatements.h"

namespace {

/// Checks the statements against the schema and calls their handlers.
class Dispatcher {
public:
    Dispatcher(const SDefKeyword* root, const IDefStatements& source, const CDefMessages& messages, void* context)
        : m_table(root), m_source(source), m_messages(messages), m_context(context) {}

    HRESULT Dispatch(const SDefStatement& statement, DefStatementKind kind) {
        switch (kind) {
            case DefStatementKind::Statement:
                return Call(statement, kind);
            case DefStatementKind::BlockStart:
                return StartBlock(statement);
            case DefStatementKind::BlockEnd:
                return EndBlock(statement);
            case DefStatementKind::EndOfData:
                break;
        }
        return LogFail(E_INVALIDARG);
    }

    HRESULT Finish() const {
        return m_open.empty()
                   ? S_OK
                   : m_messages.Fail(Here(), E_FILE_CORRUPT,
                                     u"%u 行目 : 區域終端がありません。予期しないファイル終端です。", Line());
    }

private:
    std::uint32_t Line() const { return m_source.Line(); }

    HRESULT Call(const SDefStatement& statement, DefStatementKind kind) {
        const SDefKeyword* row = nullptr;
        TRY(FindRow(statement, row));
        return CheckAndCall(*row, statement, kind);
    }

    HRESULT StartBlock(const SDefStatement& statement) {
        const SDefKeyword* row = nullptr;
        HRESULT hr = FindRow(statement, row);
        if (Failed(hr)) {
            return hr;
        }
        if (!row->child) {
            return m_messages.Fail(Here(), E_FILE_CORRUPT, u"%u 行目 : 無効な區域開始 '{' です。", Line());
        }
        hr = CheckAndCall(*row, statement, DefStatementKind::BlockStart);
        m_open.push_back(m_table);
        m_table = row->child;
        return hr;
    }

    HRESULT EndBlock(const SDefStatement& statement) {
        if (m_open.empty()) {
            return m_messages.Fail(Here(), E_FILE_CORRUPT, u"対応する區域開始がありません。");
        }
        const SDefKeyword* row = nullptr;
        HRESULT hr = FindKeyword(DefEndBlock, row);
        if (Succeeded(hr)) {
            hr = CheckAndCall(*row, statement, DefStatementKind::BlockEnd);
        }
        m_table = m_open.back();
        m_open.pop_back();
        return hr;
    }

    HRESULT FindRow(const SDefStatement& statement, const SDefKeyword*& row) const {
        if (statement.empty()) {
            return m_messages.Fail(Here(), E_FILE_CORRUPT, u"%u 行目 : 空のステートメントです。", Line());
        }
        return FindKeyword(statement[0].text, row);
    }

    HRESULT FindKeyword(std::u16string_view name, const SDefKeyword*& found) const {
        for (const SDefKeyword* row = m_table; row->name; ++row) {
            if (row->name == name) {
                found = row;
                return S_OK;
            }
        }
        return m_messages.Fail(Here(), E_FAIL, u"%u 行目 : %s は無効な識別子です。", Line(), name);
    }

    HRESULT CheckAndCall(const SDefKeyword& row, const SDefStatement& statement, DefStatementKind kind) const {
        HRESULT hr = CheckArguments(row, statement);
        if (Failed(hr)) {
            return hr;
        }
        hr = row.handler(statement, kind, m_context);
        return Failed(hr) ? m_messages.Fail(Here(), hr, u"%u 行目 : %s は無効です。", Line(), row.name) : hr;
    }

    HRESULT CheckArguments(const SDefKeyword& row, const SDefStatement& statement) const {
        std::u16string_view format = row.format;
        for (std::size_t i = 1; i < statement.size() && !format.starts_with(u'*'); ++i) {
            if (format.empty()) {
                m_messages.Tell(Here(), u"%u 行目 : %s の引数が多すぎます。", Line(), row.name);
                continue;
            }
            TRY(CheckKind(row, format[0], statement[i], i));
            format.remove_prefix(1);
        }
        if (!format.empty() && format[0] != u'*') {
            return m_messages.Fail(Here(), E_FAIL, u"%u 行目 : %s の引数が足りません。", Line(), row.name);
        }
        return S_OK;
    }

    HRESULT CheckKind(const SDefKeyword& row, char16_t letter, const SDefArg& argument, std::size_t number) const {
        struct Rule {
            char16_t letter;
            DefArgKind kind;
            std::u16string_view message;
        };
        static constexpr Rule Rules[] = {
            {u'i', DefArgKind::Identifier, u"%u 行目 : %s : 第 %u 引数は識別子でなければなりません。"},
            {u's', DefArgKind::String, u"%u 行目 : %s : 第 %u 引数は文字列でなければなりません。"},
            {u'n', DefArgKind::Number, u"%u 行目 : %s : 第 %u 引数は数値でなければなりません。"},
        };
        if (letter == u'?') {
            return S_OK;
        }
        for (const Rule& rule : Rules) {
            if (rule.letter == letter) {
                return argument.kind == rule.kind
                           ? S_OK
                           : m_messages.Fail(Here(), E_FILE_CORRUPT, rule.message, Line(), row.name, number);
            }
        }
        return m_messages.Fail(Here(), E_FILE_CORRUPT, u"%s : フォーマット定義に無効な文字 %c が含まれています。",
                               row.name, letter);
    }

    const SDefKeyword* m_table;
    std::vector<const SDefKeyword*> m_open;  // the tables around the open blocks
    const IDefStatements& m_source;
    const CDefMessages& m_messages;
    void* m_context;
};

HRESULT ReadStatements(IDefStatements& source, const SDefKeyword* schema, const CDefMessages& messages, void* context) {
    Dispatcher dispatcher(schema, source, messages, context);
    SDefStatement statement;
    for (DefStatementKind kind{};;) {
        HRESULT hr = source.Read(statement, kind);
        if (Succeeded(hr) && kind == DefStatementKind::EndOfData) {
            return dispatcher.Finish();
        }
        if (Succeeded(hr)) {
            hr = dispatcher.Dispatch(statement, kind);
        }
        if (Failed(hr)) {
            return hr;
        }
    }
}

}  // namespace

HRESULT DefFileFormRead(const File& file, std::uint32_t size, bool binary, const SDefKeyword* schema,
                        DefErrorCallback onError, void* context) {
    if (!file.IsOpen() || size == 0 || !schema) {
        return LogFail(E_INVALIDARG);
    }
    const CDefMessages messages(onError, context);
    std::string content(size, '\0');
    if (const HRESULT hr = file.Read(content.data(), size); Failed(hr)) {
        return messages.Fail(Here(), hr, u"ファイル讀取に失敗しました。");
    }
    if (!binary) {
        CDefTextStatements source(content, messages);
        return ReadStatements(source, schema, messages, context);
    }
    CDefBinaryStatements source(std::as_bytes(std::span(content)), messages);
    TRY(source.ReadHeader());
    return ReadStatements(source, schema, messages, context);
}
