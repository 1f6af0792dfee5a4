#pragma once

#include <memory>
#include <vector>

#include "advobject/AdvObjectRectArrangement.h"
#include "base/Geometry.h"

class CGraphics;
class CSTexture;
class CVTexture;

namespace AdvObject {

/// Where a picture lies, as saves remember it.
struct CellPlace {
    std::uint32_t page = 0;
    std::uint16_t x = 0;
    std::uint16_t y = 0;
};

/// The textures that all pictures of the stage are drawn from: square pages of two columns.
class CImageBuffer {
public:
    static constexpr std::int32_t CellSize = 512;  ///< The width of a column; a page is two cells high.
    static constexpr std::int32_t PageSize = 2 * CellSize;

    CImageBuffer();
    ~CImageBuffer();

    /// Up to 100 pages. What was there before goes.
    HRESULT Init(CGraphics& graphics, std::uint32_t pages);
    void ReleaseAll();
    bool IsCreated() const { return !m_pages.empty(); }

    /// How many columns, or rows, a length in pixels needs.
    static std::uint32_t CellsFor(std::int32_t pixels);

    /// E_NO_MORE_ITEMS when there is no room, E_INVALIDARG for a picture that is larger than a page.
    HRESULT Alloc(SIZE size, CellHandle& handle);
    /// The same at a given place; E_OBJECT_EXISTS when something lies there.
    HRESULT AllocAt(SIZE size, const CellPlace& place, CellHandle& handle);
    void Free(CellHandle handle);

    struct Cell {
        CSTexture* image = nullptr;  ///< The page, to paint on; texture->Update() shows it.
        CVTexture* texture = nullptr;
        RECT area;
        CellPlace place;
    };
    /// E_NOT_FOUND for a handle that isn't in use. Another Alloc may move the cell.
    HRESULT GetCell(CellHandle handle, Cell& cell) const;

    // While another part of the game needs the video memory.
    HRESULT OnDeviceLost();
    HRESULT OnDeviceReset();

private:
    struct Page;

    Cell ToCell(const CRectArrangement::Piece& piece) const;
    HRESULT CopyMoved(const CRectArrangement::Move& move);

    std::vector<std::unique_ptr<Page>> m_pages;
    CRectArrangement m_arrangement;
};

}  // namespace AdvObject
