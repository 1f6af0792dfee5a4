// The characters that a game defines itself; no text uses them. Each has a placeholder and stands in a private font:
//
//     ExternalDoubleByteFont 0 "0123456789abcdef0123456789abcdef" {
//         char "heart" 0x2665;
//     }
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/Md5.h"
#include "files/File.h"
#include "text/Text.h"
#include "user/DefFileFormA.h"

enum class EudcFontKind : std::uint8_t { SingleByte = 0, DoubleByte = 1 };

struct SEudcFont {
    EudcFontKind kind;
    std::uint8_t id;
    Md5Digest digest;  ///< Of the font's file.
};

struct SEudcChar {
    std::uint16_t placeholder = 0;  ///< The character that stands for it in a text; single-byte fonts only.
    EudcFontKind kind = EudcFontKind::SingleByte;
    std::uint8_t fontId = 0;
    std::uint32_t code = 0;  ///< In the font.
};

class CEudcDatabase {
public:
    /// Adds to what is there; it stays when the file turns out to be damaged.
    HRESULT Load(const Path& path, bool isBinary);
    void Clear();

    const SEudcFont* FindFont(EudcFontKind kind, std::uint32_t id) const;
    /// By the script's placeholder, without regard to case.
    const SEudcChar* FindChar(std::u16string_view placeholder) const;

    // The statements of the definition file.
    HRESULT EudcOnSingleByteFont(const SDefStatement& statement);
    HRESULT EudcOnDoubleByteFont(const SDefStatement& statement);
    HRESULT EudcOnSingleByteChar(const SDefStatement& statement);
    HRESULT EudcOnDoubleByteChar(const SDefStatement& statement);

private:
    HRESULT AddFont(EudcFontKind kind, const SDefStatement& statement);
    HRESULT AddChar(const std::u16string& placeholder);

    std::map<std::u16string, SEudcChar, LessNoCase> m_chars;
    std::vector<SEudcFont> m_fonts;
    SEudcChar m_current;  ///< Its font is that of the block being read.
};
