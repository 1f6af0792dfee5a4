#include <algorithm>
#include <cstdint>
#include <numbers>

#include "advobject/AdvObject.h"
#include "advobject/AdvObjectManager.h"
#include "app/Log.h"
#include "dialogs/MessageBox.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Scene.h"
#include "tasksystem/TaskUtility.h"

namespace AdvObject {

namespace {

/// Scales and angles keep 16 fractional bits.
constexpr std::int64_t Fraction = 0x10000;
constexpr std::int64_t FullPercent = 100;
constexpr std::int64_t FullTurn = 3600;

std::int64_t Multiply(std::int32_t percent, std::int32_t factor) {
    return std::clamp<std::int64_t>(std::int64_t{percent} * factor / FullPercent, INT32_MIN, INT32_MAX);
}

/// The sum of two points, but never so far outside the screen that further sums overflow.
POINT LimitPlace(POINT a, POINT b = {}) {
    constexpr std::int64_t farthest = 1 << 24;
    const auto add = [&](std::int64_t x, std::int64_t y) {
        return static_cast<std::int32_t>(std::clamp(x + y, -farthest, farthest));
    };
    return {add(a.x, b.x), add(a.y, b.y)};
}

float ToScale(std::int64_t percent) {
    return static_cast<float>(percent * Fraction / FullPercent) / static_cast<float>(Fraction);
}

float ToRadians(std::int64_t tenthsOfDegree) {
    return static_cast<float>(tenthsOfDegree * Fraction / FullTurn) * 2 * std::numbers::pi_v<float> /
           static_cast<float>(Fraction);
}

}  // namespace

/// The frame goes on without an object that can't be drawn.
STaskResult CObject::DrawStep(CTaskInfo& /*task*/) {
    if (const CScene scene; scene) {
        MayFail(TheGraphics.SetConfiguredSampling(0));
        MayFail(Draw());
    }
    return TaskResult_Yield;
}

HRESULT CObject::Draw() {
    if (!m_picture) {
        const bool isMissing = m_param.imageId >= 0 && !m_load;
        return isMissing ? DebugMsgBox(Here(), MB_ICONSTOP, u"画像が讀取されていません。: %s", m_name), E_FAIL : S_OK;
    }
    if (m_param.cell == NoCell) {
        return S_OK;
    }
    if (m_changed) {
        TRY(LogHr(RenderToCell()));
    }
    CImageBuffer::Cell cell;
    TRY(m_manager.GetImageBuffer().GetCell(m_param.cell, cell));
    return DrawPicture(cell);
}

HRESULT CObject::DrawPicture(const CImageBuffer::Cell& cell) {
    const POINT anchor = LimitPlace(m_param.position, m_motion.position);
    POINT origin = LimitPlace(GetOrigin());
    const POINT corner{anchor.x - origin.x, anchor.y - origin.y};
    POINT topLeft = corner;
    RECT source = RectAt({cell.area.left, cell.area.top}, m_param.size);
    if ((m_param.flags & AdvObjectTrimX) != 0) {
        ++source.left;
        --source.right;
        ++topLeft.x;
        --origin.x;
    }
    if ((m_param.flags & AdvObjectTrimY) != 0) {
        ++source.top;
        --source.bottom;
        ++topLeft.y;
        --origin.y;
    }
    const std::optional<RECT> clip =
        (m_param.flags & AdvObjectClipped) != 0 ? std::optional(m_param.clip) : std::nullopt;
    const std::int64_t zoomX = Multiply(m_param.zoom.x, m_motion.zoom.x);
    const std::int64_t zoomY = Multiply(m_param.zoom.y, m_motion.zoom.y);
    const std::int64_t rotation = std::int64_t{m_param.rotation} + m_motion.rotation;
    const bool isStraight = zoomX == FullPercent && zoomY == FullPercent && rotation == 0;
    const SGsTransform transform = isStraight ? SGsTransform{}
                                              : SGsTransform{static_cast<float>(origin.x), static_cast<float>(origin.y),
                                                             ToScale(zoomX), ToScale(zoomY), ToRadians(rotation)};
    const POINT place = isStraight ? topLeft : anchor;

    TRY(TheGraphics.SetMipFilter(0, true));
    const HRESULT hr = GsDrawTexture(TheGraphics, clip, place.x, place.y, cell.texture, source, transform,
                                     m_param.color, static_cast<std::uint16_t>(m_param.opacity), m_param.blend);
    if (Succeeded(hr)) {
        AddMosaic(corner, transform);
    }
    return hr;
}

/// Adds the picture's mosaic shapes to those of the screen: the thumbnails of saves pixelate them.
void CObject::AddMosaic(POINT topLeft, const SGsTransform& transform) const {
    CEsMosaicArea* const screen = TaskGetScreenArea();
    if (!screen) {
        return;
    }
    if (transform.scaleX == 1 && transform.scaleY == 1 && transform.rotation == 0) {
        screen->AddOffsetRects(m_mosaic, std::nullopt, topLeft);
        return;
    }
    screen->AddRotatedRect(m_mosaic, std::nullopt, topLeft,
                           {static_cast<float>(GetOrigin().x), static_cast<float>(GetOrigin().y), transform.scaleX,
                            transform.scaleY, transform.rotation});
}

}  // namespace AdvObject
