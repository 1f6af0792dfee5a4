// The parts of a picture that are to be shown as mosaic, as image files list them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "base/Geometry.h"
#include "base/Result.h"

struct MosaicShape {
    enum class Type : std::uint8_t {
        Centred = 0,   ///< a, b the centre; c, d half the width and height. The only one that pictures are drawn with.
        Cornered = 1,  ///< a, b the top left corner; c, d width and height.
    };

    Type type = Type::Centred;
    std::int32_t a = 0, b = 0, c = 0, d = 0;
    float angle = 0;  ///< Radians; 0 in files.

    RECT ToRect() const;
    bool operator==(const MosaicShape&) const = default;
};

inline constexpr std::size_t MaxMosaicShapes = 1024;

/// Reads a mosaic block ("MOZ0"). E_FILE_CORRUPT, and no shapes, when anything in it is damaged.
HRESULT ReadMosaicArea(std::span<const std::byte> block, std::vector<MosaicShape>& shapes);
