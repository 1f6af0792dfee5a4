// Texts name a face by its id; the table says which font that is.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "app/Md5.h"
#include "fonts/Font.h"

struct SFontTableRow {
    std::uint32_t id = 0;
    std::u16string name;
    Path file;  ///< Of a private face: a file of the game's data.
    bool fixedPitch = false;
    bool serif = false;
};

/// The face 0x1000000 + n or 0x2000000 + n is the private single-byte or double-byte font n.
inline constexpr std::uint32_t PrivateSingleByteFace = 0x1000000;
inline constexpr std::uint32_t PrivateDoubleByteFace = 0x2000000;
inline constexpr std::uint32_t FirstInvalidFace = 0x3000000;

class CFontTable {
public:
    const SFontTableRow* Find(std::uint32_t id) const;
    /// A private face needs the fingerprint of its file. E_WRONG_STATE: the font can't be used.
    HRESULT Register(const SFontTableRow& row, const Md5Digest* digest = nullptr);
    void RemoveAll();

private:
    std::map<std::uint32_t, SFontTableRow> m_rows;
};

extern CFontTable TheFontTable;

/// E_WRONG_STATE when some of the fonts can't be used: the others are there.
HRESULT FontTableRegisterAll(const Path& dataFolder);
void FontTableRemoveAll();
/// Null, and a log line, for an unknown face.
std::unique_ptr<Font> FontTableCreateFont(std::uint32_t face, std::int32_t height, std::uint32_t weight);

/// E_FILE_CORRUPT when the file has another fingerprint.
HRESULT FontFileCheckMd5(const Path& path, const Md5Digest& expected);
