// Numbers, rows and frames from image sheets: a texture holds the pieces, a table of cells says where each lies. The
// caller sets the batch's texture and blend mode before and flushes it after.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "directgraphics/GsSprite.h"

struct SGsImageCell {
    std::int32_t offsetX = 0, offsetY = 0;  ///< Added to the position it is drawn at.
    std::int32_t srcX = 0, srcY = 0;
    std::int32_t width = 0, height = 0;
    std::int32_t advance = 0;  ///< To the next piece of a number.
};

struct SGsNumberCells {
    std::array<SGsImageCell, 10> digits;
    SGsImageCell plus;
    SGsImageCell minus;
    SGsImageCell suffix;          ///< A unit, behind the last digit.
    std::int32_t suffixHang = 0;  ///< Pixels of the suffix that GsNumberSuffixHangs leaves out of the alignment.
};

/// Flags of number drawing: an alignment and any of the others.
enum GsNumberFlags : std::uint32_t {
    GsNumberLeft = 0,
    GsNumberRight = 1,  ///< The last column is x.
    GsNumberCentre = 2,
    GsNumberPlus = 0x10,        ///< A plus sign before what is not negative.
    GsNumberNoPlusZero = 0x20,  ///< But none before zero.
    GsNumberSuffix = 0x100,
    GsNumberSuffixHangs = 0x200,
};

/// All pieces scale and turn about the one point (x, y).
HRESULT GsSpriteDrawNumberEx(CGsSprite& sprite, std::int32_t x, std::int32_t y, const SGsTransform& transform,
                             COLORREF color, std::uint16_t alpha, const SGsNumberCells& cells, std::uint32_t flags,
                             std::int64_t value);
HRESULT GsSpriteDrawNumber(CGsSprite& sprite, std::int32_t x, std::int32_t y, COLORREF color, std::uint16_t alpha,
                           const SGsNumberCells& cells, std::uint32_t flags, std::int64_t value);

struct SGsCellRowItem {
    const SGsImageCell* cell = nullptr;
    std::int32_t width = -1;  ///< Negative: the cell's own.
};
/// Cells side by side, each stretched to its item's width.
void GsSpriteDrawCellRow(CGsSprite& sprite, std::int32_t x, std::int32_t y, std::uint16_t alpha,
                         std::span<const SGsCellRowItem> items);

struct SGsFrameSlices {
    SGsImageCell start, middle, end;
};
/// A bar of two caps and a stretched middle.
void GsSpriteDrawHFrame(CGsSprite& sprite, std::int32_t x, std::int32_t y, std::int32_t width, COLORREF color,
                        std::uint16_t alpha, const SGsFrameSlices& slices);
void GsSpriteDrawVFrame(CGsSprite& sprite, std::int32_t x, std::int32_t y, std::int32_t height, COLORREF color,
                        std::uint16_t alpha, const SGsFrameSlices& slices);

/// Where the cell lies in its texture.
RECT GsRectFromPosSize(const SGsImageCell& cell);
