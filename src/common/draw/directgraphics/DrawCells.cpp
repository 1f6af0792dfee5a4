#include "directgraphics/DrawCells.h"

#include "app/Log.h"

namespace {

constexpr std::uint32_t AlignmentMask = 3;

/// The pieces of a number from left to right.
class NumberPieces {
public:
    NumberPieces(const SGsNumberCells& cells, std::uint32_t flags, std::int64_t value) {
        if (flags & GsNumberSuffix) {
            PutFirst(cells.suffix);
        }
        const bool negative = value < 0;
        std::uint64_t rest = negative ? 0 - static_cast<std::uint64_t>(value) : static_cast<std::uint64_t>(value);
        do {
            PutFirst(cells.digits[rest % 10]);
            rest /= 10;
        } while (rest != 0);

        if (negative) {
            PutFirst(cells.minus);
        } else if ((flags & GsNumberPlus) && !(value == 0 && (flags & GsNumberNoPlusZero))) {
            PutFirst(cells.plus);
        }
    }

    auto begin() const { return m_pieces.begin() + m_first; }
    auto end() const { return m_pieces.end(); }

private:
    static constexpr std::ptrdiff_t Most = 22;  // digits, a sign and a suffix

    void PutFirst(const SGsImageCell& cell) { m_pieces[static_cast<std::size_t>(--m_first)] = &cell; }

    std::array<const SGsImageCell*, Most> m_pieces{};
    std::ptrdiff_t m_first = Most;
};

std::int32_t AlignmentOffset(std::uint32_t flags, std::int32_t total) {
    switch (flags & AlignmentMask) {
        case GsNumberRight:
            return 1 - total;
        case GsNumberCentre:
            return -(total >> 1);
        default:
            return 0;
    }
}

}  // namespace

RECT GsRectFromPosSize(const SGsImageCell& cell) {
    return {cell.srcX, cell.srcY, cell.srcX + cell.width, cell.srcY + cell.height};
}

HRESULT GsSpriteDrawNumberEx(CGsSprite& sprite, std::int32_t x, std::int32_t y, const SGsTransform& transform,
                             COLORREF color, std::uint16_t alpha, const SGsNumberCells& cells, std::uint32_t flags,
                             std::int64_t value) {
    constexpr std::uint32_t suffixHangs = GsNumberSuffix | GsNumberSuffixHangs;

    const NumberPieces pieces(cells, flags, value);
    std::int32_t total = (flags & suffixHangs) == suffixHangs ? -cells.suffixHang : 0;
    for (const SGsImageCell* piece : pieces) {
        total += piece->advance;
    }
    std::int32_t position = AlignmentOffset(flags, total);
    for (const SGsImageCell* piece : pieces) {
        // Each piece has its pivot on the same point, so the number turns as a whole.
        SGsTransform placed = transform;
        placed.pivotX -= static_cast<float>(position + piece->offsetX);
        placed.pivotY -= static_cast<float>(piece->offsetY);
        TRY(LogHr(sprite.AddSprite(x, y, GsRectFromPosSize(*piece), placed, color, alpha)));
        position += piece->advance;
    }
    return S_OK;
}

HRESULT GsSpriteDrawNumber(CGsSprite& sprite, std::int32_t x, std::int32_t y, COLORREF color, std::uint16_t alpha,
                           const SGsNumberCells& cells, std::uint32_t flags, std::int64_t value) {
    return GsSpriteDrawNumberEx(sprite, x, y, {}, color, alpha, cells, flags, value);
}

void GsSpriteDrawCellRow(CGsSprite& sprite, std::int32_t x, std::int32_t y, std::uint16_t alpha,
                         std::span<const SGsCellRowItem> items) {
    for (const SGsCellRowItem& item : items) {
        const SGsImageCell& cell = *item.cell;
        const std::int32_t width = item.width < 0 ? cell.width : item.width;
        MayFail(sprite.AddQuad(x + cell.offsetX, y + cell.offsetY, width, cell.height, GsRectFromPosSize(cell), White,
                               alpha));
        x += width;
    }
}

void GsSpriteDrawHFrame(CGsSprite& sprite, std::int32_t x, std::int32_t y, std::int32_t width, COLORREF color,
                        std::uint16_t alpha, const SGsFrameSlices& slices) {
    const auto& [start, middle, end] = slices;
    MayFail(sprite.AddSprite(x, y, GsRectFromPosSize(start), {}, color, alpha));
    MayFail(sprite.AddQuad(x + start.width, y, width - start.width - end.width, middle.height,
                           GsRectFromPosSize(middle), color, alpha));
    MayFail(sprite.AddSprite(x + width - end.width, y, GsRectFromPosSize(end), {}, color, alpha));
}

void GsSpriteDrawVFrame(CGsSprite& sprite, std::int32_t x, std::int32_t y, std::int32_t height, COLORREF color,
                        std::uint16_t alpha, const SGsFrameSlices& slices) {
    const auto& [start, middle, end] = slices;
    MayFail(sprite.AddSprite(x, y, GsRectFromPosSize(start), {}, color, alpha));
    MayFail(sprite.AddQuad(x, y + start.height, middle.width, height - end.height - start.height,
                           GsRectFromPosSize(middle), color, alpha));
    MayFail(sprite.AddSprite(x, y + height - end.height, GsRectFromPosSize(end), {}, color, alpha));
}
