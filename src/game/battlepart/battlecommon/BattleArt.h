// How the pictures of battles are cut. The code that draws from them and the code that paints them use the same tables.
#pragma once

#include "battlecommon/BattleDraw.h"
#include "directgraphics/NumberSprite.h"

constexpr RECT BattleCell(std::int32_t left, std::int32_t top, std::int32_t width, std::int32_t height) {
    return {left, top, left + width, top + height};
}
/// As large as it lies in the picture.
constexpr SBattleSprite BattlePiece(std::int32_t x, std::int32_t y, const RECT& source) {
    return {x, y, source.Width(), source.Height(), source};
}
constexpr SBattleSprite Moved(SBattleSprite sprite, std::int32_t x, std::int32_t y) {
    sprite.x += x;
    sprite.y += y;
    return sprite;
}

/// Two ends, and a middle that stretches.
using SBattleBar = std::array<SBattleSprite, 3>;
/// In `source` the three pieces lie side by side, each as wide as an end.
constexpr SBattleBar MakeBattleBar(std::int32_t x, std::int32_t y, std::int32_t middleWidth, const RECT& source) {
    const std::int32_t end = source.Width() / 3, height = source.Height();
    const auto piece = [&](std::int32_t number) {
        return BattleCell(source.left + number * end, source.top, end, height);
    };
    return {{{x, y, end, height, piece(0)},
             {x + end, y, middleWidth, height, piece(1)},
             {x + end + middleWidth, y, end, height, piece(2)}}};
}

/// Digits in a row.
constexpr CNumberSprite::Glyphs MakeBattleDigits(const RECT& zero, std::int32_t advance) {
    CNumberSprite::Glyphs glyphs{};
    for (std::int32_t n = 0; n < 10; ++n) {
        const std::int32_t left = zero.left + n * zero.Width();
        glyphs[static_cast<std::size_t>(n)] = {BattleCell(left, zero.top, zero.Width(), zero.Height()), advance};
    }
    return glyphs;
}

/// Pictures of equal size on `count` sheets: they go down the first column, then down the next one.
struct SBattleSheets {
    BattleImage first;
    std::int32_t count, columns, rows;
    SIZE cell;

    constexpr std::int32_t PerSheet() const { return columns * rows; }
    constexpr RECT Find(std::int32_t number) const {
        const std::int32_t place = number % PerSheet();
        return BattleCell(place / rows * cell.cx, place % rows * cell.cy, cell.cx, cell.cy);
    }
    constexpr bool Has(std::int32_t number) const { return number >= 0 && number / PerSheet() < count; }
};
inline constexpr SBattleSheets BattleFaces{BattleImage::Face, 3, 5, 13, {96, 39}};
inline constexpr SBattleSheets BattleSmallFaces{BattleImage::FaceS, 1, 6, 25, {82, 20}};
inline constexpr SBattleSheets BattleSmallNames{BattleImage::NameS, 8, 3, 14, {70, 18}};
inline constexpr SBattleSheets BattleNames{BattleImage::NameM, 10, 3, 11, {85, 22}};

/// Nothing for a number that doesn't exist.
HRESULT BattleDrawCell(const SBattleSheets& sheets, std::int32_t number, std::int32_t x, std::int32_t y,
                       std::uint8_t alpha = 255, std::uint32_t rgb = 0xFFFFFF);

/// An area without a picture, from one colour on the left to another on the right. The quad is opaque white afterwards.
HRESULT BattleDrawGradient(const RECT& area, D3DCOLOR left, D3DCOLOR right);
inline HRESULT BattleFillArea(const RECT& area, D3DCOLOR color) {
    return BattleDrawGradient(area, color, color);
}

/// What is drawn darkens the picture below it, until the quad has another blend.
void BattleSetMultiplyBlend();

// Icons of 20 x 20, in "Btl_Icon.png".
constexpr RECT BattleIcon(std::int32_t x, std::int32_t y) {
    return BattleCell(x, y, 20, 20);
}
inline constexpr RECT BattleSteadfastIcon = BattleIcon(40, 120);
inline constexpr RECT BattleBoundBadge = BattleCell(140, 0, 52, 24);
inline constexpr std::array<RECT, 2> BattleSideIcons{BattleIcon(40, 160), BattleIcon(40, 180)};
