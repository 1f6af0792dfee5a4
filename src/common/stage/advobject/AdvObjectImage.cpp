// Where an object's picture comes from, and how it gets into the pages that are drawn from.
#include <algorithm>
#include <bit>

#include "advobject/AdvObject.h"
#include "advobject/AdvObjectManager.h"
#include "advobject/AdvObjectPictureLoad.h"
#include "app/Log.h"
#include "app/ThreadWorker.h"
#include "dialogs/MessageBox.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/GsCopy.h"
#include "pictures/WagUtility.h"

namespace AdvObject {

void CObject::SetImage(std::int32_t id, bool hold) {
    const bool isCanvas = id >= 0 && (id / BankSize == static_cast<std::int32_t>(ImageBank::Canvas) ||
                                      id / BankSize == static_cast<std::int32_t>(ImageBank::Plane));
    m_mustLoad |= isCanvas;  // it gets the object's size, which may have changed
    if (id == m_param.imageId) {
        return;
    }
    m_param.imageId = id;
    m_hold = hold;
    m_changed = true;
    CancelImageLoad();
}

void CObject::SetImagePart(std::int32_t part) {
    m_changed |= part != m_param.imagePart;
    m_param.imagePart = part;
}

bool CObject::IsLoading() const {
    return m_load && m_load->job != 0;
}

void CObject::CancelImageLoad() {
    if (m_load) {
        m_load.reset();
        m_mustLoad = true;  // what was asked for never came
    }
}

HRESULT CObject::LoadImage() {
    if (IsLoading() || (m_param.imageId == m_requestedId && !m_mustLoad)) {
        return S_OK;
    }
    m_mustLoad = false;
    m_requestedId = m_param.imageId;
    m_load.reset();
    if (m_param.imageId >= 0) {
        const HRESULT hr = StartLoad();
        if (Failed(hr)) {
            KeepShownImage();
        }
        return hr;
    }
    m_shownId = m_param.imageId;
    m_picture.reset();
    m_pictureSize = {};
    m_mosaic.Clear();
    FreeCell();
    return S_OK;
}

/// A picture that can't be loaded must not get into saves: the object keeps the number of the one that is still seen.
void CObject::KeepShownImage() {
    m_param.imageId = m_requestedId = m_shownId;
}

HRESULT CObject::StartLoad() {
    const auto index = static_cast<std::uint32_t>(m_param.imageId % BankSize);
    const std::int32_t bank = m_param.imageId / BankSize;
    decltype(&WagLoadBackground) load = nullptr;
    switch (static_cast<ImageBank>(bank)) {
        case ImageBank::Canvas:
        case ImageBank::Plane:
            return CreateCanvas();
        case ImageBank::Background:
            load = WagLoadBackground;
            break;
        case ImageBank::Bustup:
            load = WagLoadBustup;
            break;
        default:
            return LogFail(bank < static_cast<std::int32_t>(ImageBank::Plane) ? E_NOTIMPL : E_INVALIDARG);
    }
    m_load = std::make_unique<SPictureLoad>();
    const HRESULT hr =
        load(*m_load->texture, index, true, &m_load->size, &m_load->mosaic, &m_load->job, CImageBuffer::PageSize);
    if (Failed(hr)) {
        m_load.reset();
        return LogHr(hr);
    }
    return S_OK;
}

HRESULT CObject::WaitImageLoad(bool wait) {
    if (!m_load) {
        return S_OK;
    }
    if (IsLoading()) {
        TRY(LogHr(wait ? JobWait(m_load->job) : S_OK));
        const HRESULT hr = JobPoll(m_load->job);
        if (hr == S_FALSE) {
            return S_OK;
        }
        m_load->job = 0;
        if (Failed(hr)) {
            m_load.reset();
            if (hr == E_CANCELLED) {
                return S_OK;
            }
            KeepShownImage();
            return LogHr(hr);
        }
    }
    return m_hold ? S_OK : Refresh();
}

HRESULT CObject::Refresh() {
    if (!m_load || IsLoading()) {
        return S_OK;
    }
    const std::unique_ptr<SPictureLoad> loaded = std::move(m_load);
    m_picture = std::move(loaded->texture);
    m_pictureSize = loaded->size;
    m_mosaic = loaded->mosaic;
    return SetSize(loaded->size) ? PlacePicture() : E_FAIL;
}

/// A transparent picture of the object's size, for modules to paint on.
HRESULT CObject::CreateCanvas() {
    const std::int32_t longest = std::max({m_param.size.cx, m_param.size.cy, 1});
    if (longest > CImageBuffer::PageSize) {
        return LogFail(E_INVALIDARG);
    }
    m_picture = std::make_unique<CSTexture>();
    const HRESULT hr = m_picture->CreateSystemMemory(TheGraphics, std::bit_ceil(static_cast<std::uint32_t>(longest)));
    if (Failed(hr)) {
        m_picture.reset();
        DebugMsgBox(Here(), MB_ICONSTOP, u"空のサーFaceを作成できませんでした。");
        return hr;
    }
    m_pictureSize = m_param.size;
    m_mosaic.Clear();
    return PlacePicture();
}

HRESULT CObject::PlacePicture() {
    m_shownId = m_requestedId;
    m_hold = false;
    m_changed = true;
    m_composed = false;
    return AllocCell();
}

/// An object for which there is no room stays without a cell and isn't seen.
HRESULT CObject::AllocCell() {
    FreeCell();
    CImageBuffer& buffer = m_manager.GetImageBuffer();
    if (!buffer.IsCreated()) {
        return LogFail(E_NOT_INITIALISED);
    }
    if (m_restoring && Succeeded(buffer.AllocAt(m_pictureSize, m_param.place, m_param.cell))) {
        return S_OK;
    }
    const HRESULT hr = buffer.Alloc(m_pictureSize, m_param.cell);
    if (hr != E_NO_MORE_ITEMS) {
        return hr;
    }
    if (m_restoring) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"画像バッファに空きが無いか、画像が大きすぎます。");
    }
    return S_OK;
}

void CObject::FreeCell() {
    m_param.place = GetPlace();
    m_manager.GetImageBuffer().Free(m_param.cell);
    m_param.cell = NoCell;
}

CellPlace CObject::GetPlace() const {
    CImageBuffer::Cell cell;
    const bool hasCell = m_param.cell != NoCell && Succeeded(m_manager.GetImageBuffer().GetCell(m_param.cell, cell));
    return hasCell ? cell.place : m_param.place;
}

HRESULT CObject::RenderToCell() {
    if (IsLoading() && m_composed) {
        m_changed = false;  // until the new picture is there, the old one stays, even if its modules are gone already
        return S_OK;
    }
    CImageBuffer::Cell cell;
    TRY(m_manager.GetImageBuffer().GetCell(m_param.cell, cell));
    if (m_pictureSize.cx > 0 && m_pictureSize.cy > 0) {
        TRY(LogHr(GsCopyFromTextureLevel(*cell.image, cell.area.left, cell.area.top, *m_picture,
                                         RECT{0, 0, m_pictureSize.cx, m_pictureSize.cy})));
    }
    for (CModule* const module : m_applyOrder) {
        TRY(LogHr(module->ApplyDraw(*cell.image, cell.area)));
    }
    m_changed = false;
    m_composed = true;
    return cell.texture->Update();
}

}  // namespace AdvObject
