// The audience's favour as a bar of two parts: side 1's on the left, and the rest for side 0.
#pragma once

#include "battlecommon/BattleArt.h"

struct SBattleShares {
    const CTexture* image;
    std::array<RECT, 2> parts;  ///< Of side 0 and side 1, as they lie in the picture.
    std::int32_t height;
    const CTexture* digitImage;
    const CNumberSprite::Glyphs& digits;
    std::int32_t x, y;
    std::uint8_t alpha = 255;
};
/// `approval` is side 0's, in percent. Each part has its number, when there is room.
HRESULT BattleDrawShares(const SBattleShares& gauge, float approval);
