#pragma once

#include <optional>
#include <span>
#include <vector>

#include "app/MosaicArea.h"

/// The mosaic shapes of a picture or of the whole screen. Shapes that lie outside its size are dropped.
class CEsMosaicArea {
public:
    CEsMosaicArea() = default;
    /// Room for `count` shapes is set aside.
    CEsMosaicArea(std::size_t count, std::int32_t width, std::int32_t height) { MayFail(Create(count, width, height)); }

    HRESULT Create(std::size_t count, std::int32_t width, std::int32_t height);
    HRESULT SetSize(std::int32_t width, std::int32_t height);
    void Clear() { m_shapes.clear(); }
    std::span<const MosaicShape> GetShapes() const { return m_shapes; }

    void AddRect(const MosaicShape& shape);

    // With a clip, shapes outside it are left out.
    void Append(std::span<const MosaicShape> shapes, const std::optional<RECT>& clip = std::nullopt);
    void Assign(const CEsMosaicArea& source, const std::optional<RECT>& clip = std::nullopt);

    /// Moved by the offset; centred shapes only.
    void AddOffsetRects(const CEsMosaicArea& source, const std::optional<RECT>& clip, POINT offset);

    /// How a picture is drawn that is turned and scaled about a point.
    struct Rotation {
        float centreX = 0, centreY = 0;
        float scaleX = 1, scaleY = 1;
        float angle = 0;  ///< Radians.
    };
    /// Turned and scaled, then moved by the offset; centred shapes only.
    void AddRotatedRect(const CEsMosaicArea& source, const std::optional<RECT>& clip, POINT offset,
                        const Rotation& rotation);

private:
    std::vector<MosaicShape> m_shapes;
    std::int32_t m_width = 0;
    std::int32_t m_height = 0;
};
