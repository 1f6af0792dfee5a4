#include "app/MosaicAreaEs.h"

#include <algorithm>
#include <cmath>

#include "app/Log.h"

namespace {

bool Touches(const MosaicShape& shape, const std::optional<RECT>& clip) {
    if (!clip) {
        return true;
    }
    const RECT rect = shape.ToRect();
    return rect.left < clip->right && rect.right >= clip->left && rect.top < clip->bottom && rect.bottom >= clip->top;
}

bool IsCentred(const MosaicShape& shape) {
    return shape.type == MosaicShape::Type::Centred;
}

}  // namespace

HRESULT CEsMosaicArea::Create(std::size_t count, std::int32_t width, std::int32_t height) {
    m_shapes.clear();
    m_shapes.reserve(count);
    return SetSize(width, height);
}

HRESULT CEsMosaicArea::SetSize(std::int32_t width, std::int32_t height) {
    if (width < 0 || height < 0) {
        return LogFail(E_INVALIDARG);
    }
    m_width = width;
    m_height = height;
    return S_OK;
}

void CEsMosaicArea::AddRect(const MosaicShape& shape) {
    const RECT rect = shape.ToRect();
    if (rect.right >= 1 && rect.left <= m_width && rect.bottom >= 1 && rect.top <= m_height) {
        m_shapes.push_back(shape);
    }
}

void CEsMosaicArea::Append(std::span<const MosaicShape> shapes, const std::optional<RECT>& clip) {
    for (const MosaicShape& shape : shapes) {
        if (Touches(shape, clip)) {
            AddRect(shape);
        }
    }
}

void CEsMosaicArea::Assign(const CEsMosaicArea& source, const std::optional<RECT>& clip) {
    if (&source == this) {
        return;
    }
    Clear();
    Append(source.m_shapes, clip);
}

void CEsMosaicArea::AddOffsetRects(const CEsMosaicArea& source, const std::optional<RECT>& clip, POINT offset) {
    for (MosaicShape shape : source.m_shapes) {
        shape.a += offset.x;
        shape.b += offset.y;
        if (IsCentred(shape) && Touches(shape, clip)) {
            AddRect(shape);
        }
    }
}

void CEsMosaicArea::AddRotatedRect(const CEsMosaicArea& source, const std::optional<RECT>& clip, POINT offset,
                                   const Rotation& rotation) {
    const float cosine = std::cos(-rotation.angle);
    const float sine = std::sin(-rotation.angle);
    const float scale = std::max(rotation.scaleX, rotation.scaleY);
    const auto whole = [](float value) { return static_cast<std::int32_t>(value); };

    for (MosaicShape shape : source.m_shapes) {
        const float x = (static_cast<float>(shape.a) - rotation.centreX) * rotation.scaleX;
        const float y = (static_cast<float>(shape.b) - rotation.centreY) * rotation.scaleY;
        shape.a = whole(x * cosine + y * sine) + whole(rotation.centreX) + offset.x;
        shape.b = whole(y * cosine - x * sine) + whole(rotation.centreY) + offset.y;
        shape.c = whole(static_cast<float>(shape.c) * scale);
        shape.d = whole(static_cast<float>(shape.d) * scale);
        shape.angle += rotation.angle;
        if (IsCentred(shape) && Touches(shape, clip)) {
            AddRect(shape);
        }
    }
}
