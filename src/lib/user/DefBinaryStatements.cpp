// The binary form of definition files: a header, then the statements. A statement is a block with its kind and the
// number of its tokens. Each token follows as a block with its length and kind, and another one with its text.
#include "app/ByteReader.h"
#include "app/Crc.h"
#include "app/DataKeys.h"
#include "text/Text.h"
#include "user/DefStatements.h"

namespace {

constexpr std::size_t CrcSize = 2;
constexpr std::size_t HeaderSize = 10;
constexpr std::size_t StatementSize = 12;
constexpr std::size_t TokenSize = 10;

constexpr std::u16string_view Damaged = u"ファイルが壊れています。";
constexpr std::u16string_view ReadFailed = u"ファイル讀取に失敗しました。";

}  // namespace

/// A block ends with its CRC.
HRESULT CDefBinaryStatements::ReadBlock(std::size_t size, std::span<const std::byte>& block) {
    if (size > m_left.size()) {
        return m_messages.Fail(Here(), E_END_OF_FILE, ReadFailed);
    }
    block = m_left.first(size);
    m_left = m_left.subspan(size);
    return Crc16Update(block.data(), size) == 0 ? S_OK : m_messages.Fail(Here(), E_FILE_CORRUPT, Damaged);
}

HRESULT CDefBinaryStatements::ReadHeader() {
    if (m_left.size() >= HeaderSize && ByteReader(m_left).ReadText(DefFormat::Tag.size()) != DefFormat::Tag) {
        return m_messages.Fail(Here(), E_FILE_CORRUPT, u"異なるファイル形式か、ファイルが壊れています。");
    }
    std::span<const std::byte> block;
    TRY(ReadBlock(HeaderSize, block));
    ByteReader reader(block);
    reader.Seek(DefFormat::Tag.size());
    return reader.Read<std::uint32_t>() == DefFormat::Version
               ? S_OK
               : m_messages.Fail(Here(), E_FILE_CORRUPT, u"未対応のファイルバージョンです。");
}

HRESULT CDefBinaryStatements::ReadToken(SDefArg& token) {
    std::span<const std::byte> block;
    TRY(ReadBlock(TokenSize, block));
    ByteReader reader(block);
    reader.Read<std::uint16_t>();  // unused
    const std::uint16_t length = reader.Read<std::uint16_t>();
    token.kind = reader.Read<DefArgKind>();
    if (length > DefFormat::TokenLimit) {
        return m_messages.Fail(Here(), E_FILE_CORRUPT, Damaged);
    }
    TRY(ReadBlock(length + CrcSize, block));
    std::string text;
    for (const std::byte stored : block.first(length)) {
        text += static_cast<char>(stored ^ std::byte{DataKeys::DefinitionString});
    }
    token.text = MbToWide(text);
    return S_OK;
}

HRESULT CDefBinaryStatements::Read(SDefStatement& statement, DefStatementKind& kind) {
    statement.clear();
    std::span<const std::byte> block;
    TRY(ReadBlock(StatementSize, block));
    ByteReader reader(block);
    reader.Read<std::uint32_t>();  // unused
    kind = reader.Read<DefStatementKind>();
    for (std::uint16_t count = reader.Read<std::uint16_t>(); count > 0; --count) {
        TRY(ReadToken(statement.emplace_back()));
    }
    return S_OK;
}
