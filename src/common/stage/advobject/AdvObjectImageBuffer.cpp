#include "advobject/AdvObjectImageBuffer.h"

#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/GsCopy.h"

namespace AdvObject {

struct CImageBuffer::Page {
    CSTexture image;
    std::unique_ptr<CVTexture> texture;
};

namespace {

bool Fits(SIZE size) {
    return size.cx >= 0 && size.cy >= 0 && size.cx <= CImageBuffer::PageSize && size.cy <= CImageBuffer::PageSize;
}

}  // namespace

CImageBuffer::CImageBuffer() = default;
CImageBuffer::~CImageBuffer() = default;

HRESULT CImageBuffer::Init(CGraphics& graphics, std::uint32_t pages) {
    ReleaseAll();
    TRY(m_arrangement.Init(pages));
    while (m_pages.size() < pages) {
        auto page = std::make_unique<Page>();
        HRESULT hr = page->image.CreateSystemMemory(graphics, PageSize);
        if (Succeeded(hr)) {
            hr = graphics.CreateVTextureFromImage(page->texture, page->image);
        }
        if (Failed(hr)) {
            ReleaseAll();
            return LogHr(hr);
        }
        m_pages.push_back(std::move(page));
    }
    return S_OK;
}

void CImageBuffer::ReleaseAll() {
    m_arrangement.Reset();
    m_pages.clear();
}

std::uint32_t CImageBuffer::CellsFor(std::int32_t pixels) {
    return pixels <= 0 ? 1 : static_cast<std::uint32_t>((std::int64_t{pixels} + CellSize - 1) / CellSize);
}

HRESULT CImageBuffer::Alloc(SIZE size, CellHandle& handle) {
    if (!Fits(size)) {
        return LogFail(E_INVALIDARG);
    }
    std::optional<CRectArrangement::Move> move;
    const HRESULT hr = m_arrangement.Alloc(CellsFor(size.cx), handle, move);
    if (move) {
        TRY(LogHr(CopyMoved(*move)));
    }
    return hr;
}

HRESULT CImageBuffer::AllocAt(SIZE size, const CellPlace& place, CellHandle& handle) {
    return Fits(size) && place.y == 0 ? m_arrangement.AllocAt(place.page, place.x, CellsFor(size.cx), handle)
                                      : LogFail(E_INVALIDARG);
}

void CImageBuffer::Free(CellHandle handle) {
    m_arrangement.Free(handle);
}

HRESULT CImageBuffer::GetCell(CellHandle handle, Cell& cell) const {
    const CRectArrangement::Piece* const piece = m_arrangement.Find(handle);
    if (!piece) {
        return LogFail(E_NOT_FOUND);
    }
    cell = ToCell(*piece);
    return S_OK;
}

CImageBuffer::Cell CImageBuffer::ToCell(const CRectArrangement::Piece& piece) const {
    Page& page = *m_pages[piece.page];
    const auto left = static_cast<std::int32_t>(piece.column) * CellSize;
    const auto right = static_cast<std::int32_t>(piece.column + piece.width) * CellSize;
    return {&page.image,
            page.texture.get(),
            {left, 0, right, PageSize},
            {piece.page, static_cast<std::uint16_t>(piece.column), 0}};
}

HRESULT CImageBuffer::CopyMoved(const CRectArrangement::Move& move) {
    const Cell from = ToCell(move.from);
    const Cell to = ToCell(move.to);
    TRY(GsCopyFromTextureLevel(*to.image, to.area.left, to.area.top, *from.image, from.area));
    return to.texture->Update();
}

HRESULT CImageBuffer::OnDeviceLost() {
    for (const std::unique_ptr<Page>& page : m_pages) {
        TRY(LogHr(page->texture->RequestTemporaryRelease()));
    }
    return S_OK;
}

HRESULT CImageBuffer::OnDeviceReset() {
    for (const std::unique_ptr<Page>& page : m_pages) {
        TRY(LogHr(page->texture->RestoreTemporaryRelease()));
    }
    return S_OK;
}

}  // namespace AdvObject
