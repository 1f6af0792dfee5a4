#include "DefinitionWriter.h"

#include <stdexcept>

#include "app/ByteWriter.h"
#include "app/DataKeys.h"
#include "text/Text.h"
#include "user/DefStatements.h"

namespace {

void WriteToken(ByteWriter& out, const SDefArg& token) {
    std::string text = WideToMb(token.text);
    if (text.size() > DefFormat::TokenLimit) {
        throw std::invalid_argument("a token too long for a definition file: " + ToUtf8(token.text));
    }
    for (char& c : text) {
        c = static_cast<char>(c ^ DataKeys::DefinitionString);
    }
    const std::size_t head = out.Size();
    out.Write(std::uint16_t{0});
    out.Write(static_cast<std::uint16_t>(text.size()));
    out.Write(token.kind);
    out.WriteCrc(head);
    const std::size_t body = out.Size();
    out.WriteText(text);
    out.WriteCrc(body);
}

void WriteStatement(ByteWriter& out, const DefinitionStatement& statement) {
    const std::size_t head = out.Size();
    out.Write(std::uint32_t{0});
    out.Write(statement.kind);
    out.Write(static_cast<std::uint16_t>(statement.tokens.size()));
    out.WriteCrc(head);
    for (const SDefArg& token : statement.tokens) {
        WriteToken(out, token);
    }
}

void KeepMessage(const SSourceLocation&, std::u16string_view message, void* context) {
    *static_cast<std::string*>(context) = ToUtf8(message);
}

}  // namespace

std::vector<std::byte> MakeBinaryDefinition(const std::vector<DefinitionStatement>& statements) {
    ByteWriter out;
    out.WriteText(DefFormat::Tag);
    out.Write(DefFormat::Version);
    out.WriteCrc();
    for (const DefinitionStatement& statement : statements) {
        WriteStatement(out, statement);
    }
    WriteStatement(out, {DefStatementKind::EndOfData, {}});
    return out.Take();
}

std::vector<std::byte> MakeBinaryDefinition(std::string_view text) {
    std::string message = "no definition file";
    const CDefMessages messages(KeepMessage, &message);
    CDefTextStatements source(text, messages);
    std::vector<DefinitionStatement> statements;
    for (DefinitionStatement statement{};;) {
        if (Failed(source.Read(statement.tokens, statement.kind))) {
            throw std::invalid_argument(message);
        }
        if (statement.kind == DefStatementKind::EndOfData) {
            return MakeBinaryDefinition(statements);
        }
        statements.push_back(statement);
    }
}
