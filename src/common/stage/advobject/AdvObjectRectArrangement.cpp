#include "advobject/AdvObjectRectArrangement.h"

#include <algorithm>

#include "app/Log.h"

namespace AdvObject {

HRESULT CRectArrangement::Init(std::uint32_t pages) {
    if (pages == 0 || pages > MaxPages) {
        return LogFail(E_INVALIDARG);
    }
    Reset();
    m_pages = pages;
    return S_OK;
}

void CRectArrangement::Reset() {
    m_pages = 0;
    m_pieces.clear();
}

HRESULT CRectArrangement::Alloc(std::uint32_t width, CellHandle& handle, std::optional<Move>& move) {
    move.reset();
    if (width == 0 || width > Columns) {
        return LogFail(E_NOTIMPL);
    }
    const CellHandle free = FindFreeHandle();
    if (free == NoCell) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    std::optional<Place> place = FindSpace(width);
    if (!place && width == Columns) {
        move = MakePageFree();
        place = FindSpace(width);
    }
    if (!place) {
        return LogPrintHr(E_NO_MORE_ITEMS, Here(), LogType::Information, u"no room for a picture");
    }
    m_pieces.push_back({free, place->page, place->column, width});
    handle = free;
    return S_OK;
}

HRESULT CRectArrangement::AllocAt(std::uint32_t page, std::uint32_t column, std::uint32_t width, CellHandle& handle) {
    if (width == 0 || width > Columns) {
        return LogFail(E_NOTIMPL);
    }
    if (page >= m_pages || column > Columns - width) {
        return LogFail(E_INVALIDARG);
    }
    const CellHandle free = FindFreeHandle();
    if (free == NoCell) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    if (!IsFree({page, column}, width)) {
        return LogFail(E_OBJECT_EXISTS);
    }
    m_pieces.push_back({free, page, column, width});
    handle = free;
    return S_OK;
}

const CRectArrangement::Piece* CRectArrangement::Find(CellHandle handle) const {
    const auto piece = std::ranges::find(m_pieces, handle, &Piece::handle);
    return piece != m_pieces.end() ? &*piece : nullptr;
}

bool CRectArrangement::Free(CellHandle handle) {
    return std::erase_if(m_pieces, [handle](const Piece& piece) { return piece.handle == handle; }) > 0;
}

bool CRectArrangement::IsFree(Place place, std::uint32_t width) const {
    return std::ranges::none_of(m_pieces, [&](const Piece& piece) {
        return piece.page == place.page && piece.column < place.column + width &&
               place.column < piece.column + piece.width;
    });
}

std::optional<CRectArrangement::Place> CRectArrangement::FindSpace(std::uint32_t width) const {
    for (std::uint32_t page = 0; page < m_pages; ++page) {
        for (std::uint32_t column = 0; column + width <= Columns; ++column) {
            if (IsFree({page, column}, width)) {
                return Place{page, column};
            }
        }
    }
    return std::nullopt;
}

/// Moves a narrow piece that has a page to itself into a gap of an earlier page.
std::optional<CRectArrangement::Move> CRectArrangement::MakePageFree() {
    const std::optional<Place> gap = FindSpace(1);
    if (!gap) {
        return std::nullopt;
    }
    // No page is free, so one whose other column is free holds exactly one narrow piece.
    const auto alone = std::ranges::find_if(m_pieces, [&](const Piece& piece) {
        return piece.width == 1 && piece.page > gap->page && IsFree({piece.page, 1 - piece.column}, 1);
    });
    if (alone == m_pieces.end()) {
        return std::nullopt;
    }
    const Piece from = *alone;
    alone->page = gap->page;
    alone->column = gap->column;
    return Move{from, *alone};
}

CellHandle CRectArrangement::FindFreeHandle() const {
    for (CellHandle handle = 0; handle < MaxPieces; ++handle) {
        if (!Find(handle)) {
            return handle;
        }
    }
    return NoCell;
}

}  // namespace AdvObject
