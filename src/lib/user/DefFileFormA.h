// Definition files: statements of a keyword and its arguments, grouped into nested blocks.
//
//     Place "town" {            # a comment
//         Position 120 -20;
//     }
//
// They exist as text (".dtax", code page 950) and in a binary form (".bin") with the same meaning. A schema tells which
// keywords may stand where and who handles them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "app/Log.h"
#include "base/Result.h"
#include "files/File.h"

enum class DefArgKind : std::uint32_t { Identifier = 0, String = 1, Number = 2 };

struct SDefArg {
    std::u16string text;
    DefArgKind kind = DefArgKind::Identifier;
};

/// The keyword, then its arguments. At a block's end normally empty.
using SDefStatement = std::vector<SDefArg>;

enum class DefStatementKind : std::uint32_t { Statement = 0, BlockStart = 1, BlockEnd = 2, EndOfData = 3 };

/// A failure ends the reading and becomes its result.
using DefStatementHandler = HRESULT (*)(const SDefStatement& statement, DefStatementKind kind, void* context);
using DefErrorCallback = void (*)(const SSourceLocation& where, std::u16string_view message, void* context);

/// A row of a schema table. The table ends with an empty row: {}.
struct SDefKeyword {
    const char16_t* name = nullptr;
    /// A letter for each argument: i identifier, s string, n number, ? any one, * any number of any.
    const char16_t* format = nullptr;
    DefStatementHandler handler = nullptr;
    const SDefKeyword* child = nullptr;  ///< What may stand in the block that the keyword opens.
};

/// The row that every child table holds; its handler runs when the block is closed.
inline constexpr const char16_t* DefEndBlock = u"$EndBlock";

/// A handler for blocks whose end means nothing.
inline HRESULT DefIgnore(const SDefStatement&, DefStatementKind, void*) {
    return S_OK;
}

/// Makes a handler of a member function of the context: {u"Bg", u"s", DefMember<&CFieldMapReader::OnBg>}.
template <auto Member>
HRESULT DefMember(const SDefStatement& statement, DefStatementKind, void* context) {
    return [&]<typename Context>(HRESULT (Context::*member)(const SDefStatement&)) {
        return (static_cast<Context*>(context)->*member)(statement);
    }(Member);
}

/// Reads `size` bytes from the file's position on. Without a callback, messages go to the log.
HRESULT DefFileFormRead(const File& file, std::uint32_t size, bool binary, const SDefKeyword* schema,
                        DefErrorCallback onError, void* context);

/// A number argument: decimal, or after 0b, 0o, 0x or 0r. The last one is for colours, in the order of their bytes, and
/// only the binary form takes it.
std::uint32_t DefParseNumber(std::u16string_view text);
