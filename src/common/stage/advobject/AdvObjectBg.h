// Backgrounds, numbered 1 to 10.
#pragma once

#include <cstdint>

#include "base/Color.h"
#include "base/Geometry.h"
#include "base/Result.h"

namespace AdvObject {
class CManager;
}

inline constexpr std::uint32_t AdvObjectBgCount = 10;

// Each takes the place of what the background showed before. Layers count from 1; 0 is the first.
/// `image` counts from 0.
HRESULT AdvObjectCreateBg(AdvObject::CManager& manager, std::uint32_t number, std::uint32_t layer, std::uint32_t order,
                          std::int32_t image);
/// The whole screen in one colour.
HRESULT AdvObjectCreateColorBg(AdvObject::CManager& manager, std::uint32_t number, std::uint32_t layer,
                               std::uint32_t order, COLORREF color);
/// Transparent, for modules to paint on.
HRESULT AdvObjectCreateCanvasBg(AdvObject::CManager& manager, std::uint32_t number, std::uint32_t layer,
                                std::uint32_t order, SIZE size);

/// False when there is none.
bool AdvObjectDeleteBg(AdvObject::CManager& manager, std::uint32_t number);
void AdvObjectDeleteAllBg(AdvObject::CManager& manager);
