// Text as a plane of coverage, for painters that need words in a picture and no layout.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "fonts/Font.h"

struct TextPlane {
    std::uint32_t width = 0, height = 0;
    std::vector<std::uint8_t> coverage;  ///< width x height, 0 to 255, the top row first.

    std::uint8_t At(std::uint32_t x, std::uint32_t y) const { return coverage[std::size_t{y} * width + x]; }
};

/// As wide as its longest line and as high as all of them; lines end with a newline. Empty for an empty text.
///     const auto font = Font::Create({.height = 32, .weight = 700});
///     const TextPlane title = DrawTextPlane(u"旅の始まり", *font);
TextPlane DrawTextPlane(std::u16string_view text, const Font& font);
