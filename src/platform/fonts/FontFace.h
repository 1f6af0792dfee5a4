// The open font files, and the search for the one that serves a request.
#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H

#include <memory>
#include <string>
#include <utility>

#include "fonts/Font.h"

class FontFace {
public:
    FontFace(std::shared_ptr<FT_LibraryRec_> library, FT_Face face) : m_library(std::move(library)), m_face(face) {}
    ~FontFace() { FT_Done_Face(m_face); }
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    FT_Face Get() const { return m_face; }

private:
    std::shared_ptr<FT_LibraryRec_> m_library;  // must outlive its faces, whoever holds them
    FT_Face m_face;
};

struct FoundFace {
    std::shared_ptr<FontFace> face;
    std::u16string name;
    bool isBold = false;
    bool isSubstitute = false;  ///< For a font that isn't installed.
};

/// Without a face when the system has none. Answers are kept: a text asks for the same few fonts again and again.
FoundFace FindFontFace(const FontRequest& request);
