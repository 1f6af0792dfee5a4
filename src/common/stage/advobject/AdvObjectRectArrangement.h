#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "base/Result.h"

namespace AdvObject {

using CellHandle = std::uint16_t;
inline constexpr CellHandle NoCell = 0xFFFF;

/// Who has which part of the pages that all pictures share. A page has two columns; a piece is one of them or both.
class CRectArrangement {
public:
    static constexpr std::uint32_t Columns = 2;
    static constexpr std::uint32_t MaxPages = 100;
    static constexpr std::size_t MaxPieces = 100;

    struct Piece {
        CellHandle handle = NoCell;
        std::uint32_t page = 0;
        std::uint32_t column = 0;
        std::uint32_t width = 0;
    };
    /// A piece that had to make room. Its handle stays valid.
    struct Move {
        Piece from;
        Piece to;
    };

    HRESULT Init(std::uint32_t pages);
    void Reset();

    /// E_NO_MORE_ITEMS when there is no room. The owner of the pages carries out the move, if there is one.
    HRESULT Alloc(std::uint32_t width, CellHandle& handle, std::optional<Move>& move);
    /// E_OBJECT_EXISTS when something lies there.
    HRESULT AllocAt(std::uint32_t page, std::uint32_t column, std::uint32_t width, CellHandle& handle);
    /// Null for a handle that isn't in use.
    const Piece* Find(CellHandle handle) const;
    bool Free(CellHandle handle);

private:
    struct Place {
        std::uint32_t page;
        std::uint32_t column;
    };

    bool IsFree(Place place, std::uint32_t width) const;
    std::optional<Place> FindSpace(std::uint32_t width) const;
    std::optional<Move> MakePageFree();
    CellHandle FindFreeHandle() const;

    std::uint32_t m_pages = 0;
    std::vector<Piece> m_pieces;  ///< In the order in which they came.
};

}  // namespace AdvObject
